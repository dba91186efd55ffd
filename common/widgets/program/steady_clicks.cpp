/*
 * Filters the mouse events of the whole application. A press notes its point; moves that stay
 * close to it are swallowed, and a release there is reported at the press point. Once the pointer
 * has gone farther, everything passes unchanged until the next press.
 */
#include "common/widgets/program/steady_clicks.h"

#include <QAbstractSlider>
#include <QCoreApplication>
#include <QMouseEvent>
#include <QWidget>

namespace {

constexpr int kMouseSlip = 6, kFingerSlip = 10;  // both ways together
constexpr const char *kFollowsHand = "followsHand", *kIsTouched = "isTouched";

bool FollowsHand(const QObject &widget) {
    return widget.property(kFollowsHand).toBool() || qobject_cast<const QAbstractSlider *>(&widget);
}

}  // namespace

CSteadyClicks::CSteadyClicks(QObject *application) : QObject(application) {
    application->installEventFilter(this);
}

bool CSteadyClicks::eventFilter(QObject *watched, QEvent *event) {
    const QEvent::Type type = event->type();
    const bool isPress = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick;
    if (!isPress && type != QEvent::MouseMove && type != QEvent::MouseButtonRelease) {
        return false;
    }
    auto &mouse = static_cast<QMouseEvent &>(*event);
    if (isPress) {
        // Its window gets it first, and the widget that takes it last. A second button changes nothing.
        if (mouse.buttons() == mouse.button()) {
            pressPoint = mouse.globalPos();
            mayBeClick = watched->isWidgetType() && !FollowsHand(*watched);
        }
        return false;
    }
    if (!mayBeClick || !watched->isWidgetType() || FollowsHand(*watched)) {
        return false;
    }
    const bool isFinger = mouse.source() != Qt::MouseEventNotSynthesized || qApp->property(kIsTouched).toBool();
    const int slip = isFinger ? kFingerSlip : kMouseSlip;
    // Across plus down: with a limit of 6, a slip of 4 and 2 is still a click, one of 4 and 3
    // isn't. Coming back doesn't make it one again.
    mayBeClick = (mouse.globalPos() - pressPoint).manhattanLength() <= slip;
    if (!mayBeClick) {
        return false;
    }
    if (type == QEvent::MouseButtonRelease) {
        // Pressed at 100 and let go at 103, the local position goes back by 3.
        mouse.setLocalPos(mouse.localPos() + pressPoint - mouse.globalPos());
        return false;
    }
    // With no button held, a move ends the watch and reaches its widget.
    mayBeClick = mouse.buttons() != Qt::NoButton;
    return mayBeClick;
}

void FollowHand(QWidget &widget) {
    // Read from the very widget that gets the event, so its children aren't covered.
    widget.setProperty(kFollowsHand, true);
}

void ExpectFingers() {
    qApp->setProperty(kIsTouched, true);
}
