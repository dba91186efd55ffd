#include "common/widgets/times/time_dlg.h"

#include <QVBoxLayout>

#include "common/base/texts.h"

CTimeDlg::CTimeDlg(int ms, int minimum, int maximum, QWidget *parent, TimeEditSize size)
    : CEntryDlg(Translate(Text::Time), parent), timeEdit(new CHMSMsTimeEdit(this, size)) {
    timeEdit->SetRange(minimum, maximum);
    timeEdit->SetTime(ms);
    Content().addWidget(timeEdit);
    Content().addStretch();
}

void CTimeDlg::accept() {
    // The Ok button takes no focus, so a time that is still being typed is held to the range here.
    if (QWidget *field = focusWidget()) {
        field->clearFocus();
    }
    CEntryDlg::accept();
}
