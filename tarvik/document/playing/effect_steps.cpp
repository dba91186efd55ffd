/*
 * Puts computed effects into scenes as steps and keeps stored levels, active channels and the
 * notes about those steps in line with them. An effect is rendered by CEffectRenderer into steps
 * plus the copy of the effect that they refer to, and both then move into the scene together.
 * Effect scenes get their stored levels written over the result. In plain scenes an edited effect
 * is rendered on top of a backdrop, takes the place of the old one or goes behind the current
 * step, and channels that nothing needs any more are released. Rendering may let ticks run, so
 * what depends on the current step is read again afterwards.
 */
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

/// The effect that an edited one takes the place of; null for none.
const CEffect *ReplacedEffect(const CScene &scene, bool replace) {
    return replace && scene.currentStep ? scene.currentStep->effect : nullptr;
}

/// The new steps get the fixtures of those that stay at once: to add them to thousands of steps takes long.
void AddFixturesThatStay(CStepRenderer &under, const CScene &scene, const CEffect *replaced) {
    std::vector<CFixture *> fixtures;
    for (const auto &step : scene.steps) {
        if (!replaced || step->effect != replaced) {
            for (const CFixtureLevelWriter &writer : step->Writers()) {
                fixtures.push_back(&writer.Fixture());
            }
            // The first step that stays stands for the others, so there is no need to walk through
            // them all.
            break;
        }
    }
    under.AddMissingFixtures(fixtures);
}

/// Calls use(writer, index) for each level of the step on these channels.
template <class Use>
void ForEachLevel(CStepRenderer &step, const ChannelMarks &channels, Use use) {
    // The writer is a handle passed by value: what the callback stores through it lands in the
    // step. A universe without marks has no row, which ends the loop for that fixture at once.
    for (CFixtureLevelWriter writer : step.Writers()) {
        const CFixture &fixture = writer.Fixture();
        for (int i = 0; channels.Row(fixture.Universe()) && i < writer.Count(); ++i) {
            if (channels.Test(fixture.Universe(), fixture.Address() + i)) {
                use(writer, i);
            }
        }
    }
}

/// In place of their sum: what the effect made is covered by stored levels, or it would make other steps now.
constexpr quint32 kCovered = 1;

/// A playing effect that loses a fixture keeps its steps. Made again, they would show the others moved up into the gap;
/// only a matrix keeps that.
bool HasLostFixture(const CEffect &effect) {
    // Takes the channels of the fixtures that are still there away from a copy of the driven ones.
    // If two fixtures drove channels 1 to 5 and 6 to 10 and the second has gone, 6 to 10 are left
    // over and the effect has lost a fixture.
    ChannelMarks others = effect.driven;
    for (const EffectFixture &entry : effect.fixtures) {
        for (int i = 0; entry.fixture && i < entry.fixture->ChannelCount(); ++i) {
            others.Set(entry.fixture->Universe(), entry.fixture->Address() + i, false);
        }
    }
    return !effect.Matrix() && !others.IsEmpty();
}

/// A sum of the levels that the effect of the first step has in its steps, as far as they belong to the scene. They may
/// be many millions, so `breathe` is called often.
template <class Iterator>
quint32 SumUp(Iterator step, Iterator end, const std::function<void()> &breathe) {
    // The first step must have an effect. The sum ends at the first step with another one, so the
    // steps of an effect have to stand in a row.
    const CEffect &effect = *(*step)->effect;
    const ChannelMarks &marks = (*step)->scene->active;
    quint32 sum = 0;
    for (; step != end && (*step)->effect == &effect; ++step) {
        (*step)->ForEachRun([&](const LevelRun &run) {
            const Levels *driven = effect.driven.Row(run.universe), &active = marks.Marks(run.universe);
            for (int k = 0; driven && k < run.count && run.address + k < kUniverseChannels; ++k) {
                if ((*driven)[size_t(run.address + k)]) {
                    // Adding 1 tells an active channel at level 0 from an inactive one. Active
                    // levels 0 and 9 give 1 and then 1 * 31 + 10 = 41; with the first channel
                    // inactive the sum is 10. The factor makes the order count, and overflow
                    // simply wraps, as the type is unsigned.
                    sum = sum * 31 + (active[size_t(run.address + k)] ? run.levels[k] + 1u : 0u);
                }
            }
        });
        if (breathe) {
            breathe();
        }
    }
    return sum;
}

