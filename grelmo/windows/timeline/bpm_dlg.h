#pragma once

#include "common/timeline/records.h"
#include "common/widgets/bars/entry_dlg.h"

/// Says whether beats are looked for in a media block, and in which band. Each change is in the block at once; Cancel
/// takes them all back.
class CBpmDlg : public CEntryDlg {
    Q_OBJECT

public:
    CBpmDlg(TimeMedia &media, QWidget *parent);

signals:
    void changed();
};
