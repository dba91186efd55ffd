#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/windows/timeline/editing/filter_fields.h"

class QCheckBox;

/// Asks for the filter through which a media block shows its wave.
class CFilterDlg : public CEntryDlg {
    Q_OBJECT

public:
    CFilterDlg(const TimeMedia &media, QWidget *parent);

    void StoreIn(TimeMedia &media) const;

private:
    QCheckBox *apply;
    CFilterFields *fields;
};
