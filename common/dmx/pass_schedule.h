#pragma once

#include <chrono>
#include <optional>

/// When the DMX thread's passes begin. They keep their period, but move a little at a time until they run just behind
/// the hand-over of the program's tick: then each of its frames leaves once, and soon.
class CPassSchedule {
public:
    using Clock = std::chrono::steady_clock;

    CPassSchedule(Clock::duration period, Clock::time_point first) : period(period), due(first), latest(first) {}

    Clock::time_point Due() const { return due; }
    /// Until when the pass waits for a frame that is late. It doesn't wait while the program hands none over.
    Clock::time_point Latest() const { return latest; }

    /// After a pass; `handedOver` is when its frame came, nothing when it sent an old one again. Returns how many
    /// periods lie between that pass and the next: one that took too long doesn't shift the later ones.
    int Advance(Clock::time_point now, std::optional<Clock::time_point> handedOver);

private:
    const Clock::duration period;
    Clock::time_point due, latest;
};
