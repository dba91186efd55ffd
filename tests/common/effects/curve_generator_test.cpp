/*
 * Checks the curves of CCurveGenerator and how they are spread over several fixtures. Generate
 * works in place: it fills the entry's samples and may also adjust its ratio, so tests compare
 * both. GetRowLevels then turns the samples into coarse and fine bytes for one fixture, shifted in
 * time and level by its place in the row.
 */
#include "common/effects/curve_generator.h"

#include <gtest/gtest.h>
#include <QtCore/QVector>

#include <algorithm>
#include <cmath>
#include <limits>

#include "common/effects/fixture_spread.h"

namespace {

CurveEntry MakeCurve(CurveShape shape, int offset = 127, float ratio = 8) {
    CurveEntry entry;
    entry.shape = int(shape);
    entry.offset = offset;
    entry.ratio = ratio;
    return entry;
}

// Takes a copy and uses a new generator each time, so nothing remembered from an earlier curve
// plays a part.
CurveEntry Generate(CurveEntry entry, int intensity = 100) {
    CCurveGenerator generator;
    generator.SetIntensity(intensity);
    generator.Generate(entry);
    return entry;
}

}  // namespace

TEST(CurveGenerator, TheShapesRunAsDrawn) {
    // One period of 200 samples on base level 0, from chosen places of the cycle.
    struct Case {
        CurveShape shape;
        std::array<int, 5> levels;  // samples 0, 30, 60, 100 and 150
    } const cases[] = {
        {CurveShape::Square, {0, 0, 0, 65535, 65535}},
        {CurveShape::Steps, {0, 0, 32767, 65535, 32767}},
        {CurveShape::Triangle, {0, 19660, 39321, 64879, 32111}},
        {CurveShape::RampUp, {0, 19660, 39321, 0, 32767}},
        {CurveShape::RampDown, {65535, 45874, 26214, 65535, 32767}},
    };
    // The ramp climbs by 65535 / 100 a sample: sample 30 is 19660.5, cut to 19660, sample 100
    // starts again at 0, and sample 150 is halfway at 32767.
    for (const Case &row : cases) {
        const CurveEntry curve = Generate(MakeCurve(row.shape, 128));
        const std::array<int, 5> levels{curve.samples[0], curve.samples[30], curve.samples[60], curve.samples[100],
                                        curve.samples[150]};
        EXPECT_EQ(levels, row.levels) << "shape " << int(row.shape);
    }
    CurveEntry unknown = MakeCurve(CurveShape(7));
    unknown.samples.fill(5);
    // Old samples must not survive under a shape that doesn't exist; they become zeros.
    EXPECT_EQ(Generate(unknown).samples, CurveSamples{});
}

TEST(CurveGenerator, TheBaseLevelIsCutAtTheEndsOfTheRange) {
    const CurveEntry square = Generate(MakeCurve(CurveShape::Square));
    EXPECT_EQ(square.samples[0], 0);
    // With base level 127 instead of 128 the whole curve lies lower: the top drops to 64880, while
    // the bottom is cut at 0. Half the intensity halves the result.
    EXPECT_EQ(square.samples[100], 64880);
    const CurveEntry half = Generate(MakeCurve(CurveShape::Square), 50);
    EXPECT_EQ(half.samples[100], 32440);
}

TEST(CurveGenerator, ASineClosesWithoutAJump) {
    const CurveEntry sine = Generate(MakeCurve(CurveShape::Sine, 128, 5));
    EXPECT_EQ(sine.samples.front(), 32767);
    EXPECT_EQ(sine.samples.front(), sine.samples.back());
    // The last sample repeats the first, so 200 samples have only 199 steps between them: 5 * 200
    // / 199 is about 5.025.
    EXPECT_NEAR(sine.ratio, 5.025f, 0.01f);
    const auto [least, most] = std::minmax_element(sine.samples.begin(), sine.samples.end());
    EXPECT_LT(*least, 20);
    EXPECT_GT(*most, 65510);

    const CurveEntry swell = Generate(MakeCurve(CurveShape::Swell, 128, 5));
    EXPECT_EQ(swell.samples[0], 32767);
    EXPECT_EQ(swell.ratio, 5);
}

TEST(CurveGenerator, ASineKeepsItsSpeedWhenItsRatioWasRounded) {
    for (const int phase : {0, 3, 11}) {
        for (const float ratio : {1.0f, 5.0f, 7.3f, 20.0f, 61.0f}) {
            CurveEntry sine = MakeCurve(CurveShape::Sine, 128, ratio);
            sine.phase = phase;
            const float closed = Generate(sine).ratio;
            EXPECT_GE(closed, ratio);
            // Two decimals turn a ratio of about 5.025 into 5.02 or 5.03. Generating from that
            // must lead back to the same ratio, or the curve would change its speed each time.
            sine.ratio = float(std::lround(closed * 100)) / 100;
            EXPECT_NEAR(Generate(sine).ratio, closed, 0.0001f) << ratio << " " << phase;
        }
    }
}

