/*
 * Pins down the integer results of the colour conversions, the white level, dimming, blending and
 * the geometry of the colour wheel. The expected values contain the rounding, so even a small
 * change of the arithmetic shows up here. ToRgb and ToHsv wrap functions that change their
 * arguments in place, so that whole triples can be compared.
 */
#include "common/base/color_math.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using Bytes = std::array<quint8, 3>;

Bytes ToRgb(Bytes c) {
    HsvToRgb(c[0], c[1], c[2]);
    return c;
}

Bytes ToHsv(Bytes c) {
    RgbToHsv(c[0], c[1], c[2]);
    return c;
}

TEST(ColorMath, BytesConvertToRgbAndBack) {
    EXPECT_EQ(ToRgb({0, 0, 200}), (Bytes{200, 200, 200}));
    // A byte spans the whole circle of hues: 85 is a third of it and gives green, 170 gives blue,
    // and 255 is red again.
    EXPECT_EQ(ToRgb({85, 255, 255}), (Bytes{0, 255, 0}));
    EXPECT_EQ(ToRgb({255, 255, 255}), (Bytes{255, 0, 0}));
    EXPECT_EQ(ToHsv({0, 0, 255}), (Bytes{170, 255, 255}));
    EXPECT_EQ(ToHsv({255, 128, 0}), (Bytes{21, 255, 255}));
    // The hue lies just short of the full circle, at about 254.8, and is cut to 254, not rounded
    // up.
    EXPECT_EQ(ToHsv({255, 0, 1}), (Bytes{254, 255, 255}));
    EXPECT_EQ(ToHsv({128, 128, 128}), (Bytes{0, 0, 128}));
}

TEST(ColorMath, DegreesConvertToRgbAndBack) {
    EXPECT_EQ(HsvToRgbDegrees({30, 255, 255}), (ColorTriple{255, 127, 0}));
    EXPECT_EQ(HsvToRgbDegrees({330, 255, 255}), (ColorTriple{255, 0, 127}));
    // The lowest channel is 200 * (255 - 128) / 255 = 99.6, cut to 99. On the way back the cut
    // values give a hue of 60 * 50 / 101 = 29.7, hence 29 and not 30.
    EXPECT_EQ(HsvToRgbDegrees({30, 128, 200}), (ColorTriple{200, 149, 99}));
    EXPECT_EQ(RgbToHsvDegrees({200, 149, 99}), (ColorTriple{29, 128, 200}));
    // Blue leads, so the hue starts from 240: 240 + 60 * (10 - 20) / 20 = 210. The saturation is
    // 255 * 20 / 30 = 170.
    EXPECT_EQ(RgbToHsvDegrees({10, 20, 30}), (ColorTriple{210, 170, 30}));
}

// A picker converts back and forth all the time; a colour must not wander off.
TEST(ColorMath, ColorsStayWhereTheyAre) {
    // Steps of 15 meet both ends of the range, as 17 * 15 = 255. The tolerance of 5 covers what
    // the two conversions cut off.
    for (int red = 0; red < 256; red += 15) {
        for (int green = 0; green < 256; green += 15) {
            for (int blue = 0; blue < 256; blue += 15) {
                const ColorTriple back = HsvToRgbDegrees(RgbToHsvDegrees({red, green, blue}));
                ASSERT_NEAR(back.first, red, 5) << red << ' ' << green << ' ' << blue;
                ASSERT_NEAR(back.second, green, 5) << red << ' ' << green << ' ' << blue;
                ASSERT_NEAR(back.third, blue, 5) << red << ' ' << green << ' ' << blue;
            }
        }
    }
}

