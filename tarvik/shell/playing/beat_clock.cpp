/*
 * Passes each beat to the pages of the show and flashes a light for it. Beats arrive from the
 * detector, from Tick, which counts out a tempo, or from the user. The settings in
 * GetOptions()->beat decide which source runs; after a change of mode ApplyBpmMode starts or
 * suspends the detector, and after a change of tempo ApplyBpm takes over the new period. Meter,
 * light and tempo box exist in the tool bar and again in the beat window, and Shown picks the set
 * that is written to. Start has to come first, because it creates the tool bar's set.
 */
#include "tarvik/shell/playing/beat_clock.h"

#include <QSignalBlocker>
#include <QToolBar>
#include <QToolButton>

#include "common/media/beat_detector.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/program/window_places.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"

namespace {

/// How long beats are counted before the tempo box shows how many a minute they are.
constexpr int kCountingMs = 2000;
constexpr double kMinuteMs = 60000;

// In both of these modes the detector stays suspended, and the tempo box takes input instead of
// showing a count.
bool IsByHand() {
    const int mode = GetOptions()->beat.mode;
    return mode == CAppSettings::ManualBeats || mode == CAppSettings::PressedBeats;
}

}  // namespace

CBeatClock::CBeatClock(CBeatDetector &beatDetector, CMainActions &mainActions, QWidget &mainWindow)
    : detector(beatDetector), actions(mainActions), window(mainWindow) {}

void CBeatClock::Start() {
    const auto &beat = GetOptions()->beat;
    detector.SetGain(beat.gain);
    // The setting is a whole percentage, the detector wants a fraction: 45 becomes 0.45.
    detector.SetThreshold(beat.threshold / 100.0);
    connect(&detector, &CBeatDetector::newBeat, this, &CBeatClock::OnNewBeat);
    connect(&detector, &CBeatDetector::refresh, this, &CBeatClock::ShowLevel);
    // The controls must exist before the next two calls, which write to them.
    AddToToolBar();
    ApplyBpm(false);
    ApplyBpmMode();
}

void CBeatClock::RestoreWindow() {
    if (GetOptions()->beat.levelDisplay) {
        OnBPMWnd();
    }
}

// --- Where it shows

void CBeatClock::AddToToolBar() {
    QToolBar &bar = actions.ToolBar();
    toolBar = {new CSoundLevelCtrl(CSoundLevelCtrl::ToolBar, &bar), new CBeatViewerCtrl(&bar),
               new CBeatFrequencyCtrl(&bar)};
    connect(toolBar.meter, &CSoundLevelCtrl::thresholdChanged, this, &CBeatClock::OnThresholdChanged);
    connect(toolBar.tempo, QOverload<int>::of(&QSpinBox::valueChanged), this, &CBeatClock::OnTempoTyped);
    // The actions are kept because a widget in a tool bar is shown and hidden through its action,
    // not directly.
    toolBarActions = {bar.addWidget(toolBar.meter), bar.addWidget(toolBar.light), bar.addWidget(toolBar.tempo)};
    // makeWindow has to be set before Start, or the tool bar gets no button for the window.
    if (makeWindow) {
        auto *opener = new QToolButton(&bar);
        opener->setDefaultAction(&actions[Command::BeatWindow]);  // which stays in the menu
        opener->setFocusPolicy(Qt::NoFocus);
        UseToolButtonStyle(opener);
        toolBarActions.append(bar.addWidget(opener));
    }
}

const BeatControls &CBeatClock::Shown() const {
    // levelDisplay comes from the settings and can be true before the window is made, so the
    // pointer is tested too. Until then the tool bar's controls are used.
    return GetOptions()->beat.levelDisplay && beatWindow ? beatWindow->controls : toolBar;
}

// Null if makeWindow is not set, so callers test the result before they use beatWindow.
CBeatWindow *CBeatClock::Window() {
    if (!beatWindow && makeWindow) {
        beatWindow = makeWindow(&window);
        connect(beatWindow, &CBeatWindow::closed, this, &CBeatClock::CloseBPMWnd);
        beatWindow->Refresh();
    }
    return beatWindow;
}

void CBeatClock::OnBPMWnd() {
    if (!Window()) {
        return;
    }
    // Set before ShowControls, which then fills the window's controls and hides those of the tool
    // bar.
    GetOptions()->beat.levelDisplay = true;
    CWindowPlaces::Restore(*beatWindow, GetOptions()->dialogRects[COptionsStore::BpmDialog]);
    beatWindow->show();
    beatWindow->raise();
    beatWindow->Refresh();
    ShowControls();
}

void CBeatClock::RefreshWindow() {
    if (beatWindow) {
        beatWindow->Refresh();
    }
}

void CBeatClock::StorePlace() const {
    if (beatWindow && GetOptions()->beat.levelDisplay) {
        GetOptions()->dialogRects[COptionsStore::BpmDialog] = CWindowPlaces::PlaceOf(*beatWindow);
    }
}

void CBeatClock::CloseBPMWnd() {
    // Must come before the flag is cleared: StorePlace keeps the place only while levelDisplay is
    // true.
    StorePlace();
    GetOptions()->beat.levelDisplay = false;
    ShowControls();
}

