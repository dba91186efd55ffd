/*
 * Sets step lengths, copies steps between scenes, cuts them off from their effects and fills them
 * with live levels. The clipboard is a scene of its own that owns clones of the effects, so it
 * doesn't depend on the scene it was copied from. Pasting hands it to InsertStepsOf, which works
 * from any source scene.
 */
#include "tarvik/document/steps/step_edits.h"

#include <QtCore/QSet>
#include <algorithm>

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

}  // namespace

void SetStepTimes(CStepRenderer &step, int fade, int wait) {
    step.fade = fade;
    // A fade of 500 with a wait of 0 stays as it is; only 0 and 0 together give a wait of 40.
    step.wait = fade == 0 && wait == 0 ? kShortestStepMs : wait;
}

void CopySelectedSteps(const CScene &scene) {
    std::unique_ptr<CScene> &copied = GetShow()->Content().copiedSteps;
    // Comes before the check, so copying an empty selection empties the clipboard.
    copied.reset();
    if (scene.selectedSteps.isEmpty()) {
        return;
    }
    copied = std::make_unique<CScene>(scene.name);
    copied->active = scene.active;
    const CEffect *effect = nullptr;
    CEffect *copy = nullptr;
    for (const CStepRenderer *step : scene.selectedSteps) {
        // A new clone begins wherever the effect differs from that of the step before: selected
        // steps of A, A, none, A give two clones of A.
        if (step->effect != effect) {
            effect = step->effect;
            copy = effect ? copied->effects.Append(CloneEffect(effect)) : nullptr;
        }
        copied->steps.Append(std::make_unique<CStepRenderer>(*copied, *step, copy));
    }
    // Its masks don't come along: what only they lit would be dark elsewhere. What they kept dark stays so.
    ChannelMarks masked;
    for (const Mask *mask : scene.masks) {
        for (const Mask::Channel &channel : mask->channels) {
            masked.Set(channel.universe, channel.address, channel.level > 0);
        }
    }
    CEffectSteps::ReleaseUnlit(*copied, masked);
}

void PasteCopiedSteps(CScene &scene, int row) {
    if (const CScene *copied = GetShow()->Content().copiedSteps.get()) {
        InsertStepsOf(*copied, scene, row);
    }
}

void InsertStepsOf(const CScene &source, CScene &scene, int row) {
    scene.PasteSteps(row, ListOf(source.steps));
    scene.active.Add(source.active);
}

void DetachSelectedSteps(CScene &scene) {
    QSet<const CEffect *> effects;
    for (CStepRenderer *step : qAsConst(scene.selectedSteps)) {
        if (step->effect) {
            effects.insert(std::exchange(step->effect, nullptr));
        }
    }
    // All selected steps have let go by now, so none of them keeps an effect in use. The set asks
    // for each effect once, however many steps it made.
    for (const CEffect *effect : qAsConst(effects)) {
        scene.TakeEffectIfUnused(effect);
    }
}

void CopyLiveToSelectedSteps(CScene &scene) {
    GetShow()->layers.CopyLiveToScene(scene);
    for (CStepRenderer *step : qAsConst(scene.selectedSteps)) {
        step->RecordEditLevels(false);
    }
}
