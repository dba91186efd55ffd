#include "tarvik/shell/triggers/trigger_sources.h"

#include <QKeySequence>

#include "common/triggers/key_names.h"
#include "common/triggers/trigger_set.h"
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

void CTriggerSources::Fire(const TriggerEvent &event) {
    const DeskState &state = GetDesk().state;
    if (!state.started || state.busy) {
        return;  // the show isn't whole yet
    }
    if (TriggerDialog *dialog = editing.Dialog()) {
        dialog->Learn(event);
    } else {
        dispatcher.Fire(event);
    }
}

// --- Keys

namespace {

/// The form in which triggers keep their keys: "A", "F5", "Space".
QString KeyText(const QKeyEvent &event) {
    return QKeySequence(event.key()).toString();
}

}  // namespace

bool CTriggerSources::KeyPressed(const QKeyEvent &event) {
    // A held key would switch its scene on and off.
    return event.isAutoRepeat() ||
           DispatchKey(event.key(), KeyText(event), event.modifiers().testFlag(Qt::ControlModifier));
}

bool CTriggerSources::KeyReleased(const QKeyEvent &event) {
    if (!event.isAutoRepeat() && !editing.Dialog()) {
        TriggerEvent release;
        release.kind = TriggerEvent::KeyRelease;
        release.key = event.key();
        release.keyText = KeyText(event);
        Fire(release);
    }
    return true;
}

void CTriggerSources::PressNamedKey(const QString &name) {
    DispatchKey(LaunchKeys().Code(name).value_or(0), name, false);
}

bool CTriggerSources::DispatchKey(int key, const QString &text, bool ctrl) {
    if (editing.Dialog()) {
        return false;  // it reads its keys itself
    }
    if (ctrl) {
        return (windows.pages && windows.pages->KeyPressed(key, true)) ||
               (GetDesk().state.pagesMode != PagesMode::SceneEditor && RunCommandKey(key));
    }
    if (key == Qt::Key_Delete) {
        if (windows.selectionOwner) {
            windows.selectionOwner->DeleteSelection();
        }
        return true;
    }
    if (key == Qt::Key_Escape && GetOptions()->windowParams.livePanel) {
        actions[Command::LivePanel].trigger();
        return true;
    }
    if (windows.pages) {
        windows.pages->KeyPressed(key, false);
    }
    TriggerEvent press;
    press.key = key;
    press.keyText = text;
    Fire(press);
    return true;
}

bool CTriggerSources::RunCommandKey(int key) {
    if (key == Qt::Key_C || key == Qt::Key_V) {
        if (windows.timeLine) {
            key == Qt::Key_C ? windows.timeLine->CopySelection() : windows.timeLine->PasteSelection();
        }
        return true;
    }
    for (const CommandKey &row : kCommandKeys) {
        if (row.key == key) {
            actions.RunByKey(row.command);
            return true;
        }
    }
    return false;
}

// --- What else comes in

void CTriggerSources::OnTimeCode(int ms) {
    if (GetOptions()->midiTimeCode.in && windows.timeLine) {
        windows.timeLine->AdvanceTime(ms, true);
    }
}

quint8 *CTriggerSources::InputLevels(int universe) {
    Layer &levels = GetShow()->layers.inputLevels;
    return size_t(universe) < levels.size() ? levels[size_t(universe)].data() : nullptr;
}
