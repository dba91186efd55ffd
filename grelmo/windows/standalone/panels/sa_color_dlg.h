#pragma once

#include <QDialog>

#include "common/base/color_math.h"

class OLColorPicker;

/// Edits the colour of a key of the interfaces.
class CSaColorDlg : public QDialog {
public:
    CSaColorDlg(const Rgbw &color, QWidget *parent);

    Rgbw Color() const;

private:
    OLColorPicker *const picker;
};
