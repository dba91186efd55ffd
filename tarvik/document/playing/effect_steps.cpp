#include "tarvik/document/playing/effect_steps.h"

#include "common/profiles/profile_policy.h"
#include "tarvik/document/playing/effect_renderer.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/playing/effect_worker.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

/// Stored levels for pan, tilt and colours are meant for profiles that have such heads.
bool TakesStoredLevel(const CFixtureProfileData &profile, const CProfileChannel &channel) {
    if (channel.IsPosition()) {
        return !profile.tables.pairs.empty();
    }
    return !channel.IsColorComponent(kDeskProfiles) || !profile.tables.heads.empty();
}

/// Null when the steps of the replaced effect are all that the scene has.
const CStepRenderer *FirstStepThatStays(const CScene &scene, bool replace) {
    const CEffect *replaced = replace && scene.currentStep ? scene.currentStep->effect : nullptr;
    for (const auto &step : scene.steps) {
        if (!replaced || step->effect != replaced) {
            return step.get();
        }
    }
    return nullptr;
}

/// Makes room for the steps of an edited effect and returns where they go: in the place of the effect at the current
/// step, or behind that step.
int MakeRoom(CScene &scene, bool replace) {
    const int current = scene.steps.IndexOf(scene.currentStep);
    if (current < 0) {
        return scene.steps.Count();
    }
    const CEffect *old = scene.currentStep->effect;
    if (!replace) {
        return scene.NextVisibleStep(current);
    }
    if (!old) {
        return scene.steps.Count();
    }
    int first = current;
    while (first > 0 && scene.steps.At(first - 1)->effect == old) {
        --first;
    }
    scene.ClearStepSelection();
    for (int count = scene.NextVisibleStep(first) - first; count > 0; --count) {
        scene.steps.Take(first);
    }
    scene.TakeEffectIfUnused(old);
    return first;
}

}  // namespace

void CEffectSteps::ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int position) {
    if (!effect) {
        return;
    }
    // Plain scenes are computed while a show is read, and then nothing may play.
    const bool breathes = scene.IsEffectScene();
    CEffectRuntime runtime;
    runtime.SetEffect(std::move(effect));
    CEffectWorker::Compute(runtime, breathes ? breathe : nullptr);
    Insert(Render(runtime, scene, nullptr, breathes), scene, position);
    CEffectWorker::Discard(runtime);
}

CEffectSteps::Rendered CEffectSteps::Render(const CEffectRuntime &computed, CScene &scene,
                                            const CStepRenderer *companion, bool breathes) const {
    Rendered rendered;
    if (!computed.Effect() || !computed.Effect()->HasEnabledFixture()) {
        return rendered;
    }
    rendered.effect = CloneEffect(computed.Effect());
    if (scene.IsEffectScene()) {
        static_cast<CEffectScene &>(scene).usedChannels.Clear();
    }
    CEffectRenderer renderer(computed, *rendered.effect, scene, breathes ? breathe : nullptr);
    rendered.steps = renderer.Render(companion);
    return rendered;
}

void CEffectSteps::Insert(Rendered rendered, CScene &scene, int position) {
    if (rendered.steps.empty()) {
        return;
    }
    if (rendered.effect->Type() == EffectType::MatrixVideo) {
        // A video fills its scene.
        scene.ClearSteps();
        position = 0;
        rendered.steps.front()->wait = static_cast<const CMatrixVideoEffect &>(*rendered.effect).videoLength;
    }
    for (auto &step : rendered.steps) {
        scene.steps.Insert(position++, std::move(step));
    }
    const CEffect &effect = *scene.effects.Append(std::move(rendered.effect));
    if (scene.IsEffectScene()) {
        WriteEffectSceneLevels(static_cast<CEffectScene &>(scene), effect);
    }
}

void CEffectSteps::WriteEffectSceneLevels(CEffectScene &scene, const CEffect &effect) {
    const ShowContent &content = show.Content();
    for (const Mask::Channel &stored : scene.dmxLevels) {
        if (!content.IsChannel(stored.universe, stored.address)) {
            continue;
        }
        // The fixture that owns the channel takes the level; the scene controls no other channel of it.
        CFixture &owner = *show.patch.GetOwner(stored.universe, stored.address);
        for (const auto &step : scene.steps) {
            step->FindOrAddWriter(owner).SetLevel(stored.address - owner.Address(), stored.level);
        }
        scene.usedChannels.Set(stored.universe, stored.address);
    }
    if (scene.profileLevels.empty()) {
        return;
    }
    for (const EffectFixture &entry : effect.fixtures) {
        const CFixture *fixture = entry.enabled ? entry.fixture : nullptr;
        const auto *stored = fixture && fixture->profile ? scene.FindProfileEntry(*fixture->profile) : nullptr;
        if (!stored) {
            continue;
        }
        for (const CEffectScene::ProfileLevels::Level &level : stored->levels) {
            const CProfileChannel *channel = fixture->profile->GetChannel(level.channel);
            if (!channel || !TakesStoredLevel(*fixture->profile, *channel)) {
                continue;
            }
            for (const auto &step : scene.steps) {
                if (const auto writer = step->FindWriter(fixture)) {
                    fixture->WriteChannelLevel(nullptr, *writer, *channel, level.level);
                }
            }
            if (content.IsChannel(fixture->Universe(), fixture->Address() + level.channel)) {
                scene.usedChannels.Set(fixture->Universe(), fixture->Address() + level.channel);
            }
        }
    }
}

