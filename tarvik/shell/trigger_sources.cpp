/*
 * Holds the dispatcher, the editing, the windows and the actions by reference, so all four must
 * outlive it. The two key handlers return false, which leaves the key to others. The remaining
 * methods have empty bodies: no event is queued or passed on.
 */
#include "tarvik/shell/trigger_sources.h"

CTriggerSources::CTriggerSources(CTriggerDispatcher &triggerDispatcher, CTriggerEditing &triggerEditing,
                                 CDeskWindows &deskWindows, CMainActions &mainActions)
    : dispatcher(triggerDispatcher), editing(triggerEditing), windows(deskWindows), actions(mainActions) {}
void CTriggerSources::Connect(CMidiInManager &) {}
void CTriggerSources::Connect(CRS232Manager &) {}
bool CTriggerSources::KeyPressed(const QKeyEvent &) {
    return {};
}
bool CTriggerSources::KeyReleased(const QKeyEvent &) {
    return {};
}
void CTriggerSources::PressNamedKey(const QString &) {}
void CTriggerSources::Process(const UniverseBank &) {}
void CTriggerSources::UniverseChanged(int) {}
void CTriggerSources::Buttons(const quint8[3], bool) {}
void CTriggerSources::Text(const QString &) {}
void CTriggerSources::DispatchKey(int, const QString &, bool) {}
void CTriggerSources::Fire(const TriggerEvent &) {}
