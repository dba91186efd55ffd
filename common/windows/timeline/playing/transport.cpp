#include "common/windows/timeline/playing/transport.h"

#include <QScopedValueRollback>
#include <algorithm>
#include <utility>

#include "common/widgets/ruler/time_scale.h"
#include "common/windows/timeline/editing/line_editor.h"
#include "common/windows/timeline/playing/time_line_media.h"

namespace {

constexpr int kPauseAheadMs = 39;  // a pause comes before the tick that would pass its marker
constexpr int kPastMarkerMs = 80;  // where playing goes on after it
/// Time code that differs by more has jumped, and one that stays away as long has stopped.
constexpr int kTimeCodeGapMs = 200;
constexpr int kLongestGuessMs = 100;

}  // namespace

CTransport::CTransport(CTimeScaleCtrl &scale, CLineEditor &editor, CTimeLineMedia &media, TimeLineHost &host,
                       TimeLineBlocks &blocks)
    : scale(scale), editor(editor), media(media), host(host), blocks(blocks) {
    timeCodeSilence.setSingleShot(true);
    connect(&timeCodeSilence, &QTimer::timeout, &media, &CTimeLineMedia::Pause);
    connect(&scale, &CTimeScaleCtrl::selChanged, this, &CTransport::OnMarkerSelected);
    connect(&scale, &CTimeScaleCtrl::posLock, this, [this] { OnCursorHeld(true); });
    connect(&scale, &CTimeScaleCtrl::posUnlock, this, [this] { OnCursorHeld(false); });
    connect(&scale, &CTimeScaleCtrl::posChanged, this, &CTransport::OnCursorMoved);
    connect(&editor, &CLineEditor::committed, this, &CTransport::FindEnd);
    connect(&editor, &CLineEditor::replaced, this, [this] {
        if (paused && !hasStarted) {  // a block that is back has its light at once
            PlayBlocks(lastStep, false);
        }
    });
    connect(&editor, &CLineEditor::blockGoing, this, [this](CTimeBlock &block) {
        if (block.playing) {
            const QScopedValueRollback<bool> stepping(isStepping, true);
            this->blocks.Stop(this->editor.Lines(), block);
        }
    });
}

int CTransport::PositionNow() const {
    const bool moves = IsRunning() && sinceStep.isValid();
    return position + (moves ? int(std::min<qint64>(sinceStep.elapsed(), kLongestGuessMs)) : 0);
}

// --- Starting, stopping and pausing

void CTransport::GoOn() {
    Start(editor.options.playFrom ? scale.Pos() : 0);
}

bool CTransport::StandsStill() const {
    const CTimeMarker *const due = DueMarker();
    return paused && !host.FollowsTimeCode() && !(due && due->time == 0);
}

void CTransport::GoOnPaused() {
    Start(scale.Pos());
    if (PauseMarkerAhead(position - kPauseAheadMs)) {  // "Next" stops exactly there, with the light behind it
        PauseAtMarker(true);
    } else {
        Pause(true);
    }
    isRestart = true;
}

void CTransport::StartPlaying() {
    if (!playing && host.Allow(TimeLineRight::Play)) {
        GoOn();
    }
}

void CTransport::Start(int from) {
    if (playing) {
        return;
    }
    FindEnd();
    if (endTime <= 0) {
        return;
    }
    playing = true;
    Place(from);
    hasStarted = true;
    media.Hold(from);
    host.SendTriggerOutput(TimeLineCommand::Play, true);
    Announce();
}

void CTransport::FindEnd() {
    endTime = (editor.options.playLength ? editor.ContentEnd() : scale.View().Length()) - kTimeStepMs;
}

void CTransport::StopPlaying() {
    if (!playing) {
        return;
    }
    playing = paused = recording = cursorHeld = false;
    timeCodeSilence.stop();
    media.Stop();
    ForEachBlock(editor.Lines(), [](CTimeBlock &block) { block.Reset(); });
    if (!editor.options.keepPlaying) {
        host.ReleaseScenes();
    }
    host.SendTriggerOutput(TimeLineCommand::Stop, true);
    host.SendTriggerOutput(TimeLineCommand::Play, false);
    Announce();
}

void CTransport::SetPaused(bool on) {
    if (playing && on != paused && host.Allow(TimeLineRight::Play)) {
        Pause(on);
    }
}

void CTransport::Pause(bool on) {
    if (!playing || on == paused) {
        return;
    }
    const CTimeMarker *const due = DueMarker();
    hasPassedMarker |= due && due != scale.Markers().Current();
    paused = on;
    sinceStep.invalidate();
    media.Pause();  // the next step starts them again
    host.SendTriggerOutput(TimeLineCommand::Play, !on);
    Announce();
}

void CTransport::PauseAtMarker(bool on) {
    position += kPastMarkerMs;
    Pause(on);
}

