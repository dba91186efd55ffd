/*
 * Makes the steps of effects anew when their fixtures change profile or their matrix is modified.
 * The constructor works on the patch as it was: it maps the channels of each changing fixture to
 * their new places and notes the affected runs of steps and the running effect scenes. Run must
 * follow once the new patch stands. It moves the marks of the scenes, replaces each run by freshly
 * computed steps and restarts the running scenes where they were.
 */
#include "tarvik/document/patching/effect_refresh.h"

#include <QtCore/QScopedValueRollback>
#include <algorithm>
#include <map>

#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/playing/borrowed_selection.h"
#include "tarvik/document/show.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

/// Where each channel of a profile is in another one: the same half of the same number among those of its type, which
/// drive one cell or several. -1 for nowhere.
std::vector<int> FindChannels(const CFixtureProfileData &former, const CFixtureProfileData &next) {
    using Key = std::array<int, 4>;
    // Gives each channel a key of type, half, whether it drives a single beam, and its number
    // among the channels alike in these three.
    const auto keysOf = [](const CFixtureProfileData &profile) {
        std::map<Key, int> ofType;  // channels so far
        std::vector<Key> keys;
        for (int i = 0; i < profile.GetChannelCount(); ++i) {
            const CProfileChannel &channel = *profile.GetChannel(i);
            Key key{channel.type, channel.lsb, channel.beams.size() == 1, 0};
            // The count is kept under the key with 0 in the last place; two red channels of one
            // beam each so get 0 and 1.
            key[3] = ofType[key]++;
            keys.push_back(key);
        }
        return keys;
    };
    const std::vector<Key> keys = keysOf(next);
    std::vector<int> places;
    for (const Key &key : keysOf(former)) {
        // From dimmer, red, green, blue to red, green, blue, dimmer the places are 3, 0, 1, 2,
        // provided that the channels match in half and beams.
        const auto found = std::find(keys.begin(), keys.end(), key);
        places.push_back(found == keys.end() ? -1 : int(found - keys.begin()));
    }
    return places;
}

}  // namespace

CEffectRefresh::CEffectRefresh(CShow &show, const CPatchCopy &patch)
    : show(show), leaving(patch.removedFixtures.begin(), patch.removedFixtures.end()) {
    std::map<std::pair<QString, int>, const CFixtureProfileData *> former;
    for (const auto &entry : patch.entries) {
        // Works only while the fixture still has its former profile.
        if (entry->fixture && entry->profile != entry->fixture->profile) {
            const CFixtureProfileData &profile = *entry->fixture->profile;
            changing.insert(entry->fixture, FindChannels(profile, *entry->profile));
            // Many fixtures may share a profile, but the stored levels belong to path and mode, so
            // they are moved only the first time that a pair turns up.
            if (former.emplace(std::pair(profile.fixtPath, profile.currentMode), &profile).second) {
                MoveStoredLevels(profile, *entry->profile);
            }
        }
    }
    for (const auto &item : patch.items) {
        if (item->matrix && item->modified) {
            changingMatrices.insert(item->matrix);
        }
    }
    // Moves alone don't call for new steps, so nothing is noted then.
    if (changing.isEmpty() && changingMatrices.isEmpty()) {
        return;
    }
    // Goes before the running scenes are gathered, so that one started here is noted too.
    show.Content().playingPage->StartQueuedEffects();
    for (const auto &instance : show.Content().runningEffectScenes) {
        if (IsAffected(*instance->FirstEffect())) {
            // Whether it covers the whole matrix has to be asked now, before the matrix gets other
            // fixtures.
            instances.push_back({instance.get(), IsWhole(*instance->FirstEffect())});
        }
    }
    for (const auto &page : show.Content().pages) {
        for (const auto &scene : page->scenes) {
            Note(*scene);
        }
    }
    if (CScene *copied = show.Content().copiedSteps.get()) {
        Note(*copied);
    }
    if (CSceneHistory *history = show.Content().editHistory) {
        // The opening state is unfolded so that its steps can be replaced like those of any scene;
        // Run folds it again.
        if (CScene *opening = history->UnfoldOpening()) {
            Note(*opening);
        }
    }
}

CEffectRefresh::~CEffectRefresh() = default;

