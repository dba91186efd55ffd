#pragma once

#include "common/windows/shell/shell_faces.h"

class CMidiOutManager;
class CRS232Manager;

/// Sends what controls answer to the MIDI outputs and serial ports.
class CTriggerOutput : public TriggerOutput {
public:
    /// What a fader's way becomes: the range that its trigger set names, or all of 0 to 127.
    enum class FaderRange { OfSet, Whole };

    CTriggerOutput(CMidiOutManager &midi, CRS232Manager &serial, FaderRange faderRange = FaderRange::OfSet)
        : midi(midi), serial(serial), faderRange(faderRange) {}

    void SendTriggerOutput(const CTriggerSet &set, bool on) override;
    void SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) override;

private:
    CMidiOutManager &midi;
    CRS232Manager &serial;
    const FaderRange faderRange;
};
