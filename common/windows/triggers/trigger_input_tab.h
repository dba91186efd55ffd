#pragma once

#include <QWidget>

#include "common/windows/triggers/trigger_surroundings.h"

class CDmxTriggerBox;
class CMidiTriggerBox;
class CSerialTextBox;
class CTriggerSet;

/// What fires a trigger set from outside: MIDI, a serial text, DMX input.
class CTriggerInputTab : public QWidget {
    Q_OBJECT

public:
    /// The surroundings must outlive it.
    CTriggerInputTab(const CTriggerSet &set, const TriggerSurroundings &surroundings);

    void Apply(CTriggerSet &set) const;

    CMidiTriggerBox *midi;
    CSerialTextBox *serial;
    CDmxTriggerBox *dmx;
};
