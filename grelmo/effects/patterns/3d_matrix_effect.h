#pragma once

#include "grelmo/effects/3d_effect.h"
#include "grelmo/effects/patterns/space_patterns.h"

/// One of eight patterns through the volume of a 3D project. In a flat project it shows nothing.
class C3DMatrixEffect : public C3DEffect {
public:
    C3DMatrixEffect();
    C3DMatrixEffect(const C3DMatrixEffect &other)
        : C3DEffect(other), pattern(other.pattern), direction(other.direction) {}

    /// In the user's language; empty for a number that is no SpacePattern.
    static QString PatternName(int type);
    static EffectIcon PatternIcon(int type);

    EffectIcon Icon() const override { return PatternIcon(pattern.type); }
    void InitName() override { name = QStringLiteral("3D Matrix Effect"); }
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// After every change of the settings. `force` starts the pattern from its beginning.
    void InitPattern(bool force);
    const SpaceExtents &Extents() const { return state.extents; }
    /// Makes what follows repeatable.
    void Seed(unsigned seed) { state.random.Seed(seed); }

    PatternSettings pattern;
    SpaceDirection direction = SpaceDirection::ToLastStage;

private:
    void PaintNextFrame();

    SpacePatternState state;
    bool inVolume = false;
};
