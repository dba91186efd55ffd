/*
 * Plays effect scenes as instances: a start copies the source scene, and the copy points back to
 * it through its source member. An instance first waits in the queue of the playing page, then
 * AddRunningEffect moves it into runningEffectScenes and gives it an entry on the page. Several
 * instances of one source can play on different fixtures, so stopping and switching look for the
 * one that fits the selection. Page entries and instances hold plain pointers, so an instance must
 * leave the page before it leaves the list, and a source must outlast its instances.
 */
#include "tarvik/document/playing/effect_playback.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/playing/borrowed_selection.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

const StopFlags kAtOnce = StopFlag::Remove | StopFlag::Disarm;
const StopFlags kWithFade = StopFlag::Fade | StopFlag::Disarm;

// With no fixture selected this is false, so a stop that goes by the selection then finds nothing.
bool HoldsAny(const CEffectScene &instance, const QVector<CFixture *> &fixtures) {
    return std::any_of(fixtures.begin(), fixtures.end(),
                       [&instance](const CFixture *fixture) { return instance.IsBoundTo(fixture); });
}

}  // namespace

// --- The effect scenes

CEffectScene &CEffectPlayback::NewEffectScene() {
    OwnedList<CEffectScene> &scenes = show.Content().effectScenes;
    // The number comes from the count before the scene is added: after three scenes the next is
    // "Effect 4".
    return *scenes.Append(std::make_unique<CEffectScene>(QStringLiteral("Effect %1").arg(scenes.Count() + 1)));
}

// The column and row are moved on for the next call, so a caller can add scenes in a run. With 8
// columns, a scene at column 7 of row 0 is followed by column 0 of row 1. A negative column leaves
// the button where a new scene has it and moves nothing.
CEffectScene &CEffectPlayback::AddEffectScene(int &column, int &row, int columns) {
    CEffectScene &scene = NewEffectScene();
    if (column < 0) {
        return scene;
    }
    scene.button.column = column;
    scene.button.row = row;
    if (++column >= columns) {
        column = 0;
        ++row;
    }
    return scene;
}

void CEffectPlayback::PlaceEffectScene(int index, int columns, bool reset) {
    const OwnedList<CEffectScene> &scenes = show.Content().effectScenes;
    if (!scenes.IsValid(index)) {
        return;
    }
    std::vector<const GridButton *> buttons;
    for (const auto &scene : scenes) {
        buttons.push_back(&scene->button);
    }
    PlaceButton(scenes.At(index)->button, buttons, columns, reset);
}

int CEffectPlayback::NextEffectSceneRow() const {
    // Starting from -1 makes the result 0 when there are no scenes.
    int last = -1;
    for (const auto &scene : show.Content().effectScenes) {
        last = std::max(last, scene->button.row);
    }
    return last + 1;
}

// The id is looked for in the first effect of each scene, so scenes without effects are passed
// over, and the first match wins.
CEffectScene *CEffectPlayback::FindEffectSceneBySId(int id) const {
    for (const auto &scene : show.Content().effectScenes) {
        if (scene->FirstEffect() && scene->FirstEffect()->sceneId == id) {
            return scene.get();
        }
    }
    return nullptr;
}

bool CEffectPlayback::RemoveEffectScene(int index) {
    ShowContent &content = show.Content();
    CEffectScene *scene = content.effectScenes.At(index);
    if (!scene || show.AreScenesLocked()) {
        return false;
    }
    // Its instances name it, so none may be left.
    StopEffectScene(*scene, true);
    // The stop above drops queued instances, but running ones may still be in the list that owns
    // them. They are taken out here, from a copy of the list, since each call shortens the
    // original.
    const QVector<CEffectScene *> instances = Instances(*scene);
    for (CEffectScene *instance : instances) {
        StopRunningEffect(*instance);
    }
    if (content.editScene == scene) {
        content.editScene = nullptr;
    }
    // The edit scene and the desk are dealt with while the scene is still in the list; Take comes
    // last.
    GetDesk().SceneGone(*scene);
    content.effectScenes.Take(index);
    return true;
}

// --- Starting and stopping

