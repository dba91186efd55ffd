/*
 * Turns a position on the time line into commands for one player. Play and Hold let Choose settle
 * the block, then let Open load its file, and place the player only once it is ready. State, clock
 * and pass keep what it was last told, so a step that finds it in place doesn't move it.
 */
#include "common/timeline/media_lane.h"

#include <cmath>

namespace {

/// No file begins, or begins again, so shortly before the end of its block.
constexpr int kLastStartMs = 2000;
/// Time code from another machine runs at its own pace. One step that is off is only a tick that was held up.
constexpr int kMostApartMs = 25;
constexpr int kMostStepsApart = 8;

// With stop 10000 and limit 9000 this is true from 7000 on; for a block without an end it is
// false.
bool IsNearEnd(const CTimeBlock &block, int ms, int limit) {
    return block.HasEnd() && std::min(block.stop, limit) - ms <= kLastStartMs;
}

struct FilePlace {
    int pass, ms;
};

// With start 2000 and length 4000, the time 12500 is pass 2 at 2500. While the length is unknown,
// all is pass 0.
FilePlace PlaceIn(const CMediaTimeBlock &block, int ms) {
    const int offset = ms - block.start, length = block.media.length;
    return length > 0 ? FilePlace{offset / length, offset % length} : FilePlace{0, offset};
}

}  // namespace

void CMediaLane::Play(const CTimeLine *line, int ms, int limit, CMediaClock::Time now) {
    Choose(line, ms, limit);
    if (!Open()) {
        return Prepare(line, ms);
    }
    const FilePlace place = PlaceIn(*block, ms);
    // Hold leaves pass as it was, so after a hold another pass doesn't mean a new round.
    const bool beginsAgain = state != State::Held && place.pass != pass;
    if (place.pass > 0 && (!block->media.loop || (beginsAgain && IsNearEnd(*block, ms, limit)))) {
        // Leaves pass alone, so later steps near the end still see a new round and stay silent.
        Silence();
    } else if (state != State::Running || beginsAgain || HasDrifted(place.ms, now)) {
        Pause();  // also wakes a player that has reached the end of its file
        player.SetPosition(place.ms);
        player.Play();
        clock.Start(place.ms, 100, now);
        state = State::Running;
        pass = place.pass;
        stepsApart = 0;
    }
    Prepare(line, ms);
}

bool CMediaLane::Hold(const CTimeLine *line, int ms, int limit) {
    Choose(line, ms, limit);
    if (!Open()) {
        Prepare(line, ms);
        return !block || state == State::Refused;
    }
    const FilePlace place = PlaceIn(*block, ms);
    if (place.pass > 0 && !block->media.loop) {
        Silence();
    } else if (state != State::Held || clock.IsRunning() || int(clock.Position()) != place.ms) {
        // Pause leaves the clock running, so the first Hold after it still sets the exact place.
        player.Pause();
        player.SetPosition(place.ms);
        clock.Halt(place.ms);
        state = State::Held;
    }
    return true;
}

void CMediaLane::Pause() {
    if (state == State::Running) {
        player.Pause();
        state = State::Held;
    }
}

void CMediaLane::Release() {
    Silence();
    block = nullptr;
    state = State::Opening;
}

void CMediaLane::Silence() {
    if (state == State::Held || state == State::Running) {
        player.Stop();
        state = State::Stopped;
    }
}

void CMediaLane::Choose(const CTimeLine *line, int ms, int limit) {
    // A chosen block stays until it is no longer active, even near its end, but a change of its
    // file lets go of it.
    if (block && line && block->IsActiveAt(ms, limit) && block->media.file == file) {
        return;
    }
    Release();
    if (!line) {
        return;
    }
    for (const auto &candidate : line->blocks) {
        if (candidate->IsActiveAt(ms, limit) && !IsNearEnd(*candidate, ms, limit)) {
            block = candidate->AsMedia();
            file = block->media.file;
            pass = PlaceIn(*block, ms).pass;
            return;
        }
    }
}

/// Whether the player has the block's file, and can start it.
bool CMediaLane::Open() {
    // Tried at each step until the file is open; a refusal leaves Opening and so is reported once.
    if (block && state == State::Opening && player.Prepare(file)) {
        state = player.Load(file) ? State::Stopped : State::Refused;
        if (state == State::Refused && failed) {
            failed(file);
        }
    }
    return state != State::Opening && state != State::Refused && player.IsReady();
}

bool CMediaLane::HasDrifted(int place, CMediaClock::Time now) {
    // Only steps that are off in a row count, and one good step starts again from 0; the eighth
    // leads to a new placing.
    stepsApart = std::abs(clock.Position(now) - place) > kMostApartMs ? stepsApart + 1 : 0;
    return stepsApart >= kMostStepsApart;
}

void CMediaLane::Prepare(const CTimeLine *line, int ms) {
    if (!line || (block && state == State::Opening)) {
        return;
    }
    const CTimeBlock *next = nullptr, *first = nullptr;  // after the last block the time line may loop
    for (const auto &candidate : line->blocks) {
        if (candidate.get() == block) {
            continue;
        }
        const bool isOver = candidate->HasEnd() && candidate->stop <= ms;
        // The earliest start wins in each group: the blocks not yet over, and those already over.
        const CTimeBlock *&best = isOver ? first : next;
        if (!best || candidate->start < best->start) {
            best = candidate.get();
        }
    }
    if (const CTimeBlock *coming = next ? next : first) {
        player.Prepare(coming->AsMedia()->media.file);
    }
}