/// The levels that effect scenes have beside their effects.
void CEffectRefresh::MoveStoredLevels(const CFixtureProfileData &former, const CFixtureProfileData &next) const {
    const std::vector<int> places = FindChannels(former, next);
    for (const auto &scene : show.Content().effectScenes) {
        const CEffectScene::ProfileLevels *stored = scene->FindProfileEntry(former);
        if (!stored) {
            continue;
        }
        CEffectScene::ProfileLevels moved{next.fixtPath, next.currentMode, {}};
        for (CEffectScene::ProfileLevels::Level level : stored->levels) {
            // The cast sends a negative channel out of range too. A channel without a new place
            // loses its level.
            level.channel = size_t(level.channel) < places.size() ? places[size_t(level.channel)] : -1;
            if (level.channel >= 0) {
                moved.levels.push_back(level);
            }
        }
        if (CEffectScene::ProfileLevels *own = scene->FindProfileEntry(next)) {
            *own = moved;
        } else {
            scene->profileLevels.push_back(moved);  // lamps that keep the former profile need theirs
        }
    }
}

bool CEffectRefresh::IsAffected(const CEffect &effect) const {
    const CMatrix *matrix = effect.Matrix();
    // Looked up by id, because an effect may own its matrix, and then the pointer isn't that of
    // the show's matrix.
    if (matrix && changingMatrices.contains(show.Content().allFixturesGroup->FindMatrix(matrix->id))) {
        return true;
    }
    return std::any_of(effect.fixtures.begin(), effect.fixtures.end(),
                       [this](const EffectFixture &entry) { return changing.contains(entry.fixture); });
}

// True for an effect on a matrix of the show with no cell switched off. Such an effect also takes
// in the fixtures that the matrix gains; others keep to their own choice of cells.
bool CEffectRefresh::IsWhole(const CEffect &effect) const {
    return effect.Matrix() && !effect.OwnsMatrix() &&
           std::all_of(effect.cells.begin(), effect.cells.end(), [](const EffectCell &cell) { return cell.enabled; });
}

void CEffectRefresh::Note(CScene &scene) {
    // A visible step may stand for several steps of one effect, so this goes from the start of one
    // run to the next.
    for (int i = 0; i < scene.steps.Count(); i = scene.NextVisibleStep(i)) {
        Note(scene, i);
    }
}

void CEffectRefresh::Note(CScene &scene, int firstStep) {
    CStepRenderer &first = *scene.steps.At(firstStep);
    // Steps of presets can't be made again from their effect.
    if (!first.effect || first.effect->Type() == EffectType::Preset) {
        return;
    }
    // A step may write to a changing fixture that its effect doesn't list, so the writers are
    // asked as well.
    const auto writers = first.Writers();
    if (!IsAffected(*first.effect) && std::none_of(writers.begin(), writers.end(), [this](const auto &writer) {
            return changing.contains(&writer.Fixture());
        })) {
        return;
    }
    const int end = scene.NextVisibleStep(firstStep);
    // Steps that differ from what their effect made would lose those changes if computed again.
    // They are cut loose from the effect and stay as plain steps. The pointers go first, so that
    // the effect can count as unused.
    if (!CEffectSteps::AreAsMade(scene, firstStep)) {
        const CEffect *former = first.effect;
        for (int i = firstStep; i < end; ++i) {
            scene.steps.At(i)->effect = nullptr;
        }
        scene.TakeEffectIfUnused(former);
        return;
    }
    // Works on a clone, since Replace takes the former effect out of the scene along with its
    // steps.
    EffectRun run{&scene, &first, end - firstStep, CloneEffect(first.effect), IsWhole(*first.effect)};
    const int channel = run.effect->IsColorEffect() ? static_cast<const CColorEffect &>(*run.effect).channel : -1;
    for (const EffectFixture &entry : run.effect->fixtures) {
        if (channel >= 0 && run.target < 0 && changing.contains(entry.fixture)) {
            const std::vector<ChannelSlot> &others = entry.fixture->profile->tables.others;
            // The effect names its channel by the place in the table `others` of the former
            // profile, which may not hold in the next one. So the target is kept as a channel
            // index of the next profile, and Bind turns it back into a place. The first changing
            // fixture that yields a target decides.
            run.target = size_t(channel) < others.size()
                             ? changing[entry.fixture][size_t(others[size_t(channel)].channel->index)]
                             : -1;
        }
    }
    // Fetched before the leaving fixtures are removed, so that the effect can be given its matrix
    // again afterwards.
    CMatrix *matrix = run.effect->Matrix();
    if (run.effect->RemoveFixtures(leaving) && run.isWhole && changingMatrices.contains(matrix)) {
        run.effect->SetMatrix(matrix);  // all of its fixtures may be others now
    }
    runs.push_back(std::move(run));
}