void CTransport::Record() {
    if (!host.Allow(TimeLineRight::Edit)) {
        return;
    }
    if (playing) {
        return StopPlaying();
    }
    StartPlaying();
    recording = playing;
    emit stateChanged();
}

void CTransport::Announce() {
    scale.SetMarkersMovable(IsEditable());
    host.MarkPlayed();
    emit stateChanged();
}

// --- Time passes

void CTransport::AdvanceTime(int ms, bool isTimeCode) {
    if (paused && hasStarted && !isTimeCode) {
        hasStarted = false;
        PlayBlocks(position, true);
        markersDone = position + 1;  // a pause marker that lies there, or before which it waits, has had its turn
    }
    if (isTimeCode && isRestart && ms < endTime && !host.IsLocked(TimeLineRight::Play)) {
        Pause(false);  // that of the file: time code says itself where to go on
    }
    if (!IsRunning()) {
        return;
    }
    if (isTimeCode) {
        FollowTimeCode(ms);
    } else if (ms < endTime - position) {
        StepTo(position + ms);
    } else {
        ReachEnd();
    }
}

void CTransport::FollowTimeCode(int ms) {
    if (ms >= endTime) {
        return;
    }
    timeCodeSilence.start(kTimeCodeGapMs);
    if (std::abs(ms - position) > kTimeCodeGapMs) {
        Seek(ms);
    } else if (ms > position) {  // a frame that comes twice doesn't start a block twice
        StepTo(ms);
    }
}

void CTransport::ReachEnd() {
    const int last = endTime - 1;
    if (position <= last + kPastMarkerMs && (HasBlockToEnter(last) || PauseMarkerAhead(last))) {
        return StepTo(last);  // a late tick: they have their turn, and the next tick finds the end again
    }
    if (!editor.options.loop || endTime <= 0) {
        scale.SetPos(0, false);
        scale.ShowTime(0);
        return StopPlaying();
    }
    // A scene that has run out by itself starts again, though its block was never left.
    ForEachBlock(editor.Lines(), [](CTimeBlock &block) { block.playing &= block.IsOutside(0); });
    media.Pause();
    Place(0);
    StepTo(0);
}

void CTransport::StepTo(int ms) {
    sinceStep.start();
    if (std::exchange(hasStarted, false) && position > 0) {
        PlayBlocks(position - 1, true);  // what is under way there doesn't begin anew
    }
    const CTimeMarker *const marker = PauseMarkerAhead(ms);
    const CTimeMarker *const passed = scale.Markers().After(position);
    hasPassedMarker |= passed && passed != scale.Markers().Current() && passed->time <= (marker ? marker->time : ms);
    if (!marker) {
        position = ms;
        markersDone = std::max(markersDone, ms);
        scale.FollowPos(ms);
        PlayBlocks(ms, false);
        if (IsRunning()) {
            media.Play(ms);
        }
        return;
    }
    // The light stands as it is just before the marker, however the ticks fell. The cursor stays there too, so that
    // "Go" finds this marker.
    const int before = marker->time - 1;
    const bool entersBlock = HasBlockToEnter(before);
    position = std::min(ms, marker->time);
    scale.FollowPos(std::max(before, 0));
    if (before >= 0) {  // else the light of the last pass stays
        PlayBlocks(before, false);
    }
    if (!entersBlock) {  // else the next step pauses, after it has ended blocks that are over already
        markersDone = before + 1;
        PauseAtMarker(true);
    }
}

void CTransport::Seek(int ms) {
    Place(ms);
    PlayBlocks(ms, true);
    media.Hold(ms);
}

/// What lies exactly there is still to come.
void CTransport::Place(int ms) {
    hasStarted = isRestart = false;
    position = ms;
    markersDone = ms - 1;
    blocksDone = ms - 1;
    sinceStep.invalidate();
    scale.SetPos(ms, false);
    if (!cursorHeld) {
        scale.ShowTime(ms);
    }
}

void CTransport::PlayBlocks(int ms, bool isSeek) {
    const PlayStep step{isSeek ? lastStep : blocksDone, ms, scale.View().Length(), isSeek,
                        std::exchange(isRestart, false)};
    lastStep = ms;
    blocksDone = std::max(blocksDone, ms);
    const QScopedValueRollback<bool> stepping(isStepping, true);
    blocks.Play(editor.Lines(), step);
}

bool CTransport::HasBlockToEnter(int upTo) const {
    const PlayStep step{blocksDone, upTo};
    const auto enters = [&step](const auto &block) { return step.Enters(*block); };
    return std::any_of(editor.Lines().begin(), editor.Lines().end(), [&enters](const auto &line) {
        return line->kind == kSceneTrack && std::any_of(line->blocks.begin(), line->blocks.end(), enters);
    });
}

