#include "grelmo/shell/triggers/trigger_inputs.h"

#include <QKeyEvent>

#include "common/triggers/key_names.h"
#include "grelmo/windows/main_wnd.h"

void CTriggerInputs::ProcessKey(const QKeyEvent &event) {
    if (!event.isAutoRepeat()) {  // a held key would switch its scene on and off
        DispatchKey(event.type() == QEvent::KeyPress ? TriggerEvent::KeyPress : TriggerEvent::KeyRelease, event.key(),
                    QKeySequence(event.key()).toString());
    }
}

void CTriggerInputs::PressNamedKey(const QString &name) {
    DispatchKey(TriggerEvent::KeyPress, LaunchKeys().Code(name).value_or(0), name);
}

void CTriggerInputs::DispatchKey(TriggerEvent::Kind kind, int key, const QString &text) {
    if (GetMainWnd().IsBusy()) {
        return;
    }
    TriggerEvent event;
    event.kind = kind;
    event.key = key;
    event.keyText = text;
    GetMainWnd().Windows().ForEach(&CMapperWindow::ProcessTrigger, event);
}
