/*
 * Works out a position from a base and the scaled time since the start, so nothing has to tick.
 */
#include "common/media/players/media_clock.h"

void CMediaClock::Start(double positionMs, int speedPercent, Time now) {
    base = positionMs;
    speed = speedPercent;
    started = now;
    running = true;
}

void CMediaClock::Halt(double positionMs) {
    base = positionMs;
    running = false;
}

double CMediaClock::Position(Time now) const {
    if (!running) {
        return base;
    }
    return base + std::chrono::duration<double, std::milli>(now - started).count() * speed / 100;
}

CMediaClock::Time CMediaClock::TimeOf(double positionMs) const {
    // Position turned round: at base 1000 and speed 200, position 3000 comes 1000 ms after the
    // start.
    const std::chrono::duration<double, std::milli> wait((positionMs - base) * 100 / speed);
    return started + std::chrono::duration_cast<Time::duration>(wait);
}