void CEffectSteps::ApplyEffectToScene(CScene *scene, bool replace, Refresh refresh, int step, int ms) {
    CEffectRuntime &runtime = show.effectRuntime;
    if (!scene || !runtime.Effect()) {
        runtime.Clear(true);
        return;
    }
    if (scene->IsEffectScene()) {
        // Its instances have steps of their own.
        scene->ClearSteps();
        scene->effects.Append(CloneEffect(runtime.Effect()));
    } else {
        ApplyToPlainScene(*scene, replace);
    }
    runtime.Clear(true);
    GetDesk().state.showChanges.Add();
    if (scene->IsEffectScene() && refresh != Refresh::None) {
        show.effectPlayback.RefreshEffectScene(static_cast<CEffectScene &>(*scene), refresh == Refresh::Start, step,
                                               ms);
    }
}

void CEffectSteps::ApplyToPlainScene(CScene &scene, bool replace) {
    const CEffectRuntime *runtime = &show.effectRuntime;
    CEffectRuntime fresh;  // windows may look at the other one meanwhile
    if (runtime->FrameCount() == 0) {
        fresh.SetEffect(CloneEffect(runtime->Effect()));
        CEffectWorker::Compute(fresh, breathe);
        runtime = &fresh;
    }
    if (runtime->FrameCount() == 0) {
        return;
    }
    Rendered rendered = Render(*runtime, scene, FirstStepThatStays(scene, replace), true);
    CEffectWorker::Discard(fresh);
    if (rendered.steps.empty()) {
        return;
    }
    const int count = int(rendered.steps.size());
    const int timeInStep = scene.timeInStep;
    const CStepRenderer *first = rendered.steps.front().get();
    Insert(std::move(rendered), scene, MakeRoom(scene, replace));
    if (scene.steps.Count() > count) {
        scene.SyncStepFixtures(first, scene.steps.At(0));
    }
    scene.ComputeDuration();

    // A scene that plays knows its step by number too.
    if (scene.currentStep) {
        scene.GoToStep(scene.steps.IndexOf(scene.currentStep), timeInStep);
    } else {
        scene.GoToStep(scene.steps.IndexOf(first), 0);
    }
    if (scene.selectedSteps.isEmpty()) {
        scene.SelectVisibleStep(scene.GetVisibleIndex(first));
    }
}

void CEffectSteps::WritePresetEffectLevels(const CPresetEffect &effect, CStepRenderer &step) {
    for (const EffectFixture &entry : effect.fixtures) {
        const auto writer = entry.enabled && entry.fixture ? step.FindWriter(entry.fixture) : std::nullopt;
        if (!writer) {
            continue;
        }
        CEffectRenderer::ForEachPresetLevel(effect, *entry.fixture, [&](const CProfileChannel &channel, quint8 level) {
            entry.fixture->WriteChannelLevel(nullptr, *writer, channel, level);
        });
    }
}

void CEffectSteps::RenderPresetEffect(CEffectScene &scene, bool selectionOnly) {
    if (!scene.IsPresetEffect()) {
        return;
    }
    const auto &effect = static_cast<const CPresetEffect &>(*scene.FirstEffect());
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    for (const auto &instance : show.Content().runningEffectScenes) {
        if (instance->source != &scene || instance->steps.IsEmpty()) {
            continue;
        }
        for (CFixtureLevelWriter writer : instance->steps.At(0)->Writers()) {
            CFixture &fixture = writer.Fixture();
            if (!instance->IsBoundTo(&fixture) ||
                (!selected.isEmpty() && !(selectionOnly && selected.contains(&fixture)))) {
                continue;
            }
            // The cells that were selected at the start count, not those that are selected now.
            CEffectRenderer::ForEachPresetLevel(effect, fixture, [&](const CProfileChannel &channel, quint8 level) {
                if (instance->usedChannels.Test(fixture.Universe(), fixture.Address() + channel.index)) {
                    writer.SetLevel(channel.index, level);
                }
            });
        }
    }
}
