#pragma once

#include "common/widgets/tables/table_cells.h"
#include "tarvik/widgets/skin_manager.h"

/// Whether a table's row is started: a green triangle, or nothing.
class CStartCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return on ? CSkinManager::Picture(Icon16::Play) : QPixmap(); }
};

/// Whether it is stopped: a red square, or nothing.
class CStopCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return on ? CSkinManager::Picture(Icon16::Stop) : QPixmap(); }
};
