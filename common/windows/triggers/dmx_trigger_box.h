#pragma once

#include "common/triggers/trigger_set.h"
#include "common/windows/triggers/fader_watch.h"
#include "common/windows/triggers/trigger_kind_box.h"
#include "common/windows/triggers/trigger_surroundings.h"

class CFollowingBox;
class QComboBox;

/// Edits the level of DMX input that fires a trigger set.
class CDmxTriggerBox : public CTriggerKindBox {
    Q_OBJECT

public:
    /// Shows the set, which it never changes. The surroundings must outlive it.
    CDmxTriggerBox(const CTriggerSet &set, const TriggerSurroundings &surroundings);

    /// Takes over the fader that was moved. False when none was.
    bool Learn(int universe);
    /// The same levels, while nothing is learned from them.
    void Follow(int universe);
    /// What the user chose. A range that ends before it begins is no trigger.
    CDmxTrigger Result() const;

    CFollowingBox *following = nullptr;  ///< only for the faders of channels

private:
    void ShowKind(int kind) override;
    const quint8 *Levels(int universe) const;

    const TriggerSurroundings &program;
    const CDmxTrigger trigger;
    const CDmxTrigger unset;
    QComboBox *universe;
    QSpinBox *channel, *level, *low, *high;
    CFaderWatch faders;
};
