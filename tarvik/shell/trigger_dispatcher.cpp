/*
 * Keeps the windows and actions it is given; Fire ignores its event.
 */
#include "tarvik/shell/trigger_dispatcher.h"

CTriggerDispatcher::CTriggerDispatcher(CDeskWindows &deskWindows, CMainActions &mainActions)
    : windows(deskWindows), actions(mainActions) {}
void CTriggerDispatcher::Fire(const TriggerEvent &) {}
