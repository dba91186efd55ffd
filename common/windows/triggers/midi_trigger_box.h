#pragma once

#include "common/triggers/trigger_set.h"
#include "common/windows/triggers/trigger_kind_box.h"

class CFollowingBox;
class QCheckBox;

/// Edits a MIDI message of a trigger set: the one that fires it, or the one that it sends.
class CMidiTriggerBox : public CTriggerKindBox {
    Q_OBJECT

public:
    enum Direction { In, Out };

    /// Shows the set, which it never changes.
    CMidiTriggerBox(const CTriggerSet &set, Direction direction);

    void Learn(int kind, int channel, int number);
    /// Nothing can be chosen while the message that came in is sent back. What was chosen stays.
    void SetEditable(bool on);
    /// What the user chose. A range that ends before it begins is no trigger.
    CMidiTrigger Result() const;

    QCheckBox *feedBack = nullptr;       ///< In only; hidden for a set that sends nothing
    CFollowingBox *following = nullptr;  ///< only for the faders of channels

private:
    void ShowKind(int kind) override;

    const CMidiTrigger trigger;
    const CMidiTrigger unset;
    const Direction direction;
    QSpinBox *channel, *number, *low, *high;
    QLabel *lowLabel;
    QCheckBox *autoRelease = nullptr;
};