bool CEffectPlayback::StartEffectScene(CEffectScene *source, int step, int ms) {
    if (!source || !source->FirstEffect()) {
        return false;
    }
    // Only the settings and the computed steps are asked for in the copy. The source is set by
    // hand, as everything that looks for instances goes by it.
    auto instance = std::make_unique<CEffectScene>(*source, CScene::PlaySettings | CScene::Steps);
    instance->source = source;
    if (!instance->Start(step, ms, {})) {
        return false;
    }
    // The source is touched only after the start has succeeded, so a failed one leaves its pause
    // as it was.
    source->paused = false;
    const ShowContent &content = show.Content();
    instance->AssignGroup(*content.currentGroup);
    content.playingPage->QueueEffect(std::move(instance));
    return true;
}

bool CEffectPlayback::StartEffectSceneAt(int index) {
    return StartEffectScene(show.Content().effectScenes.At(index));
}

// Finds running instances only; those still queued on the page are left out. The result is a list
// of its own, so callers may remove instances while they walk it.
QVector<CEffectScene *> CEffectPlayback::Instances(const CEffectScene &source) const {
    QVector<CEffectScene *> instances;
    for (const auto &instance : show.Content().runningEffectScenes) {
        if (instance->source == &source) {
            instances.append(instance.get());
        }
    }
    return instances;
}

QVector<CEffectScene *> CEffectPlayback::InstancesOn(const CEffectScene &source) const {
    const CPage &page = *show.Content().playingPage;
    QVector<CEffectScene *> instances = Instances(source);
    // Running instances that aren't on the playing page are dropped, then the queued ones are
    // added. These come last, so a search from the front meets running ones first.
    EraseIf(instances, [&page](const CEffectScene *instance) { return !page.IsOn(*instance); });
    const QVector<CEffectScene *> queued = page.QueuedEffects();
    std::copy_if(queued.begin(), queued.end(), std::back_inserter(instances),
                 [&source](const CEffectScene *instance) { return instance->source == &source; });
    return instances;
}

void CEffectPlayback::StopAtOnce(const std::function<bool(const CEffectScene &)> &matches) {
    CPage &page = *show.Content().playingPage;
    const QVector<CEffectScene *> queued = page.QueuedEffects();
    for (const CEffectScene *instance : queued) {
        if (matches(*instance)) {
            page.DropScene(*instance);
        }
    }
    // This walks the owning list itself, so StopScene must not take instances out of it. Queued
    // instances were dropped above from a copy of the queue.
    for (const auto &instance : show.Content().runningEffectScenes) {
        if (matches(*instance)) {
            page.StopScene(*instance, kAtOnce);
        }
    }
}

// With all set, every instance goes at once and the answer is true even if there was none.
// Otherwise one instance is stopped, the first that holds a selected fixture, and false means that
// there is none or that the stop failed.
bool CEffectPlayback::StopEffectScene(CEffectScene &source, bool all) {
    if (all) {
        StopAtOnce([&source](const CEffectScene &instance) { return instance.source == &source; });
        return true;
    }
    const ShowContent &content = show.Content();
    const CPage &page = *content.playingPage;
    content.playingPage->StartQueuedEffects();  // this one may have been started within the same tick
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    // One that fades out is only meant when no other plays there.
    QVector<CEffectScene *> instances = InstancesOn(source);
    // Instances that go on move to the front and keep their order. If A fades out and B plays on
    // the same selected fixture, the list A, B becomes B, A and the search finds B.
    std::stable_partition(instances.begin(), instances.end(),
                          [&page](const CEffectScene *instance) { return page.GoesOn(*instance); });
    const auto found = std::find_if(instances.begin(), instances.end(), [&selected](const CEffectScene *instance) {
        return HoldsAny(*instance, selected);
    });
    if (found == instances.end()) {
        return false;
    }
    CEffectScene &instance = **found;
    // With a fade-out, the selected fixtures have to fade apart from the rest, so they get an
    // instance of their own. Without one, the instance itself is assigned the current group and
    // stopped.
    if (instance.fadeOut > 0) {
        return SplitRunningEffect(instance);
    }
    instance.AssignGroup(*content.currentGroup);
    return content.playingPage->StopScene(instance, kWithFade);
}

bool CEffectPlayback::StopEffectSceneAt(int index) {
    CEffectScene *scene = show.Content().effectScenes.At(index);
    return scene && StopEffectScene(*scene, false);
}

