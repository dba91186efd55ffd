#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>

/// Tells a tick how much time has passed, in whole milliseconds. The fraction that is left over goes into the next
/// answer, so their sum is the true time. Runs on when the computer's time is set.
class CTickClock {
public:
    using Clock = std::chrono::steady_clock;

    /// Unlike the usual one, it runs on while the computer sleeps.
    static Clock::time_point NowWithSleep() {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return Clock::time_point(std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
    }
    explicit CTickClock(Clock::time_point (*now)() = Clock::now) : now(now) {}

    void Start() { taken = now(); }

    /// What TakeMs would return.
    int PendingMs() const {
        using namespace std::chrono;
        constexpr milliseconds kMost = hours(24 * 7);  // a tablet may sleep for months; the rest comes next
        return int(std::min(floor<milliseconds>(now() - taken), kMost).count());
    }
    /// Since the last call, or the start.
    int TakeMs() {
        const int ms = PendingMs();
        taken += std::chrono::milliseconds(ms);
        return ms;
    }

private:
    Clock::time_point (*now)();
    Clock::time_point taken = now();
};