TEST(CurveGenerator, TheRatioIsAdjustedOnlyWhenItOrTheShapeChanged) {
    // One generator for all calls, because it has to compare the ratio and shape with those of the
    // call before.
    CCurveGenerator generator;
    CurveEntry square = MakeCurve(CurveShape::Square, 127, 5);
    generator.Generate(square);
    EXPECT_EQ(square.ratio, 8);
    square.ratio = 9;
    generator.Generate(square);
    EXPECT_EQ(square.ratio, 16);
    const CurveSamples samples = square.samples;
    generator.Generate(square);
    EXPECT_EQ(square.samples, samples);
}

TEST(CurveGenerator, ThePhaseSkipsIntoTheWaveform) {
    CurveEntry square = MakeCurve(CurveShape::Square, 128);
    square.phase = 10;
    EXPECT_EQ(Generate(square).samples[79], 0);
    // One unit of phase is two samples: phase 10 brings the edge from sample 100 to 80, and -10
    // moves the start of the period to sample 20.
    EXPECT_EQ(Generate(square).samples[80], 65535);
    square.phase = -10;
    EXPECT_EQ(Generate(square).samples[19], 65535);
    EXPECT_EQ(Generate(square).samples[20], 0);
}

TEST(CurveGenerator, NumbersOfADamagedFileGiveACurve) {
    for (int shape = 0; shape < 7; ++shape) {
        // 2e7 is beyond 2^24, where adding 1 can leave a float as it was, so a loop that counts in
        // such steps might not end.
        for (const float ratio : {0.0f, -3.0f, 300.0f, 2e7f, -2e7f}) {
            // The smallest int has no positive counterpart, so even a change of sign overflows.
            for (const int other : {std::numeric_limits<int>::min(), std::numeric_limits<int>::max()}) {
                CurveEntry entry = MakeCurve(CurveShape(shape), other, ratio);
                entry.amplitude = entry.phase = entry.phi = entry.spread = other;
                entry = Generate(entry);
                for (int sample : entry.samples) {
                    ASSERT_TRUE(sample >= 0 && sample <= 65535);
                }
                QByteArray coarse, fine;
                GetRowLevels(entry, 5, 7, coarse, fine);
                ASSERT_EQ(coarse.size(), kCurveSamples);
            }
        }
    }
}

TEST(FixtureSpread, FixturesLieSymmetricallyAroundTheValue) {
    struct Case {
        int centre, step, count;
        QVector<int> levels;
    } const cases[] = {
        {100, 20, 3, {80, 100, 120}}, {100, 13, 4, {80, 93, 106, 119}},
        {100, 100, 2, {50, 150}},     {250, 20, 3, {230, 250, 255}},
        {100, 0, 1, {100}},
    };
    for (const Case &row : cases) {
        for (int i = 0; i < row.count; ++i) {
            EXPECT_EQ(GetFannedLevel(row.centre, row.step, i, row.count), row.levels[i]) << row.centre << " " << i;
        }
    }
}

TEST(FixtureSpread, EachFixtureLagsBehindTheOneBeforeIt) {
    CurveEntry curve;
    curve.phi = 25;
    curve.spread = 40;
    curve.fine = true;
    for (int i = 0; i < kCurveSamples; ++i) {
        // Both bytes of a sample hold its index, so the result shows which sample it came from.
        curve.samples[size_t(i)] = (i << 8) + i;
    }
    QByteArray coarse, fine;
    GetRowLevels(curve, 1, 3, coarse, fine);
    EXPECT_EQ(quint8(coarse[50]), 0);
    EXPECT_EQ(quint8(coarse[150]), 100);
    // Phi 25 delays each fixture by 50 samples more, and the curve wraps around: sample 0 of the
    // second one comes from 150.
    EXPECT_EQ(quint8(coarse[0]), 150);
    EXPECT_EQ(quint8(fine[0]), 150);
    GetRowLevels(curve, 2, 3, coarse, fine);
    // The third fixture lags by 100 samples, so it shows sample 50. The spread adds 20 to its
    // coarse byte and leaves the fine one alone.
    EXPECT_EQ(quint8(coarse[150]), 50 + 20);
    EXPECT_EQ(quint8(fine[150]), 50);
}
