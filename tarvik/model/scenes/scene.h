#pragma once

#include <QtCore/QString>
#include <array>

#include "common/base/button_look.h"
#include "common/triggers/sa_time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/scenes/scene_playback.h"

/// What starting a scene stops on its page. The numbers are those of the files.
enum class Release { Nothing, SameChannels, OthersLikeThis, All, List };

/// What follows when a scene has played its passes. The numbers are those of the files.
enum class Jump { Stop, Hold, NextScene, Target };

/// What the user records on a page and plays back: steps with their play settings, triggers and the look of the button.
/// The page owns its scenes. An effect scene derives from it and makes its steps when it starts.
class CScene : public CScenePlayback {
public:
    enum Copy { PlaySettings = 1, Steps = 2 };

    explicit CScene(const QString &name);
    /// A copy with the name, look and lengths, and with what `parts` (of Copy) adds. It isn't listed for cross-fades.
    CScene(const CScene &other, int parts);

    virtual bool IsEffectScene() const { return false; }
    /// Whether it can be started.
    virtual bool HasContent() const;

    /// Its last levels stay on after its passes, whoever has started it.
    bool HoldsAtEnd() const { return loops > 0 && jumpMode == Jump::Hold; }

    const QString &GetName() const { return name; }
    bool HasLiveTriggers() const;

    // --- Steps as the editor shows them: a run of steps that one effect made counts as one. An index that names none
    // gives -1 or null.

    int GetVisibleStepCount() const;
    int GetRawIndex(int visibleIndex) const;
    int GetVisibleIndex(const CStepRenderer *step) const;
    void SelectVisibleStep(int visibleIndex);  // added to those that are selected
    void ClearStepSelection();
    /// Inserts a step behind the visible one, or at the start: a copy of `like` when that is a recorded step, else one
    /// with the edited levels. It becomes the current step.
    void AddStep(int visibleIndex, bool selectedOnly, const CStepRenderer *like);
    /// Inserts copies. Each run of one effect gets a copy of the effect.
    void PasteSteps(int visibleIndex, const QVector<const CStepRenderer *> &list);
    /// A new scene begins with an empty step. As long as nobody has touched that, other steps take its place.
    void DropEmptyStart();
    void DeleteSelectedSteps();
    /// The same, but hands over the steps and the effects that no step needs any more.
    void TakeSelectedSteps(OwnedList<CStepRenderer> &takenSteps, OwnedList<CEffect> &takenEffects);

    // --- Scenes that it names, as a file stores them

    QString ReleaseListText(const CPage &page) const;
    void ResolveReleaseList(const CPage &page);  // after all scenes of the page were read
    /// Jumps and release lists don't reach beyond a page: it forgets those that aren't among these scenes.
    void KeepLinksAmong(const OwnedList<CScene> &scenes);

    QString name;
    QString password;       // empty for none
    bool unlocked = false;  // the password was given since the program started
    ButtonLook button;
    QString soundFile;
    bool playSound = false;

    Release release = Release::Nothing;
    QVector<CScene *> releaseScenes;  // of Release::List
    QString releaseListText;          // as it was read
    Jump jumpMode = Jump::Stop;
    CScene *jumpTarget = nullptr;
    int jump = -1;          // the target's place on the page, as it is stored
    int pagePosition = -1;  // its own place, from CPage::NumberScenes

    /// Starts the scene, or drives one of its settings.
    enum Trigger {
        StartTrigger,
        PauseTrigger,
        BeamOnTrigger,
        BlackOutTrigger,
        SpeedTrigger,
        DimmerTrigger,
        PhasingTrigger
    };
    static constexpr int kTriggers = 7;
    std::array<CTriggerSet, kTriggers> triggers;
    bool playInCurPage = true;  // its triggers work while another page is shown, too

    // Places in the lists of the fading window, -1 for none.
    int fadeInId = -1, fadeOutId = -1;
    bool inFadeInList = false, inFadeOutList = false, checkedIn = false, checkedOut = false;

    // In the memory of a stand-alone device.
    bool memory = false;
    int standAloneIndex = -1;
    CSaTimeTrigger timeTrigger;

private:
    int InsertPosition(int visibleIndex) const;
};
