#pragma once

#include "tarvik/windows/trigger_event.h"

class CDeskWindows;
class CMainActions;

/// The one road of every trigger event: windows, controls, then the commands of the settings. Nobody uses an event up.
class CTriggerDispatcher {
public:
    CTriggerDispatcher(CDeskWindows &windows, CMainActions &actions);

    void Fire(const TriggerEvent &event);

private:
    CDeskWindows &windows;
    CMainActions &actions;
};
