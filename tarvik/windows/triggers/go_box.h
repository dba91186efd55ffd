#pragma once

#include <QGroupBox>
#include <vector>

#include "common/timeline/blocks.h"

class CDurationEdit;
class CTriggerButtonData;
class QBoxLayout;
class QCheckBox;
class QComboBox;

/// What a trigger button does to the time line: it plays from a time or from a marker, and may pause it. The choices
/// wait here for Store.
class CGoBox : public QGroupBox {
public:
    explicit CGoBox(CTriggerButtonData &button);

    /// In one row, or in two.
    void SetWide(bool isWide);

    bool IsChanged() const { return Shown() != opening; }
    void Store();

private:
    using Values = std::tuple<bool, int, int, bool>;
    static constexpr int kUnticked = -1;

    Values Shown() const;
    int ChosenMarker() const;  // the list's entry, or kUnticked
    void OnTimeTicked(bool on);
    void OnMarkerTicked(bool on);
    void StoreMarker();

    CTriggerButtonData &button;
    const int timeLine;                // the shown one, which has
    std::vector<CTimeMarker> markers;  // copies, since it can be edited or left meanwhile
    int ownEntry = 0;  // what a tick chooses: the button's marker, or else the first behind the empty one
    int openingMarker;
    Values opening;

    QBoxLayout *rows;
    QCheckBox *toTime, *toMarker, *pause;
    CDurationEdit *time;
    QComboBox *markerList;
};
