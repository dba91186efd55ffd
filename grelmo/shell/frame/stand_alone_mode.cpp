/*
 * Switches the main window between live work and stand-alone programming. A flag records which
 * mode is on, the dock is started or shut down with it, and the layout is swapped by file. Closing
 * a project shuts the dock down but leaves the flag alone, so the next project to load starts the
 * dock again.
 */
#include "grelmo/shell/frame/stand_alone_mode.h"

#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/windows/standalone/scroll_sa_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"

CStandAloneMode::CStandAloneMode(Grelmo &main, CDockTimeLineWnd &timeLines)
    : QObject(&timeLines), mapper(main), dock(new CScrollSaWnd(main.devices, *main.dmxThread, timeLines, &main)) {
    dock->host.breathe = [this] { mapper.ticker.Breathe(); };
    dock->closeWanted = [this] { CloseStandAlone(); };
    mapper.layouts.SetStandAloneDock(*dock);
    mapper.Windows().Add(*this);
    mapper.commands.Offer(Command::StandAlone, [this] { OnStandAlone(); });
}

void CStandAloneMode::OnStandAlone() {
    if (isOpen || mapper.IsBusy() || mapper.IsEditorOpen()) {
        return;
    }
    isOpen = true;
    dock->Start();
    SwitchLayout(CLayoutStore::kStandAloneLayout);
}

void CStandAloneMode::CloseStandAlone() {
    // The flag falls before anything else happens, so a second request to close, or one while the
    // mode is off, does nothing.
    if (std::exchange(isOpen, false)) {
        dock->Shutdown();
        SwitchLayout(CLayoutStore::kLiveLayout);
        mapper.setFocus();
    }
}

void CStandAloneMode::SwitchLayout(const char *file) {
    mapper.layouts.SaveLayout();
    mapper.layouts.LoadLayout(file);
}

void CStandAloneMode::ProjectClosing() {
    dock->Shutdown();
    dock->host.offline.Forget();
    dock->session.ownShows.Forget();
}

void CStandAloneMode::ProjectLoaded(bool) {
    if (isOpen) {
        dock->Start();
    }
}
