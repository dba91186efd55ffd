#pragma once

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

protected:
    bool IsListening() const override;
    void Fire(const TriggerEvent &event) override;
    void OnTimeCode(int ms) override;
    quint8 *InputLevels(int universe) override;
    bool TakeKey(int key, Qt::KeyboardModifiers modifiers) override;

private:
    void RunCommandKey(int key);

    CTriggerDispatcher &dispatcher;
    CTriggerEditing &editing;
    CDeskWindows &windows;
    CMainActions &actions;
};
