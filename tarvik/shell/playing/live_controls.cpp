/*
 * Changes live values, for all that plays or for one scene, and lets everybody know. The setters
 * work in the same order: first the value is stored, then windows and desk state are told, and
 * last the controllers get an answer through the triggers. TellLiveChange does the middle part for
 * the common values and also informs the remote clients; TellSceneChange does it for a single
 * scene. Colour and white have no trigger answer, but go to the remote clients with a call of
 * their own.
 */
#include "tarvik/shell/playing/live_controls.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/links/remote_link.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

namespace {

/// The triggers that answer: those of the live commands window when it was the one that acted.
CTriggerSet &Answering(bool fromWindow, COptionsStore::Command ofWindow, COptionsStore::Command ofOptions) {
    // The live commands window has its own sets, so only the lamp or fader assigned to the place
    // of the action answers.
    return GetOptions()->commandTriggers[fromWindow ? ofWindow : ofOptions];
}

// The type of the argument picks the overload: a bool switches an output, an int is sent as a
// value in the range 0 to 100.
void Answer(const CTriggerSet &set, bool on) {
    GetMainWnd().Feedback().SendTriggerOutput(set, on);
}

void Answer(const CTriggerSet &set, int percent) {
    GetMainWnd().Feedback().SendTriggerValue(set, percent, 0, 100);
}

/// Before all of them go back to their defaults. Black-out and full light take over from each other without a word, so
/// either may have left the lamp of the other on.
template <class Commands>
void AnswerReset(const Commands &now, const CTriggerSet &blackOut, const CTriggerSet &beamOn, const CTriggerSet &pause,
                 const CTriggerSet &speed, const CTriggerSet &dimmer, const CTriggerSet &phasing) {
    // Both are switched off even if only one is on, since the values alone don't tell which lamps
    // still burn.
    if (now.blackOut || now.beamOn) {
        Answer(blackOut, false);
        Answer(beamOn, false);
    }
    if (now.paused) {
        Answer(pause, false);
    }
    // Only what differs from its default is answered: a speed of 80 sends 50, a speed of 50 sends
    // nothing.
    if (now.speed != 50) {
        Answer(speed, 50);
    }
    if (now.dimmer != 50) {
        Answer(dimmer, 50);
    }
    if (now.phasing != 0) {
        Answer(phasing, 0);
    }
}

void AnswerReset(const CScene &scene) {
    const auto &sets = scene.triggers;
    AnswerReset(scene, sets[CScene::BlackOutTrigger], sets[CScene::BeamOnTrigger], sets[CScene::PauseTrigger],
                sets[CScene::SpeedTrigger], sets[CScene::DimmerTrigger], sets[CScene::PhasingTrigger]);
}

}  // namespace

// --- All that plays

void CLiveControls::TellLiveChange() {
    // The calls below pass no values along, so the show must hold the new ones before this method
    // runs.
    GetDesk().state.levelsChanged = true;
    windows.ForEach(&CDeskWindow::LiveValuesChanged);
    remote.SendCommands();
}

void CLiveControls::SetBlackOut(bool on, bool fromWindow) {
    GetShow()->live.SetBlackOut(on);
    TellLiveChange();
    Answer(Answering(fromWindow, COptionsStore::CommonBlackOut, COptionsStore::BlackOut), on);
}

void CLiveControls::SetBeamOn(bool on, bool fromWindow) {
    GetShow()->live.SetBeamOn(on);
    TellLiveChange();
    Answer(Answering(fromWindow, COptionsStore::CommonBeamOn, COptionsStore::BeamOn), on);
}

void CLiveControls::SetPause(bool on, bool fromWindow) {
    GetShow()->live.SetPause(on);
    TellLiveChange();
    Answer(Answering(fromWindow, COptionsStore::CommonPause, COptionsStore::Pause), on);
}

void CLiveControls::SetDimmer(int percent, bool fromWindow) {
    GetShow()->live.SetDimmer(percent);
    TellLiveChange();
    Answer(Answering(fromWindow, COptionsStore::CommonDimmer, COptionsStore::Dimmer), percent);
}

void CLiveControls::SetSpeed(int percent, bool fromWindow) {
    GetShow()->live.SetSpeed(percent);
    TellLiveChange();
    Answer(Answering(fromWindow, COptionsStore::CommonSpeed, COptionsStore::Speed), percent);
}

void CLiveControls::SetPhasing(int percent) {
    GetShow()->live.SetPhasing(percent);
    TellLiveChange();
    // Phasing has one set of triggers, whichever control was moved.
    Answer(GetOptions()->commandTriggers[COptionsStore::Phasing], percent);
}

void CLiveControls::SetLiveColorOn(bool on) {
    GetShow()->live.SetLiveColorOn(on);
    TellLiveChange();
    remote.SendColor();
}

