#pragma once

#include <QKeyEvent>
#include <QObject>
#include <array>
#include <mutex>

#include "common/dmx/dmx_engine.h"
#include "tarvik/windows/trigger_event.h"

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
    void DispatchKey(int key, const QString &text, bool ctrl);
    void Fire(const TriggerEvent &event);

    CTriggerDispatcher &dispatcher;
    CTriggerEditing &editing;
    CDeskWindows &windows;
    CMainActions &actions;

    std::mutex queueLock;
    std::array<bool, 128> changedUniverses{};
    std::atomic<bool> waiting{false};
    struct ButtonReport {
        std::array<quint8, 3> codes{};
        bool onRequest = false;
    };
    QVector<ButtonReport> buttons;
    QStringList texts;
    std::array<quint8, 3> pressed{};  // of the previous report
};
