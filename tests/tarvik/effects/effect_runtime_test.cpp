/*
 * Computes the frames of effects on cells without fixtures and compares them with expected levels.
 * Bind gives an effect its cells, SetEffect hands it to the runtime, and Generate computes the
 * frames, so it has to follow SetEffect. The tests then read the result through ColorCells,
 * PanTiltCells or the effect itself. The desk belongs to every test because its options influence
 * what the runtime computes. The last test plays computed frames through a manager that is driven
 * by hand instead of a clock.
 */
#include "tarvik/effects/playing/effect_runtime.h"

#include <gtest/gtest.h>

#include "tarvik/effects/effect_manager.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

QVector<int> Levels8(const QByteArray &levels) {
    QVector<int> result;
    for (char level : levels) {
        // A char can be signed, and a level of 200 would then come out as -56 without this cast.
        result.append(quint8(level));
    }
    return result;
}

/// An effect that is bound to some cells, without a show.
template <class Effect>
std::unique_ptr<Effect> Bind(Effect effect, int cells) {
    effect.cells.assign(size_t(cells), {nullptr, 0, true});
    effect.fixtures.assign(size_t(cells), {nullptr, true});
    return std::make_unique<Effect>(effect);
}

class EffectRuntime : public testing::Test {
protected:
    ShowBuilder desk;
    CEffectRuntime runtime;

    /// Red of each cell in one frame.
    QVector<int> Reds(int frame) const {
        QVector<int> reds;
        for (const ColorCell &cell : runtime.ColorCells()) {
            reds.append(quint8(cell.red[frame]));
        }
        return reds;
    }
    /// One frame of one colour.
    ColorCell Color(const Rgbw &color, int intensity, int saturation) {
        CGradientEffect effect;
        effect.pegs = {{color, 0}};
        effect.intensity = intensity;
        effect.saturation = saturation;
        runtime.SetEffect(Bind(effect, 1));
        runtime.Generate();
        // The cell is returned as a copy, since the next call replaces the effect and its frames.
        return runtime.ColorCells()[0];
    }
};

}  // namespace

TEST_F(EffectRuntime, TheAttachedEffectBelongsToTheRuntime) {
    // With nothing attached so far, rebuilding and generating have to pass and leave zero frames.
    runtime.SetEffect(nullptr);
    runtime.RebuildCells();
    runtime.Generate();
    EXPECT_EQ(runtime.FrameCount(), 0);

    runtime.SetEffect(Bind(CTrichroEffect(120), 5));
    runtime.Generate();
    EXPECT_EQ(runtime.FrameCount(), 16);
    EXPECT_EQ(runtime.Effect()->length, 16 * 120);
    runtime.Effect()->cells.resize(3);
    // Null doesn't detach the effect: the three cells after the rebuild are those of the resized
    // effect. The rebuild also drops the 16 computed frames. It takes TakeEffect to hand the
    // effect out, and after it the runtime has neither an effect nor cells.
    runtime.SetEffect(nullptr);
    runtime.RebuildCells();
    EXPECT_EQ(runtime.CellCount(), 3);
    EXPECT_EQ(runtime.FrameCount(), 0);
    EXPECT_TRUE(runtime.TakeEffect());
    EXPECT_FALSE(runtime.Effect());
    EXPECT_EQ(runtime.CellCount(), 0);
}

TEST_F(EffectRuntime, IntensityAndSaturationScaleTheColors) {
    struct Case {
        int raw, intensity, saturation, level, white;
    } const cases[] = {
        {200, 100, 0, 200, 200},  {200, 50, 100, 200, 100}, {255, 50, 100, 255, 127},
        {200, 100, 50, 255, 200}, {200, -50, 0, 0, 0},      {200, 300, 0, 255, 255},
    };
    // The red levels fit raw x intensity x (100 + saturation) / 10000, cut off once at the end and
    // limited to 0..255. A raw 255 at intensity 50 and saturation 100 gives 255, while cutting off
    // after the first factor would give 127 x 2 = 254. White follows the intensity but not the
    // saturation, hence 127 in the same row.
    for (const Case &row : cases) {
        const quint8 raw = quint8(row.raw);
        const ColorCell cell = Color({raw, raw, raw, raw}, row.intensity, row.saturation);
        EXPECT_EQ(quint8(cell.red[0]), row.level) << row.intensity << " " << row.saturation;
        EXPECT_EQ(quint8(cell.white[0]), row.white) << row.intensity << " " << row.saturation;
    }
    desk.options.whiteMode = 1;
    runtime.ApplyLevels();
    // In this mode white comes from the other three colours: 100 at half intensity is 50, where
    // the peg's own white of 7 would give 3.
    EXPECT_EQ(quint8(Color({100, 100, 100, 7}, 50, 0).white[0]), 50);
}

