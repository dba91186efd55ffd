#pragma once

#include "common/timeline/audio_filter.h"
#include "common/widgets/bars/entry_dlg.h"

class QButtonGroup;
class QCheckBox;
class QGridLayout;
class QLabel;
class QSpinBox;

/// Asks for the filter through which a media block shows its wave.
class CFilterDlg : public CEntryDlg {
    Q_OBJECT

public:
    CFilterDlg(const TimeMedia &media, QWidget *parent);

    void StoreIn(TimeMedia &media) const;

private:
    QGridLayout *NewKinds();
    QGridLayout *NewFrequencies();
    void ShowFilter(const AudioFilter &filter);
    void EnableControls(bool on);

    QCheckBox *apply;
    QButtonGroup *kinds;
    QLabel *frequencyLabel, *bandStartLabel;
    QSpinBox *frequency, *bandStart;
};
