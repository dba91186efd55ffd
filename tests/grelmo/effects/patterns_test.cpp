/*
 * Checks the pattern effects and the clock that drives them. Small images are turned into digits,
 * one for a cell, and compared with pictures that were worked out by hand. Flat patterns are
 * stepped in beat mode and volumes are played in ticks of 25 ms, and in both the frame on show
 * lags one behind the newest, which the helpers allow for. Further cases cover mixed colours,
 * areas within a selection, random patterns, and settings far outside the usual range.
 */
#include <gtest/gtest.h>

#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "tests/grelmo/support/effects.h"

namespace {

using P = FlatPattern;

// The digit is an index into the default colours. Begin and end come from two calls, so
// DefaultEffectColors has to return the same container both times.
std::string Inks(const QImage &image) {
    return Letters(image, {DefaultEffectColors().begin(), DefaultEffectColors().end()});
}

// Keeps edges hard and frames unmixed, so that a cell has one pure palette colour and Inks can
// name it.
PatternSettings Hard(int type, int colors, int size, int space = 1, bool sens = false) {
    return {type, colors, size, space, 0, false, sens};
}

/// The frame of a position. What is shown is always the one before the newest.
const QImage &FrameAt(C2DMatrixEffect &effect, const EffectArea &area, int position) {
    effect.beatMode = BeatMode::Beat;
    effect.Init(area);
    for (int i = 0; i < position; ++i) {
        effect.Step();
    }
    return effect.image;
}

std::string VolumeAt(C3DMatrixEffect &effect, const EffectArea &area, int position) {
    effect.speed = C2DEffect::kNormalSpeed;
    effect.Init(area);
    // The first tick reaches position 0, and the frame on show is one behind, so two more ticks
    // than the position are needed: position 9 takes 11.
    for (int i = 0; i < position + 2; ++i) {
        effect.Play(25);
    }
    std::string text;
    for (int stage = 0; stage < area.stages; ++stage) {
        text += (stage > 0 ? "|" : "") + Inks(effect.StageImage(stage));
    }
    return text;
}

class Patterns : public testing::Test, public CEffectProject {};

}  // namespace

TEST(FrameClock, RunsThroughItsPeriodAtTheUsersSpeed) {
    const auto run = [](int speed, int ticks, int period = 30, int tickMs = 25) {
        C2DEffect clock(EffectType::None);
        clock.speed = speed;
        clock.period = period;
        clock.Restart(true);
        std::vector<int> positions;
        for (int i = 0; i < ticks; ++i) {
            if (clock.Advance(1, tickMs)) {
                positions.push_back(clock.position);
            }
        }
        return positions;
    };
    EXPECT_EQ(run(50, 4), (std::vector{0, 1, 2, 3}));
    // The step after 22 would lead to 33, past the period of 30. The clock lands on 0 first and
    // adds the 3 left over to the next step, 3 + 11 = 14.
    EXPECT_EQ(run(100, 6), (std::vector{0, 11, 22, 0, 14, 25}));
    EXPECT_EQ(run(0, 45), (std::vector{0, 1, 2}));
    // A step is held to half the period, here 2 and not 11, or a short pattern would jump around
    // at random.
    EXPECT_EQ(run(100, 5, 4), (std::vector{0, 2, 0, 2, 0}));
    // A tick of 40 ms is worth 1.6 steps: 1.6, 3.2, 4.8 and 6.4 show as 1, 3, 4 and 6.
    EXPECT_EQ(run(50, 5, 30, 40), (std::vector{0, 1, 3, 4, 6})) << "on a card it is as fast as live";
    EXPECT_EQ(run(50, 4, 30, 27), (std::vector{0, 1, 2, 3}));
}

