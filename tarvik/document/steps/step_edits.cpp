#include "tarvik/document/steps/step_edits.h"

#include <QtCore/QSet>
#include <algorithm>
#include <functional>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"

namespace {

constexpr int kShortestStepMs = 40;

QVector<const CStepRenderer *> ListOf(const OwnedList<CStepRenderer> &steps) {
    QVector<const CStepRenderer *> list;
    for (const auto &step : steps) {
        list.append(step.get());
    }
    return list;
}

void WriteMarks(const ChannelMarks &marks, Layer &layer) {
    for (size_t universe = 0; universe < layer.size(); ++universe) {
        layer[universe] = marks.Marks(int(universe));
    }
}

}  // namespace

void SetStepTimes(CStepRenderer &step, int fade, int wait) {
    step.fade = fade;
    step.wait = fade == 0 && wait == 0 ? kShortestStepMs : wait;
}

void CopySelectedSteps(const CScene &scene) {
    ShowContent &content = GetShow()->Content();
    content.copiedSteps.Clear();
    content.copiedEffects.Clear();
    const CEffect *effect = nullptr;
    CEffect *copy = nullptr;
    for (const CStepRenderer *step : scene.selectedSteps) {
        if (step->effect != effect) {
            effect = step->effect;
            copy = effect ? content.copiedEffects.Append(CloneEffect(effect)) : nullptr;
        }
        content.copiedSteps.Append(std::make_unique<CStepRenderer>(*step->scene, *step, copy));
    }
    WriteMarks(scene.active, GetShow()->layers.copiedStepLevels);
}

void PasteCopiedSteps(CScene &scene, int row) {
    const OwnedList<CStepRenderer> &copied = GetShow()->Content().copiedSteps;
    if (!copied.IsEmpty()) {
        scene.PasteSteps(row, ListOf(copied));
        scene.MarkChannelsUsed(GetShow()->layers.copiedStepLevels);
    }
}

void InsertStepsOf(const CScene &source, CScene &scene, int row) {
    scene.PasteSteps(row, ListOf(source.steps));
    Layer marks(size_t(GetShow()->UniverseCount()));
    WriteMarks(source.active, marks);
    scene.MarkChannelsUsed(marks);
}

void DetachSelectedSteps(CScene &scene) {
    QSet<const CEffect *> effects;
    for (CStepRenderer *step : qAsConst(scene.selectedSteps)) {
        if (step->effect) {
            effects.insert(std::exchange(step->effect, nullptr));
        }
    }
    for (const CEffect *effect : qAsConst(effects)) {
        scene.TakeEffectIfUnused(effect);
    }
}

void CopyLiveToSelectedSteps(CScene &scene) {
    CLevelLayers &layers = GetShow()->layers;
    // What was set before this edit isn't marked as edited, and would go dark.
    for (const int universe : scene.active.Universes()) {
        Levels &marks = layers.sceneEditMarks[size_t(universe)];
        const Levels &active = *scene.active.Row(universe);
        std::transform(marks.begin(), marks.end(), active.begin(), marks.begin(), std::bit_or<quint8>());
    }
    layers.CopyLiveToScene();
    for (CStepRenderer *step : qAsConst(scene.selectedSteps)) {
        step->CopyToFixtures(false);
    }
}
