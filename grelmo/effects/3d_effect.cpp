#include "grelmo/effects/3d_effect.h"

#include "grelmo/effects/pixels.h"

void C3DEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    for (std::vector<QImage> *images : {&stageImages, &previousStageImages, &currentStageImages}) {
        images->assign(size_t(std::max(area.stages, 0)), image);
    }
}

const QImage &C3DEffect::StageImage(int stage) const {
    return stage >= 0 && stage < StageCount() ? stageImages[size_t(stage)] : image;
}

void C3DEffect::ShowBuiltFrame() {
    for (size_t stage = 0; stage < stageImages.size(); ++stage) {
        CopyPixels(currentStageImages[stage], previousStageImages[stage]);
        CopyPixels(currentStageImages[stage], stageImages[stage]);
    }
}

void C3DEffect::FadeStages() {
    const float blend = Blend();
    if (blend <= 0) {
        return;
    }
    for (size_t stage = 0; stage < stageImages.size(); ++stage) {
        CrossFade(stageImages[stage], previousStageImages[stage], currentStageImages[stage], blend);
    }
}
