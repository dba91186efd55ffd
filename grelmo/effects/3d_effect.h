#pragma once

#include "grelmo/effects/2d_effect.h"

/// An effect that fills a volume: it has an image for each stage, and fades each from one frame to the next.
class C3DEffect : public C2DEffect {
public:
    explicit C3DEffect(EffectType type) : C2DEffect(type) {}
    C3DEffect(const C3DEffect &other) : C2DEffect(other) {}

    bool Is3D() const override { return true; }
    void Init(const EffectArea &area) override;
    /// Transparent for a stage that the area didn't have.
    const QImage &StageImage(int stage) const override;
    int StageCount() const { return int(stageImages.size()); }

protected:
    /// Shows the frame that was built last; the kind then builds the next one over it.
    void ShowBuiltFrame();
    /// Shows the way from the frame before to the one that was built last.
    void FadeStages();

    std::vector<QImage> currentStageImages;  ///< the frame that is being built

private:
    std::vector<QImage> previousStageImages;
    std::vector<QImage> stageImages;
};
