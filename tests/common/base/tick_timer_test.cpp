/*
 * Lets a timer tick at least twenty times and compares the sum of its steps with the clock,
 * between the shortest and the longest time that can have passed.
 */
#include "common/base/tick_timer.h"

#include <gtest/gtest.h>

#include <thread>

using namespace std::chrono_literals;

TEST(TickTimer, TheTicksAddUpToTheTimeThatPassed) {
    using Clock = CTickClock::Clock;
    int ticks = 0, sumMs = 0;
    // The timer reads its clock somewhere between two of the test's readings.
    Clock::time_point before, after;
    CTickTimer timer([&](int elapsedMs) {
        sumMs += elapsedMs;
        ticks++;
        timer.Breathe();
    });
    const Clock::time_point earliest = Clock::now();
    timer.Start();
    const Clock::time_point latest = Clock::now();
    while (ticks < 20) {
        // Not whole milliseconds on purpose: dropping 0.6 ms at each of twenty ticks would lose
        // about 12 ms.
        std::this_thread::sleep_for(25600us);
        before = Clock::now();
        timer.Breathe();
        after = Clock::now();
    }
    EXPECT_GE(sumMs, (before - latest) / 1ms);
    EXPECT_LE(sumMs, (after - earliest) / 1ms);
}