TEST(FrameClock, WhatIsSeenBetweenTwoFramesMovesEvenlyAtEverySpeed) {
    for (const int speed : {0, 11, 37, 50, 51, 63, 99}) {
        C2DEffect clock(EffectType::None);
        clock.speed = speed;
        clock.period = 30;
        clock.Restart(true);
        int before = 0, newest = 0, laps = 0;  // positions, counted through all periods
        std::vector<float> seen;
        for (int tick = 0; tick < 300; ++tick) {
            if (clock.Advance(1, 25)) {
                before = newest;
                // A count that falls behind the newest one means that the clock has wrapped: after
                // 29 comes 0, the lap goes up, and the position counts as 30.
                laps += int(laps * clock.period + clock.position < newest);
                newest = laps * clock.period + clock.position;
            }
            // CatchUp may move the newest position on without a new frame. It is asked after
            // Advance and before Blend, so that the blend is measured towards the right target.
            newest += clock.CatchUp() ? clock.stepDelta : 0;
            seen.push_back(float(before) + clock.Blend() * float(newest - before));
        }
        // The first ticks are left out, as the picture stands still until a second frame exists.
        // Later ticks must match the mean move closely, including those in which the clock wraps.
        const float move = (seen[299] - seen[99]) / 200;
        for (size_t tick = 100; tick < seen.size(); ++tick) {
            ASSERT_NEAR(seen[tick] - seen[tick - 1], move, 0.01f) << speed << " " << tick;
        }
    }
}

TEST_F(Patterns, FlatOnesShowWhatWasWorkedOutByHand) {
    // The digits of a picture are colour indices, with a blank between rows. Lines with 3 colours,
    // size 2 and space 1, for instance, has two bands of colours 1 and 2, each followed by one
    // cell of 0, so its period is 2 * (2 + 1) = 6.
    const struct {
        PatternSettings settings;
        bool vertical;
        QSize size;
        int position, period;
        const char *picture;
    } cases[] = {
        {Hard(int(P::Gradient), 3, 1), false, {2, 1}, 200, 300, "22"},
        {Hard(int(P::Circles), 3, 1), false, {4, 4}, 1, 3, "0220 2112 2112 0220"},
        {Hard(int(P::Circles), 3, 1, 1, true), false, {4, 2}, 0, 3, "0220 0220"},
        {Hard(int(P::Rhombus), 4, 1, 1, true), false, {5, 5}, 1, 4, "12221 23332 23332 23332 12221"},
        {Hard(int(P::Headlight), 2, 1), true, {6, 4}, 10, 40, "000000 000011 000011 000000"},
        {Hard(int(P::Headlight), 2, 1), false, {4, 4}, 5, 20, "0001 0010 0100 1000"},
        {Hard(int(P::BorderLines), 3, 1, 1, true), false, {8, 3}, 4, 8, "11211211 10200201 11211211"},
        {Hard(int(P::Wave), 3, 2, 1, true), false, {6, 1}, 1, 6, "011220"},
        {Hard(int(P::Lines), 3, 2, 1), true, {1, 6}, 5, 6, "1 1 0 2 2 0"},
        {Hard(int(P::Grid), 8, 2, 1, true), false, {4, 3}, 1, 3, "1101 1101 0000"},
        {{int(P::Checkerboard), 8, 2}, false, {4, 3}, 2, 4, "2233 2233 3322"},
        {Hard(int(P::Checkerboard), 4, 2, 1, true), false, {4, 3}, 1, 8, "0211 0211 1102"},
        {Hard(int(P::Stack), 3, 2), false, {6, 1}, 8, 13, "220011"},
        {Hard(int(P::Stack), 3, 2, 1, true), true, {1, 6}, 12, 13, "1 1 2 2 1 1"},
        {Hard(int(P::Curtain), 3, 1, 2, true), false, {3, 3}, 4, 7, "121 121 002"},
        {Hard(int(P::Divisions), 3, 1), false, {4, 3}, 2, 3, "0011 0011 1122"},
        {Hard(int(P::Rainbow), 3, 2), false, {3, 2}, 1, 6, "022 110"},
        {Hard(int(P::PatchWave), 2, 2), false, {3, 2}, 5, 6, "100 001"},
        {Hard(int(P::HalfWave), 3, 1), false, {5, 1}, 1, 3, "02120"},
        {Hard(int(P::HalfWave), 3, 1), false, {3, 2}, 1, 3, "021 120"},
    };
    for (const auto &test : cases) {
        project.Clear();
        AddMatrix(test.size, 0);
        C2DMatrixEffect effect;
        effect.pattern = test.settings;
        effect.vertical = test.vertical;
        EXPECT_EQ(Inks(FrameAt(effect, WholeArea(), test.position)), test.picture) << test.settings.type;
        // The period is read after FrameAt, because it depends on the area that Init is given.
        EXPECT_EQ(effect.period, test.period) << test.settings.type;
    }
}

