#pragma once

#include <chrono>

/// Tells a tick how much time has passed, in whole milliseconds. The fraction that is left over goes into the next
/// answer, so their sum is the true time. Runs on when the computer's time is set.
class CTickClock {
public:
    using Clock = std::chrono::steady_clock;

    void Start(Clock::time_point now = Clock::now()) { taken = now; }

    /// What TakeMs would return.
    int PendingMs(Clock::time_point now = Clock::now()) const {
        return int(std::chrono::floor<std::chrono::milliseconds>(now - taken).count());
    }
    /// Since the last call, or the start.
    int TakeMs(Clock::time_point now = Clock::now()) {
        const int ms = PendingMs(now);
        taken += std::chrono::milliseconds(ms);
        return ms;
    }

private:
    Clock::time_point taken = Clock::now();
};
