#pragma once

#include <functional>

#include "common/windows/shell/trigger_receiver.h"
#include "grelmo/project/output/universe_store.h"

class CTriggerEditor;
class QKeyEvent;

/// Offers all that can fire a trigger to all windows. While the trigger dialog is open, that learns from it instead.
class CTriggerInputs : public CTriggerReceiver {
public:
    CTriggerInputs(QWidget &window, CTriggerEditor &editing) : window(window), editing(editing) {}

    /// Nothing fires before or after. Keys count in every window of the program that isn't modal and has no use for
    /// them.
    void Start();
    void Stop() { isStarted = false; }

    /// A press or a release.
    void ProcessKey(const QKeyEvent &event);
    /// From a second start of the program; no release follows.
    void PressNamedKey(const QString &name);

    std::function<void()> switchBeat;  // for its key

protected:
    void Fire(const TriggerEvent &event) override;
    void OnTimeCode(int ms) override;
    quint8 *InputLevels(int universe) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool IsListening() const;
    void ProcessKeyPress(int key, const QString &text, Qt::KeyboardModifiers modifiers);
    void FireKey(TriggerEvent::Kind kind, int key, const QString &text);

    QWidget &window;
    CTriggerEditor &editing;
    bool isStarted = false;
    const QEvent *offeredKey = nullptr;  // to the window in which it was pressed
    LevelBank input{};
};