void CEffectPlayback::ReleaseEffects() {
    StopAtOnce([](const CEffectScene &) { return true; });
}

/// The selected fixtures fade out as an instance of their own, while the others go on.
bool CEffectPlayback::SplitRunningEffect(CEffectScene &instance) {
    ShowContent &content = show.Content();
    CPage &page = *content.playingPage;
    if (page.IsEnding(instance)) {
        return page.StopScene(instance, kWithFade);  // ends the fade at once
    }

    const QVector<CFixture *> &selected = show.selection.Fixtures();
    auto copy = std::make_unique<CEffectScene>(instance, CScene::PlaySettings | CScene::Steps | CEffectScene::kBinding);
    copy->source = instance.source;
    // What is left in others is to be dropped from the copy. With A, B and C bound and B selected,
    // others holds A and C and the copy keeps B. Selected fixtures that were never bound change
    // nothing.
    QHash<CFixture *, QVector<bool>> others = instance.boundFixtures;
    for (CFixture *fixture : selected) {
        others.remove(fixture);
    }
    copy->DropFixtures({others.keyBegin(), others.keyEnd()});
    // The copy starts at the step and time of the original, so the fixtures carry on without a
    // jump.
    if (!copy->StartSteps(instance.stepIndex, instance.timeInStep)) {
        return false;
    }
    // The copy is assigned all that it binds, so StopForAssignedFixtures finds nothing staying and
    // ends it as a whole.
    copy->assignedFixtures = {copy->boundFixtures.keyBegin(), copy->boundFixtures.keyEnd()};
    copy->splitInstance = true;
    // The reference is taken before the copy is moved into the queue, as the pointer is empty
    // afterwards.
    CEffectScene &source = *copy->source;
    page.QueueEffect(std::move(copy));
    GetDesk().SceneEnding(page, source);
    return true;
}

// Returns true only if an instance was started. With both start and stop set it toggles, and any
// instance on the page counts as on, whatever is selected. With just one of them set, the
// instances are first narrowed down to those that concern the selection.
bool CEffectPlayback::SwitchEffectScene(CEffectScene &source, bool start, bool stop) {
    CPage &page = *show.Content().playingPage;
    page.StartQueuedEffects();
    QVector<CEffectScene *> instances = InstancesOn(source);
    if (start != stop) {  // as for CPage::ToggleScene, one that fades out is off
        const QVector<CFixture *> &selected = show.selection.Fixtures();
        EraseIf(instances, [&](const CEffectScene *instance) {
            // A stop concerns an instance that holds any selected fixture. A start is held back
            // only by one that already plays on just the selected cells.
            return !page.GoesOn(*instance) || !(stop ? HoldsAny(*instance, selected) : IsMeant(*instance));
        });
    }
    if (instances.isEmpty()) {
        return start && StartEffectScene(&source);
    }
    if (stop) {
        StopEffectScene(source, false);
    }
    return false;
}

// --- What plays

bool CEffectPlayback::IsMeant(const CEffectScene &instance) const {
    // True if the instance already does what starting the source on this selection would do. At
    // least one selected fixture must be bound with exactly its selected cells, and no other may
    // be one that the effect could drive. With A bound and A and B selected, it fails if the
    // effect suits B and holds if it doesn't. Bound fixtures outside the selection don't matter.
    CEffect *effect = instance.source->FirstEffect();
    bool found = false, spoiled = !effect;
    for (CFixture *fixture : show.selection.Fixtures()) {
        const auto bound = instance.boundFixtures.constFind(fixture);
        if (bound != instance.boundFixtures.constEnd() && *bound == fixture->selectedCells) {
            found = true;
        } else if (effect && show.effectBinding.EffectAppliesToFixture(*effect, *fixture)) {
            spoiled = true;
        }
    }
    return found && !spoiled;
}

CEffectScene *CEffectPlayback::FindPlayingEffectScene(const CEffectScene &source) const {
    const QVector<CEffectScene *> instances = InstancesOn(source);
    const auto found =
        std::find_if(instances.begin(), instances.end(), [this](const auto *instance) { return IsMeant(*instance); });
    return found == instances.end() ? nullptr : *found;
}

