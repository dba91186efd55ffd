/*
 * Declares the output side of the triggers, which holds a MIDI and a serial manager; both are
 * references and must outlive it.
 */
#pragma once

#include "tarvik/windows/main_wnd.h"

class CMidiOutManager;
class CRS232Manager;

class CTriggerOutput : public TriggerOutput {
public:
    CTriggerOutput(CMidiOutManager &midi, CRS232Manager &serial) : midi(midi), serial(serial) {}

    void SendTriggerOutput(const CTriggerSet &set, bool on) override;
    void SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) override;

private:
    CMidiOutManager &midi;
    CRS232Manager &serial;
};