TEST_F(Patterns, SoftEdgesMixAndSlowOnesFadeBetweenSteps) {
    C2DMatrixEffect effect;
    effect.pattern = {int(P::Lines), 2, 4, 1, 2, true, true};
    const QImage soft = FrameAt(effect, EffectArea({5, 1}), 0);
    for (const auto &[x, blue] : {std::pair{0, 0}, {1, 127}, {2, 255}, {3, 127}, {4, 0}}) {
        EXPECT_EQ(soft.pixel(x, 0), qRgb(0, 0, blue)) << x;
    }

    effect.pattern = {int(P::Headlight), 2, 4};  // one beam, upwards, that fades out half a turn away
    effect.vertical = true;
    // The effect has been used before, so its present position is taken off the steps that are
    // still to go.
    const QImage &beam = FrameAt(effect, EffectArea({4, 2}), 40 - effect.position);
    // Cell 2,0 lies 45 degrees from the beam, a quarter of the way to black, which leaves 255 *
    // 3/4 = 191. Cell 1,1 lies 135 degrees away and keeps a quarter, 63.
    EXPECT_NEAR(qBlue(beam.pixel(2, 0)), 191, 1);
    EXPECT_NEAR(qBlue(beam.pixel(1, 1)), 63, 1);

    C2DMatrixEffect slow;
    slow.pattern = Hard(int(P::Wave), 2, 1, 1, true);
    slow.speed = 11;  // a quarter of a step in a tick
    slow.InitSize(1, 1);
    std::vector<int> blues;
    for (int tick = 0; tick < 9; ++tick) {
        slow.Play(25);
        // Rounds the blue to quarters, so 64 gives 1 and 255 gives 4. Position 1 is drawn after
        // four ticks at 0, and only then does the picture fade towards it, a quarter in each tick.
        blues.push_back((qBlue(slow.image.pixel(0, 0)) + 32) / 64);
    }
    EXPECT_EQ(blues, (std::vector{0, 0, 0, 0, 0, 1, 2, 3, 4}));
}

TEST_F(Patterns, ThoseAlongThePatchFollowTheirOwnArea) {
    AddMatrix({4, 2}, 0);
    C2DMatrixEffect effect;
    effect.pattern = Hard(int(P::Rainbow), 4, 1, 1, true);
    // The second area starts its colours at 0 with its own first cell; the cells of the matrix
    // outside it do not count.
    const CMatrixSelection &selection = AddSelection({{0, 0, 1, 1}, {2, 0, 2, 2}});
    EXPECT_EQ(Inks(FrameAt(effect, {selection, 1, project.Layout()}, 0)), "01 23");

    effect.pattern = Hard(int(P::Random), 2, 7);
    for (int step = 0; step < 20; ++step) {
        // For this pattern the size is the number of lit cells, so exactly 7 of the 8 are lit at
        // each step.
        const std::string inks = Inks(FrameAt(effect, WholeArea(), step));
        EXPECT_EQ(std::count(inks.begin(), inks.end(), '1'), 7) << inks;
    }
}

TEST_F(Patterns, TheTrailOfADimFountainEnds) {
    C2DMatrixEffect effect;
    effect.pattern = Hard(int(P::Fountain), 2, 32);
    effect.pattern.colors[1] = QColor(0, 0, 64);
    effect.Seed(1);
    const QImage &image = FrameAt(effect, EffectArea({3, 49}), 400);
    int dark = 0;
    for (int y = 0; y < image.height(); ++y) {
        const int newer = qBlue(image.pixel(0, y));
        // The trail moves left, so a cell is either freshly lit or holds what its right neighbour
        // had, less 64 / 32 = 2. Taking off a fixed amount, with a floor of 0, is what lets a dim
        // trail end.
        EXPECT_TRUE(newer == 64 || newer == std::max(qBlue(image.pixel(1, y)) - 2, 0)) << y;
        dark += newer == 0;
    }
    EXPECT_GT(dark, 12);
    EXPECT_LT(dark, 40);
}

