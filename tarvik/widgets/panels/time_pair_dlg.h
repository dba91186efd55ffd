#pragma once

#include "common/base/texts.h"
#include "common/widgets/bars/entry_dlg.h"

class CMSMsTimeEdit;

/// Asks for two times at once: fade and hold of steps, or delay and fade of scenes.
class CTimePairDlg : public CEntryDlg {
public:
    struct Field {
        Text label;
        int ms;
    };
    CTimePairDlg(Text title, const Field &first, const Field &second, QWidget *parent);

    int First() const;
    int Second() const;

private:
    CMSMsTimeEdit *firstEdit, *secondEdit;
};
