/*
 * Builds and copies scenes, edits their steps and keeps their links to other scenes valid. The
 * editor's step numbers are turned into places in the step list by GetRawIndex, on which selecting
 * and inserting rest. Selected steps and the current step are plain pointers into the list that
 * the scene owns, so code that removes steps has to drop them as well. Links to other scenes are
 * read as text or numbers and become pointers once the whole page is there.
 */
#include "tarvik/model/scenes/scene.h"

#include <QtCore/QStringList>
#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/effects/effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"

CScene::CScene(const QString &name) : name(name) {
    button.color = GetDesk().state.newColors.scene;
    for (int i = 0; i < kTriggers; ++i) {
        if (i == StartTrigger) {
            triggers[size_t(i)].Init(false, true, true, true);
        } else if (i >= SpeedTrigger) {
            triggers[size_t(i)].Init(0, 100);
        } else {
            triggers[size_t(i)].Init(false, i != PauseTrigger, true, false);
        }
    }
}

CScene::CScene(const CScene &other, int parts) : CScene(other.name) {
    active = other.active;
    masks = other.masks;
    firstPassLength = other.firstPassLength;
    loopLength = other.loopLength;
    fadeIn = other.fadeIn;
    fadeOut = other.fadeOut;
    loops = other.loops;
    priority = other.priority;
    beatMode = other.beatMode;
    password = other.password;
    release = other.release;
    jumpMode = other.jumpMode;
    jump = other.jump;
    jumpTarget = other.jumpTarget;
    playSound = other.playSound;
    soundFile = other.soundFile;
    button = other.button;
    // The copy takes over the look of the button but not its place.
    button.column = button.row = -1;

    if (parts & PlaySettings) {
        fadeInDelay = other.fadeInDelay;
        fadeOutDelay = other.fadeOutDelay;
        customFadeIn = other.customFadeIn;
        customFadeOut = other.customFadeOut;
        dynamicFadeIn = other.dynamicFadeIn;
        dynamicFadeOut = other.dynamicFadeOut;
        speed = other.speed;
        dimmer = other.dimmer;
        phasing = other.phasing;
        paused = other.paused;
        blackOut = other.blackOut;
        beamOn = other.beamOn;
        liveColor = other.liveColor;
        color = other.color;
        triggers = other.triggers;
        playInCurPage = other.playInCurPage;
    }
    if (parts & Steps) {
        // The effects have to be copied before the steps: each new step is tied to the copy that
        // has the same index as the effect of its original.
        for (const auto &effect : other.effects) {
            effects.Append(CloneEffect(effect.get()));
        }
        for (const auto &step : other.steps) {
            steps.Append(
                std::make_unique<CStepRenderer>(*this, *step, effects.At(other.effects.IndexOf(step->effect))));
        }
    }
}

bool CScene::HasContent() const {
    return firstPassLength > 0 || (loopLength > 0 && loops != 1);
}

// The search begins behind StartTrigger, so a scene that can only be started by a trigger gives
// false.
bool CScene::HasLiveTriggers() const {
    return std::any_of(triggers.begin() + PauseTrigger, triggers.end(),
                       [](const CTriggerSet &set) { return set.HasTrigger(); });
}

// --- Steps as the editor shows them

int CScene::GetVisibleStepCount() const {
    int count = 0;
    for (int i = 0; i < steps.Count(); i = NextVisibleStep(i)) {
        ++count;
    }
    return count;
}

// With a recorded step, a run of three and another recorded step, visible index 2 goes from 0 to 1
// to 4 and gives 4. A negative index skips the loop and gives -1, as does one behind the last
// step.
int CScene::GetRawIndex(int visibleIndex) const {
    int index = 0;
    for (; visibleIndex > 0 && index < steps.Count(); --visibleIndex) {
        index = NextVisibleStep(index);
    }
    return visibleIndex == 0 && index < steps.Count() ? index : -1;
}

// A step inside a run gives the number of its run: with a recorded step before a run of three, raw
// index 3 gives 1. For a step that isn't in the list the loop never runs, which leaves -1.
int CScene::GetVisibleIndex(const CStepRenderer *step) const {
    const int index = steps.IndexOf(step);
    int visible = -1;
    for (int i = 0; i <= index; i = NextVisibleStep(i)) {
        ++visible;
    }
    return visible;
}

// An index that names no step clears the current step but leaves the selection as it is. For a
// run, its first step becomes the current one and all its steps are selected.
void CScene::SelectVisibleStep(int visibleIndex) {
    const int first = GetRawIndex(visibleIndex);
    currentStep = steps.At(first);
    if (!currentStep) {
        return;
    }
    const int end = NextVisibleStep(first);
    for (int i = first; i < end; ++i) {
        selectedSteps.append(steps.At(i));
    }
}

void CScene::ClearStepSelection() {
    selectedSteps.clear();
    currentStep = nullptr;
}

int CScene::InsertPosition(int visibleIndex) const {
    const int index = GetRawIndex(visibleIndex);
    return index < 0 ? 0 : NextVisibleStep(index);
}

