/*
 * Hands the time since the last tick to a callback from a repeating timer, or earlier through
 * Breathe.
 */
#include "common/base/tick_timer.h"

#include <QScopedValueRollback>

CTickTimer::CTickTimer(std::function<void(int)> tick, const CTickClock &clock) : tick(std::move(tick)), clock(clock) {
    timer.setTimerType(Qt::PreciseTimer);
    timer.setInterval(kTickMs);
    timer.callOnTimeout([this] { Tick(); });
}

void CTickTimer::Start() {
    clock.Start();
    timer.start();
}

void CTickTimer::Breathe() {
    if (IsRunning() && clock.PendingMs() >= kTickMs) {
        Tick();
    }
}

void CTickTimer::Tick() {
    // A call from within the tick returns before TakeMs, so its time goes into the next tick.
    if (isTicking) {
        return;
    }
    const QScopedValueRollback<bool> ticking(isTicking, true);
    tick(clock.TakeMs());
}