void CEffectRefresh::Run(const std::vector<ChannelMove> &moves) {
    // The patch is new and the windows don't know it yet: nothing may play meanwhile.
    const QScopedValueRollback<std::function<void()>> breathe(show.effectSteps.breathe, nullptr);
    QSet<CScene *> scenes;
    for (EffectRun &run : runs) {
        // The clones are in no scene, so their marks are moved here. MoveMarks needs them at the
        // new addresses to tell them from the other marks of the scene.
        run.effect->driven.Move(moves);
        scenes.insert(run.scene);
    }
    for (CScene *scene : qAsConst(scenes)) {
        // All scenes come before the first Replace, which takes away the steps whose writers are
        // read here.
        MoveMarks(*scene);
    }
    for (EffectRun &run : runs) {
        const CBorrowedSelection selection(show.Content());
        Bind(run);
        // With no enabled fixture left there is nothing to compute, and the former steps stay.
        if (run.effect->HasEnabledFixture()) {
            Replace(run);
        }
    }
    if (CSceneHistory *history = show.Content().editHistory) {
        history->FoldOpening();
    }
    for (const Instance &instance : instances) {
        Restart(instance);
    }
}

/// A channel that had a colour may be the dimmer now, which the scene would hold at 0.
void CEffectRefresh::MoveMarks(CScene &scene) const {
    const ChannelMarks former = scene.active;
    ChannelMarks beside = former;  // the effects, which mark their own again
    QSet<const CFixture *> inRuns;
    for (const EffectRun &run : runs) {
        if (run.scene == &scene) {
            // What is left are marks that none of these effects drives.
            beside.Remove(run.effect->driven);
            for (const CFixtureLevelWriter &writer : run.first->Writers()) {
                inRuns.insert(&writer.Fixture());
            }
        }
    }
    for (auto i = changing.cbegin(); i != changing.cend(); ++i) {
        const int universe = i.key()->Universe(), address = i.key()->Address();
        // All channels are cleared before any is marked, for a new place can be another channel's
        // former one: if 0 and 1 swap, clearing and marking in one pass would lose a mark.
        for (int k = 0; inRuns.contains(i.key()) && k < int(i->size()); ++k) {
            scene.active.Set(universe, address + k, false);
        }
        for (int k = 0; inRuns.contains(i.key()) && k < int(i->size()); ++k) {
            if ((*i)[size_t(k)] >= 0 && beside.Test(universe, address + k)) {
                scene.active.Set(universe, address + (*i)[size_t(k)]);
            }
        }
    }
    for (const auto &step : scene.steps) {
        for (const CFixtureLevelWriter &writer : step->Writers()) {
            const CFixture &fixture = writer.Fixture();
            // Steps without an effect aren't made again. Where such a step has a level above 0 on
            // a channel that was marked, the mark is kept or comes back.
            for (int k = 0; !step->effect && changing.contains(&fixture) && k < writer.Count(); ++k) {
                if (writer.Level(k) && former.Test(fixture.Universe(), fixture.Address() + k)) {
                    scene.active.Set(fixture.Universe(), fixture.Address() + k);
                }
            }
        }
    }
    // The masks of the scene go over the new marks, hence last.
    for (const Mask *mask : qAsConst(scene.masks)) {
        scene.ApplyMask(mask, true);
    }
}

void CEffectRefresh::MoveLevels(CStepRenderer &step) const {
    for (CFixtureLevelWriter writer : step.Writers()) {
        const auto places = changing.constFind(&writer.Fixture());
        if (places == changing.constEnd()) {
            continue;
        }
        // Copied first, since the step is cleared before the levels return in their new places:
        // with places 3, 0, 1, 2 the levels 255, 10, 20, 30 become 10, 20, 30, 255.
        const std::vector<quint8> levels(writer.Levels(), writer.Levels() + writer.Count());
        for (int i = 0; i < writer.Count(); ++i) {
            writer.StoreLevel(i, 0);
        }
        for (size_t i = 0; i < std::min(levels.size(), places->size()); ++i) {
            writer.StoreLevel((*places)[i], levels[i]);
        }
    }
}

