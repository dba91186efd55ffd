/*
 * A dialog frame: derived classes fill the layout from Content(), and the button box below it
 * accepts or rejects. The keys lead to the same two slots as the buttons.
 */
#include "common/widgets/bars/entry_dlg.h"

#include <QKeyEvent>
#include <QPushButton>
#include <QVBoxLayout>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/theme.h"

CEntryDlg::CEntryDlg(const QString &title, QWidget *parent) : QDialog(parent, Qt::Tool), content(new QVBoxLayout) {
    setWindowTitle(title);
    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);

    auto *column = new QVBoxLayout(this);
    const int margin = Theme().Metric(Met::DialogMargin);
    column->setContentsMargins(margin, margin, margin, margin);
    // Only the content has a stretch, so it takes the height that is left over.
    column->addLayout(content, 1);
    column->addWidget(buttons);
}

// Stands in for QDialog's own handling, which would look for a default button; the button box has
// none.
void CEntryDlg::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Return) {
        accept();
    } else if (event->key() == Qt::Key_Escape) {
        reject();
    } else {
        event->ignore();
    }
}
