#pragma once

#include "tarvik/document/fading_button.h"
#include "tarvik/model/scenes/scene.h"

/// One direction of a cross-fade, as the members of a scene that belong to it: scene.*side.delay. Its list holds the
/// scenes of all pages that are `listed`, in the order of their `id`. A scene is checked in one list at most.
struct FadeSide {
    bool CScene::*listed;
    int CScene::*id;
    bool CScene::*checked;
    int CScenePlayback::*delay;
    int CScenePlayback::*time;
    bool CScenePlayback::*dynamic;
    // While it fades.
    bool CScenePlayback::*fading;
    int CScenePlayback::*elapsedDelay;
    int CScenePlayback::*elapsed;
    int CScenePlayback::*timeInUse;
    std::vector<CFadingButton::Entry> CFadingButton::*stored;

    const FadeSide &Other() const;
    bool Takes(const CScene &scene) const { return scene.*listed && scene.*checked; }  ///< part in the next fade
    int Length(const CScene &scene) const { return scene.*delay + scene.*time; }

    /// In the order of the list. Ids with gaps or doubles are numbered anew.
    std::vector<CFadingButton::Entry> List() const;
    /// Those that take part, in the order of the show.
    std::vector<CFadingButton::Entry> Checked() const;

    /// At the end, and checked. False when it is there already, or an effect scene.
    bool Add(CScene &scene) const;
    void Remove(CScene &scene) const;  ///< also from this side of all fading buttons
    QVector<CFadingButton *> ButtonsWith(const QVector<CScene *> &scenes) const;
    void Check(CScene &scene, bool on) const;
    /// Behind `to` others; to the end for -1.
    void Move(int from, int to) const;
};

extern const FadeSide kFadeOut, kFadeIn;

/// Scenes that are in both lists are checked in the other one. False when there was none.
bool InvertFadeChecks();

// The set-up of a fading button: which scenes are checked.

void StoreSetup(CFadingButton &button);
bool IsSetupChecked(const CFadingButton &button);
void CheckSetup(const CFadingButton &button);    ///< and no other scene
void UncheckSetup(const CFadingButton &button);  ///< the others stay
