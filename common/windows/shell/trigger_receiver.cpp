/*
 * Gathers input from keys, MIDI, serial ports and the DMX thread and hands it to the program's
 * Fire as trigger events. Keys, MIDI and serial texts fire at once. What the DMX thread brings is
 * queued under a lock, taken over by Process in the tick, turned into pending events and fired by
 * a timer right after it. Held keys are remembered by their native code, so that each release
 * names the key that was pressed. Firing may open a box with an event loop of its own, so state is
 * brought up to date before each call of Fire.
 */
#include "common/windows/shell/trigger_receiver.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QKeyEvent>
#include <QScrollArea>

#include "common/midi/midi_in_manager.h"
#include "common/platform/keyboard.h"
#include "common/serial/rs232_manager.h"
#include "common/triggers/key_names.h"
#include "common/triggers/trigger_match.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/program/floating_keys.h"

namespace {

/// An interface that sends more between two ticks is broken.
constexpr size_t kMostReports = 256;

// Some events carry no scan code; the key itself then has to identify them.
quint32 CodeOf(const QKeyEvent &event) {
    return event.nativeScanCode() ? event.nativeScanCode() : quint32(event.key());
}

/// Not so for the minutes of a time that has seconds.
bool IsLastOfRow(const QWidget &field) {
    // Searches the row from its end for the last spin box that is visible, as hidden ones can't
    // take the focus. A field in a row without visible spin boxes counts as last.
    const auto row = field.parentWidget()->findChildren<QAbstractSpinBox *>(QString(), Qt::FindDirectChildrenOnly);
    const auto last = std::find_if(row.rbegin(), row.rend(), [](const auto *box) { return box->isVisible(); });
    return last == row.rend() || *last == &field;
}

}  // namespace

CTriggerReceiver::CTriggerReceiver() {
    clock.start();
    afterTick.setSingleShot(true);
    connect(&afterTick, &QTimer::timeout, this, &CTriggerReceiver::DispatchPending);
    qApp->installEventFilter(this);
    // Once another program is active, the releases go there, and the keys would stay held here.
    connect(qApp, &QGuiApplication::applicationStateChanged, this, &CTriggerReceiver::LetGoOfKeys);
}

// --- Keys

void CTriggerReceiver::PressKey(const QKeyEvent &event) {
    if (event.isAutoRepeat()) {
        return;  // a held key would switch its scene on and off
    }
    // Fields in a form keep all their keys. In any other field Enter ends the typing, and the
    // remaining keys go on to the program and its triggers.
    if (QWidget *field = TypedField()) {
        if (IsInForm(*field)) {
            return;
        }
        if (event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter) {
            return LeaveField(*field);
        }
    }
    if (TakeKey(event.key(), event.modifiers())) {
        return;
    }
    // The key as pressed comes first; its other meanings are tried only when no trigger listened,
    // so one press can't run two triggers.
    if (FireKey(CodeOf(event), {event.key(), ShortcutText(event)})) {
        return;
    }
    if (const int key = TypedField() ? 0 : KeyOfOtherNumLock(event)) {
        FireKey(CodeOf(event), {key, QKeySequence(key).toString()});
        return;
    }
    const QString text = event.text();
    if (text.isEmpty()) {
        return;
    }
    const QChar other = KeyOfScript(event.nativeScanCode(), IsOfOtherScript(text[0]));
    // The program gets its chance at the replaced key too, before the triggers do, as with the
    // original one.
    if (!other.isNull() && !TakeKey(other.unicode(), event.modifiers())) {
        FireKey(CodeOf(event), {other.unicode(), other});
    }
}

bool CTriggerReceiver::FireKey(quint32 code, const Key &key) {
    // Stored before firing, so that a release which arrives while a trigger has a box open finds
    // its key. A second try with the same code overwrites the first, and the release then names
    // the key tried last.
    heldKeys[code] = key;
    const TriggerEvent press = KeyEvent(TriggerEvent::KeyPress, key.key, key.text);
    Fire(press);
    // Read after Fire, since only then is it known whether a trigger listened.
    return press.isKeyHeard;
}

