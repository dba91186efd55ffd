/*
 * Picks a preparer and a painter for a flat pattern by its stored number. PrepareFlatPattern
 * brings the settings into range, lets the chosen row adjust them further and set up the shared
 * FlatPatternState, and returns the period in steps. PaintFlatPattern then draws from that same
 * state, so preparation has to come first: it gives the fountain's nozzles and the stack's line
 * their lengths.
 */
#include "grelmo/effects/patterns/flat_patterns.h"

#include "grelmo/effects/patterns/flat_painters.h"

namespace {

constexpr int kTurnSteps = 40;
constexpr int kEllipseSteps = 32;
constexpr int kFewestEllipses = 3;
/// Of patterns that throw the dice anew at every step.
constexpr int kRandomPeriod = 40;

struct Setup {
    PatternSettings &settings;
    bool vertical;
    FlatPatternState &state;
    const Pixels &frame;

    int Along() const { return LengthAlong(frame, vertical); }
    int Across() const { return LengthAcross(frame, vertical); }
    int PatchedPixels() const { return int(state.patchOrder.size()); }
    QRgb Background() const { return PixelOf(settings.colors[0]); }
};

// Circles and rhombus move by one pixel a step, so the picture repeats once all colours have
// passed: 8 colours of 2 pixels take 16 steps.
int PrepareBands(const Setup &setup) {
    return setup.settings.colorCount * setup.settings.size;
}

int PrepareGradient(const Setup &setup) {
    return setup.settings.colorCount * kGradientSteps;
}

int PrepareFountain(const Setup &setup) {
    // The drops replace the count that was set: 120 pixels across give 2, and fewer than 50 still
    // give 1.
    setup.settings.colorCount = std::max(1, setup.Across() / kPixelsPerDrop);
    setup.settings.size = std::min(setup.settings.size, CFountain::kLongestTrail);
    setup.state.fountain.Reset(setup.Across());
    // The painter shifts what the frame holds, so old content would otherwise travel through the
    // picture.
    setup.frame.Fill(setup.Background());
    return kEndlessPeriod;
}

int PrepareHeadlight(const Setup &setup) {
    // Without `vertical` the beams have two ends and look the same after half a turn. Both cases
    // turn by 9 degrees a step.
    return setup.vertical ? kTurnSteps : kTurnSteps / 2;
}

int PrepareBorderLines(const Setup &setup) {
    return LinesPeriod(setup.settings, {setup.frame.width, setup.frame.height});
}

int PrepareLines(const Setup &setup) {
    const PatternSettings &settings = setup.settings;
    return (settings.size + settings.space) * (settings.colorCount - 1);
}

int PrepareEllipse(const Setup &setup) {
    setup.settings.colorCount = std::max(setup.settings.colorCount, kFewestEllipses);
    return kEllipseSteps;
}

int PrepareBubbles(const Setup &setup) {
    // NextInk gives 1 even for a single colour, so there has to be a colour 1.
    setup.settings.colorCount = std::max(setup.settings.colorCount, 2);
    CEffectRandom &random = setup.state.random;
    for (FlatPatternState::Bubble &bubble : setup.state.bubbles) {
        bubble.centre.setX(random.UpTo(setup.frame.width + 1));
        bubble.centre.setY(random.UpTo(setup.frame.height + 1));
        bubble.motion = random.UpTo(100) % 2 ? -1 : 1;
    }
    return kEndlessPeriod;
}

int PrepareGrid(const Setup &setup) {
    return setup.settings.space + setup.settings.size;
}

int PrepareCheckerboard(const Setup &setup) {
    return setup.settings.fade ? 4 : 4 * setup.settings.size;
}

int PrepareTubes(const Setup &setup) {
    setup.state.ink = 0;
    return kRandomPeriod;
}

int PrepareStack(const Setup &setup) {
    setup.state.line.assign(size_t(setup.Along()), setup.Background());
    int period = 1;
    // Each block falls less far than the one before, by the size of a block. In 10 places, blocks
    // of 3 take 10 + 7 + 4 + 1 steps, and the empty frame at position 0 makes it 23. The size must
    // be above 0, or the loop wouldn't end.
    for (int way = setup.Along(); way > 0; way -= setup.settings.size) {
        period += way;
    }
    return period;
}

int PrepareCurtain(const Setup &setup) {
    // Rounded up, so that a narrower last band counts too: 10 pixels with a space of 4 make 3
    // bands.
    const int bands = (setup.Across() + setup.settings.space - 1) / setup.settings.space;
    return setup.Along() * bands + 1;
}

int PrepareDivisions(const Setup &setup) {
    setup.state.cellSize = 0;
    int period = 1;
    // Halves with rounding up: 10 goes through 5, 3 and 2 to 1, which gives a period of 5.
    for (int cell = std::max(setup.frame.width, setup.frame.height); cell > 1; cell = (cell + 1) / 2) {
        ++period;
    }
    return period;
}

int PreparePatchWave(const Setup &setup) {
    setup.state.ink = 1;
    return setup.PatchedPixels();
}

int PrepareHalfWave(const Setup &setup) {
    return (setup.PatchedPixels() + 1) / 2;
}

int PrepareRandom(const Setup &setup) {
    setup.state.ink = 1;
    return kRandomPeriod;
}

struct Row {
    int (*prepare)(const Setup &);
    void (*paint)(const FlatStep &);
};

/// In the order of FlatPattern.
constexpr Row kRows[kFlatPatternCount] = {
    {PrepareGradient, PaintGradient},   {PrepareBands, PaintCircles},       {PrepareBands, PaintFlatRhombus},
    {PrepareFountain, PaintFountain},   {PrepareHeadlight, PaintHeadlight}, {PrepareBorderLines, PaintBorderLines},
    {PrepareBands, PaintWave},          {PrepareLines, PaintLines},         {PrepareEllipse, PaintEllipse},
    {PrepareBubbles, PaintBubbles},     {PrepareGrid, PaintGrid},           {PrepareCheckerboard, PaintCheckerboard},
    {PrepareTubes, PaintTubes},         {PrepareStack, PaintStack},         {PrepareCurtain, PaintCurtain},
    {PrepareDivisions, PaintDivisions}, {PrepareBands, PaintRainbow},       {PreparePatchWave, PaintPatchWave},
    {PrepareHalfWave, PaintHalfWave},   {PrepareRandom, PaintRandom},
};

}  // namespace

int PrepareFlatPattern(PatternSettings &settings, bool vertical, FlatPatternState &state, const Pixels &frame) {
    // Has to come before the preparers, which divide by the space and count down by the size.
    settings.Limit(settings.type == int(FlatPattern::Fountain));
    const Setup setup{settings, vertical, state, frame};
    // A number that stands for no pattern still gets a period of at least 1.
    return IsFlatPattern(settings.type) ? kRows[settings.type].prepare(setup) : PrepareBands(setup);
}

void PaintFlatPattern(int type, const FlatStep &step) {
    if (IsFlatPattern(type) && step.frame.Count() > 0) {
        kRows[type].paint(step);
    }
}
