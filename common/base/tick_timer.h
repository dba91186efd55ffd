#pragma once

#include <QTimer>
#include <functional>

#include "common/base/tick_clock.h"

/// A program's heartbeat: calls its tick every 25 ms with the time that has passed. Goes on while dialogs are open.
class CTickTimer {
public:
    static constexpr int kTickMs = 25;

    explicit CTickTimer(std::function<void(int elapsedMs)> tick, const CTickClock &clock = CTickClock());

    void Start();
    void Stop() { timer.stop(); }
    bool IsRunning() const { return timer.isActive(); }
    /// For whoever works longer than a tick on the GUI thread: runs one if it is due, and if it isn't a tick that
    /// calls.
    void Breathe();

private:
    void Tick();

    const std::function<void(int elapsedMs)> tick;
    QTimer timer;
    CTickClock clock;
    bool isTicking = false;
};
