#pragma once

#include <QVector>

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/windows/desk_window.h"

class CSkinButton;
class CTimeWidget;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QRadioButton;
class QSpinBox;

/// Records DMX input into ShowContent::recordScene, which it empties first, and plays that back. Whoever opened it
/// takes the steps from there when it was accepted.
class CRecordDmxDlg : public CEntryDlg, public CDeskWindow {
public:
    explicit CRecordDmxDlg(QWidget *parent);
    ~CRecordDmxDlg() override;

    void done(int result) override;

    void TimerTick(int elapsedMs) override;
    void DmxRecorded() override;

private:
    enum class Activity { None, Recording, Playing };
    struct Limit {
        QCheckBox *check;
        QSpinBox *amount;
    };

    QWidget *NewToolBar();
    QWidget *NewRangeGroup();
    static Limit AddLimit(QGridLayout &grid, bool isOn, int amount, int most, const QString &unit);
    int Universe() const;
    void ShowRange();
    void StoreRange();
    void StoreSettings() const;

    void Record();
    void Play();
    void StopRecordOrPlay();
    void SetActivity(Activity next);

    Activity activity = Activity::None;
    QVector<int> universes;  // that can be recorded
    CSkinButton *playButton, *recordButton;
    CTimeWidget *time;
    QComboBox *period, *universe;
    QSpinBox *firstChannel, *lastChannel;
    QRadioButton *asFade;
    QCheckBox *waitsForChange;
    Limit lengthLimit, stepLimit;
};
