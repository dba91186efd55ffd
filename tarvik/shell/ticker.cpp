/*
 * Carries one tick through the desk. A timer call passes OnTimer's check of the desk state, then
 * Tick either lets time pass through Advance or, in identify mode, shows levels that a dialog
 * wrote. Both ways leave the result in the show's output levels, which go to the DMX thread first
 * and then to the listener for changed universes. The optional steps run around this in a fixed
 * order, so changes made by the inputs step still reach the release actions of the same tick.
 */
#include "tarvik/shell/ticker.h"

#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fixtures_window.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/time_line_window.h"

namespace {

// An empty step is skipped, because calling an empty std::function throws.
template <class... Arguments>
void Run(const std::function<void(Arguments...)> &step, Arguments... arguments) {
    if (step) {
        step(arguments...);
    }
}

}  // namespace

CTicker::CTicker(CDeskWindows &deskWindows) : windows(deskWindows) {}

void CTicker::Start(CDmxThread &dmxThread) {
    thread = &dmxThread;
    timer.Start();
}

void CTicker::OnTimer(int elapsedMs) {
    const DeskState &state = GetDesk().state;
    // Tick itself doesn't look at these flags, so a direct caller gets its tick even while the
    // desk is busy.
    if (state.started && !state.busy) {
        Tick(elapsedMs);
    }
}

void CTicker::Tick(int elapsedMs) {
    CShow &show = *GetShow();
    DeskState &state = GetDesk().state;
    // Playback, beats and the time line stand still while identifying; of the windows, these two
    // alone get the tick, and either may be null.
    if (state.identify) {
        show.layers.outputLevels = show.layers.sceneLevels;  // a dialog writes there what it wants to see
        for (CDeskWindow *window : {static_cast<CDeskWindow *>(windows.fixtures), windows.monitor}) {
            if (window) {
                window->TimerTick(elapsedMs);
            }
        }
    } else {
        Advance(elapsedMs);
    }
    HandOver();
    ReportOutput();
    Run(steps.inputs);
    if (state.levelsChanged || state.playingChanged) {
        Run(steps.releaseActions);
        state.levelsChanged = state.playingChanged = false;
    }
    Run(steps.links, elapsedMs);
}

void CTicker::Advance(int elapsedMs) {
    CShow &show = *GetShow();
    Run(steps.beats, elapsedMs);
    // With incoming MIDI time code the time line is moved by CTriggerSources::OnTimeCode instead;
    // advancing it here too would count the time twice.
    if (windows.timeLine && !GetOptions()->midiTimeCode.in) {
        windows.timeLine->AdvanceTime(elapsedMs, false);
    }
    const TickResult result = show.playback.Tick(elapsedMs);
    windows.ForEach(&CDeskWindow::TimerTick, elapsedMs);
    show.output.ComputeOutput();

    if (result.scenesEnded || result.playbackStopped || result.editStepChanged) {
        GetDesk().state.playingChanged = true;
        windows.ForEach(&CDeskWindow::PlaybackChanged, result);
    }
    if (result.playbackStopped && show.live.paused) {
        GetMainWnd().Live().SetPause(false);
    }
}

void CTicker::HandOver() {
    // Null until Start was called; ticks before that run without a hand-over.
    if (thread) {
        thread->HandOver(GetShow()->layers.outputLevels, GetShow()->Content().universeUsed, *GetOptions(),
                         GetDesk().state.editMode);
    }
}

void CTicker::ReportOutput() {
    if (!steps.outputChanged) {
        // Forgetting the levels makes the sizes differ for the next listener. With 4 universes, 0
        // != 4 sets isFirst, and all 4 are reported once, changed or not.
        reported.clear();
        return;
    }
    const Layer &output = GetShow()->layers.outputLevels;
    const bool isFirst = reported.size() != output.size();
    reported.resize(output.size());
    for (size_t universe = 0; universe < output.size(); ++universe) {
        if (isFirst || reported[universe] != output[universe]) {
            reported[universe] = output[universe];
            steps.outputChanged(int(universe), output[universe]);
        }
    }
}
