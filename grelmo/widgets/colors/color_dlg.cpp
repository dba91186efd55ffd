/*
 * Asks for a colour in a modal tool window. AskColor builds a CColorDlg on the stack, prepares its
 * picker, runs it with exec and reads the picker only if Ok ended it, so cancelling gives the
 * caller no colour at all.
 */
#include "grelmo/widgets/colors/color_dlg.h"

#include <QBoxLayout>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/widgets/colors/color_picker.h"

CColorDlg::CColorDlg(const QColor &start, QWidget *parent) : QDialog(parent, Qt::Tool), picker(new CColorPicker(this)) {
    setWindowTitle(Translate(Text::Color));
    setMinimumHeight(500);
    picker->SetColor(start);
    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {10, 10, 10, 10}, this);
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(picker, 1);
    column->addWidget(buttons);
}

std::optional<QColor> AskColor(QWidget *parent, const QColor &start, const QColor &suggested) {
    const CModalGuard guard;
    CColorDlg dialog(start, parent);
    if (suggested.isValid()) {
        // Replaces a fixed colour in this dialog's own window only; the next dialog starts with
        // the usual ones.
        dialog.picker->ColorWnd().SetSuggestedColor(suggested);
    }
    if (dialog.exec() != QDialog::Accepted) {
        return std::nullopt;
    }
    return dialog.picker->GetColor();
}
