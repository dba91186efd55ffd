/*
 * Puts one wiring picture into a small tool window and makes the flat-standing button that opens
 * it from other windows.
 */
#include "grelmo/windows/standalone/ms_help_dlg.h"

#include "common/windows/standalone/sa_form.h"

CMSHelpDlg::CMSHelpDlg(QWidget *parent) : QDialog(parent, Qt::Tool) {
    setWindowTitle(Translate(Text::MasterSlave));
    auto *picture = new QLabel;
    picture->setPixmap(QPixmap(QStringLiteral(":/Grelmo/Images/Help/MultiZonesMS.png")));
    setLayout(Form::Row({picture}));
    layout()->setContentsMargins({});
    // The window takes its size from the layout, so it fits the picture and the user can't resize
    // it.
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

QWidget *CMSHelpDlg::NewButton() {
    constexpr int kSize = 24;
    QPushButton *button = Form::PictureButton(Pic::Help, kSize);
    button->setFocusPolicy(Qt::NoFocus);
    Form::Follow(button, [button] { button->setToolTip(Translate(Text::MasterSlave)); });
    connect(button, &QPushButton::clicked, button, [button] {
        // Each click makes its own dialog, which is gone again once Run returns.
        CMSHelpDlg dialog(button);
        SaForm::Run(dialog);
    });
    return button;
}