void CBeatClock::ShowControls() {
    const auto &beat = GetOptions()->beat;
    const bool hasThreshold = beat.mode == CAppSettings::ThresholdBeats;
    // Without a threshold the meter gets a neutral 0.5, and false as the second argument.
    Shown().meter->SetThreshold(hasThreshold ? detector.GetThreshold() : 0.5, hasThreshold);
    ShowLevel(0);
    ShowTempo();
    toolBar.tempo->setEnabled(IsByHand());
    for (QAction *action : toolBarActions) {
        action->setVisible(beat.enabled && !beat.levelDisplay);
    }
    actions[Command::BeatOnOff].setChecked(beat.enabled);
}

void CBeatClock::ShowLevel(qreal level) {
    Shown().meter->SetLevel(level);
}

/// The one that runs. What the music does is counted, and shown from time to time.
void CBeatClock::ShowTempo() {
    if (IsByHand()) {
        // Without the blocker, writing to the tool bar's box would call OnTempoTyped, which would
        // turn pressed beats into a running tempo.
        const QSignalBlocker nobodyTypes(Shown().tempo);
        // A period of 500 ms shows as 120 beats a minute.
        Shown().tempo->SetFrequency(qRound(kMinuteMs / periodMs));
    }
}

// --- Settings

void CBeatClock::OnBpm() {
    auto &beat = GetOptions()->beat;
    beat.enabled = !beat.enabled;
    ApplyBpmMode();
    RefreshWindow();
    GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->beatTriggers.onOff, beat.enabled);
}

void CBeatClock::ApplyBpmMode() {
    const auto &beat = GetOptions()->beat;
    if (beat.enabled) {
        detector.SetThresholdMode(beat.mode == CAppSettings::ThresholdBeats);
    }
    // The detector listens only while the clock is on and the music gives the beat. The threshold
    // mode is set before it starts.
    if (beat.enabled && !IsByHand()) {
        detector.Start();
    } else {
        detector.Suspend();
    }
    // Both counters start afresh, so beats and time of the former mode don't enter the next count,
    // and a manual tempo begins with a whole period.
    beatCount = 0;
    elapsedMs = 0;
    ShowControls();
}

void CBeatClock::ApplyBpm(bool moveSlider) {
    const int bpm = GetOptions()->beat.bpm;
    // A tempo of 0 or less leaves the former period as it is.
    if (bpm > 0) {
        const double formerMs = std::exchange(periodMs, GetOptions()->BeatPeriod());
        // At 250 ms of a 500 ms beat, a change to 1000 ms makes elapsedMs 250 * 1000 / 500 = 500,
        // again half a beat. In the other modes elapsedMs measures the counting time and must not
        // be scaled.
        if (IsByHand()) {
            elapsedMs *= periodMs / formerMs;  // the beat that has begun ends in the new tempo
        }
    }
    ShowTempo();
    if (moveSlider && beatWindow) {
        beatWindow->MoveTempoSlider(bpm);
    }
}

void CBeatClock::OnTempoTyped(int bpm) {
    if (!IsByHand()) {
        return;  // it shows what the music does
    }
    // Typing a tempo while beats are pressed by hand lets the tempo run. The detector is suspended
    // in both modes, so ApplyBpmMode isn't needed.
    GetOptions()->beat.mode = CAppSettings::ManualBeats;
    GetOptions()->beat.bpm = bpm;
    ApplyBpm(true);
}

void CBeatClock::OnThresholdChanged(qreal level) {
    detector.SetThreshold(level);
    // Cut to a whole percentage: 0.456 is stored as 45, and the next start sets 0.45.
    GetOptions()->beat.threshold = int(level * 100);
}

void CBeatClock::OnGainChanged(int gain) {
    detector.SetGain(gain);
    GetOptions()->beat.gain = gain;
}

// --- Beats

void CBeatClock::Tick(int tickMs) {
    const auto &beat = GetOptions()->beat;
    if (!beat.enabled || beat.mode == CAppSettings::PressedBeats) {
        return;
    }
    elapsedMs += tickMs;
    if (beat.mode == CAppSettings::ManualBeats) {
        // A late tick makes up for the beats it missed: with a period of 500 ms, 1100 ms give two
        // beats and leave 100 ms for the next. The period must stay above 0, or the loop would not
        // end.
        for (; elapsedMs >= periodMs; elapsedMs -= periodMs) {
            OnNewBeat();
        }
    } else if (elapsedMs >= kCountingMs) {
        // The box gets the time that really passed, for example 2010 ms with 4 beats. The 10 ms
        // beyond the counting time stay in elapsedMs.
        Shown().tempo->SetBeatPeriod(int(elapsedMs), beatCount);
        elapsedMs -= kCountingMs;
        beatCount = 0;
    }
}

void CBeatClock::OnNewBeat() {
    for (const auto &page : GetShow()->Content().pages) {
        page->OnBeat();
    }
    // Read only when detected beats are counted; Tick sets it back after each count.
    beatCount++;
    Shown().light->Flash();
}

void CBeatClock::Tap() {
    // The window works out the taps, so it is made here, still hidden, if it doesn't exist yet.
    // Without makeWindow a tap does nothing.
    if (Window()) {
        beatWindow->OnManualBeat();
    }
}

void CBeatClock::PressBeat() {
    if (Window()) {
        beatWindow->OnPressBeat();
    } else {
        // With no window to take it, the press goes to the pages as a beat at once.
        OnNewBeat();
    }
}
