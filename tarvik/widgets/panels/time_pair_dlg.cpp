/*
 * Puts two labelled time fields into an entry dialog, filled with the given milliseconds. First
 * and Second read the fields directly, so they give what is entered at the time of the call, and
 * the caller has to read them while the dialog exists.
 */
#include "tarvik/widgets/panels/time_pair_dlg.h"

#include "common/widgets/form.h"
#include "common/widgets/times/duration_edit.h"

CTimePairDlg::CTimePairDlg(Text title, const Field &first, const Field &second, QWidget *parent)
    : CEntryDlg(Translate(title), parent), firstEdit(new CMSMsTimeEdit(this)), secondEdit(new CMSMsTimeEdit(this)) {
    firstEdit->SetTime(first.ms);
    secondEdit->SetTime(second.ms);
    auto *grid = new QGridLayout;
    Form::AddRow(grid, first.label, firstEdit);
    Form::AddRow(grid, second.label, secondEdit);
    Content().addLayout(grid);
}

int CTimePairDlg::First() const {
    return firstEdit->GetTime();
}

int CTimePairDlg::Second() const {
    return secondEdit->GetTime();
}