void CEffectRefresh::Bind(EffectRun &run) const {
    show.selection.SelectEffectFixtures(*run.effect);
    // Selects every cell of the matrix, with fixtures that the effect doesn't know yet.
    if (CMatrix *matrix = run.isWhole ? run.effect->Matrix() : nullptr) {
        for (const CMatrix::Entry &entry : matrix->fixtures) {
            entry.fixture->SelectAllCells(true);
            show.Content().allFixturesGroup->Select(*entry.fixture);
        }
    }
    for (const EffectFixture &entry : run.effect->fixtures) {
        // A target is only ever found for a colour effect, which is what allows the cast below. If
        // the table now lists the channels 4 and 7, a target of 7 gives place 1.
        if (run.target >= 0 && changing.contains(entry.fixture)) {
            const std::vector<ChannelSlot> &others = entry.fixture->profile->tables.others;
            const auto found = std::find_if(others.begin(), others.end(), [&run](const ChannelSlot &slot) {
                return slot.channel->index == run.target;
            });
            static_cast<CColorEffect &>(*run.effect).channel = int(found - others.begin());
            break;
        }
    }
    // Comes after the selection and the channel are set, as the effect is bound to what is
    // selected.
    show.effectBinding.BindEffect(*run.effect);
}

void CEffectRefresh::Replace(EffectRun &run) const {
    CScene &scene = *run.scene;
    // Found by pointer each time, because a run replaced earlier in the same scene may have
    // shifted the steps.
    const int first = scene.steps.IndexOf(run.first);
    if (first < 0) {
        return;
    }
    const int current = scene.steps.IndexOf(scene.currentStep), timeInStep = scene.timeInStep;
    // Copied, since the effect itself is moved into ComputeEffect below.
    ChannelMarks driven = run.effect->driven;
    // What lies under the effect: the first step without the levels that the effect drives,
    // brought to the new channels. It must be built before that step is taken away.
    CStepRenderer under(scene, *run.first, nullptr);
    CEffectSteps::ClearLevels(under, driven);
    MoveLevels(under);

    const CEffect *former = run.first->effect;
    scene.ClearStepSelection();
    for (int i = 0; i < run.count; ++i) {
        // The same index each time, since the steps behind move up.
        scene.steps.Take(first);
    }
    if (former) {
        scene.TakeEffectIfUnused(former);
    }
    show.effectSteps.ComputeEffect(std::move(run.effect), scene, first, &under);
    // The computing may leave no step at this place.
    if (first < scene.steps.Count()) {
        for (auto i = changing.cbegin(); i != changing.cend(); ++i) {
            for (int k = 0; k < int(i->size()); ++k) {
                // Takes the changing fixtures out, so that ReleaseUnlit looks only at the marks of
                // the others.
                driven.Set(i.key()->Universe(), i.key()->Address() + k, false);  // MoveMarks knows better
            }
        }
        scene.SyncStepFixtures(scene.steps.At(first), scene.steps.At(0));
        CEffectSteps::ReleaseUnlit(scene, driven);
    }
    scene.ComputeDuration();
    if (current >= 0) {
        // The new run may be shorter: with step 9 current and 6 steps left, the scene goes on at
        // step 5.
        scene.GoToStep(std::min(current, scene.steps.Count() - 1), timeInStep);
    }
}

void CEffectRefresh::Restart(const Instance &instance) const {
    const int index = show.Content().runningEffectScenes.IndexOf(instance.scene);
    // The instance may have ended since it was noted.
    if (index < 0) {
        return;
    }
    CEffectScene &scene = *instance.scene;
    if (const CMatrix *matrix = instance.isWhole ? scene.FirstEffect()->Matrix() : nullptr) {
        for (const CMatrix::Entry &entry : matrix->fixtures) {
            // Fixtures that the matrix has gained get their entry here, with all cells on.
            scene.boundFixtures[entry.fixture].fill(true, entry.fixture->selectedCells.size());
        }
    }
    for (auto i = scene.boundFixtures.begin(); i != scene.boundFixtures.end(); ++i) {
        // Fits the cells to the new profile: those that remain keep their state, added ones are
        // off.
        i->resize(i.key()->selectedCells.size());
    }
    // Goes on from the step and time it had reached, so the effect doesn't jump to its start.
    show.effectPlayback.RestartRunningEffect(index, scene.stepIndex, scene.timeInStep);
}
