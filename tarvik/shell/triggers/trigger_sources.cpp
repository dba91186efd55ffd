/*
 * Takes in key presses, time code and trigger events for the desk. Events go through Fire, which
 * drops them while the desk isn't ready and otherwise sends them to the dispatcher, or to the
 * trigger dialog if one is open. Keys take another way: TakeKey offers them to the dialog and the
 * pages window first, then runs commands directly. Time code goes straight to the time line.
 */
#include "tarvik/shell/triggers/trigger_sources.h"

#include "common/triggers/trigger_match.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/triggers/trigger_dispatcher.h"
#include "tarvik/shell/triggers/trigger_editing.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"

namespace {

struct CommandKey {
    int key;
    Command command;
};

/// Together with Ctrl. They aren't shortcuts of the actions, because a scene editor has other uses for them.
const CommandKey kCommandKeys[] = {
    {Qt::Key_B, Command::AddScene},       {Qt::Key_D, Command::DmxLevels}, {Qt::Key_E, Command::ReleaseScenes},
    {Qt::Key_F, Command::ReleaseEffects}, {Qt::Key_K, Command::DmxMute},   {Qt::Key_L, Command::ReleaseLive},
    {Qt::Key_T, Command::AddTrigger},     {Qt::Key_U, Command::BeatOnOff}, {Qt::Key_Y, Command::ReleaseAll},
};

}  // namespace

CTriggerSources::CTriggerSources(CTriggerDispatcher &triggerDispatcher, CTriggerEditing &triggerEditing,
                                 CDeskWindows &deskWindows, CMainActions &mainActions)
    : dispatcher(triggerDispatcher), editing(triggerEditing), windows(deskWindows), actions(mainActions) {}

bool CTriggerSources::IsListening() const {
    const DeskState &state = GetDesk().state;
    // The ticker applies the same condition, so events are accepted in the same states in which
    // the timer makes time pass.
    return state.started && !state.busy;  // else the show isn't whole yet
}

void CTriggerSources::Fire(const TriggerEvent &event) {
    if (!IsListening()) {
        return;
    }
    // With a dialog open the dispatcher gets just the end of the event, so a press meant for
    // learning doesn't also start what it is assigned to.
    TriggerDialog *dialog = editing.Dialog();
    if (!dialog) {
        return dispatcher.Fire(event);  // no copy: the sender asks it whether a trigger listens
    }
    dialog->Learn(event);
    dispatcher.Fire(EndOf(event));  // what was held before it opened still ends
}

// --- Keys

bool CTriggerSources::TakeKey(int key, Qt::KeyboardModifiers modifiers) {
    if (editing.Dialog()) {
        return true;  // it reads its keys itself
    }
    const bool ctrl = modifiers.testFlag(Qt::ControlModifier);
    // The pages window comes before the command keys and can take a Ctrl combination away from
    // them.
    if (windows.pages && windows.pages->KeyPressed(key, ctrl)) {
        return true;
    }
    // Every Ctrl combination that gets here counts as taken, even one without a row in the table
    // or one pressed in the scene editor.
    if (ctrl) {
        RunCommandKey(key);
        return true;
    }
    // Escape is taken just while the live panel is shown, and then toggles its action; otherwise
    // it is left to others.
    if (key == Qt::Key_Escape && GetOptions()->windowParams.livePanel) {
        actions[Command::LivePanel].trigger();
        return true;
    }
    // Delete is reported as taken though nothing is done with it here, which keeps it from going
    // further.
    return key == Qt::Key_Delete;
}

void CTriggerSources::RunCommandKey(int key) {
    if (GetDesk().state.pagesMode == PagesMode::SceneEditor) {
        return;
    }
    for (const CommandKey &row : kCommandKeys) {
        if (row.key == key) {
            return actions.RunByKey(row.command);
        }
    }
}

// --- What else comes in

void CTriggerSources::OnTimeCode(int ms) {
    // The counterpart of the check in CTicker::Advance: with time code input on, this is what
    // moves the time line.
    if (GetOptions()->midiTimeCode.in && windows.timeLine) {
        windows.timeLine->AdvanceTime(ms, true);
    }
}

quint8 *CTriggerSources::InputLevels(int universe) {
    Layer &levels = GetShow()->layers.inputLevels;
    // The cast turns a negative universe into a huge number, so this one comparison rejects -1 as
    // well as a number past the end; both give null.
    return size_t(universe) < levels.size() ? levels[size_t(universe)].data() : nullptr;
}
