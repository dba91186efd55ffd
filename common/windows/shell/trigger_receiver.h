#pragma once

#include <QElapsedTimer>
#include <QHash>
#include <QObject>
#include <QTimer>
#include <array>
#include <atomic>
#include <bitset>
#include <mutex>
#include <vector>

#include "common/dmx/dmx_engine.h"
#include "common/triggers/fader_memory.h"

class CMidiInManager;
class CRS232Manager;
class QKeyEvent;

/// Turns what comes from keys, MIDI, serial ports and the DMX thread into trigger events, on the GUI thread. Each
/// program says what they do.
class CTriggerReceiver : public QObject, public DmxInputSink {
public:
    CTriggerReceiver();

    void Connect(CMidiInManager &midi);
    void Connect(CRS232Manager &serial);

    /// A key that nobody else had a use for. One press is one event, however long it is held, and so is its release,
    /// wherever in the program the key is let go. What takes the keyboard away (a menu, a dialog, another program) lets
    /// go of all keys. A letter to which no trigger listens counts as the one in its place in the user's other script,
    /// and such a key of the number pad as what it is with Num Lock, or without.
    void PressKey(const QKeyEvent &event);
    /// From a second start of the program: "F5". No release follows.
    void PressNamedKey(const QString &name);

    /// In the tick: takes what the DMX thread queued, and the levels of the universes that changed. It is dispatched
    /// right after the tick, since a trigger may ask the user for a password.
    void Process(const UniverseBank &input);

    // On the DMX thread.
    void UniverseChanged(int universe) override;
    void Buttons(const quint8 state[3], bool onRequest) override;
    void Text(const QString &text) override;

protected:
    /// Otherwise what comes in is lost, but for DMX levels: they are looked at when it listens again.
    virtual bool IsListening() const = 0;
    virtual void Fire(const TriggerEvent &event) = 0;
    virtual void OnTimeCode(int ms) = 0;
    /// Where the program keeps the input of that universe; null when it has no such universe.
    virtual quint8 *InputLevels(int universe) = 0;
    /// Before the triggers; true when the program has used the key up.
    virtual bool TakeKey(int key, Qt::KeyboardModifiers modifiers) = 0;

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    static constexpr size_t kMostUniverses = 256;

    using ButtonCodes = std::array<quint8, 3>;
    struct Report {  // of an interface: a text, or codes of buttons
        QString text;
        ButtonCodes buttons{};
        bool onRequest = false;
    };

    struct Key {
        int key;
        QString text;
    };

    /// False when no trigger listens to it.
    bool FireKey(quint32 code, const Key &key);
    void ReleaseKey(const QKeyEvent &event);
    void LetGoOfKeys();

    void TakeButtons(const ButtonCodes &codes, bool onRequest);
    void AddButton(size_t place, quint8 code, bool newPress, bool letGo);
    void QueueReport(Report report);
    void DispatchPending();

    QHash<quint32, Key> heldKeys;  // by native code: with Shift, a key can be another one when it is let go

    // What the DMX thread brought since the last tick.
    std::atomic<bool> isWaiting{false};
    std::mutex queueLock;
    std::bitset<kMostUniverses> changedUniverses;
    std::vector<Report> reports;

    CFaderMemory faders;
    QElapsedTimer clock;
    ButtonCodes pressed{};  // of the previous report
    int batch = 0;
    std::vector<TriggerEvent> pending;  // to be dispatched after the tick
    size_t nextPending = 0;
    QTimer afterTick;
};