void CLiveControls::SetLiveColor(int red, int green, int blue) {
    // The casts keep the low eight bits only, so callers must stay within 0 to 255: 256 would
    // become 0.
    GetShow()->live.SetLiveColor(quint8(red), quint8(green), quint8(blue));
    TellLiveChange();
    remote.SendColor();
}

void CLiveControls::SetLiveWhite(int white) {
    GetShow()->live.SetLiveWhite(quint8(white));
    TellLiveChange();
    remote.SendColor();
}

void CLiveControls::ResetLiveCommands() {
    using Set = COptionsStore::Command;
    CLiveCommands &live = GetShow()->live;
    const ShowContent &content = GetShow()->Content();
    const auto &sets = GetOptions()->commandTriggers;
    // All answers go out before the reset, because AnswerReset compares the present values with
    // the defaults. After the reset it would find no difference and leave lamps and faders as they
    // were.
    AnswerReset(live, sets[Set::BlackOut], sets[Set::BeamOn], sets[Set::Pause], sets[Set::Speed], sets[Set::Dimmer],
                sets[Set::Phasing]);
    // The sets of the live commands window follow with the same values. They have none for
    // phasing, so an empty set takes its place.
    AnswerReset(live, sets[Set::CommonBlackOut], sets[Set::CommonBeamOn], sets[Set::CommonPause],
                sets[Set::CommonSpeed], sets[Set::CommonDimmer], {});
    // Scenes have triggers of their own, so each effect scene and each scene on a page answers for
    // itself.
    for (const auto &scene : content.effectScenes) {
        AnswerReset(*scene);
    }
    for (const auto &page : content.pages) {
        for (const auto &scene : page->scenes) {
            AnswerReset(*scene);
        }
    }
    live.ResetLiveCommands();
    windows.ForEach(&CDeskWindow::CommandsReleased);
    TellLiveChange();
    // TellLiveChange sends the commands but not the colour.
    remote.SendColor();
}

// --- One scene

void CLiveControls::TellSceneChange(CScene &scene, bool isDimmer) {
    CShow &show = *GetShow();
    // An effect scene is brought in line with its playing counterpart through the show's live
    // commands; other scenes are told directly. The cast relies on this test, and isDimmer counts
    // for effect scenes only.
    if (scene.IsEffectScene()) {
        show.live.SyncPlayingScene(static_cast<CEffectScene &>(scene), isDimmer);
    } else {
        scene.SettingsChanged();
    }
    DeskState &state = GetDesk().state;
    state.levelsChanged = true;
    state.showChanges.AddPassing();  // these values are saved with the scene
    windows.ForEach(&CDeskWindow::LiveValuesChanged);
}

void CLiveControls::SetScenePause(CScene &scene, bool on) {
    // Unlike the other values of a scene, the pause is set by the show's live commands and not
    // written here.
    GetShow()->live.SetScenePause(scene, on);
    TellSceneChange(scene);
    Answer(scene.triggers[CScene::PauseTrigger], on);
}

void CLiveControls::SetSceneBlackOut(CScene &scene, bool on) {
    scene.blackOut = on;
    // Black-out and full light exclude each other. Switching black-out on clears beamOn; switching
    // it off leaves beamOn alone, so a full light that was on before does not come back.
    scene.beamOn = scene.beamOn && !on;
    TellSceneChange(scene);
    Answer(scene.triggers[CScene::BlackOutTrigger], on);
}

void CLiveControls::SetSceneBeamOn(CScene &scene, bool on) {
    // The mirror image of SetSceneBlackOut: on clears blackOut, off doesn't touch it.
    scene.beamOn = on;
    scene.blackOut = scene.blackOut && !on;
    TellSceneChange(scene);
    Answer(scene.triggers[CScene::BeamOnTrigger], on);
}

void CLiveControls::SetSceneSpeed(CScene &scene, int percent) {
    scene.speed = percent;
    // The speed must be stored before this call, which isn't told which scene changed.
    GetShow()->live.UpdateVideoSpeeds();
    TellSceneChange(scene);
    Answer(scene.triggers[CScene::SpeedTrigger], percent);
}

void CLiveControls::SetSceneDimmer(CScene &scene, int percent) {
    scene.dimmer = percent;
    // The only caller that passes true, so that an effect scene is synchronised for its dimmer.
    TellSceneChange(scene, true);
    Answer(scene.triggers[CScene::DimmerTrigger], percent);
}

void CLiveControls::SetScenePhasing(CScene &scene, int percent) {
    scene.phasing = percent;
    TellSceneChange(scene);
    Answer(scene.triggers[CScene::PhasingTrigger], percent);
}
