#pragma once

#include <map>

#include "common/windows/shell/shell_faces.h"

class CMidiInManager;
class CMidiOutManager;
class CRS232Manager;

/// Sends what controls answer to the MIDI outputs and serial ports.
class CTriggerOutput : public TriggerOutput {
public:
    /// What a fader's way becomes: the range that its trigger set names, or all of 0 to 127. What came in is always
    /// sent back as it came.
    enum class FaderRange { OfSet, Whole };

    CTriggerOutput(CMidiInManager &midiIn, CMidiOutManager &midi, CRS232Manager &serial,
                   FaderRange faderRange = FaderRange::OfSet);

    void SendTriggerOutput(const CTriggerSet &set, bool on) override;
    void SendTriggerFlash(const CTriggerSet &set) override;
    void SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) override;

private:
    void SendLamp(const CTriggerSet &set, bool on);
    void SendControl(const CTriggerSet &set, int value);

    CMidiOutManager &midi;
    CRS232Manager &serial;
    const FaderRange faderRange;
    /// Where the hand has left a controller, by channel and number, until it was sent elsewhere. It would fight with
    /// the hand if it was told.
    std::map<std::pair<int, int>, int> known;
};