/// An instance plays on the cells that it was bound to, whatever is selected while its steps are made.
class CBoundCells {
public:
    // The cells are exchanged for as long as this object lives; the destructor puts them back on
    // every way out.
    explicit CBoundCells(CScene &scene)
        : instance(scene.IsEffectScene() ? static_cast<CEffectScene *>(&scene) : nullptr) {
        Swap();
    }
    ~CBoundCells() { Swap(); }
    Q_DISABLE_COPY(CBoundCells)

    void Swap() {
        if (!instance) {
            return;
        }
        // Exchanging twice restores both sides, so the same call serves to enter, to leave and to
        // pause.
        for (auto i = instance->boundFixtures.begin(); i != instance->boundFixtures.end(); ++i) {
            i.key()->selectedCells.swap(*i);
        }
    }

private:
    // Null for a plain scene, where Swap then does nothing.
    CEffectScene *instance;
};

/// Makes room for the steps of an edited effect and returns where they go: in the place of the effect at the current
/// step, or behind that step.
int MakeRoom(CScene &scene, bool replace) {
    // Has to come before the index is taken, so that the index fits the steps that remain.
    scene.DropEmptyStart();
    const int current = scene.steps.IndexOf(scene.currentStep);
    if (current < 0) {
        return scene.steps.Count();
    }
    const CEffect *old = scene.currentStep->effect;
    if (!replace) {
        // The steps of one effect count as one visible step, so the new ones never land in the
        // middle of an effect.
        return scene.NextVisibleStep(current);
    }
    if (!old) {
        return scene.steps.Count();
    }
    int first = current;
    // The current step can be any step of the effect. If the effect has steps 2 to 5 and step 4 is
    // current, this goes back to 2, and the loop below takes four steps out at index 2.
    while (first > 0 && scene.steps.At(first - 1)->effect == old) {
        --first;
    }
    // The selection holds pointers to steps, so it is emptied before steps are taken out.
    scene.ClearStepSelection();
    for (int count = scene.NextVisibleStep(first) - first; count > 0; --count) {
        scene.steps.Take(first);
    }
    // Only now, with its steps gone, can the effect turn out to be unused.
    scene.TakeEffectIfUnused(old);
    return first;
}

}  // namespace

CEffectSteps::CEffectSteps(CShow &show) : show(show) {}

CEffectSteps::~CEffectSteps() = default;

// Computes, renders and inserts in one go, with a runtime of its own, so the effect being edited
// in the show is not touched. A null effect is ignored.
void CEffectSteps::ComputeEffect(std::unique_ptr<CEffect> effect, CScene &scene, int position,
                                 const CStepRenderer *under) {
    if (!effect) {
        return;
    }
    // Plain scenes are computed while a show is read, and then nothing may play.
    const bool breathes = scene.IsEffectScene();
    CEffectRuntime runtime;
    runtime.SetEffect(std::move(effect));
    CEffectWorker::Compute(runtime, breathes ? breathe : nullptr);
    CBoundCells cells(scene);
    // A tick that runs in between has to see the real selection, so the bound cells are taken out
    // around the callback and put back after it.
    const auto breatheWithSelection = [this, &cells] {
        cells.Swap();
        breathe();
        cells.Swap();
    };
    // The wrapper is passed on only if there is a callback to wrap, since calling an empty
    // std::function throws.
    Insert(Render(runtime, scene, under, breathes && breathe ? breatheWithSelection : std::function<void()>()), scene,
           position);
    CEffectWorker::Discard(runtime);
}

CEffectSteps::Rendered CEffectSteps::Render(const CEffectRuntime &computed, CScene &scene, const CStepRenderer *under,
                                            const std::function<void()> &breathes) const {
    Rendered rendered;
    if (!computed.Effect() || !computed.Effect()->HasEnabledFixture()) {
        return rendered;
    }
    // The steps point to this copy and not to the computed effect, so both travel together in the
    // result.
    rendered.effect = CloneEffect(computed.Effect());
    rendered.steps = CEffectRenderer(computed, *rendered.effect, scene, under, breathes).Render();
    // The sum is noted for plain scenes, whose steps can be edited later; AreAsMade compares
    // against it.
    if (!scene.IsEffectScene() && !rendered.steps.empty()) {
        rendered.effect->madeLevels = SumUp(rendered.steps.begin(), rendered.steps.end(), breathes);
    }
    return rendered;
}

