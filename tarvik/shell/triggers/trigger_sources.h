#pragma once

#include <QKeyEvent>

#include "common/windows/shell/trigger_receiver.h"

class CDeskWindows;
class CMainActions;
class CTriggerDispatcher;
class CTriggerEditing;

/// Receives all that can fire a trigger and passes it on in one form. While a trigger dialog is open, it learns from
/// the events instead.
class CTriggerSources : public CTriggerReceiver {
public:
    CTriggerSources(CTriggerDispatcher &dispatcher, CTriggerEditing &editing, CDeskWindows &windows,
                    CMainActions &actions);

    // Both return false for a key that they leave to others.
    bool KeyPressed(const QKeyEvent &event);
    bool KeyReleased(const QKeyEvent &event);
    /// A second start of the program presses a key: "F5".
    void PressNamedKey(const QString &name);

protected:
    void Fire(const TriggerEvent &event) override;
    void OnTimeCode(int ms) override;
    quint8 *InputLevels(int universe) override;

private:
    bool DispatchKey(int key, const QString &text, bool ctrl);
    bool RunCommandKey(int key);

    CTriggerDispatcher &dispatcher;
    CTriggerEditing &editing;
    CDeskWindows &windows;
    CMainActions &actions;
};
