/*
 * Sets up all joins in the constructor; from then on they run by callbacks and signals, so the
 * desk and the window's pane have to outlive this object.
 */
#include "tarvik/shell/links/time_line_link.h"

#include "common/widgets/modal_boxes.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/timeline/time_line_wnd.h"

CTimeLineLink::CTimeLineLink(Tarvik &desk, CTimeLineWnd &window) : QObject(&window), timeCode(desk.midiOut) {
    CTimeLinePane &pane = window.Pane();
    const CTransport &transport = pane.parts.transport;
    // Settings and transport are held by reference, so a changed option counts from the next call.
    // Without a position, when sending is off or the transport stands still, only the rate is
    // given.
    timeCode.Start([&settings = desk.options.midiTimeCode, &transport] {
        const bool sends = settings.out && transport.IsRunning();
        return CTimeCodeSender::Source{settings.rate, sends ? std::optional(transport.PositionNow()) : std::nullopt};
    });
    connect(&transport, &CTransport::stateChanged, this,
            [&desk, &pane] { desk.remote.SendTimeLineState(pane.outside.RemoteState()); });
    connect(&window, &CTimeLineWnd::importWanted, this,
            [&desk](const QString &path, bool append) { desk.imports.ImportTimeLines(path, append); });
    SetModalHooks([&pane] { pane.parts.media.SuspendVideoOnTop(); }, [&pane] { pane.parts.media.ResumeVideoOnTop(); });
}

// The hooks refer to the pane and would otherwise be called after it is gone.
CTimeLineLink::~CTimeLineLink() {
    SetModalHooks({}, {});
}