void CScene::AddStep(int visibleIndex, bool selectedOnly, const CStepRenderer *like) {
    // Taken before the insertion, as the new step may go to the front and would then be matched
    // with itself. In an empty scene there is nothing to match.
    const CStepRenderer *first = steps.At(0);
    std::unique_ptr<CStepRenderer> step;
    if (like && !like->effect) {
        step = std::make_unique<CStepRenderer>(*this, *like, nullptr);
    } else {
        step = std::make_unique<CStepRenderer>(*this);
        step->RecordEditLevels(selectedOnly);
    }
    currentStep = steps.Insert(InsertPosition(visibleIndex), std::move(step));
    if (first) {
        SyncStepFixtures(currentStep, first);
    }
}

void CScene::DropEmptyStart() {
    const CStepRenderer *first = steps.Count() == 1 ? steps.At(0) : nullptr;
    if (first && !first->effect && first->Writers().empty() && first->fade == 0 &&
        first->wait == CStepRenderer::kNewWaitMs) {
        // The selection may point to the step that is about to be destroyed, so it goes first.
        ClearStepSelection();
        steps.Clear();
    }
}

void CScene::PasteSteps(int visibleIndex, const QVector<const CStepRenderer *> &list) {
    if (!list.isEmpty()) {
        DropEmptyStart();
    }
    QVector<const CStepRenderer *> sources = list;
    // The scene's first step and the insert position are both read after DropEmptyStart, which may
    // have destroyed the step that was there.
    sources.prepend(steps.At(0));
    int position = InsertPosition(visibleIndex);
    const CEffect *copied = nullptr;
    CEffect *copy = nullptr;
    for (const CStepRenderer *step : list) {
        if (!step) {
            continue;
        }
        // A recorded step ends a run, so steps with the effects A, A, none, A get two copies of A:
        // one for the first two and one for the last. Null entries are skipped without ending a
        // run.
        if (!step->effect) {
            copy = nullptr;
        } else if (step->effect != copied) {
            copy = effects.Append(CloneEffect(step->effect));
        }
        copied = step->effect;
        currentStep = steps.Insert(position++, std::make_unique<CStepRenderer>(*this, *step, copy));
    }
    SyncStepFixtures(sources);
}

void CScene::DeleteSelectedSteps() {
    OwnedList<CStepRenderer> takenSteps;
    OwnedList<CEffect> takenEffects;
    TakeSelectedSteps(takenSteps, takenEffects);
}

void CScene::TakeSelectedSteps(OwnedList<CStepRenderer> &takenSteps, OwnedList<CEffect> &takenEffects) {
    for (const CStepRenderer *selected : qAsConst(selectedSteps)) {
        std::unique_ptr<CStepRenderer> step = steps.Take(steps.IndexOf(selected));
        if (!step) {
            // A selected step that is no longer in the list is passed over.
            continue;
        }
        if (currentStep == selected) {
            currentStep = nullptr;
        }
        // This comes after the step has left the list, so the last step of an effect to be taken
        // brings the effect along.
        if (std::unique_ptr<CEffect> effect = step->effect ? TakeEffectIfUnused(step->effect) : nullptr) {
            takenEffects.Append(std::move(effect));
        }
        takenSteps.Append(std::move(step));
    }
    selectedSteps.clear();
    if (steps.IsEmpty()) {
        // Else the scene would hold lamps dark as soon as something of them is set again.
        active.Clear();
        for (const Mask *mask : qAsConst(masks)) {
            ApplyMask(mask, true);
        }
    }
}

// --- Scenes that it names

QString CScene::ReleaseListText(const CPage &page) const {
    // Scenes at places 2 and 5 give "2|5", the form that ResolveReleaseList reads.
    QStringList places;
    for (const CScene *scene : releaseScenes) {
        places.append(QString::number(page.scenes.IndexOf(scene)));
    }
    return places.join('|');
}

void CScene::ResolveReleaseList(const CPage &page) {
    if (release != Release::List) {
        return;
    }
    const QStringList places = releaseListText.split('|');
    for (const QString &place : places) {
        bool isNumber = false;
        CScene *scene = page.scenes.At(place.toInt(&isNumber));
        // A text that is no number converts to 0 and would otherwise name the first scene. The
        // scene itself and places that don't exist are left out, too.
        if (isNumber && scene && scene != this) {
            releaseScenes.append(scene);
        }
    }
    if (releaseScenes.isEmpty()) {
        release = Release::Nothing;
    }
}

void CScene::KeepLinksAmong(const OwnedList<CScene> &scenes) {
    const auto isGone = [&scenes](const CScene *named) { return scenes.IndexOf(named) < 0; };
    EraseIf(releaseScenes, isGone);
    if (release == Release::List && releaseScenes.isEmpty()) {
        release = Release::Nothing;
    }
    if (isGone(jumpTarget)) {
        // Only a jump to the lost target turns into a stop; the other modes don't need one and
        // stay.
        jumpMode = jumpMode == Jump::Target ? Jump::Stop : jumpMode;
        jumpTarget = nullptr;
        jump = -1;
    }
}
