#include "tarvik/shell/triggers/trigger_sources.h"

#include <QKeySequence>

#include "common/midi/midi_in_manager.h"
#include "common/serial/rs232_manager.h"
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

/// An interface that sends more between two ticks is broken.
constexpr size_t kMostReports = 256;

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
    : dispatcher(triggerDispatcher), editing(triggerEditing), windows(deskWindows), actions(mainActions) {
    afterTick.setSingleShot(true);
    connect(&afterTick, &QTimer::timeout, this, &CTriggerSources::DispatchPending);
}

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

// --- MIDI and serial ports

void CTriggerSources::Connect(CMidiInManager &midi) {
    connect(&midi, &CMidiInManager::noteOn, this,
            [this](int channel, int note) { OnMidi(CMidiTrigger::Note, channel, note, 1); });
    connect(&midi, &CMidiInManager::noteOff, this,
            [this](int channel, int note) { OnMidi(CMidiTrigger::Note, channel, note, 0); });
    connect(&midi, &CMidiInManager::controlChange, this,
            [this](int channel, int control, int value) { OnMidi(CMidiTrigger::Controller, channel, control, value); });
    connect(&midi, &CMidiInManager::programChange, this,
            [this](int channel, int program) { OnMidi(CMidiTrigger::ProgramChange, channel, program, -1); });
    connect(&midi, &CMidiInManager::midiTimeCode, this, &CTriggerSources::OnTimeCode);
}

void CTriggerSources::Connect(CRS232Manager &serial) {
    connect(&serial, &CRS232Manager::message, this, &CTriggerSources::OnText);
}

void CTriggerSources::OnMidi(int kind, int channel, int number, int value) {
    TriggerEvent event;
    event.kind = TriggerEvent::Midi;
    event.midiKind = kind;
    event.midiChannel = channel;
    event.midiNumber = number;
    event.midiValue = value;
    Fire(event);
}

void CTriggerSources::OnTimeCode(int hours, int minutes, int seconds, int ms) {
    if (GetOptions()->midiTimeCode.in && windows.timeLine) {
        windows.timeLine->AdvanceTime(((hours * 60 + minutes) * 60 + seconds) * 1000 + ms, true);
    }
}

void CTriggerSources::OnText(const QString &text) {
    TriggerEvent event;
    event.kind = TriggerEvent::Text;
    event.text = text;
    Fire(event);
}

// --- The DMX thread

void CTriggerSources::UniverseChanged(int universe) {
    if (universe < 0 || universe >= kMaxUniverses) {
        return;
    }
    const std::lock_guard guard(queueLock);
    changedUniverses.set(size_t(universe));
    isWaiting = true;
}

void CTriggerSources::Buttons(const quint8 state[3], bool onRequest) {
    QueueReport({{}, {state[0], state[1], state[2]}, onRequest});
}

void CTriggerSources::Text(const QString &text) {
    if (!text.isEmpty()) {
        QueueReport({text, {}, false});
    }
}

void CTriggerSources::QueueReport(Report report) {
    const std::lock_guard guard(queueLock);
    if (reports.size() < kMostReports) {
        reports.push_back(std::move(report));
        isWaiting = true;
    }
}

void CTriggerSources::Process(const UniverseBank &input) {
    if (nextPending < pending.size()) {
        afterTick.start(0);  // a trigger has opened a box and waits; the others don't
    }
    if (!isWaiting) {
        return;
    }
    std::bitset<kMaxUniverses> changed;
    std::vector<Report> taken;
    {
        const std::lock_guard guard(queueLock);
        std::swap(changed, changedUniverses);
        std::swap(taken, reports);
        isWaiting = false;
    }
    for (Report &report : taken) {
        if (report.text.isEmpty()) {
            TakeButtons(report.buttons, report.onRequest);
            continue;
        }
        TriggerEvent event;
        event.kind = TriggerEvent::Text;
        event.text = std::move(report.text);
        pending.push_back(std::move(event));
    }

    Layer &levels = GetShow()->layers.inputLevels;
    batch++;
    for (size_t universe = 0; universe < levels.size(); universe++) {
        if (!changed.test(universe)) {
            continue;
        }
        input.Get(int(universe), levels[universe].data());
        TriggerEvent event;
        event.kind = TriggerEvent::DmxInput;
        event.universe = int(universe);
        event.levels = levels[universe].data();
        event.batch = batch;
        pending.push_back(std::move(event));
    }
    if (!pending.empty()) {
        afterTick.start(0);
    }
}

/// An interface that is asked repeats its buttons for as long as they are held; one that tells them by itself does so
/// once for each press.
void CTriggerSources::TakeButtons(const ButtonCodes &codes, bool onRequest) {
    const ButtonCodes before = std::exchange(pressed, codes);
    if (onRequest && codes == before) {
        return;
    }
    TriggerEvent event;
    event.kind = TriggerEvent::Buttons;
    event.released = codes == ButtonCodes{};
    event.buttons = event.released ? before : codes;
    if (event.buttons == ButtonCodes{}) {
        return;
    }
    for (size_t i = 0; i < codes.size(); i++) {
        event.newPress |= codes[i] != 0 && codes[i] != before[i];
    }
    pending.push_back(std::move(event));
}

void CTriggerSources::DispatchPending() {
    while (nextPending < pending.size()) {
        const TriggerEvent event = std::move(pending[nextPending++]);
        Fire(event);
    }
    pending.clear();
    nextPending = 0;
}
