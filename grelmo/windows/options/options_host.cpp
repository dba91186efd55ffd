/*
 * Calls OptionsChanged on the windows that the main window keeps.
 */
#include "grelmo/windows/options/options_host.h"

#include "grelmo/windows/main_wnd.h"

void AnnounceOptions() {
    GetMainWnd().Windows().ForEach(&CMapperWindow::OptionsChanged);
}