// Takes over steps and effect. Without steps, the scene stays as it is.
void CEffectSteps::Insert(Rendered rendered, CScene &scene, int position) {
    if (rendered.steps.empty()) {
        return;
    }
    if (rendered.effect->Type() == EffectType::MatrixVideo) {
        // A video fills its scene.
        scene.ClearSteps();
        position = 0;
        // The length of the video becomes the wait of the first step.
        rendered.steps.front()->wait = static_cast<const CMatrixVideoEffect &>(*rendered.effect).videoLength;
    }
    for (auto &step : rendered.steps) {
        scene.steps.Insert(position++, std::move(step));
    }
    CEffect &effect = *scene.effects.Append(std::move(rendered.effect));
    if (scene.IsEffectScene()) {
        // Starts from what the effect drives. The call below adds the channels of the stored
        // levels, so it has to come second.
        static_cast<CEffectScene &>(scene).usedChannels = effect.driven;
        WriteEffectSceneLevels(static_cast<CEffectScene &>(scene), effect);
    }
}

// `firstStep` must be the first step of its effect, because the noted sum covers the whole run
// from there.
bool CEffectSteps::AreAsMade(const CScene &scene, int firstStep, const std::function<void()> &breathe) {
    const CEffect &effect = *scene.steps.At(firstStep)->effect;
    return effect.Type() == EffectType::MatrixVideo ||
           SumUp(scene.steps.begin() + firstStep, scene.steps.end(), breathe) == effect.madeLevels;
}

// Takes the present levels as the new reference. Going by visible steps visits each run of an
// effect once. An effect that is marked as covered stays so, since its steps can no longer be
// compared with what it would make.
void CEffectSteps::NoteMade(CScene &scene) {
    for (int i = 0; i < scene.steps.Count(); i = scene.NextVisibleStep(i)) {
        if (CEffect *effect = scene.steps.At(i)->effect; effect && effect->madeLevels != kCovered) {
            effect->madeLevels =
                HasLostFixture(*effect) ? kCovered : SumUp(scene.steps.begin() + i, scene.steps.end(), nullptr);
        }
    }
}

void CEffectSteps::ClearLevels(CStepRenderer &step, const ChannelMarks &channels) {
    ForEachLevel(step, channels, [](CFixtureLevelWriter writer, int i) { writer.StoreLevel(i, 0); });
}

// `former` holds the channels that the replaced effect drove. They stay active if another effect
// drives them or if a step has light on them. With 1 to 4 as former channels, 1 and 2 driven by
// another effect and light on 3, only 4 is released. The scene must have at least one step unless
// nothing is left to release.
void CEffectSteps::ReleaseUnlit(CScene &scene, const ChannelMarks &former) {
    ChannelMarks released = former;
    for (const auto &effect : scene.effects) {
        released.Remove(effect->driven);
    }
    if (released.IsEmpty()) {
        return;
    }
    // The highest levels of all steps in one, since there may be thousands.
    CStepRenderer highest(scene, *scene.steps.At(0), nullptr);
    for (const auto &step : scene.steps) {
        for (const CFixtureLevelWriter &writer : step->Writers()) {
            CFixtureLevelWriter top = highest.FindOrAddWriter(writer.Fixture());
            for (int i = 0; i < writer.Count(); ++i) {
                top.StoreLevel(i, std::max(top.Level(i), writer.Level(i)));
            }
        }
    }
    ForEachLevel(highest, former, [&released](const CFixtureLevelWriter &writer, int i) {
        if (writer.HasLight(i)) {
            released.Set(writer.Fixture().Universe(), writer.Fixture().Address() + i, false);
        }
    });
    scene.active.Remove(released);
    // Comes after the removal, so that the masks act on the reduced set of channels.
    for (const Mask *mask : qAsConst(scene.masks)) {
        scene.ApplyMask(mask, true);
    }
}

// --- Effects that are edited

