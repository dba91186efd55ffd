#include "tarvik/windows/live/commands/common_commands.h"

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

template <class Value>
struct Command {
    COptionsStore::Command trigger;
    Value CLiveCommands::*value;
    void (LiveControls::*set)(Value value, bool fromWindow);
};
constexpr Command<bool> kSwitches[] = {
    {COptionsStore::CommonBlackOut, &CLiveCommands::blackOut, &LiveControls::SetBlackOut},
    {COptionsStore::CommonBeamOn, &CLiveCommands::beamOn, &LiveControls::SetBeamOn},
    {COptionsStore::CommonPause, &CLiveCommands::paused, &LiveControls::SetPause},
};
constexpr Command<int> kLevels[] = {
    {COptionsStore::CommonSpeed, &CLiveCommands::speed, &LiveControls::SetSpeed},
    {COptionsStore::CommonDimmer, &CLiveCommands::dimmer, &LiveControls::SetDimmer},
};

/// A key or a button that acts while it is held switches on, whatever the state was.
bool IsHeldPress(const CTriggerSet &set, const TriggerEvent &event) {
    return set.autoRelease && (event.kind == TriggerEvent::KeyPress ||
                               (event.kind == TriggerEvent::Buttons && event.newPress && !event.released));
}

}  // namespace

void PlayNextScenes() {
    const CPagesWindow *pages = GetMainWnd().Windows().pages;
    if (GetDesk().state.editMode || (pages && pages->ShowsEffects())) {
        return;
    }
    CPage &page = *GetShow()->Content().currentPage;
    QVector<CScene *> playing;
    for (const auto &entry : page.runningEntries) {
        if (!entry->scene->IsEffectScene()) {
            playing.append(entry->scene);
        }
    }
    for (CScene *scene : qAsConst(playing)) {
        page.StartNextScene(*scene);
    }
    GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->commandTriggers[COptionsStore::CommonNext], true);
}

void FireCommonCommands(const TriggerEvent &event) {
    auto &triggers = GetOptions()->commandTriggers;
    const CLiveCommands &now = GetShow()->live;
    LiveControls &live = GetMainWnd().Live();
    for (const Command<bool> &command : kSwitches) {
        CTriggerSet &set = triggers[command.trigger];
        if (const auto on = GetSwitchState(set, event, now.*command.value, LetGo::SwitchesOff)) {
            (live.*command.set)(*on || IsHeldPress(set, event), true);
        }
    }
    if (RunsCommand(triggers[COptionsStore::CommonNext], event)) {
        PlayNextScenes();
    }
    for (const Command<int> &command : kLevels) {
        if (const auto level = GetPercent(triggers[command.trigger], event, now.*command.value, KeyLevel::Toggles)) {
            (live.*command.set)(std::clamp(*level, 0, 100), true);
        }
    }
}
