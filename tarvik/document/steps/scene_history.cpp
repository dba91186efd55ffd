/*
 * Keeps states of one scene in a deque and writes them back into that same scene object. Push
 * takes a state from the scene and either overwrites the last entry or adds one; Restore goes the
 * other way and moves `position`. Stored steps are const and shared: Take looks for an equal copy
 * under the live step's address in `copies`, or else at the same place of a similar state, and
 * makes a new one if it doesn't fit. The opening stands outside the deque, so it outlasts entries
 * that are dropped.
 */
#include "tarvik/document/steps/scene_history.h"

#include <QtCore/QSet>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"

namespace {

constexpr int kRestMs = 1000;

bool AreEqual(const CStepRenderer &a, const CStepRenderer &b) {
    return a.fade == b.fade && a.wait == b.wait && a.HasSameLevels(b);
}

bool AreEqual(const ChannelMarks &a, const ChannelMarks &b) {
    const auto isSame = [&](int universe) { return a.Marks(universe) == b.Marks(universe); };
    // Both lists are walked, because a universe that only b has would go unseen in a's.
    return std::all_of(a.Universes().begin(), a.Universes().end(), isSame) &&
           std::all_of(b.Universes().begin(), b.Universes().end(), isSame);
}

}  // namespace

CSceneHistory::CSceneHistory(CScene &scene) : scene(scene) {
    // `opening` is still empty here, so Take copies each step afresh; the opening then shares
    // those copies with the first entry.
    BeginAnew();
    opening = entries.front().state;
    GetShow()->Content().editHistory = this;
}

CSceneHistory::~CSceneHistory() {
    GetShow()->Content().editHistory = nullptr;
}

void CSceneHistory::BeginAnew() {
    copies.clear();
    entries.clear();
    entries.push_back({QStringLiteral("Edit"), Take(scene, opening)});
    NoteCopies(entries.front().state);
    position = 0;
    EndSeries();
}

CScene *CSceneHistory::UnfoldOpening() {
    if (HasEffects()) {
        unfolded = std::make_unique<CScene>(scene.name);
        Put(opening, *unfolded);
    }
    return unfolded.get();
}

void CSceneHistory::FoldOpening() {
    if (unfolded) {
        copies.clear();
        // With `copies` cleared and an empty state to compare with, Take can't pick up a step from
        // before the change.
        opening = Take(*unfolded, {});
        unfolded.reset();
        BeginAnew();
    }
}

bool CSceneHistory::HasEffects() const {
    return !opening.effects.empty() ||
           std::any_of(entries.begin(), entries.end(), [](const Entry &entry) { return !entry.state.effects.empty(); });
}

bool CSceneHistory::Push(int kind, const QString &label) {
    State state = TakeScene();
    const bool isSingle = kind == kSingleChange;
    if (!isSingle && IsLikeEntry(state)) {
        return false;
    }
    restMs = 0;
    isRecorded = true;
    // A second change of the same kind overwrites the last entry. While the mouse moves, other
    // kinds do too, once a first change has opened the entry. Restore ends the series, so the last
    // entry is then the current one.
    const bool isInSeries = kind == lastKind || (isMoving && lastKind != 0 && lastKind != kSingleChange);
    if (!isSingle && isInSeries) {
        entries.back().state = std::move(state);
        return false;
    }
    lastKind = kind;
    // Drops what was undone: at position 4 of 10 entries, those at 5 to 9 go and the new one takes
    // place 5.
    entries.resize(size_t(position) + 1);
    entries.push_back({label, std::move(state)});
    if (Count() > kMostEntries) {
        entries.pop_front();
    }
    position = Count() - 1;
    return true;
}

void CSceneHistory::BeginMovement() {
    EndSeries();
    isMoving = true;
}

void CSceneHistory::Wait(int elapsedMs) {
    restMs += elapsedMs;
    if (restMs >= kRestMs && !isMoving) {
        EndSeries();
    }
}

/// An entry shares the steps that haven't changed. Effects only change with a kind that is single.
bool CSceneHistory::IsLikeEntry(const State &state) const {
    const State &entry = entries[size_t(position)].state;
    const auto isShared = [](const Step &a, const Step &b) { return a.levels == b.levels && a.effect == b.effect; };
    return state.masks == entry.masks && AreEqual(state.active, entry.active) &&
           std::equal(state.steps.begin(), state.steps.end(), entry.steps.begin(), entry.steps.end(), isShared);
}