std::unique_ptr<CScene> CEffectSteps::NewBackdrop(const CScene &scene) {
    // The result has the step to render on at index 0: a copy of the current one, or an empty one
    // if there is none. It refers to no effect. What the effect of the current step drives is
    // cleared in it, so a new version does not show the old one underneath. The given scene is not
    // changed.
    auto backdrop = std::make_unique<CScene>(scene, 0);
    const CStepRenderer empty(*backdrop);
    CStepRenderer &step = *backdrop->steps.Append(
        std::make_unique<CStepRenderer>(*backdrop, scene.currentStep ? *scene.currentStep : empty, nullptr));
    backdrop->selectedSteps.append(&step);
    if (const CEffect *own = scene.currentStep ? scene.currentStep->effect : nullptr) {
        ClearLevels(step, own->driven);
        backdrop->active.Remove(own->driven);
        // Starts with all fixtures of the step and drops those that still have an active channel.
        // What remains was there only for the effect and is removed.
        QSet<const CFixture *> leaving;
        for (const CFixtureLevelWriter &writer : step.Writers()) {
            leaving.insert(&writer.Fixture());
        }
        ForEachLevel(step, backdrop->active,
                     [&leaving](const CFixtureLevelWriter &writer, int) { leaving.remove(&writer.Fixture()); });
        step.RemoveFixtures(leaving);
    }
    return backdrop;
}

// Holds on to the state at this moment. ApplyToPlainScene uses it up; without it, a backdrop is
// made when the effect is applied.
void CEffectSteps::BeginBackdrop(const CScene &scene) {
    backdrop = NewBackdrop(scene);
}

// Fixtures of the edited effect keep the levels of the current step underneath, and the others get
// 0. Channels that are active in the backdrop keep their value in either case. Does nothing
// without a backdrop, an edited effect and a current step.
void CEffectSteps::KeepFrameOfLamps(const CScene &scene) {
    const CEffect *added = show.effectRuntime.Effect();
    if (!backdrop || !added || !scene.currentStep) {
        return;
    }
    QSet<const CFixture *> lamps;
    for (const EffectFixture &entry : added->fixtures) {
        if (entry.enabled) {
            lamps.insert(entry.fixture);
        }
    }
    CStepRenderer &under = *backdrop->steps.At(0);
    // Fixtures that are only in the scene need a writer too, or the loop below would not reach
    // them.
    AddFixturesThatStay(under, scene, nullptr);
    for (CFixtureLevelWriter writer : under.Writers()) {
        const CFixture &lamp = writer.Fixture();
        const auto frame = lamps.contains(&lamp) ? scene.currentStep->FindWriter(&lamp) : std::nullopt;
        for (int i = 0; i < writer.Count(); ++i) {
            const int universe = lamp.Universe(), address = lamp.Address() + i;
            if (backdrop->active.Test(universe, address)) {
                continue;  // set by hand
            }
            const CProfileChannel *const channel = frame ? lamp.profile->GetChannel(i) : nullptr;
            const bool isKept = channel && lamp.UsesChannel(*channel);  // other cells are like other lamps
            const quint8 level = isKept ? frame->Level(i) : quint8(0);
            writer.StoreLevel(i, level);
            // Only channels that the scene controls go to the edit layer as well.
            if (isKept && scene.active.Test(universe, address)) {
                show.edit.SetLevel(EditLayer::Scene, universe, address, level);
            }
        }
    }
}

// After an effect was applied, the pointer is usually null already, as ApplyToPlainScene moves the
// backdrop out; then this has no effect.
void CEffectSteps::EndBackdrop() {
    backdrop.reset();
}

// Writes two kinds of stored levels into all steps: first those for single channels, then those
// for all enabled fixtures of a profile. The second kind is written over the first.
void CEffectSteps::WriteEffectSceneLevels(CEffectScene &scene, CEffect &effect) {
    const ShowContent &content = show.Content();
    const auto use = [&](int universe, int address) {
        scene.usedChannels.Set(universe, address);
        // Once a stored level lies on a driven channel, the steps no longer show what the effect
        // made, and the sum is replaced by the mark for that.
        effect.madeLevels = effect.driven.Test(universe, address) ? kCovered : effect.madeLevels;
    };
    for (const Mask::Channel &stored : scene.dmxLevels) {
        // Levels for channels that do not exist in the show are passed over; the owner below is
        // used without a check.
        if (!content.IsChannel(stored.universe, stored.address)) {
            continue;
        }
        // The fixture that owns the channel takes the level; the scene controls no other channel of it.
        CFixture &owner = *show.patch.GetOwner(stored.universe, stored.address);
        for (const auto &step : scene.steps) {
            // The writer counts from the start of the fixture: channel 105 of a fixture at address
            // 101 has index 4.
            step->FindOrAddWriter(owner).SetLevel(stored.address - owner.Address(), stored.level);
        }
        use(stored.universe, stored.address);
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
                    // Null for the marks, because a stored level must not count as driven by the
                    // effect.
                    fixture->WriteChannelLevel(nullptr, *writer, *channel, level.level);
                }
            }
            if (content.IsChannel(fixture->Universe(), fixture->Address() + level.channel)) {
                use(fixture->Universe(), fixture->Address() + level.channel);
            }
        }
    }
}