TEST_F(Patterns, AllMoveAndSurviveAnySettingsAndAChangeOfThem) {
    AddMatrix({12, 9}, 0);
    const PatternSettings extremes[] = {
        {0, 1, 1, 1, 0}, {0, 0, 0, 0, -1}, {0, 99, 99999, 99999, 99999}, {0, 10, 3, 1, 9}};
    for (int type = -1; type <= kFlatPatternCount; ++type) {
        C2DMatrixEffect flat;
        C3DMatrixEffect space;
        flat.pattern.type = space.pattern.type = type;
        space.pattern.fade = false;
        space.pattern.size = 4;
        flat.Seed(1);
        space.Seed(1);
        // FrameAt returns a reference to the image of the effect, which the next call draws over,
        // so this frame needs a copy.
        const QImage early = FrameAt(flat, WholeArea(), 2).copy();
        // The comparison works both ways: types that IsFlatPattern accepts must change between the
        // two frames, and the others must stand still.
        EXPECT_EQ(early != FrameAt(flat, WholeArea(), 1), IsFlatPattern(type)) << type;
        const EffectArea volume({8, 6}, 5);
        EXPECT_EQ(VolumeAt(space, volume, 9) != VolumeAt(space, volume, 2), IsSpacePattern(type)) << type;

        for (const EffectArea &area : {WholeArea(), EffectArea({1, 1}), EffectArea({1, 5}, 2), EffectArea({4, 1}, 0)}) {
            flat.Init(area);
            space.Init(area);
            // The variants combine the digits of their number: 13 takes extremes[1], sens on,
            // vertical on and direction 3. Nothing is compared in here; getting through all of
            // them is the result.
            for (int variant = 0; variant < 24; ++variant) {
                flat.pattern = extremes[variant % 4];
                // The extremes carry type 0, so the type is set again after the copy.
                flat.pattern.type = type;
                flat.pattern.sens = variant / 4 % 2;
                flat.vertical = variant / 8 % 2;
                space.pattern = flat.pattern;
                space.direction = SpaceDirection(variant / 4);
                // InitPattern without Init changes the settings of a running effect, so whatever
                // position it has reached must suit the new period.
                flat.InitPattern(false);
                space.InitPattern(false);
                for (int step = 0; step < 5; ++step) {
                    flat.Step();
                    space.Play(25);
                }
            }
        }
    }
}

TEST_F(Patterns, SpatialOnesShowWhatWasWorkedOutByHand) {
    using S = SpacePattern;
    using D = SpaceDirection;
    // Stages are separated by a bar. At position 1 the fountain has filled two layers from the
    // side it starts at: moving left it fills the two right columns, moving down the two upper
    // rows, and towards the first stage the two last stages.
    const struct {
        PatternSettings settings;
        D direction;
        EffectArea area;
        int position;
        const char *volume;
    } cases[] = {
        {Hard(int(S::Circles), 3, 1), D::ToLastStage, EffectArea({4, 2}, 2), 1, "2112 2112|2112 2112"},
        {Hard(int(S::Rhombus), 5, 1, 1, true), D::ToLastStage, EffectArea({4, 1}, 5), 0, "0110|1221|2332|2332|1221"},
        {Hard(int(S::Hyperbol), 3, 1), D::ToLastStage, EffectArea({4, 2}, 4), 0,
         "0110 0110|1001 1001|1001 1001|0110 0110"},
        {Hard(int(S::Lines), 2, 1, 1, true), D::ToLastStage, EffectArea({5, 4}, 3), 3,
         "11111 01010 01010 11111|00000 00000 00000 00000|11111 01010 01010 11111"},
        {Hard(int(S::Headlight), 2, 1), D::ToLastStage, EffectArea({4, 2}, 1), 10, "0001 0001"},
        {Hard(int(S::Fountain), 2, 1), D::Left, EffectArea({4, 1}, 1), 1, "0011"},
        {Hard(int(S::Fountain), 2, 1), D::Down, EffectArea({1, 3}, 1), 1, "1 1 0"},
        {Hard(int(S::Fountain), 2, 1), D::ToFirstStage, EffectArea({2, 1}, 3), 1, "00|11|11"},
        {Hard(int(S::Wave), 2, 6), D::Right, EffectArea({4, 2}, 2), 0, "0110 0110|0110 0110"},
        {Hard(int(S::Wave), 2, 6), D::Right, EffectArea({4, 2}, 2), 19, "0000 0000|0000 0000"},
    };
    for (const auto &test : cases) {
        C3DMatrixEffect effect;
        effect.pattern = test.settings;
        effect.direction = test.direction;
        EXPECT_EQ(VolumeAt(effect, test.area, test.position), test.volume) << test.settings.type;
    }

    AddMatrix({2, 1}, 0);
    C3DMatrixEffect inFlatProject;
    // Without a volume to draw in, neither cell gets a palette colour, which Inks writes as a
    // question mark.
    EXPECT_EQ(VolumeAt(inFlatProject, WholeArea(), 3), "??");
}