void CSceneHistory::Restore(int index) {
    if (index < 0 || index >= Count() || index == position) {
        return;
    }
    position = index;
    isRecorded = true;
    EndSeries();
    Put(entries[size_t(index)].state, scene);
    // Put has made new step objects, so the addresses noted before no longer match the scene.
    NoteCopies(entries[size_t(index)].state);
}

void CSceneHistory::Keep() {
    opening = TakeScene();
    isRecorded = false;
}

bool CSceneHistory::IsChanged() const {
    const auto isSameStep = [](const Step &stored, const auto &step) { return AreEqual(*stored.levels, *step); };
    // A recorded change counts even after it is undone, as Restore sets isRecorded too. The
    // comparisons find what was changed without a Push; steps are compared by content, because the
    // scene's own are not the stored objects.
    return isRecorded || scene.masks != opening.masks || !AreEqual(scene.active, opening.active) ||
           !std::equal(opening.steps.begin(), opening.steps.end(), scene.steps.begin(), scene.steps.end(), isSameStep);
}

void CSceneHistory::ChangeStates(const std::function<void(CScene &)> &change) {
    copies.clear();  // they may name fixtures that go
    // A change needs a whole scene, so each state is unpacked into one, changed and taken again.
    // Comparing with the state before it lets equal steps at the same place be shared again.
    const auto changeState = [&](State &state, const State &like) {
        CScene whole(scene.name);
        Put(state, whole);
        change(whole);
        state = Take(whole, like);
    };
    if (unfolded) {
        change(*unfolded);
    }
    changeState(opening, opening);
    const State *before = &opening;
    for (Entry &entry : entries) {
        changeState(entry.state, *before);
        before = &entry.state;
    }
}

int CSceneHistory::StoredSteps() const {
    QSet<const CStepRenderer *> stored;
    const auto add = [&stored](const State &state) {
        for (const Step &step : state.steps) {
            stored.insert(step.levels.get());
        }
    };
    add(opening);
    for (const Entry &entry : entries) {
        add(entry.state);
    }
    return stored.size();
}

CSceneHistory::State CSceneHistory::Take(const CScene &source, const State &like) const {
    State state{{}, {}, source.active, source.masks};
    for (const auto &effect : source.effects) {
        state.effects.push_back(CloneEffect(effect.get()));
    }
    state.steps.reserve(size_t(source.steps.Count()));
    for (const auto &step : source.steps) {
        std::shared_ptr<const CStepRenderer> copy = copies.value(step.get());
        if (!copy && state.steps.size() < like.steps.size()) {
            copy = like.steps[state.steps.size()].levels;
        }
        // A copy found by address may show the step as it was before an edit, or a former step at
        // that address, so the content decides.
        if (!copy || !AreEqual(*copy, *step)) {
            // Stored without an effect: the effect's place in the list is kept instead, since
            // effects are cloned for each state.
            copy = std::make_shared<CStepRenderer>(scene, *step, nullptr);
        }
        state.steps.push_back({std::move(copy), source.effects.IndexOf(step->effect)});
    }
    return state;
}

CSceneHistory::State CSceneHistory::TakeScene() {
    State state = Take(scene, entries[size_t(position)].state);
    NoteCopies(state);
    return state;
}

void CSceneHistory::Put(const State &state, CScene &target) const {
    target.ClearSteps();
    for (const auto &effect : state.effects) {
        target.effects.Append(CloneEffect(effect.get()));
    }
    // Comes after the effects, because each step finds its clone by place.
    for (const Step &step : state.steps) {
        target.steps.Append(std::make_unique<CStepRenderer>(target, *step.levels, target.effects.At(step.effect)));
    }
    target.active = state.active;
    target.masks = state.masks;
    target.ComputeDuration();
}

void CSceneHistory::NoteCopies(const State &state) {
    copies.clear();
    copies.reserve(scene.steps.Count());
    // Matches by place, so `state` must just have been taken from the scene or put into it.
    for (int i = 0; i < scene.steps.Count(); ++i) {
        copies.insert(scene.steps.At(i), state.steps[size_t(i)].levels);
    }
}
