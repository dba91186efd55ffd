#include "tarvik/document/patching/effect_refresh.h"

#include <algorithm>
#include <map>

#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

/// Effects are bound to what is selected. Brings the user's selection back at its end.
class CBorrowedSelection {
public:
    explicit CBorrowedSelection(ShowContent &content)
        : content(content),
          all(*content.allFixturesGroup),
          group(content.currentGroup),
          fixtures(all.selectedFixtures),
          matrices(all.selectedMatrices) {
        for (const CFixture *fixture : qAsConst(all.fixtures)) {
            cells.push_back(fixture->selectedCells);
        }
        content.currentGroup = &all;
    }
    ~CBorrowedSelection() {
        for (size_t i = 0; i < cells.size(); ++i) {
            all.fixtures[int(i)]->selectedCells = cells[i];
        }
        all.selectedFixtures = fixtures;
        all.selectedMatrices = matrices;
        content.currentGroup = group;
    }
    Q_DISABLE_COPY(CBorrowedSelection)

private:
    ShowContent &content;
    CGroup &all;
    CGroup *const group;
    const QVector<CFixture *> fixtures;
    const QVector<CMatrix *> matrices;
    std::vector<QVector<bool>> cells;
};

bool PlaysOn(const CEffect &effect, const CFixture &fixture) {
    return std::any_of(effect.fixtures.begin(), effect.fixtures.end(),
                       [&fixture](const EffectFixture &entry) { return entry.enabled && entry.fixture == &fixture; });
}

}  // namespace

CEffectRefresh::CEffectRefresh(CShow &show, const CPatchCopy &patch)
    : show(show), leaving(patch.removedFixtures.begin(), patch.removedFixtures.end()) {
    for (const auto &entry : patch.entries) {
        if (entry->fixture && entry->profile != entry->fixture->profile) {
            changing.insert(entry->fixture);
        }
    }
    for (const auto &item : patch.items) {
        if (item->matrix && item->modified) {
            changingMatrices.insert(item->matrix);
        }
    }
    if (changing.isEmpty() && changingMatrices.isEmpty()) {
        return;
    }
    for (const auto &page : show.Content().pages) {
        for (const auto &scene : page->scenes) {
            for (int i = 0; i < scene->steps.Count(); i = scene->NextVisibleStep(i)) {
                Note(*scene, i);
            }
        }
    }
}

CEffectRefresh::~CEffectRefresh() = default;

bool CEffectRefresh::IsAffected(const CEffect &effect) const {
    // Steps of presets can't be made again from their effect.
    if (effect.Type() == EffectType::Preset) {
        return false;
    }
    const CMatrix *matrix = effect.Matrix();
    if (matrix && changingMatrices.contains(show.Content().allFixturesGroup->FindMatrix(matrix->id))) {
        return true;
    }
    return std::any_of(effect.fixtures.begin(), effect.fixtures.end(),
                       [this](const EffectFixture &entry) { return changing.contains(entry.fixture); });
}

void CEffectRefresh::Note(CScene &scene, int firstStep) {
    const CStepRenderer &first = *scene.steps.At(firstStep);
    if (!first.effect || !IsAffected(*first.effect)) {
        return;
    }
    EffectRun run{&scene, &first, scene.NextVisibleStep(firstStep) - firstStep, CloneEffect(first.effect), false, {}};
    const std::vector<EffectCell> &cells = run.effect->cells;
    run.isWhole = run.effect->Matrix() && !run.effect->OwnsMatrix() &&
                  std::all_of(cells.begin(), cells.end(), [](const EffectCell &cell) { return cell.enabled; });
    for (const CFixtureLevelWriter &writer : first.Writers()) {
        CFixture &fixture = writer.Fixture();
        const bool isDriven = PlaysOn(*run.effect, fixture);
        std::map<int, int> ofType;  // channels so far
        for (int i = 0; !leaving.contains(&fixture) && i < writer.Count(); ++i) {
            const CProfileChannel *channel = fixture.profile ? fixture.profile->GetChannel(i) : nullptr;
            const int type = channel ? channel->type : -1, occurrence = ofType[type]++;
            if (writer.Level(i) && !(isDriven && run.effect->HandlesChannelType(type, occurrence, *fixture.profile))) {
                run.levels.push_back({&fixture, i, type, occurrence, writer.Level(i)});
            }
        }
    }
    CMatrix *matrix = run.effect->Matrix();
    if (run.effect->RemoveFixtures(leaving) && run.isWhole && changingMatrices.contains(matrix)) {
        run.effect->SetMatrix(matrix);  // all of its fixtures may be others now
    }
    runs.push_back(std::move(run));
}

