/*
 * Offers one trigger event to all its possible receivers in turn: the open windows, the show's own
 * triggers, the release commands, the two switches and the beat controls. No receiver ends the
 * round, so a single event can have several effects. Releases and switches take their trigger sets
 * from the options.
 */
#include "tarvik/shell/triggers/trigger_dispatcher.h"

#include "common/triggers/trigger_match.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// Ties a command of the settings to the member function that carries it out, so that a new release
// needs just another row.
struct ReleaseRow {
    COptionsStore::Command trigger;
    void (Releases::*release)();
};
const ReleaseRow kReleases[] = {
    {COptionsStore::ReleaseScenes, &Releases::ReleaseScenes},
    {COptionsStore::ReleaseEffects, &Releases::ReleaseEffects},
    {COptionsStore::ReleaseLive, &Releases::ReleaseLive},
    {COptionsStore::ReleaseCommands, &Releases::ReleaseCommands},
    {COptionsStore::ReleaseAll, &Releases::ReleaseAll},
};

void FireBeats(const TriggerEvent &event) {
    COptionsStore &options = *GetOptions();
    BeatClock &beats = GetMainWnd().Beats();
    if (RunsCommand(options.beatTriggers.manual, event)) {
        beats.Tap();
    }
    if (RunsCommand(options.beatTriggers.press, event)) {
        beats.PressBeat();
    }
    if (const std::optional<int> tempo =
            GetTempo(options.beatTriggers.fader, event, options.beat.minBpm, options.beat.maxBpm)) {
        // ApplyBpm isn't given the tempo, so it has to be in the options before the call.
        options.beat.bpm = *tempo;
        beats.ApplyBpm(true);
    }
}

}  // namespace

CTriggerDispatcher::CTriggerDispatcher(CDeskWindows &deskWindows, CMainActions &mainActions)
    : windows(deskWindows), actions(mainActions) {}

void CTriggerDispatcher::Fire(const TriggerEvent &event) {
    windows.ForEach(&CDeskWindow::FireTrigger, event);
    GetShow()->triggers.Fire(event);  // presets and single channels

    COptionsStore &options = *GetOptions();
    // The loop doesn't stop at a match: an event set for both ReleaseScenes and ReleaseAll runs
    // both, in the order of the table.
    for (const ReleaseRow &row : kReleases) {
        if (RunsCommand(options.commandTriggers[row.trigger], event)) {
            (GetMainWnd().Release().*row.release)();
        }
    }
    FireSwitch(Command::DmxMute, options.commandTriggers[COptionsStore::DmxMute], GetDesk().state.dmxMute, event);
    FireSwitch(Command::BeatOnOff, options.beatTriggers.onOff, options.beat.enabled, event);
    FireBeats(event);
}

// The action isn't told which state is wanted. That makes isOn important: it must be the state at
// this moment, as the match against the event decides from it whether to trigger the action at
// all.
void CTriggerDispatcher::FireSwitch(Command command, CTriggerSet &set, bool isOn, const TriggerEvent &event) {
    if (GetSwitchState(set, event, isOn, Hold::SwitchesOn)) {
        actions[command].trigger();
    }
}
