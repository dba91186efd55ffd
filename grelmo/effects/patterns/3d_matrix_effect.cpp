/*
 * Runs a space pattern in the stage images, and leaves them alone in Play when the layout is flat.
 * InitPattern prepares the state and the period that the painter needs; after that Play paints
 * when the clock steps and calls FadeStages every time.
 */
#include "grelmo/effects/patterns/3d_matrix_effect.h"

#include "common/base/texts.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

constexpr int kDefaultSpeed = 10;

struct Look {
    // Empty for the pattern whose name is not translated; PatternName checks this before it
    // dereferences and gives a fixed word instead.
    std::optional<Text> name;
    int icon;
};

/// In the order of SpacePattern.
constexpr Look kLooks[kSpacePatternCount] = {
    {Text::Random, 49},    {Text::Circles, 31}, {Text::Rhombus, 32}, {Text::Fountain, 33},
    {Text::Headlight, 34}, {Text::Wave, 51},    {std::nullopt, 52},  {Text::Lines, 35},
};

}  // namespace

C3DMatrixEffect::C3DMatrixEffect() : C3DEffect(EffectType::Matrix3D) {
    speed = kDefaultSpeed;
}

QString C3DMatrixEffect::PatternName(int type) {
    if (!IsSpacePattern(type)) {
        return {};
    }
    return kLooks[type].name ? Translate(*kLooks[type].name) : QStringLiteral("Hyperbol");
}

EffectIcon C3DMatrixEffect::PatternIcon(int type) {
    return IsSpacePattern(type) ? EffectIcon(QStringLiteral("Icons_48x48.png"), kLooks[type].icon) : EffectIcon();
}

void C3DMatrixEffect::Init(const EffectArea &area) {
    C3DEffect::Init(area);
    // An area without a layout counts as a volume.
    inVolume = !area.layout || area.layout->is3D;
    InitPattern(false);
}

void C3DMatrixEffect::InitPattern(bool force) {
    period = PrepareSpacePattern(pattern, direction, state, currentStageImages);
    Restart(force);
}

void C3DMatrixEffect::Play(int elapsedMs) {
    if (!inVolume) {
        return;
    }
    if (Advance(1, elapsedMs)) {
        ShowBuiltFrame();
        PaintNextFrame();
        // A second step is painted without another ShowBuiltFrame, which thus runs at most once in
        // a call.
        if (CatchUp()) {
            PaintNextFrame();
        }
    }
    FadeStages();
}

void C3DMatrixEffect::PaintNextFrame() {
    PaintSpacePattern(pattern.type, {{pattern, position, period}, direction, state, currentStageImages});
}

void C3DMatrixEffect::Load(CProjectXml &file) {
    C3DEffect::Load(file);
    // Type and direction get a fixed value before they are read, so the result does not depend on
    // what the object held before.
    pattern.type = 0;
    pattern.Load(file);
    pattern.Limit(pattern.type == int(SpacePattern::Fountain));
    direction = SpaceDirection::ToLastStage;
    file.ReadClamped("VNDirection", direction, 0, int(SpaceDirection::ToLastStage));
}

void C3DMatrixEffect::Save(CProjectXml &file) const {
    C3DEffect::Save(file);
    pattern.SaveAttributes(file);
    file.WriteInt("VNDirection", int(direction));
    // The fountain stores two colours whatever colorCount says.
    SaveEffectColors(file, pattern.colors, pattern.type == int(SpacePattern::Fountain) ? 2 : pattern.colorCount);
}