/// The pause marker at which it waits, with the cursor just before it: its cue is still to come. Null where time code
/// decides what comes.
const CTimeMarker *CTransport::DueMarker() const {
    if (!paused || host.FollowsTimeCode()) {
        return nullptr;
    }
    const auto &markers = scale.Markers().markers;
    const auto due = std::find_if(markers.begin(), markers.end(), [this](const auto &marker) {
        return marker->pause && marker->time == markersDone && scale.Pos() == std::max(marker->time - 1, 0);
    });
    return due != markers.end() ? due->get() : nullptr;
}

/// Whether something begins there, or one look ends while others go on, at the latest where playing goes on after a
/// pause. Music may end a bit later.
bool CTransport::HasCue(int from, int to) const {
    bool begins = false, ends = false, goesOn = false;
    ForEachBlock(editor.Lines(), [&](const CTimeBlock &block) {
        const bool isLit = !block.AsMedia() && block.IsActiveAt(from - 1);
        const bool staysLit = isLit && block.IsActiveAt(from + kPastMarkerMs);
        begins |= block.start >= from && block.start < to;
        ends |= isLit && !staysLit;
        goesOn |= staysLit;
    });
    return begins || (ends && goesOn);
}

/// The first one that a step to that time would meet.
const CTimeMarker *CTransport::PauseMarkerAhead(int ms) const {
    for (const auto &marker : scale.Markers().markers) {
        if (marker->pause && marker->time > markersDone && marker->time <= ms + kPauseAheadMs) {
            return marker.get();
        }
    }
    return nullptr;
}

// --- Jumps

void CTransport::SetPosition(int ms) {
    if (!host.Allow(TimeLineRight::Play)) {
        return;
    }
    if (playing) {
        Seek(ms);
        Pause(false);
    } else {
        scale.SetPos(ms, true);
        Start(ms);
    }
}

void CTransport::GoMarker() {
    const CTimeMarker *marker = scale.Markers().After(-1);
    // In a pause at the very beginning, the cursor can't stand before its marker.
    if (!(marker && marker->pause && paused && scale.Pos() == 0)) {
        marker = scale.MarkerAfterCursor();
    }
    if (marker) {
        GoToMarker(scale.Markers().IndexOf(marker));
    }
}

void CTransport::GoToMarker(int index) {
    if (!host.Allow(TimeLineRight::Play)) {
        return;
    }
    if (paused) {
        PauseAtMarker(false);
    }
    StartPlaying();
    {
        const QScopedValueRollback<bool> going(goingToMarker, true);
        scale.SelectMarkerAt(index);
    }
    host.SendTriggerOutput(TimeLineCommand::Go, true);
    emit stateChanged();
}

void CTransport::PrevMarker() {
    AfterStepToMarker(scale.PrevMarker(playing && hasPassedMarker), TimeLineCommand::Previous);
}

void CTransport::NextMarker() {
    const CTimeMarker *due = DueMarker();
    const CTimeMarker *const next = due ? scale.Markers().After(due->time) : nullptr;
    if (next && !HasCue(due->time, next->time)) {
        due = next;  // as behind a song
    }
    if (due) {
        scale.SelectMarkerAt(scale.Markers().IndexOf(due));
    }
    AfterStepToMarker(due || scale.NextMarker(playing && hasPassedMarker), TimeLineCommand::Next);
}

void CTransport::AfterStepToMarker(bool hasStepped, TimeLineCommand command) {
    if (hasStepped && playing) {
        const CTimeMarker &marker = *scale.Markers().Current();
        if (marker.pause != paused) {
            PauseAtMarker(marker.pause);
        }
        if (marker.pause) {
            scale.SetPos(marker.time, false);
        }
    }
    host.SendTriggerOutput(command, true);
}

/// A click only selects; a trigger, the list and the buttons also move there.
void CTransport::OnMarkerSelected(bool isSelected, bool byMouse) {
    hasPassedMarker = false;
    if (!playing || !isSelected || byMouse || host.FollowsTimeCode()) {
        return;
    }
    const CTimeMarker &marker = *scale.Markers().Current();
    const int target = marker.time + (marker.pause ? kPastMarkerMs : 0);
    if (!paused && marker.pause && !goingToMarker) {
        Pause(true);
        return Seek(target + kPastMarkerMs);
    }
    Seek(target);
    if (paused && !marker.pause) {
        PauseAtMarker(false);
    }
}

void CTransport::OnCursorHeld(bool isHeld) {
    cursorHeld = isHeld && playing;
    if (cursorHeld) {
        media.Pause();
    }
}

void CTransport::OnCursorMoved() {
    if (!playing) {
        media.Stand();
        host.MarkPlayed();
    } else if (IsRunning() || host.FollowsTimeCode()) {
        scale.SetPos(position, false);
    } else {
        Seek(scale.Pos());
    }
}
