/*
 * Paints a picture for each position of the clock and cross-fades from one to the next. When
 * Advance reports a step, RenderNextFrame keeps the finished picture as the start of the fade and
 * paints on in nextFrame; between steps only the blend changes. The painters work with the state
 * and period that InitPattern prepares, and Init stores the pixel table before calling it.
 */
#include "grelmo/effects/patterns/2d_matrix_effect.h"

#include "common/base/texts.h"
#include "grelmo/project/file/project_xml.h"

namespace {

constexpr int kFirstIcon = 30;

/// In the order of FlatPattern.
constexpr Text kNames[kFlatPatternCount] = {
    Text::Gradient, Text::Circles,   Text::Rhombus, Text::Fountain, Text::Headlight,    Text::BorderLines, Text::Wave,
    Text::Lines,    Text::Ellipse,   Text::Bubbles, Text::Grid,     Text::Checkerboard, Text::Tubes,       Text::Stack,
    Text::Curtain,  Text::Divisions, Text::Rainbow, Text::Wave,     Text::HalfWave,     Text::Random,
};

// The grid painter uses two colours and the checkerboard four, whatever colorCount says, so these
// numbers are stored for them.
int StoredColorCount(const PatternSettings &pattern) {
    switch (FlatPattern(pattern.type)) {
        case FlatPattern::Fountain:
        case FlatPattern::Grid:
            return 2;
        case FlatPattern::Checkerboard:
            return 4;
        default:
            return pattern.colorCount;
    }
}

}  // namespace

QString C2DMatrixEffect::PatternName(int type) {
    return IsFlatPattern(type) ? Translate(kNames[type]) : QString();
}

EffectIcon C2DMatrixEffect::PatternIcon(int type) {
    return IsFlatPattern(type) ? EffectIcon(QStringLiteral("Icons_48x48.png"), kFirstIcon + type) : EffectIcon();
}

void C2DMatrixEffect::InitName() {
    if (name.isEmpty()) {
        name = PatternName(pattern.type);
    }
}

void C2DMatrixEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    // Also for the other patterns: an editor may change the type later.
    state.patchOrder = area.PixelTable();
    InitPattern(false);
    if (IsBeatDriven()) {
        Step();
    }
}

void C2DMatrixEffect::InitPattern(bool force) {
    // Starts from the picture now shown, so that a changed pattern fades in from it.
    CopyPixels(image, nextFrame);
    period = PrepareFlatPattern(pattern, vertical, state, Pixels(nextFrame));
    Restart(force);
    RenderNextFrame();
}

void C2DMatrixEffect::Play(int elapsedMs) {
    if (Advance(1, elapsedMs)) {
        RenderNextFrame();
        if (CatchUp()) {
            // A second step in one call is painted straight onto nextFrame; previousFrame keeps
            // the picture from before both, and the fade spans them.
            PaintNextFrame();
        }
    }
    if (const float blend = Blend(); blend > 0) {
        CrossFade(image, previousFrame, nextFrame, blend);
    }
}

void C2DMatrixEffect::Step() {
    StepForward();
    stepDelta = 1;
    RenderNextFrame();
}

void C2DMatrixEffect::RenderNextFrame() {
    // The finished picture must be saved before painting changes nextFrame in place. `image` gets
    // it too, because Play leaves `image` alone while the blend is 0.
    CopyPixels(nextFrame, previousFrame);
    CopyPixels(nextFrame, image);
    PaintNextFrame();
}

void C2DMatrixEffect::PaintNextFrame() {
    PaintFlatPattern(pattern.type, {{pattern, position, period}, vertical, stepDelta, state, Pixels(nextFrame)});
}

void C2DMatrixEffect::Load(CProjectXml &file) {
    C2DEffect::Load(file);
    pattern.Load(file);
    pattern.Limit(pattern.type == int(FlatPattern::Fountain));
    file.ReadBool("VNEVertical", vertical);
}

void C2DMatrixEffect::Save(CProjectXml &file) const {
    C2DEffect::Save(file);
    pattern.SaveAttributes(file);
    file.WriteBool("VNEVertical", vertical);
    SaveEffectColors(file, pattern.colors, StoredColorCount(pattern));
}