// The edited effect is taken from the show's runtime, which is cleared on every path, even when
// there is no scene to apply it to. An effect scene just stores a copy; a plain scene gets the
// steps.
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
    // Must wait until here, as both branches above still read the effect from it.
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
    // No frames means that the effect was not computed yet, so that is done now on a copy.
    if (runtime->FrameCount() == 0) {
        fresh.SetEffect(CloneEffect(runtime->Effect()));
        CEffectWorker::Compute(fresh, breathe);
        runtime = &fresh;
    }
    if (runtime->FrameCount() == 0) {
        return;
    }
    // Moving leaves the member null, so a backdrop serves for one effect only.
    const std::unique_ptr<CScene> under = backdrop ? std::move(backdrop) : NewBackdrop(scene);
    AddFixturesThatStay(*under->steps.At(0), scene, ReplacedEffect(scene, replace));
    Rendered rendered = Render(*runtime, scene, under->steps.At(0), breathe);
    CEffectWorker::Discard(fresh);
    if (rendered.steps.empty()) {
        return;
    }
    const int count = int(rendered.steps.size());
    // Read after the rendering, during which a tick may have moved the scene on, and before the
    // steps change.
    const int timeInStep = scene.timeInStep;
    const CStepRenderer *first = rendered.steps.front().get();
    // Looked up once more, because the current step may be another one since the rendering.
    const CEffect *replaced = ReplacedEffect(scene, replace);
    // A copy, since MakeRoom may delete the replaced effect.
    ChannelMarks former = replaced ? replaced->driven : ChannelMarks();
    Insert(std::move(rendered), scene, MakeRoom(scene, replace));
    // More steps than the new ones means that older steps stayed, and then the fixtures of both
    // have to be matched.
    if (scene.steps.Count() > count) {
        scene.SyncStepFixtures(first, scene.steps.At(0));
    }
    scene.active.Add(under->active);
    // What is active underneath does not depend on the old effect, so it is no candidate for
    // release.
    former.Remove(under->active);
    ReleaseUnlit(scene, former);
    scene.ComputeDuration();

    // A scene that plays knows its step by number too.
    if (scene.currentStep) {
        // A current step that is still there is entered again at the time it had reached;
        // otherwise the scene goes to the first new step.
        scene.GoToStep(scene.steps.IndexOf(scene.currentStep), timeInStep);
    } else {
        scene.GoToStep(scene.steps.IndexOf(first), 0);
    }
    if (scene.selectedSteps.isEmpty()) {
        scene.SelectVisibleStep(scene.GetVisibleIndex(first));
    }
}

// Writes the new slider level straight into instances that play, without making their steps again.
// Other kinds of effect scenes are ignored, which is also what permits the cast below.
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
        // One step is enough, as a preset effect is rendered into a single one.
        for (CFixtureLevelWriter writer : instance->steps.At(0)->Writers()) {
            CFixture &fixture = writer.Fixture();
            if (!instance->IsBoundTo(&fixture) ||
                (!selected.isEmpty() && !(selectionOnly && selected.contains(&fixture)))) {
                continue;
            }
            // The cells that were selected at the start count, not those that are selected now.
            CEffectRenderer::ForEachPresetLevel(effect, fixture, [&](const CProfileChannel &channel, quint8 level) {
                // ForEachPresetLevel goes by the profile alone, so this test is what limits the
                // change to channels the instance uses.
                if (instance->usedChannels.Test(fixture.Universe(), fixture.Address() + channel.index)) {
                    writer.SetLevel(channel.index, level);
                }
            });
        }
    }
}
