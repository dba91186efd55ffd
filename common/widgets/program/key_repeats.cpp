/*
 * Catches key events at the window, before any widget has them, and puts events marked as repeats
 * in place of those that Qt took for real. IsRepeat notes the time of each release that it is
 * asked about, and whether the key is down after all; a press with the same time is the other half
 * of a repeat. Send delivers the marked copy, and the filter swallows the original. All this
 * happens on xcb only.
 */
#include "common/widgets/program/key_repeats.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>

#include "common/platform/keyboard.h"

namespace {

bool IsKeyEvent(const QEvent &event) {
    return event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease ||
           event.type() == QEvent::ShortcutOverride;
}

}  // namespace

CKeyRepeats::CKeyRepeats(QObject *application) : QObject(application) {
    if (QGuiApplication::platformName() == QLatin1String("xcb")) {
        application->installEventFilter(this);
    }
}

bool CKeyRepeats::eventFilter(QObject *watched, QEvent *event) {
    // What Send delivers comes through here again and has to pass as it is.
    if (isSending || !IsKeyEvent(*event) || !watched->isWindowType()) {
        return false;
    }
    const auto &key = static_cast<const QKeyEvent &>(*event);
    if (key.timestamp() == 0) {
        // Qt held it back until a screen reader had heard of it, and sends it again without its time. Who asks last for
        // events gets them first.
        parent()->installEventFilter(this);
        return false;
    }
    if (key.isAutoRepeat() || key.nativeScanCode() == 0 || !IsRepeat(*watched, key)) {
        return false;
    }
    // An accepted override keeps the shortcuts out, and the key press still follows.
    event->setAccepted(event->type() == QEvent::ShortcutOverride || Send(*watched, key, event->type(), true));
    return true;
}

bool CKeyRepeats::Send(QObject &window, const QKeyEvent &event, QEvent::Type type, bool isRepeat) {
    const QScopedValueRollback<bool> sending(isSending, true);
    QKeyEvent sent(type, event.key(), event.modifiers(), event.nativeScanCode(), event.nativeVirtualKey(),
                   event.nativeModifiers(), event.text(), isRepeat, ushort(event.count()));
    sent.setTimestamp(event.timestamp());
    QCoreApplication::sendEvent(&window, &sent);
    return sent.isAccepted();
}

bool CKeyRepeats::IsRepeat(QObject &window, const QKeyEvent &event) {
    const quint32 code = event.nativeScanCode();
    if (event.type() == QEvent::KeyRelease) {
        const bool isDown = IsKeyDown(code);
        lastLetGo[code] = {event.timestamp(), isDown};
        return isDown;
    }
    const auto letGo = lastLetGo.find(code);
    if (letGo == lastLetGo.end()) {
        return false;
    }
    // Cleared at the first look, while the time stays. One press is asked about twice, as
    // ShortcutOverride and as KeyPress: it must be a repeat both times, but a withheld release is
    // made up for once.
    const bool isWithheld = std::exchange(letGo->isWithheld, false);
    // Let go at 5000 and pressed at 5000 is a repeat; pressed at 5040 it is a new press.
    if (letGo->time == event.timestamp()) {
        return true;
    }
    if (isWithheld) {
        Send(window, event, QEvent::KeyRelease, false);  // two quick presses, read late
    }
    return false;
}