void CTriggerReceiver::PressNamedKey(const QString &name) {
    const int key = LaunchKeys().Code(name).value_or(0);
    if (!TakeKey(key, {})) {
        TriggerEvent tap = KeyEvent(TriggerEvent::KeyPress, key, name);
        // Marks a press that no release will follow; it isn't entered in heldKeys either.
        tap.isTapped = true;
        Fire(tap);
    }
}

bool CTriggerReceiver::eventFilter(QObject *watched, QEvent *event) {
    const auto *area = event->type() == QEvent::KeyPress ? qobject_cast<const QScrollArea *>(watched) : nullptr;
    if (area && !IsInForm(*area)) {
        // Ignored and filtered at once: the scroll area doesn't scroll, and Qt passes the key on
        // to its parent.
        event->ignore();  // Page Down belongs to the show: a presenter's clicker sends it
        return true;
    }
    // A release that a widget ignores goes on to its parents and is seen here again; by then
    // ReleaseKey has removed the key, so it fires once.
    if (event->type() == QEvent::KeyRelease && watched->isWidgetType()) {
        ReleaseKey(static_cast<const QKeyEvent &>(*event));
    }
    // Tab in the last field of a row ends the typing instead of moving on to the next widget.
    // Within a row, and in forms, it keeps its usual effect.
    QWidget *field = event->type() == QEvent::KeyPress ? TypedField() : nullptr;
    if (!field || watched != field || static_cast<const QKeyEvent &>(*event).key() != Qt::Key_Tab ||
        !IsLastOfRow(*field) || IsInForm(*field)) {
        return false;
    }
    LeaveField(*field);
    return true;
}

void CTriggerReceiver::ReleaseKey(const QKeyEvent &event) {
    const auto held = heldKeys.find(CodeOf(event));
    if (event.isAutoRepeat() || held == heldKeys.end()) {
        return;
    }
    const Key key = *held;
    heldKeys.erase(held);
    Fire(KeyEvent(TriggerEvent::KeyRelease, key.key, key.text));
}

void CTriggerReceiver::LetGoOfKeys() {
    // The table is emptied before the first release is fired, so that a trigger which changes it
    // or comes back here neither disturbs the loop nor releases a key twice.
    for (const Key &key : std::exchange(heldKeys, {})) {
        Fire(KeyEvent(TriggerEvent::KeyRelease, key.key, key.text));
    }
}

// --- MIDI and serial ports

void CTriggerReceiver::Connect(CMidiInManager &midi) {
    connect(&midi, &CMidiInManager::noteOn, this,
            [this](int channel, int note) { Fire(MidiEvent(CMidiTrigger::Note, channel, note, 1)); });
    connect(&midi, &CMidiInManager::noteOff, this,
            [this](int channel, int note) { Fire(MidiEvent(CMidiTrigger::Note, channel, note, 0)); });
    connect(&midi, &CMidiInManager::controlChange, this, [this, &midi](int channel, int control, int value) {
        TriggerEvent event = faders.Controller(channel, control, value, clock.elapsed());
        // Set after the fader memory has seen the value, so that the memory stays up to date for
        // values from a closing port as well.
        event.endsOnly = event.portClosed = midi.IsPortClosed();
        Fire(event);
    });
    connect(&midi, &CMidiInManager::programChange, this,
            [this](int channel, int program) { Fire(MidiEvent(CMidiTrigger::ProgramChange, channel, program, -1)); });
    connect(&midi, &CMidiInManager::midiTimeCode, this, [this](int hours, int minutes, int seconds, int ms) {
        // In milliseconds: 1 h 2 min 3 s 4 ms becomes 3723004.
        OnTimeCode(((hours * 60 + minutes) * 60 + seconds) * 1000 + ms);
    });
}

void CTriggerReceiver::Connect(CRS232Manager &serial) {
    connect(&serial, &CRS232Manager::message, this, [this](const QString &text) { Fire(TextEvent(text)); });
}

// --- The DMX thread