TEST_F(EffectRuntime, AStillGradientRunsOverTheCells) {
    runtime.SetEffect(Bind(CGradientEffect(10000), 4));
    runtime.Generate();
    // Cell i of four lies i/4 of the way from black to white, so the last one gets 255 x 3/4 = 191
    // and full white isn't reached.
    EXPECT_EQ(Reds(0), (QVector<int>{0, 63, 127, 191}));

    CGradientEffect pegs;
    // The cells lie at 0, 0.25, 0.5 and 0.75. The first comes before all pegs and takes the colour
    // of the first one. The second lies between 0.21 and 0.5: 30 + 10 x 0.04 / 0.29 = 31. The
    // others are at or behind the last peg and stay at 40. Two pegs at 0.21 form a hard edge with
    // no width to blend over.
    pegs.pegs = {{{10, 0, 0, 0}, 0.2}, {{20, 0, 0, 0}, 0.21}, {{30, 0, 0, 0}, 0.21}, {{40, 0, 0, 0}, 0.5}};
    runtime.SetEffect(Bind(pegs, 4));
    runtime.Generate();
    EXPECT_EQ(Reds(0), (QVector<int>{10, 31, 40, 40}));
}

TEST_F(EffectRuntime, AStillGradientRunsOverAMatrixInEightDirections) {
    // Three columns and two rows.
    const QVector<int> expected[] = {{170, 85, 0, 170, 85, 0},   {153, 102, 51, 102, 51, 0}, {127, 127, 127, 0, 0, 0},
                                     {51, 102, 153, 0, 51, 102}, {0, 85, 170, 0, 85, 170},   {0, 51, 102, 51, 102, 153},
                                     {0, 0, 0, 127, 127, 127},   {102, 51, 0, 153, 102, 51}};
    CMatrix matrix(&desk.Profile(GenericProfile::Rgb), 1, 3, 2);
    matrix.width = 3;
    matrix.height = 2;
    // Straight directions divide the way by the columns or the rows: thirds give 0, 85 and 170,
    // halves 0 and 127. Diagonals divide it by columns plus rows, so one step is 255 / 5 = 51, and
    // the farthest corner is three steps away at 153.
    for (int direction = 1; direction <= 8; ++direction) {
        auto effect = Bind(CGradientEffect(10000), 6);
        effect->direction = direction;
        effect->SetMatrix(&matrix);
        runtime.SetEffect(std::move(effect));
        runtime.Generate();
        EXPECT_EQ(Reds(0), expected[direction - 1]) << direction;
    }
}

TEST_F(EffectRuntime, AMovingGradientKeepsItsLength) {
    CGradientEffect effect(1000);
    effect.gradientType = 1;
    effect.pegs = {{{1, 0, 0, 0}, 0}, {{2, 0, 0, 0}, 0.5}, {{3, 0, 0, 0}, 1}};
    runtime.SetEffect(Bind(effect, 2));
    runtime.Generate();
    const auto &gradient = static_cast<const CGradientEffect &>(*runtime.Effect());
    // Three pegs give three frames, and the time of a frame is a multiple of 40.
    EXPECT_EQ(gradient.frameTimes, (QVector<int>{80, 480, 480}));
    EXPECT_EQ(Levels8(runtime.ColorCells()[1].red), (QVector<int>{1, 2, 3}));

    CMatrix matrix(&desk.Profile(GenericProfile::Rgb), 1, 4, 2);
    matrix.width = 4;
    matrix.height = 2;
    // What the cell in the second row of the second column shows: quarters of the way from black to white.
    const QVector<int> expected[] = {{127, 191, 0, 63}, {63, 127, 191, 0}, {0, 127}, {127, 191, 0, 63},
                                     {63, 0, 191, 127}, {0, 191, 127, 63}, {127, 0}, {63, 0, 191, 127}};
    // Cell 5 of a matrix four cells wide is the second in the second row. A move along the columns
    // or diagonally takes four frames, one along the rows (3 and 7) just two. With each frame the
    // cell goes one quarter up or down and wraps around, as in 127, 191, 0, 63.
    for (int direction = 1; direction <= 8; ++direction) {
        auto moving = Bind(CGradientEffect(1000), 8);
        moving->gradientType = 1;
        moving->direction = direction;
        moving->SetMatrix(&matrix);
        runtime.SetEffect(std::move(moving));
        runtime.Generate();
        EXPECT_EQ(Levels8(runtime.ColorCells()[5].red), expected[direction - 1]) << direction;
        const QVector<int> &times = static_cast<const CGradientEffect &>(*runtime.Effect()).frameTimes;
        // The first frame makes up for the rounding of the others, so that the sum stays 1000. A
        // quarter, 250, is rounded down to 240, which leaves 1000 - 3 x 240 = 280; a half, 500,
        // becomes 480 and leaves 520.
        EXPECT_EQ(times, times.size() == 4 ? (QVector<int>{280, 240, 240, 240}) : (QVector<int>{520, 480}));
    }
}