int CEffectPlayback::GetRunningEffectStep(const CEffectScene &source) const {
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    const QVector<CEffectScene *> instances = Instances(source);
    for (const CEffectScene *instance : instances) {
        // All selected fixtures must be bound to the instance. With nothing selected this holds
        // for any instance, so the first one gives the step.
        if (std::all_of(selected.begin(), selected.end(),
                        [instance](const CFixture *fixture) { return instance->IsBoundTo(fixture); })) {
            return instance->steps.IndexOf(instance->currentStep);
        }
    }
    return -1;
}

void CEffectPlayback::RefreshEffectScene(CEffectScene &source, bool start, int step, int ms) {
    if (start) {
        StartEffectScene(&source, step, ms);
        return;
    }
    // While a long effect is computed, others may end.
    const QVector<CEffectScene *> instances = Instances(source);
    for (const CEffectScene *instance : instances) {
        // The pointer is only compared here, never followed, so an instance that has ended
        // meanwhile gives an index of -1 and the restart returns false.
        RestartRunningEffect(show.Content().runningEffectScenes.IndexOf(instance), step, ms);
    }
}

// Swaps a running instance for one computed anew from the source, in the same place and on the
// same page entry. If it returns false, no swap has taken place and the old instance was left
// alone.
bool CEffectPlayback::RestartRunningEffect(int index, int step, int ms) {
    ShowContent &content = show.Content();
    CPage &page = *content.playingPage;
    const CEffectScene *old = content.runningEffectScenes.At(index);
    if (!old || !old->FirstEffect() || !page.FindEntry(old) || page.IsEnding(*old)) {
        return false;
    }
    std::unique_ptr<CEffect> effect = CloneEffect(old->source->FirstEffect());
    if (!effect) {
        return false;
    }
    {
        // BindEffect reads the selection, so the cells of the old instance are selected for its
        // sake. The block ends the borrowing before Regenerate, during which ticks may run.
        CBorrowedSelection selection(content);
        selection.SelectBound(*old);
        effect->Assign(*old->FirstEffect());
        show.effectBinding.BindEffect(*effect);  // it may drive other units of the fixtures now
    }
    // The steps are left out of the copy because Regenerate computes them from the effect appended
    // below.
    auto next = std::make_unique<CEffectScene>(*old, CScene::PlaySettings | CEffectScene::kBinding);
    next->source = old->source;
    next->assignedFixtures = old->assignedFixtures;
    next->dmxLevels = old->source->dmxLevels;
    next->profileLevels = old->source->profileLevels;
    next->effects.Append(std::move(effect));
    if (!next->Regenerate(step, ms)) {
        return false;
    }

    // Ticks may have run meanwhile, and the old instance may have ended with them.
    index = content.runningEffectScenes.IndexOf(old);
    CPageScene *entry = index < 0 ? nullptr : page.FindEntry(old);
    if (!entry || page.IsEnding(*old)) {
        return false;
    }
    content.runningEffectScenes.At(index)->StopVideo();
    next->paused = old->source->paused;
    // The entry is turned to the new instance while the old one still exists, so it never points
    // to nothing. Moving the unique_ptr into the list later doesn't move the scene, so this
    // pointer stays good.
    entry->scene = next.get();
    entry->CaptureLevels();
    if (CMatrixVideoEffect *video = next->Video()) {
        page.StartVideoEffect(*video, next->speed);
    }
    // The new instance takes the index and pushes the old one up by one: at index 2, the old one
    // ends up at 3 and is taken from there. The order of the list stays the same.
    content.runningEffectScenes.Insert(index, std::move(next));
    content.runningEffectScenes.Take(index + 1);
    return true;
}

// --- For the page

void CEffectPlayback::AddRunningEffect(std::unique_ptr<CEffectScene> instance) {
    ShowContent &content = show.Content();
    CPage &page = *content.playingPage;
    // The list owns the instance from here on, and the page entry only refers to it, so the append
    // has to come first.
    CEffectScene &scene = *content.runningEffectScenes.Append(std::move(instance));
    page.AddEntry(scene);
    GetDesk().SceneStarted(page, *scene.source);
    if (CMatrixVideoEffect *video = scene.Video()) {
        page.StartVideoEffect(*video, scene.speed);
    }
}

