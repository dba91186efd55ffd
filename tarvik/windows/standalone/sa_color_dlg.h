#pragma once

#include <QDialog>

#include "common/base/color_math.h"

class CColorPicker;

/// Edits the colour of a button of the interfaces. For as long as it lives, the playing scenes show that colour.
class CSaColorDlg : public QDialog {
public:
    CSaColorDlg(const Rgbw &color, QWidget *parent);
    ~CSaColorDlg() override;

    Rgbw Color() const;

private:
    CColorPicker *const picker;
};