TEST_F(EffectRuntime, GradientsWithoutPegsAreBlack) {
    for (const int type : {0, 1}) {
        CGradientEffect effect;
        effect.gradientType = type;
        runtime.SetEffect(Bind(effect, 2));
        runtime.Generate();
        // Without pegs a still gradient has its one frame, but a moving one has nothing to make
        // frames from.
        EXPECT_EQ(runtime.FrameCount(), type == 0 ? 1 : 0);
    }
    // The last peg goes while the effect is edited.
    CGradientEffect effect(80);
    effect.gradientType = 1;
    runtime.SetEffect(Bind(effect, 1));
    runtime.Generate();
    static_cast<CGradientEffect &>(*runtime.Effect()).pegs.clear();
    runtime.Generate();
    // The frames from before the pegs were cleared are still there: black and white, one for each
    // peg of the default gradient. The size is given because the text begins with a zero byte, at
    // which it would otherwise end.
    EXPECT_EQ(runtime.ColorCells()[0].red, QByteArray("\0\xff", 2));
}

TEST_F(EffectRuntime, HeadsFollowThePathSpreadByPhaseAndOffset) {
    struct Case {
        int phase, offset, reference, start;
        bool backwards;
        QVector<int> first, last;  // pan of the first and the last of four heads in the first frames
    } const cases[] = {
        {0, 0, 0, 0, false, {100, 110, 120, 130}, {100, 110, 120, 130}},
        {0, 0, 0, 1, false, {110, 120, 130, 100}, {110, 120, 130, 100}},
        {0, 0, 0, 1, true, {110, 100, 130, 120}, {110, 100, 130, 120}},
        {25, 0, 2, 0, false, {100, 110, 120, 130}, {110, 120, 130, 100}},
        {0, 10, 0, 0, false, {85, 95, 105, 115}, {115, 125, 135, 145}},
        {0, 10, 3, 0, false, {95, 105, 115, 125}, {85, 95, 105, 115}},
        {25, 10, 3, 0, false, {125, 95, 105, 115}, {85, 95, 105, 115}},
        {0, 100, -5, -7, false, {60, 70, 80, 50}, {0, 0, 0, 0}},
    };
    // Four heads with an offset of 10 are spread evenly around the path, at -15, -5, 5 and 15.
    // With reference 3 the last head takes the lowest place, -15, and the first one follows at -5.
    // A phase of 25 percent delays a head by one of the four points per place. Start and reference
    // wrap around: in the last row -7 acts as 1 and -5 as 3, so the first head shows 110 - 50 =
    // 60, while 110 - 150 is limited to 0.
    for (const Case &row : cases) {
        CPanTiltEffect effect;
        effect.phase = row.phase;
        effect.panOffset = row.offset;
        effect.offsetReference = row.reference;
        effect.start = row.start;
        effect.backwards = row.backwards;
        // One point per control makes the path exactly the four controls, hence four frames.
        effect.shape.pointsPerControl = 1;
        effect.shape.controls = {{100 * 256 + 7, 0}, {110 * 256 + 7, 0}, {120 * 256 + 7, 0}, {130 * 256 + 7, 65535}};
        runtime.SetEffect(Bind(effect, 4));
        runtime.Generate();
        ASSERT_EQ(runtime.FrameCount(), 4);
        const auto &cells = runtime.PanTiltCells();
        EXPECT_EQ(Levels8(cells.front().pan), row.first) << row.phase << " " << row.offset << " " << row.reference;
        EXPECT_EQ(Levels8(cells.back().pan), row.last) << row.phase << " " << row.offset << " " << row.reference;
        // Offsets shift the pan by whole coarse steps, so the fine byte keeps the 7 from the
        // controls.
        EXPECT_EQ(cells[1].panFine, QByteArray(4, 7));
    }
}