void CEffectRefresh::Run() {
    if (runs.empty()) {
        return;
    }
    show.layers.ClearSceneEditLevels();  // new steps would take them over
    QSet<CScene *> scenes;
    for (const EffectRun &run : runs) {
        scenes.insert(run.scene);
    }
    for (CScene *scene : qAsConst(scenes)) {
        ClearMarks(*scene);
    }
    for (EffectRun &run : runs) {
        const CBorrowedSelection selection(show.Content());
        Bind(run);
        if (run.effect->HasEnabledFixture()) {
            Replace(run);
        }
    }
    for (CScene *scene : qAsConst(scenes)) {
        RestoreMarks(*scene);
    }
}

/// A channel that had a colour may be the dimmer now, which the scene would hold at 0.
void CEffectRefresh::ClearMarks(CScene &scene) const {
    for (const CFixture *fixture : changing) {
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            scene.active.Set(fixture->Universe(), fixture->Address() + i, false);
        }
    }
}

void CEffectRefresh::RestoreMarks(CScene &scene) const {
    for (const auto &step : scene.steps) {
        for (CFixtureLevelWriter writer : step->Writers()) {
            const CFixture &fixture = writer.Fixture();
            for (int i = 0; changing.contains(&fixture) && i < writer.Count(); ++i) {
                if (writer.Level(i) && !scene.active.Test(fixture.Universe(), fixture.Address() + i)) {
                    writer.MarkChannel(i);
                    writer.MarkColorOf(i);
                }
            }
        }
    }
    for (const Mask *mask : qAsConst(scene.masks)) {
        scene.ApplyMask(mask, true);
    }
}

void CEffectRefresh::Bind(EffectRun &run) const {
    show.selection.SelectEffectFixtures(*run.effect);
    if (CMatrix *matrix = run.isWhole ? run.effect->Matrix() : nullptr) {
        for (const CMatrix::Entry &entry : matrix->fixtures) {
            entry.fixture->SelectAllCells(true);
            show.Content().allFixturesGroup->Select(*entry.fixture);
        }
    }
    show.effectBinding.BindEffect(*run.effect);
}

void CEffectRefresh::Replace(EffectRun &run) const {
    CScene &scene = *run.scene;
    const int first = scene.steps.IndexOf(run.first);
    if (first < 0) {
        return;
    }
    const int current = scene.steps.IndexOf(scene.currentStep), timeInStep = scene.timeInStep;
    const CEffect *former = run.first->effect;
    scene.ClearStepSelection();
    for (int i = 0; i < run.count; ++i) {
        scene.steps.Take(first);
    }
    if (former) {
        scene.TakeEffectIfUnused(former);
    }
    const int before = scene.steps.Count();
    show.effectSteps.ComputeEffect(std::move(run.effect), scene, first);
    const int end = first + scene.steps.Count() - before;
    for (int i = first; i < end; ++i) {
        for (const HandLevel &kept : run.levels) {
            const CFixtureProfileData *profile = kept.fixture->profile;
            const CProfileChannel *channel = profile ? profile->GetChannelOfType(kept.type, kept.occurrence) : nullptr;
            if (channel || !profile) {
                scene.steps.At(i)
                    ->FindOrAddWriter(*kept.fixture)
                    .SetLevel(channel ? channel->index : kept.index, kept.level);
            }
        }
        scene.steps.At(i)->SharePlaces(*scene.steps.At(first));
    }
    if (!scene.steps.IsEmpty()) {
        scene.SyncStepFixtures(scene.steps.At(std::min(first, scene.steps.Count() - 1)), scene.steps.At(0));
    }
    scene.ComputeDuration();
    if (current >= 0) {
        scene.GoToStep(std::min(current, scene.steps.Count() - 1), timeInStep);
    }
}
