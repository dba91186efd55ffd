/*
 * Two players turn elapsed milliseconds into a place in a repeating sequence: one walks through
 * steps, the other through the samples of a curve. Both also tell how far they are towards the
 * next place, and values are blended by that.
 */
#include <gtest/gtest.h>

#include "common/effects/curve_player.h"
#include "common/effects/pan_tilt_player.h"

TEST(PanTiltPlayer, WalksRoundThePath) {
    CPanTiltPlayer player;
    player.SetSteps(3, 400);
    EXPECT_FALSE(player.Tick(25));
    player.Start(true);
    // Eight ticks of 25 ms are 200 of the 400 ms of a step, hence the blend of 500. Another 1000
    // ms complete the round of 1200.
    for (int i = 0; i < 8; ++i) {
        player.Tick(25);
    }
    EXPECT_EQ(player.Step(), 0);
    EXPECT_EQ(player.Blend(0, 1000), 500);
    for (int i = 0; i < 8 + 32; ++i) {
        player.Tick(25);
    }
    EXPECT_EQ(player.Step(), 0);
    EXPECT_EQ(player.Elapsed(), 0);
    player.SetStep(2, 100);
    EXPECT_EQ(player.Next(), 0);
    // Step 3 does not exist among three, so the player stays on 2.
    player.SetStep(3, 100);
    EXPECT_EQ(player.Step(), 2);
    player.SetSteps(2, 400);
    EXPECT_EQ(player.Step(), 0);
    player.SetSteps(2, 0);
    EXPECT_FALSE(player.Tick(25));
}

TEST(CurvePlayer, RunsThroughTheCycle) {
    CCurvePlayer player;
    player.SetCycle(10000, 100);
    const struct {
        int ms, sample, next;
        double fraction;
    } cases[] = {{25, 0, 2, 0.25}, {100, 2, 4, 0.25}, {9800, 198, 0, 0.25}, {75, 0, 2, 0}};
    // The times add up to 25, 125, 9925 and 10000 ms.
    for (const auto &c : cases) {
        player.Tick(c.ms);
        EXPECT_EQ(player.Sample(), c.sample);
        EXPECT_EQ(player.Next(), c.next);
        EXPECT_NEAR(player.Fraction(), c.fraction, 1e-6);
    }
    player.SetPosition(50, 50);
    EXPECT_EQ(player.Cursor(), 51);
    EXPECT_EQ(player.Offset(), 50);
    player.SetCycle(20000, 200);
    EXPECT_EQ(player.Sample(), 51);
}

TEST(CurvePlayer, BlendsBothBytes) {
    CCurvePlayer player;
    player.SetCycle(20000, 200);
    player.SetPosition(0, 50);
    // Halfway between 0x1000 and 0x2001, rounded down; the second array holds the low bytes.
    EXPECT_EQ(player.Level(QByteArray("\x10\x20", 2), QByteArray("\x00\x01", 2)), 0x1800);
    EXPECT_EQ(player.Level(QByteArray("\x10\x11", 2), {}) >> 8, 0x10);
    EXPECT_EQ(player.Level({}, {}), 0);
}