TEST_F(EffectRuntime, CurvesAreComputedForActiveOrSelectedChannels) {
    CCurveEffect effect(10000);
    effect.channels.resize(3);
    effect.channels[2].active = true;
    effect.channels[2].shape = int(CurveShape::RampUp);
    effect.channels[2].offset = 128;
    effect.channels[2].ratio = 4;
    effect.channels[2].phi = 25;
    effect.channels[2].fine = true;
    runtime.SetEffect(Bind(effect, 2));
    runtime.Generate();
    EXPECT_EQ(runtime.FrameCount(), 200);
    const auto &curves = static_cast<const CCurveEffect &>(*runtime.Effect());
    // Channel 0 isn't active but has curves as the selected channel; channel 1 is neither and
    // stays empty.
    EXPECT_EQ(curves.channels[0].outputs[1].coarse.size(), 200);
    EXPECT_TRUE(curves.channels[1].outputs[1].coarse.isEmpty());
    const auto &outputs = curves.channels[2].outputs;
    // A phi of 25 percent is 50 of the 200 frames, so the second fixture shows at frame 50 what
    // the first one shows at frame 0.
    EXPECT_EQ(outputs[1].coarse.mid(50), outputs[0].coarse.left(150));
    EXPECT_EQ(outputs[1].fine.mid(50), outputs[0].fine.left(150));

    static_cast<CCurveEffect &>(*runtime.Effect()).intensity = 0;
    // The refresh alone applies the new intensity, without another Generate. The reference to the
    // outputs still holds because the same effect stays attached.
    runtime.RefreshCurve();
    EXPECT_EQ(outputs[0].coarse, QByteArray(200, 0));
}

TEST_F(EffectRuntime, CurvesRunOverAMatrixInEightDirections) {
    CMatrix matrix(&desk.Profile(GenericProfile::Dimmer), 1, 4, 2);
    // By how many delays the fixture in the second row of the second column runs ahead.
    const int leads[] = {1, 2, 1, 0, 2, 2, 0, 0};
    for (int direction = 0; direction <= 8; ++direction) {
        CCurveEffect effect(10000);
        effect.channels.resize(1);
        CurveEntry &curve = effect.channels[0];
        curve.shape = int(CurveShape::RampUp);
        curve.offset = 128;
        curve.ratio = 4;
        curve.phi = 100;
        curve.direction = direction;
        auto bound = Bind(effect, 8);
        bound->SetMatrix(&matrix);
        runtime.SetEffect(std::move(bound));
        runtime.Generate();
        const auto &channel = static_cast<const CCurveEffect &>(*runtime.Effect()).channels[0];
        // The delay is as long as the longer side; without a direction it counts as percent of the cycle, as in a row.
        const int lead = direction == 0 ? 200 - 5 * 8 : leads[direction - 1] * 4;
        // Samples have 16 bits, and the coarse output is their upper byte.
        EXPECT_EQ(quint8(channel.outputs[5].coarse[0]), channel.samples[size_t(lead % 200)] >> 8) << direction;
    }
}

TEST_F(EffectRuntime, TheManagerPlaysOneFrameAfterTheOther) {
    CTrichroEffect effect;
    effect.number = 2;
    effect.size = 1;
    effect.reverse = true;
    effect.colors = {{100, 0, 0, 100}, {200, 0, 0, 200}};
    runtime.SetEffect(Bind(effect, 1));
    runtime.Generate();
    CTrichroEffectManager manager(runtime);
    // The cell is looked up anew with each call, so this also follows an effect that is attached
    // later.
    const auto red = [&] { return int(manager.GetColor(runtime.ColorCells()[0]).red); };

    manager.Step(false, 25);
    EXPECT_EQ(manager.GetOffset(), 0);  // not started
    manager.Start(true);
    manager.Step(false, 10);
    // A quarter of the 40 ms frame has passed: 100 + (200 - 100) x 10 / 40 = 125.
    EXPECT_EQ(red(), 125);
    manager.blends = false;
    EXPECT_EQ(red(), 100);
    // Switching off blending holds the colours at their frame, but white is still blended.
    EXPECT_EQ(manager.GetColor(runtime.ColorCells()[0]).white, 125);
    manager.blends = true;
    // However long the step, the manager goes on by one frame and drops the surplus. Counting all
    // 210 ms would give five frames and a quarter, and red would be 175 instead of 200.
    manager.Step(false, 200);
    EXPECT_EQ(manager.GetFrame(), 1);
    EXPECT_EQ(red(), 200);

    manager.Start(true);  // runs already
    EXPECT_EQ(manager.GetFrame(), 1);
    // There is no frame 2, so the position stays as it was.
    manager.SetFrame(2, 0);
    EXPECT_EQ(manager.GetFrame(), 1);
    manager.Reset();
    // After a reset, Start(false) begins at frame 1, whereas Start(true) began at frame 0 above.
    manager.Start(false);
    EXPECT_EQ(manager.GetFrame(), 1);

    // A new effect with a single frame while the clock runs.
    runtime.SetEffect(Bind(CGradientEffect(1000), 1));
    // The manager isn't told about the new effect, and its position comes from one with two
    // frames. Colours have to be readable before Generate, when there are no frames, and after it,
    // when there is one; the next step brings the position back to 0.
    manager.Step(true, 10);
    EXPECT_EQ(red(), 0);
    runtime.Generate();
    EXPECT_EQ(red(), 0);
    manager.Step(false, 10);
    EXPECT_EQ(manager.GetFrame(), 0);
    EXPECT_EQ(red(), 0);
}
