#pragma once

#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QTest>
#include <QWidget>
#include <optional>

/// No hand holds the mouse still while it clicks: each click of a test slips by two pixels each way before its release.
class CSlippingHand : public QObject {
public:
    explicit CSlippingHand(QObject *application) { application->installEventFilter(this); }

    /// Clicks stand still while it lives: a fader would follow them.
    class CPause {
    public:
        CPause() { isPaused = true; }
        ~CPause() { isPaused = false; }
    };

protected:
    bool eventFilter(QObject *watched, QEvent *event) override {
        const QEvent::Type type = event->type();
        const bool isPress = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick;
        if (type == QEvent::MouseMove) {
            pressPoint.reset();  // a drag, which may come back
        }
        if (!watched->isWidgetType() || (!isPress && type != QEvent::MouseButtonRelease)) {
            return false;
        }
        const auto &mouse = static_cast<const QMouseEvent &>(*event);
        if (isPress) {
            pressPoint = mouse.globalPos();
            return false;
        }
        if (std::exchange(pressPoint, {}) != mouse.globalPos() || isPaused) {
            return false;
        }
        const QPointer<QObject> widget(watched);
        Send(widget, mouse, QEvent::MouseMove, Qt::NoButton, mouse.buttons() | mouse.button());
        Send(widget, mouse, type, mouse.button(), mouse.buttons());
        return true;
    }

private:
    static void Send(const QPointer<QObject> &widget, const QMouseEvent &still, QEvent::Type type,
                     Qt::MouseButton button, Qt::MouseButtons buttons) {
        const QPointF slip(2, 2);
        QMouseEvent event(type, still.localPos() + slip, still.windowPos() + slip, still.screenPos() + slip, button,
                          buttons, still.modifiers(), still.source());
        event.setTimestamp(still.timestamp());
        QSpontaneKeyEvent::setSpontaneous(&event);
        if (widget) {
            qApp->notify(widget, &event);
        }
    }

    static inline bool isPaused = false;
    std::optional<QPoint> pressPoint;  // on the screen
};