void CTriggerReceiver::UniverseChanged(int universe) {
    // The bitset throws when a bit outside its size is set.
    if (universe < 0 || size_t(universe) >= kMostUniverses) {
        return;
    }
    const std::lock_guard guard(queueLock);
    changedUniverses.set(size_t(universe));
    isWaiting = true;
}

void CTriggerReceiver::Buttons(const quint8 state[3], bool onRequest) {
    QueueReport({{}, {state[0], state[1], state[2]}, onRequest});
}

void CTriggerReceiver::Text(const QString &text) {
    if (!text.isEmpty()) {
        QueueReport({text, {}, false});
    }
}

void CTriggerReceiver::QueueReport(Report report) {
    const std::lock_guard guard(queueLock);
    // Further reports are dropped until the next tick has emptied the queue.
    if (reports.size() < kMostReports) {
        reports.push_back(std::move(report));
        isWaiting = true;
    }
}

void CTriggerReceiver::Process(const UniverseBank &input) {
    if (!heldKeys.isEmpty() && IsKeyboardTaken()) {
        LetGoOfKeys();
    }
    if (nextPending < pending.size()) {
        afterTick.start(0);  // a trigger has opened a box and waits; the others don't
    }
    // Read without the lock, so that a tick with nothing new costs the DMX thread no waiting.
    if (!isWaiting) {
        return;
    }
    std::bitset<kMostUniverses> changed;
    std::vector<Report> taken;
    {
        const std::lock_guard guard(queueLock);
        // While the program doesn't listen, the marks stay set and keep isWaiting true, so the
        // levels are read in the first tick in which it listens again. Reports are taken out
        // regardless.
        if (IsListening()) {
            std::swap(changed, changedUniverses);
        }
        std::swap(taken, reports);
        // Written under the same lock as the queue, or a report that arrives just now could be
        // left with the flag cleared.
        isWaiting = changedUniverses.any();
    }
    for (Report &report : taken) {
        if (report.text.isEmpty()) {
            TakeButtons(report.buttons, report.onRequest);
        } else {
            pending.push_back(TextEvent(report.text));
        }
    }

    // All universes read in one tick share this number.
    batch++;
    for (size_t universe = 0; universe < changed.size(); ++universe) {
        quint8 *levels = changed.test(universe) ? InputLevels(int(universe)) : nullptr;
        if (!levels) {
            continue;
        }
        input.Get(int(universe), levels);
        pending.push_back(faders.Dmx(int(universe), levels, batch));
    }
    if (!pending.empty()) {
        afterTick.start(0);
    }
}

/// An interface that is asked repeats its buttons for as long as they are held; one that tells them by itself does so
/// once for each press. Each button is an event of its own, so that nobody lets go of what another one holds.
void CTriggerReceiver::TakeButtons(const ButtonCodes &codes, bool onRequest) {
    // If the first code goes from 5 to 7, 5 is let go and then 7 is a new press. The same three
    // codes again, unasked, count as another press, but without newPress. If only a neighbour
    // changed, an unchanged code stays silent.
    const ButtonCodes before = std::exchange(pressed, codes);
    const bool isRepeated = codes == before;
    for (size_t i = 0; i < codes.size(); ++i) {
        const bool isNew = codes[i] != before[i];
        if (before[i] != 0 && isNew) {
            AddButton(i, before[i], false, true);
        }
        if (codes[i] != 0 && (isNew || (isRepeated && !onRequest))) {
            AddButton(i, codes[i], isNew, false);
        }
    }
}

void CTriggerReceiver::AddButton(size_t place, quint8 code, bool newPress, bool letGo) {
    TriggerEvent event;
    event.kind = TriggerEvent::Buttons;
    event.buttons[place] = code;
    event.newPress = newPress;
    event.letGo = letGo;
    pending.push_back(std::move(event));
}

void CTriggerReceiver::DispatchPending() {
    while (nextPending < pending.size()) {
        // Moved out and counted before firing: while a box is open, a tick may append to the
        // vector and move its elements, and a nested run goes on with the next event. If that run
        // clears the vector, this loop ends.
        const TriggerEvent event = std::move(pending[nextPending++]);
        Fire(event);
    }
    pending.clear();
    nextPending = 0;
}
