#pragma once

#include "common/widgets/tables/table_cells.h"
#include "tarvik/widgets/skin_manager.h"

/// Whether a table's row is started: a green triangle, or nothing.
class CStartCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return on ? CSkinManager::Icon16(22) : QPixmap(); }
};

/// Whether it is stopped: a red square, or nothing.
class CStopCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return on ? CSkinManager::Icon16(23) : QPixmap(); }
};

/// One or the other.
class CStartStopCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return CSkinManager::Icon16(on ? 22 : 23); }
};
