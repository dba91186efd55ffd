/*
 * Carries out what triggers ask of all that plays: black-out, full white, pause, speed, dimmer and
 * the step to the next scenes. Two tables tie each setting to its two triggers, its value in the
 * show and its setter, so one pair of loops serves both groups. The event is matched against the
 * triggers in the options, and a match goes on to LiveControls.
 */
#include "tarvik/windows/live/commands/common_commands.h"

#include "common/base/erase_if.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages_window.h"

namespace {

/// A setting of all that plays, with its trigger in each of the two groups.
template <class Value>
struct Setting {
    COptionsStore::Command ofWindow, ofScenes;
    Value CLiveCommands::*value;
    void (LiveControls::*set)(Value value, bool fromWindow);
};
constexpr Setting<bool> kSwitches[] = {
    {COptionsStore::CommonBlackOut, COptionsStore::BlackOut, &CLiveCommands::blackOut, &LiveControls::SetBlackOut},
    {COptionsStore::CommonBeamOn, COptionsStore::BeamOn, &CLiveCommands::beamOn, &LiveControls::SetBeamOn},
    {COptionsStore::CommonPause, COptionsStore::Pause, &CLiveCommands::paused, &LiveControls::SetPause},
};
constexpr Setting<int> kLevels[] = {
    {COptionsStore::CommonSpeed, COptionsStore::Speed, &CLiveCommands::speed, &LiveControls::SetSpeed},
    {COptionsStore::CommonDimmer, COptionsStore::Dimmer, &CLiveCommands::dimmer, &LiveControls::SetDimmer},
};

}  // namespace

void PlayNextScenes() {
    const CPagesWindow *pages = GetMainWnd().Windows().pages;
    // Does nothing in edit mode or while the pages window shows effects. Without a pages window it
    // goes on.
    if (GetDesk().state.editMode || (pages && pages->ShowsEffects())) {
        return;
    }
    CPage &page = *GetShow()->Content().currentPage;
    QVector<CScene *> playing = page.ScenesOn();
    // Leaves out scenes that aren't in this page's own list, and those already ending unless they
    // are armed for a beat.
    EraseIf(playing, [&page](const CScene *scene) {
        return page.scenes.IndexOf(scene) < 0 || (page.IsEnding(*scene) && !scene->beatArmed);
    });
    page.StartNextScenes(playing);
    GetMainWnd().Feedback().SendTriggerFlash(GetOptions()->commandTriggers[COptionsStore::CommonNext]);
}

void FireLiveSettings(const TriggerEvent &event, LiveTriggers group) {
    const bool ofWindow = group == LiveTriggers::OfWindow;
    const auto triggersOf = [ofWindow](const auto &setting) -> CTriggerSet & {
        return GetOptions()->commandTriggers[ofWindow ? setting.ofWindow : setting.ofScenes];
    };
    const CLiveCommands &now = GetShow()->live;
    LiveControls &live = GetMainWnd().Live();
    for (const Setting<bool> &setting : kSwitches) {
        // The test asks whether the event gave an answer, not what it was: an answer of false
        // still reaches the setter and switches off.
        if (const auto on = GetSwitchState(triggersOf(setting), event, now.*setting.value, Hold::SwitchesOn)) {
            (live.*setting.set)(*on, ofWindow);
        }
    }
    const KeyLevel keys = ofWindow ? KeyLevel::Toggles : KeyLevel::Sets;
    for (const Setting<int> &setting : kLevels) {
        // A level of 0 counts as an answer too. Levels outside the range are cut, so 120 is set as
        // 100.
        if (const auto level = GetLevel(triggersOf(setting), event, now.*setting.value, keys)) {
            (live.*setting.set)(std::clamp(*level, 0, 100), ofWindow);
        }
    }
}

void FireCommonCommands(const TriggerEvent &event) {
    FireLiveSettings(event, LiveTriggers::OfWindow);
    if (RunsCommand(GetOptions()->commandTriggers[COptionsStore::CommonNext], event)) {
        PlayNextScenes();
    }
}
