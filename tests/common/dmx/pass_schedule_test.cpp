/*
 * Simulates the engine's passes with made-up times, so nothing waits and each run is the same. A
 * pass happens when the next frame comes, but within the limits Due and Latest; Advance then gets
 * its time and that of the last frame taken, and sets the next limits.
 */
#include "common/dmx/pass_schedule.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using namespace std::chrono_literals;
using Time = CPassSchedule::Clock::time_point;

constexpr auto kPeriod = 25ms;

}  // namespace

TEST(PassSchedule, EveryFrameOfAnUnsteadyTickLeavesOnceAndSoon) {
    constexpr int kTicks = 2000, kSettling = 60;
    std::mt19937 random(1);
    for (auto phase = 0us; phase < kPeriod; phase += 500us) {
        std::vector<Time> frames;
        for (int i = 0; i < kTicks; ++i) {
            // Every 50th frame is 5 ms late. The gap before it is at least 28.5 ms, yet passes may
            // lie no more than 28 ms apart, so the schedule can't just follow the frames.
            const auto late = std::chrono::microseconds(i % 50 == 49 ? 5000 : random() % 1500);
            frames.push_back(Time() + phase + i * kPeriod + late);
        }
        CPassSchedule schedule(kPeriod, Time());
        Time last;
        for (auto next = frames.begin(); next != frames.end();) {
            const Time now = std::clamp(*next, schedule.Due(), schedule.Latest());
            const auto taken = std::upper_bound(next, frames.end(), now);
            if (next - frames.begin() > kSettling) {
                ASSERT_EQ(taken - next, 1) << "phase " << phase.count() << ", frame " << next - frames.begin();
                ASSERT_LT(now - *next, 5ms);
            }
            if (last != Time()) {
                ASSERT_LE(now - last, 28ms);
                ASSERT_GE(now - last, 21ms);
            }
            schedule.Advance(now, taken != next ? std::optional(taken[-1]) : std::nullopt);
            next = taken;
            last = now;
        }
    }
}

TEST(PassSchedule, KeepsItsPeriodWithoutFramesAndAfterALongPass) {
    CPassSchedule schedule(kPeriod, Time());
    EXPECT_EQ(schedule.Advance(Time() + 1ms, {}), 1);
    EXPECT_EQ(schedule.Latest(), Time() + 25ms);
    // The periods at 25, 50 and 75 ms have passed, which makes 3; the next is due at 100, not at
    // 105.
    EXPECT_EQ(schedule.Advance(Time() + 80ms, {}), 3);
    EXPECT_EQ(schedule.Due(), Time() + 100ms);
}
