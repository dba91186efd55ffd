/*
 * Stops scenes and effects, clears live levels and resets live commands, and keeps the matching
 * menu actions up to date. Each release does its work first and then calls Finish, which sets the
 * actions, marks the playing state as changed and flashes the trigger of the command. Whether an
 * action is enabled is worked out from the show each time, not remembered.
 */
#include "tarvik/shell/playing/release_commands.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

namespace {

void ReleasePages() {
    GetShow()->pages.ReleaseScenes();
    GetMainWnd().Windows().ForEach(&CDeskWindow::ScenesReleased);
}

void ReleaseLiveLevels() {
    GetShow()->layers.ClearLiveLevels();
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues | View::EditMarks);
}

bool PlaysScenes() {
    const OwnedList<CPage> &pages = GetShow()->Content().pages;
    // One page with a running scene is enough; without pages the answer is false.
    return std::any_of(pages.begin(), pages.end(), [](const auto &page) { return !page->ScenesOn().isEmpty(); });
}

/// Something that releasing the live commands changes.
bool HasLiveCommands() {
    const CLiveCommands &live = GetShow()->live;
    // Speed and dimmer rest at 50 and phasing at 0, the same defaults that the answers to a reset
    // use. A new live value with a default has to be added here, or its release stays disabled.
    return live.speed != 50 || live.dimmer != 50 || live.phasing != 0 || live.paused || live.blackOut || live.beamOn ||
           live.liveColorOn || live.HasLiveSettings();
}

}  // namespace

void CReleaseCommands::ReleaseScenes() {
    ReleasePages();
    Finish(Command::ReleaseScenes, COptionsStore::ReleaseScenes);
}

void CReleaseCommands::ReleaseEffects() {
    GetShow()->effectPlayback.ReleaseEffects();
    Finish(Command::ReleaseEffects, COptionsStore::ReleaseEffects);
}

void CReleaseCommands::ReleaseLive() {
    ReleaseLiveLevels();
    Finish(Command::ReleaseLive, COptionsStore::ReleaseLive);
}

void CReleaseCommands::ReleaseCommands() {
    // Goes through the live controls and not straight to the show, so that lamps, windows and
    // remote clients hear of it.
    GetMainWnd().Live().ResetLiveCommands();
    Finish(Command::ReleaseCommands, COptionsStore::ReleaseCommands);
}

void CReleaseCommands::ReleaseAll() {
    // The steps are repeated here instead of calling the four methods above, each of which would
    // flash its own trigger too.
    ReleasePages();
    GetShow()->effectPlayback.ReleaseEffects();
    ReleaseLiveLevels();
    GetMainWnd().Live().ResetLiveCommands();
    Finish(Command::ReleaseAll, COptionsStore::ReleaseAll);
}

void CReleaseCommands::Finish(Command command, COptionsStore::Command trigger) {
    UpdateReleaseActions();
    // Must come after the update, which may still find the scenes or effects playing and would
    // enable the action again.
    actions[command].setEnabled(false);  // what was told to stop ends with the next tick
    GetDesk().state.playingChanged = true;
    GetMainWnd().Feedback().SendTriggerFlash(GetOptions()->commandTriggers[trigger]);
}

void CReleaseCommands::UpdateReleaseActions() {
    // In edit mode all five actions are disabled, whatever plays.
    const bool mayRelease = !GetDesk().state.editMode;
    const bool scenes = mayRelease && PlaysScenes();
    const bool effects = mayRelease && !GetShow()->Content().runningEffectScenes.IsEmpty();
    const bool live = mayRelease && GetShow()->layers.HasLiveLevels();
    const bool commands = mayRelease && HasLiveCommands();
    actions[Command::ReleaseScenes].setEnabled(scenes);
    actions[Command::ReleaseEffects].setEnabled(effects);
    actions[Command::ReleaseLive].setEnabled(live);
    actions[Command::ReleaseCommands].setEnabled(commands);
    // Enabled as soon as one of the four has something to release.
    actions[Command::ReleaseAll].setEnabled(scenes || effects || live || commands);
}

void CReleaseCommands::OnDmxMute() {
    // A reference, so the flip below changes the state of the desk itself; menu and lamp then
    // follow the new value.
    bool &isMute = GetDesk().state.dmxMute;
    isMute = !isMute;
    actions[Command::DmxMute].setChecked(isMute);
    GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->commandTriggers[COptionsStore::DmxMute], isMute);
}
