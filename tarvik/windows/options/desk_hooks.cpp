/*
 * Hands requests of the option pages on to the main window, which is looked up again at each call.
 */
#include "tarvik/windows/options/desk_hooks.h"

#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

void AnnounceOptions() {
    GetMainWnd().Windows().ForEach(&CDeskWindow::OptionsChanged);
}

bool EditCommandTrigger(CTriggerSet &triggers, QWidget *parent) {
    return GetMainWnd().Triggers().EditTrigger(triggers, parent);
}
