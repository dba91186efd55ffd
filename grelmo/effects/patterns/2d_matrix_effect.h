#pragma once

#include "grelmo/effects/2d_effect.h"
#include "grelmo/effects/patterns/flat_patterns.h"

/// One of twenty flat patterns. It computes a frame for each position of its clock and fades from one to the next.
class C2DMatrixEffect : public C2DEffect {
public:
    C2DMatrixEffect() : C2DEffect(EffectType::Matrix2D) {}
    C2DMatrixEffect(const C2DMatrixEffect &other)
        : C2DEffect(other), pattern(other.pattern), vertical(other.vertical) {}

    /// In the user's language; empty for a number that is no FlatPattern.
    static QString PatternName(int type);
    static EffectIcon PatternIcon(int type);

    EffectIcon Icon() const override { return PatternIcon(pattern.type); }
    void InitName() override;
    void Init(const EffectArea &area) override;
    void FollowCable(const EffectArea &area) override { state.patchOrder = area.PixelTable(); }
    void Play(int elapsedMs) override;
    void Step() override;
    bool CanStepOnBeat() const override { return true; }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// After every change of the settings. `force` starts the pattern from its beginning.
    void InitPattern(bool force);
    /// Makes what follows repeatable.
    void Seed(unsigned seed) { state.random.Seed(seed); }

    PatternSettings pattern;
    bool vertical = false;

private:
    void RenderNextFrame();
    void PaintNextFrame();

    FlatPatternState state;
    QImage previousFrame, nextFrame;
};
