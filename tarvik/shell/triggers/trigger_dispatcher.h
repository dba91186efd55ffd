#pragma once

#include "common/triggers/trigger_event.h"

class CDeskWindows;
class CMainActions;
class CTriggerSet;
enum class Command;

/// The one road of every trigger event: windows, controls, then the commands of the settings. Nobody uses an event up.
class CTriggerDispatcher {
public:
    CTriggerDispatcher(CDeskWindows &windows, CMainActions &actions);

    void Fire(const TriggerEvent &event);

private:
    void FireSwitch(Command command, CTriggerSet &set, bool isOn, const TriggerEvent &event);

    CDeskWindows &windows;
    CMainActions &actions;
};
