#pragma once

#include <chrono>

/// The position of something that plays, in milliseconds, from a monotonic clock. A plain value: copies go on alike, so
/// threads can follow one time.
class CMediaClock {
public:
    using Time = std::chrono::steady_clock::time_point;
    static Time Now() { return std::chrono::steady_clock::now(); }

    /// Speed in percent of real time, above 0
    void Start(double positionMs, int speedPercent = 100, Time now = Now());
    void Halt(double positionMs);
    bool IsRunning() const { return running; }
    double Position(Time now = Now()) const;
    /// When a running clock reaches the position
    Time TimeOf(double positionMs) const;

private:
    Time started;
    double base = 0;
    int speed = 100;
    bool running = false;
};
