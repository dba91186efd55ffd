/*
 * Shows a colour picker whose choices go straight into the show's live colour, so the playing
 * scenes follow while the dialog is open; the caller reads the result from Color().
 */
#include "tarvik/windows/standalone/sa_color_dlg.h"

#include "common/windows/standalone/sa_form.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/colors/color_picker.h"

CSaColorDlg::CSaColorDlg(const Rgbw &color, QWidget *parent)
    : QDialog(parent, Qt::Tool), picker(new CColorPicker(false, true)) {
    setWindowTitle(Translate(Text::Color));
    GetShow()->live.StoreLiveColor(true);
    GetShow()->live.SetSaColor(color);
    picker->SetColor(color, true);
    // Connected after SetColor, so filling the picker does not come back through this handler.
    connect(picker, &CColorPicker::colorChanged, this, [](const Rgbw &chosen) { GetShow()->live.SetSaColor(chosen); });

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 4);
    column->addWidget(picker);
    column->addWidget(SaForm::OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
}

// Ends what StoreLiveColor(true) began, after OK and Cancel alike.
CSaColorDlg::~CSaColorDlg() {
    GetShow()->live.StoreLiveColor(false);
}

Rgbw CSaColorDlg::Color() const {
    return picker->Color();
}
