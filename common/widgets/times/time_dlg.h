#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/times/duration_edit.h"

/// Asks for one duration. After exec() has returned Accepted, GetTime() is the answer, in milliseconds.
class CTimeDlg : public CEntryDlg {
    Q_OBJECT

public:
    CTimeDlg(int ms, int minimum, int maximum, QWidget *parent, TimeEditSize size = TimeEditSize::Compact);

    int GetTime() const { return timeEdit->GetTime(); }

    void accept() override;

    CHMSMsTimeEdit *timeEdit;
};
