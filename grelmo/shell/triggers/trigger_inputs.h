#pragma once

#include <functional>

#include "common/windows/shell/trigger_receiver.h"
#include "grelmo/project/output/universe_store.h"

class CTriggerEditor;

/// Offers all that can fire a trigger to all windows. While the trigger dialog is open, that learns from it instead.
class CTriggerInputs : public CTriggerReceiver {
public:
    CTriggerInputs(QWidget &window, CTriggerEditor &editing) : window(window), editing(editing) {}

    /// Nothing fires before or after. Keys count in every window of the program that isn't modal and has no use for
    /// them.
    void Start() { isStarted = true; }
    void Stop() { isStarted = false; }

    std::function<void()> switchBeat;  // for its key

protected:
    bool IsListening() const override;
    void Fire(const TriggerEvent &event) override;
    void OnTimeCode(int ms) override;
    quint8 *InputLevels(int universe) override;
    bool TakeKey(int key, Qt::KeyboardModifiers modifiers) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget &window;
    CTriggerEditor &editing;
    bool isStarted = false;
    const QEvent *offeredKey = nullptr;  // to the window in which it was pressed
    LevelBank input{};
};