TEST(ColorMath, WhiteFollowsTheMode) {
    // In each mode full white stays full, and a pure colour has no white in it.
    for (int mode : {1, 2, 3}) {
        EXPECT_EQ(RgbToWhite(255, 255, 255, mode), 255);
        EXPECT_EQ(RgbToWhite(255, 0, 0, mode), 0);
    }
    EXPECT_EQ(RgbToWhite(100, 100, 100, WhiteMode::Linear), 100);
    EXPECT_EQ(RgbToWhite(100, 100, 100, WhiteMode::UpperHalf), 0);
    // The value fits twice the level less 255: 400 - 255 = 145. For 100 that would be negative, so
    // the result is 0.
    EXPECT_EQ(RgbToWhite(200, 200, 200, WhiteMode::UpperHalf), 145);
    EXPECT_EQ(RgbToWhite(128, 128, 128, WhiteMode::Steep), 12);
}

TEST(ColorMath, WhiteLightShowsOnScreen) {
    EXPECT_EQ(RgbwDisplayColor({255, 0, 0, 0}), (Rgbw{255, 0, 0, 0}));
    EXPECT_EQ(RgbwDisplayColor({255, 0, 0, 255}), (Rgbw{255, 190, 190, 0}));
    EXPECT_EQ(RgbwDisplayColor({100, 100, 100, 100}), (Rgbw{150, 150, 150, 0}));
}

TEST(ColorMath, DimmerDarkensAndBrightens) {
    struct Case {
        int dimmer;
        Bytes color;
        Bytes expected;
    };
    // 50 leaves a colour alone, and 25 halves it, with 1 cut to 0. At 100 the strongest channel
    // reaches 255, while black stays black. Values out of range are no error: 1000 gives full
    // light here and -5 gives none.
    for (const Case &c : {Case{50, {100, 50, 1}, {100, 50, 1}}, Case{25, {100, 50, 1}, {50, 25, 0}},
                          Case{100, {100, 50, 0}, {255, 152, 0}}, Case{100, {0, 0, 0}, {0, 0, 0}},
                          Case{1000, {100, 100, 100}, {255, 255, 255}}, Case{-5, {100, 100, 100}, {0, 0, 0}}}) {
        Bytes color = c.color;
        DimColor(color[0], color[1], color[2], c.dimmer);
        EXPECT_EQ(color, c.expected) << c.dimmer;
    }
    // Even the lowest level rises to 255 at 100, but 0 stays off.
    quint8 level = 1;
    DimLevel(level, 100);
    EXPECT_EQ(level, 255);
    quint8 off = 0;
    DimLevel(off, 100);
    EXPECT_EQ(off, 0);
}

TEST(ColorMath, ColorsBlend) {
    const Rgbw red{255, 0, 0, 7};
    const Rgbw green{0, 255, 0, 7};
    // The factor is the share of the first colour. At 0.5 each 255 becomes 127.5 and is cut to
    // 127, and the white of 7 that both share stays.
    EXPECT_EQ(BlendColors(1, red, green), red);
    EXPECT_EQ(BlendColors(0, red, green), green);
    EXPECT_EQ(BlendColors(0.5F, red, green), (Rgbw{127, 127, 0, 7}));
}

TEST(ColorMath, PointsOnAWheel) {
    const QPoint centre(200, 200);
    // Angles run from the right through the top, and y grows downwards on screen, so 90 degrees
    // lies above the centre. In the next case the full 255 reaches 90 - 10 = 80 from the centre,
    // to x = 280.
    EXPECT_EQ(AngleToPoint(90, 100, 255, 0, centre), QPoint(200, 100));
    EXPECT_EQ(AngleToPoint(0, 255, 90, 10, centre), QPoint(280, 200));
    EXPECT_DOUBLE_EQ(PointAngle({200, 100}, centre), M_PI / 2);
    // The centre has no direction of its own and yields 0.
    EXPECT_DOUBLE_EQ(PointAngle(centre, centre), 0);
    EXPECT_EQ(PointDistance({0, 0}, {3, 4}), 5);
    // The square of this distance is about 4 * 10^18, far beyond 32 bits, so the sum must be
    // formed in a wider type.
    EXPECT_EQ(PointDistance({-2000000000, 0}, {2000000, 0}), 2002000000);
}

}  // namespace
