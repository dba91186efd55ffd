#include "sorvane/link/control/time_line_control.h"

namespace sorvane {

void CTimeLineControl::Press(Button button) {
    const bool needsPlaying = button == &SpTimeLine::pause || button == &SpTimeLine::stop;
    if (state.play ? button == &SpTimeLine::play : needsPlaying) {
        return;
    }
    SpTimeLine message = state;
    message.*button = !(message.*button);
    if (button == &SpTimeLine::play || button == &SpTimeLine::stop) {
        message.play = !message.stop;
        message.pause = false;
    }
    if (session.Queue(SpKind::TimeLine, SpTimeLineContent(message))) {
        Report(message);
    }
}

void CTimeLineControl::Report(const SpTimeLine &reported) {
    state.play = reported.play || reported.go;
    state.pause = reported.pause && !reported.go;
    emit changed();
}

}  // namespace sorvane
