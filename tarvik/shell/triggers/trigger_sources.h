#pragma once

#include <QKeyEvent>
#include <QObject>
#include <QTimer>
#include <array>
#include <atomic>
#include <bitset>
#include <mutex>
#include <vector>

#include "common/dmx/dmx_engine.h"
#include "common/triggers/trigger_event.h"
#include "tarvik/model/forward.h"

class CDeskWindows;
class CMainActions;
class CMidiInManager;
class CRS232Manager;
class CTriggerDispatcher;
class CTriggerEditing;

/// Receives all that can fire a trigger and passes it on in one form. While a trigger dialog is open, it learns from
/// the events instead.
class CTriggerSources : public QObject, public DmxInputSink {
    Q_OBJECT

public:
    CTriggerSources(CTriggerDispatcher &dispatcher, CTriggerEditing &editing, CDeskWindows &windows,
                    CMainActions &actions);

    void Connect(CMidiInManager &midi);
    void Connect(CRS232Manager &serial);

    // Both return false for a key that they leave to others.
    bool KeyPressed(const QKeyEvent &event);
    bool KeyReleased(const QKeyEvent &event);
    /// A second start of the program presses a key: "F5".
    void PressNamedKey(const QString &name);

    /// In the tick: takes what the DMX thread queued, and the levels of the universes that changed. It is dispatched
    /// right after the tick, since a trigger may ask the user for a password.
    void Process(const UniverseBank &input);

    // On the DMX thread.
    void UniverseChanged(int universe) override;
    void Buttons(const quint8 state[3], bool onRequest) override;
    void Text(const QString &text) override;

private:
    using ButtonCodes = std::array<quint8, 3>;
    struct Report {  // of an interface: a text, or codes of buttons
        QString text;
        ButtonCodes buttons{};
        bool onRequest = false;
    };

    bool DispatchKey(int key, const QString &text, bool ctrl);
    bool RunCommandKey(int key);
    void OnMidi(int kind, int channel, int number, int value);
    void OnTimeCode(int hours, int minutes, int seconds, int ms);
    void OnText(const QString &text);
    void TakeButtons(const ButtonCodes &codes, bool onRequest);
    void QueueReport(Report report);
    void DispatchPending();
    void Fire(const TriggerEvent &event);

    CTriggerDispatcher &dispatcher;
    CTriggerEditing &editing;
    CDeskWindows &windows;
    CMainActions &actions;

    // What the DMX thread brought since the last tick.
    std::atomic<bool> isWaiting{false};
    std::mutex queueLock;
    std::bitset<kMaxUniverses> changedUniverses;
    std::vector<Report> reports;

    ButtonCodes pressed{};  // of the previous report
    int batch = 0;
    std::vector<TriggerEvent> pending;  // to be dispatched after the tick
    size_t nextPending = 0;
    QTimer afterTick;
};