// The order matters: the page lets go of the instance, its video stops, and then the list gives it
// up. Callers must not use the reference afterwards.
void CEffectPlayback::StopRunningEffect(CEffectScene &instance) {
    ShowContent &content = show.Content();
    content.playingPage->DropScene(instance);
    instance.StopVideo();
    content.runningEffectScenes.Take(content.runningEffectScenes.IndexOf(&instance));
}

// Serves two cases. A scene that already runs is at its end, so its own assigned fixtures are
// released. Any other is about to start and takes its fixtures from the running instances, and
// those that DropSharedFixtures reports are stopped. Instances that are already ending keep
// theirs.
void CEffectPlayback::StopConflictingEffects(CEffectScene &scene) {
    OwnedList<CEffectScene> &running = show.Content().runningEffectScenes;
    if (running.IndexOf(&scene) >= 0) {
        StopForAssignedFixtures(scene);
        return;
    }
    // Backwards, because StopRunningEffect shortens the list and would otherwise shift instances
    // that haven't been looked at.
    for (int i = running.Count() - 1; i >= 0; --i) {
        CEffectScene &instance = *running.At(i);
        if (!show.Content().playingPage->IsEnding(instance) && instance.DropSharedFixtures(scene)) {
            StopRunningEffect(instance);
        }
    }
}

/// The end of an instance, or of its part for the fixtures that were selected when it was stopped. Effects that took
/// over these fixtures while it faded out go on.
void CEffectPlayback::StopForAssignedFixtures(CEffectScene &instance) {
    // With A, B and C bound and B assigned, A and C stay: the instance drops B and goes on. It is
    // then assigned A and C, so its next end is a complete one.
    QHash<CFixture *, QVector<bool>> staying = instance.boundFixtures;
    for (CFixture *fixture : qAsConst(instance.assignedFixtures)) {
        staying.remove(fixture);
    }
    if (staying.isEmpty()) {
        StopRunningEffect(instance);
        return;
    }
    instance.DropFixtures({instance.assignedFixtures.begin(), instance.assignedFixtures.end()});
    instance.assignedFixtures = {staying.keyBegin(), staying.keyEnd()};
}

void CEffectPlayback::StopSameEffectInstances(CEffectScene &scene) {
    const CEffect *effect = scene.FirstEffect();
    const OwnedList<CEffectScene> &running = show.Content().runningEffectScenes;
    for (int i = running.Count() - 1; i >= 0; --i) {
        // Compares the effect objects themselves and not their settings, so an equal but separate
        // effect doesn't match.
        if (running.At(i)->FirstEffect() == effect) {
            StopRunningEffect(*running.At(i));
        }
    }
}

// --- The patch

void CEffectPlayback::Repatch(const std::vector<ChannelMove> &moves) {
    for (const auto &instance : show.Content().runningEffectScenes) {
        instance->Repatch(moves);
    }
    // Queued instances were started before they were queued and already have their steps, so the
    // moves have to reach them as well.
    const QVector<CEffectScene *> queued = show.Content().playingPage->QueuedEffects();
    for (CEffectScene *instance : queued) {
        instance->Repatch(moves);
    }
}

void CEffectPlayback::ForgetFixtures(const QSet<const CFixture *> &leaving) {
    // Removes the leaving fixtures from both places where an instance names them, and tells
    // whether it has none left to drive. Such an instance is then removed, from the queue or from
    // the running list.
    const auto forget = [&leaving](CEffectScene &instance) {
        EraseIf(instance.assignedFixtures, [&leaving](const CFixture *fixture) { return leaving.contains(fixture); });
        instance.DropFixtures(leaving);
        return instance.boundFixtures.empty();
    };
    ShowContent &content = show.Content();
    const QVector<CEffectScene *> queued = content.playingPage->QueuedEffects();
    for (CEffectScene *instance : queued) {
        if (forget(*instance)) {
            content.playingPage->DropScene(*instance);
        }
    }
    for (int i = content.runningEffectScenes.Count() - 1; i >= 0; --i) {
        if (forget(*content.runningEffectScenes.At(i))) {
            StopRunningEffect(*content.runningEffectScenes.At(i));
        }
    }
}
