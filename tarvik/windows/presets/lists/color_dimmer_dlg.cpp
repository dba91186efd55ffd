/*
 * Edits two colours with one picker. The gradient holds both colours and says which end is
 * selected: a newly selected end loads its colour into the picker, and a colour from the picker
 * goes back to that end. The dialog keeps no copy, so ColorMin and ColorMax read the gradient
 * directly.
 */
#include "tarvik/windows/presets/lists/color_dimmer_dlg.h"

#include <QBoxLayout>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/windows/presets/lists/gradient_color_ctrl.h"

CColorDimmerDlg::CColorDimmerDlg(const QColor &colorMin, const QColor &colorMax, QWidget *parent)
    : QDialog(parent), gradient(new CGradientColorCtrl(colorMin, colorMax, this)) {
    setWindowTitle(Translate(Text::ColorDimmer));
    auto *picker = new CColorPicker(false, false, this);
    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {0, 0, 6, 0}, this);

    auto *row = new QHBoxLayout;
    row->addWidget(picker);
    row->addWidget(gradient, 1);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 4);
    column->setSpacing(4);
    // Ties the dialog's size to what its layout asks for, so the user cannot resize it.
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->addLayout(row);
    column->addWidget(buttons);

    const auto showColor = [picker](const QColor &color) {
        picker->SetColor({quint8(color.red()), quint8(color.green()), quint8(color.blue())}, true);
    };
    // The gradient starts with its top end selected but emits nothing for it, so the picker gets
    // the maximum colour by hand.
    showColor(colorMax);
    connect(gradient, &CGradientColorCtrl::selChanged, this, showColor);
    // SetSelectedColor emits no signal, so the colour does not travel back to the picker.
    connect(picker, &CColorPicker::colorChanged, this, [this](const Rgbw &color) {
        gradient->SetSelectedColor({color.red, color.green, color.blue});
    });
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);
}

QColor CColorDimmerDlg::ColorMin() const {
    return gradient->Color(CGradientColorCtrl::Bottom);
}

QColor CColorDimmerDlg::ColorMax() const {
    return gradient->Color(CGradientColorCtrl::Top);
}
