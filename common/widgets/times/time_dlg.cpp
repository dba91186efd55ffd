#include "common/widgets/times/time_dlg.h"

#include <QPushButton>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/theme.h"

CTimeDlg::CTimeDlg(int ms, int minimum, int maximum, QWidget *parent, TimeEditSize size)
    : QDialog(parent, Qt::Tool), timeEdit(new CHMSMsTimeEdit(this, size)) {
    setWindowTitle(Translate(Text::Time));
    timeEdit->SetRange(minimum, maximum);
    timeEdit->SetTime(ms);

    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::pressed, this, &CTimeDlg::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &CTimeDlg::reject);

    auto *column = new QVBoxLayout(this);
    const int margin = Theme().Metric(Met::DialogMargin);
    column->setContentsMargins(margin, margin, margin, margin);
    column->addWidget(timeEdit);
    column->addStretch();
    column->addWidget(buttons);
}

void CTimeDlg::accept() {
    // The Ok button takes no focus, so a time that is still being typed is held to the range here.
    if (QWidget *field = focusWidget()) {
        field->clearFocus();
    }
    QDialog::accept();
}
