/*
 * Turns a press into a message with the whole transport state and shows it once the session has
 * taken it. Later reports pass through the same Change, and TakeBack drops what the peer hasn't
 * borne out.
 */
#include "sorvane/link/control/time_line_control.h"

namespace sorvane {
namespace {

// Go ends up as playing without pause, so it leaves no state of its own.
void Change(SpTimeLine &state, const SpTimeLine &message) {
    state.play = message.play || message.go;
    state.pause = message.pause && !message.go;
}

}  // namespace

void CTimeLineControl::Press(Button button) {
    const bool needsPlaying = button == &SpTimeLine::pause || button == &SpTimeLine::stop;
    const SpTimeLine &state = view.shown;
    if (state.play ? button == &SpTimeLine::play : needsPlaying) {
        return;
    }
    SpTimeLine message = state;
    // Toggling makes a second press of pause resume.
    message.*button = !(message.*button);
    if (button == &SpTimeLine::play || button == &SpTimeLine::stop) {
        message.play = !message.stop;
        message.pause = false;
    }
    if (session.Queue(SpKind::TimeLine, SpTimeLineContent(message))) {
        Change(view.shown, message);
        emit changed();
    }
}

void CTimeLineControl::Report(const SpTimeLine &reported) {
    view.Report([&reported](SpTimeLine &state) { Change(state, reported); });
    emit changed();
}

void CTimeLineControl::TakeBack() {
    view.TakeBack();
    emit changed();
}

}  // namespace sorvane
