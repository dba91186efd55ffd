#include "grelmo/shell/triggers/trigger_inputs.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QWidget>

#include "common/triggers/key_names.h"
#include "common/windows/shell/trigger_editor.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

namespace {

/// What the key does in the time line; null for nothing.
auto EditCommandOf(int key, Qt::KeyboardModifiers modifiers) -> void (TimeLineFace::*)() {
    if (key == Qt::Key_Delete) {
        return &TimeLineFace::DeleteSelection;
    }
    if (!modifiers.testFlag(Qt::ControlModifier)) {
        return nullptr;
    }
    return key == Qt::Key_C ? &TimeLineFace::Copy : key == Qt::Key_V ? &TimeLineFace::Paste : nullptr;
}

}  // namespace

void CTriggerInputs::Start() {
    isStarted = true;
    qApp->installEventFilter(this);
}

bool CTriggerInputs::IsListening() const {
    return isStarted && !GetMainWnd().IsBusy();
}

void CTriggerInputs::Fire(const TriggerEvent &event) {
    if (!IsListening()) {
        return;
    }
    if (TriggerDialog *dialog = editing.Dialog()) {
        dialog->Learn(event);
    } else {
        GetMainWnd().Windows().ForEach(&CMapperWindow::ProcessTrigger, event);
    }
}

void CTriggerInputs::OnTimeCode(int ms) {
    if (TimeLineFace *timeLine = GetMainWnd().timeLine; timeLine && IsListening() && GetOptions()->midiTimeCode.in) {
        timeLine->OnTimeCode(ms);
    }
}

quint8 *CTriggerInputs::InputLevels(int universe) {
    return universe < kUniverses ? &input[size_t(universe * kUniverseChannels)] : nullptr;
}

// --- Keys

bool CTriggerInputs::eventFilter(QObject *watched, QEvent *event) {
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    if (!isKey || event == offeredKey || watched == &window || !watched->isWidgetType() ||
        !static_cast<QWidget *>(watched)->isWindow() || QApplication::activeModalWidget() ||
        QApplication::activePopupWidget()) {
        return false;
    }
    // It has passed all children of a floating window, and goes no further than this one.
    const QScopedValueRollback<const QEvent *> offered(offeredKey, event);
    QCoreApplication::sendEvent(watched, event);
    if (!event->isAccepted()) {
        ProcessKey(*static_cast<QKeyEvent *>(event));
    }
    return true;
}

void CTriggerInputs::ProcessKey(const QKeyEvent &event) {
    if (event.isAutoRepeat()) {
        return;  // a held key would switch its scene on and off
    }
    const QString text = QKeySequence(event.key()).toString();
    if (event.type() == QEvent::KeyPress) {
        ProcessKeyPress(event.key(), text, event.modifiers());
    } else {
        FireKey(TriggerEvent::KeyRelease, event.key(), text);
    }
}

void CTriggerInputs::PressNamedKey(const QString &name) {
    ProcessKeyPress(LaunchKeys().Code(name).value_or(0), name, Qt::NoModifier);
}

void CTriggerInputs::ProcessKeyPress(int key, const QString &text, Qt::KeyboardModifiers modifiers) {
    if (!IsListening() || editing.Dialog()) {
        return;
    }
    if (const auto command = EditCommandOf(key, modifiers)) {
        if (TimeLineFace *timeLine = GetMainWnd().timeLine) {
            (timeLine->*command)();
        }
        return;
    }
    if (key == Qt::Key_U && !modifiers && switchBeat) {
        switchBeat();
    }
    FireKey(TriggerEvent::KeyPress, key, text);
}

void CTriggerInputs::FireKey(TriggerEvent::Kind kind, int key, const QString &text) {
    TriggerEvent event;
    event.kind = kind;
    event.key = key;
    event.keyText = text;
    Fire(event);
}
