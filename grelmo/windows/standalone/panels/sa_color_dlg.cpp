/*
 * Shows a colour picker above OK and Cancel and starts it from the colour it is given. Color()
 * reads the picker as it stands, so a caller has to look at the dialog's result before using it.
 */
#include "grelmo/windows/standalone/panels/sa_color_dlg.h"

#include "common/windows/standalone/sa_form.h"
#include "grelmo/widgets/colors/color_picker.h"

CSaColorDlg::CSaColorDlg(const Rgbw &color, QWidget *parent) : QDialog(parent, Qt::Tool), picker(new OLColorPicker) {
    constexpr int kLeastHeight = 500;
    setWindowTitle(Translate(Text::Color));
    setMinimumHeight(kLeastHeight);
    picker->ColorWnd().SetFullColor({color.red, color.green, color.blue, color.white});
    auto *column = new QVBoxLayout(this);
    column->addWidget(picker, 1);
    column->addWidget(SaForm::OkCancel(this));
}

Rgbw CSaColorDlg::Color() const {
    const OLColor levels = picker->ColorWnd().GetFullColor();
    return {levels.red, levels.green, levels.blue, levels.white};
}
