/*
 * Routes keys, time code and other trigger events to the mapper's windows, or to the trigger
 * dialog while that is open. Being started and the main window not being busy are the conditions
 * for events and time code alike. Keys pressed in other windows of the program come in through the
 * event filter, which offers them to their own window first.
 */
#include "grelmo/shell/triggers/trigger_inputs.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QWidget>

#include "common/triggers/trigger_match.h"
#include "common/widgets/program/editing_keys.h"
#include "common/widgets/program/floating_keys.h"
#include "common/windows/shell/trigger_editor.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

bool CTriggerInputs::IsListening() const {
    return isStarted && !GetMainWnd().IsBusy();
}

void CTriggerInputs::Fire(const TriggerEvent &event) {
    if (!IsListening()) {
        return;
    }
    CMapperWindows &windows = GetMainWnd().Windows();
    TriggerDialog *dialog = editing.Dialog();
    if (!dialog) {
        return windows.ForEach(&CMapperWindow::ProcessTrigger, event);  // no copy: the sender asks whether it was heard
    }
    dialog->Learn(event);
    windows.ForEach(&CMapperWindow::ProcessTrigger, EndOf(event));  // what was held before it opened still ends
}

// An open trigger dialog doesn't hold time code up, as it does the start of a trigger.
void CTriggerInputs::OnTimeCode(int ms) {
    if (TimeLineFace *timeLine = GetMainWnd().timeLine; timeLine && IsListening() && GetOptions()->midiTimeCode.in) {
        timeLine->OnTimeCode(ms);
    }
}

// Universes lie one after another in a single bank, so universe 2 starts at 2 * kUniverseChannels.
// From kUniverses on there is no room, and the result is null.
quint8 *CTriggerInputs::InputLevels(int universe) {
    return universe < kUniverses ? &input[size_t(universe * kUniverseChannels)] : nullptr;
}

// --- Keys

bool CTriggerInputs::eventFilter(QObject *watched, QEvent *event) {
    if (CTriggerReceiver::eventFilter(watched, event)) {
        return true;
    }
    // The event sent below can pass through this filter again. Comparing it with offeredKey lets
    // it through then; otherwise it would be sent again without end.
    if (event->type() != QEvent::KeyPress || event == offeredKey || !isStarted || watched == &window ||
        !watched->isWidgetType() || !static_cast<QWidget *>(watched)->isWindow() || IsKeyboardTaken()) {
        return false;
    }
    // It has passed all children of a floating window, and goes no further than this one.
    const QScopedValueRollback<const QEvent *> offered(offeredKey, event);
    QCoreApplication::sendEvent(watched, event);
    if (!event->isAccepted()) {
        PressKey(*static_cast<QKeyEvent *>(event));
    }
    // The window has already had the key, so the first delivery must stop here or it would get it
    // twice.
    return true;
}

bool CTriggerInputs::TakeKey(int key, Qt::KeyboardModifiers modifiers) {
    if (!IsListening() || editing.Dialog() || IsEditingKey(key, modifiers)) {
        return true;
    }
    // Only a plain U switches the beat, and the result is still false, as for other keys.
    if (key == Qt::Key_U && !modifiers && switchBeat) {
        switchBeat();
    }
    return false;
}
