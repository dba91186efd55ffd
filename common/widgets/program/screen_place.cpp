#include "common/widgets/program/screen_place.h"

#include <QApplication>
#include <QRegion>
#include <QScreen>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <algorithm>

namespace {

/// A window manager tells the size of a frame only once the window shows.
constexpr QMargins kUsualFrame(2, 30, 2, 6);

bool HasFrame(const QWidget &window) {
    return window.windowType() != Qt::Popup && !window.windowFlags().testFlag(Qt::FramelessWindowHint);
}

QMargins FrameOf(const QWidget &window) {
    if (!HasFrame(window)) {
        return {};
    }
    const QMargins known = window.windowHandle() ? window.windowHandle()->frameMargins() : QMargins();
    return known.isNull() ? kUsualFrame : known;
}

QRect RoomFor(const QWidget &window) {
    const QScreen *best = (window.parentWidget() ? window.parentWidget() : &window)->screen();
    int most = 0;
    for (const QScreen *screen : QGuiApplication::screens()) {
        const QSize shown = (screen->geometry() & window.geometry()).size();
        if (shown.width() * shown.height() > most) {
            most = shown.width() * shown.height();
            best = screen;
        }
    }
    return best->availableGeometry() - FrameOf(window);
}

void KeepIfVisible(QWidget &window) {
    if (window.isVisible()) {
        KeepOnScreen(window);
    }
}

class CScreenKeeper : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        const bool mayLeave = event->type() == QEvent::Show || event->type() == QEvent::Resize;
        if (!mayLeave || event->spontaneous()) {
            return false;
        }
        if (event->type() == QEvent::Show && object->isWindowType()) {
            KeepBeforeMapping(*object);
        }
        if (!object->isWidgetType()) {
            return false;
        }
        auto &widget = static_cast<QWidget &>(*object);
        if (widget.isWindow() && widget.windowType() != Qt::ToolTip && widget.isVisible()) {
            KeepOnScreen(widget);
            if (event->type() == QEvent::Show) {  // a dialog takes its place over its parent only after this event
                QTimer::singleShot(0, &widget, [&widget] { KeepIfVisible(widget); });
            }
        }
        return false;
    }

private:
    /// A dialog has taken its place over its parent by now. Moved later, while a busy window manager gives it a frame,
    /// it could fall back there.
    static void KeepBeforeMapping(const QObject &handle) {
        const QWidgetList windows = QApplication::topLevelWidgets();
        for (QWidget *window : windows) {
            if (window->windowHandle() == &handle) {
                KeepIfVisible(*window);
            }
        }
    }
};

}  // namespace

bool IsRectOnScreen(const QRect &place) {
    const auto screens = QGuiApplication::screens();
    return place.isValid() && std::any_of(screens.begin(), screens.end(),
                                          [&](const QScreen *screen) { return screen->geometry().contains(place); });
}

bool IsRectOnScreens(const QRect &place) {
    QRegion rest(place);
    for (const QScreen *screen : QGuiApplication::screens()) {
        rest -= screen->geometry();
    }
    return place.isValid() && rest.isEmpty();
}

void KeepOnScreen(QWidget &window) {
    // The window manager places these, and has them cover its own bars if it likes.
    if (window.isMaximized() || window.isFullScreen() || window.geometry() == window.screen()->geometry()) {
        return;
    }
    // A picture for a video wall, which may have several screens.
    if (window.windowType() == Qt::Window && !HasFrame(window) && IsRectOnScreens(window.geometry())) {
        return;
    }
    const QRect room = RoomFor(window);
    if (room.contains(window.geometry()) || room.isEmpty()) {
        return;
    }
    QRect place(window.geometry().topLeft(), window.size().boundedTo(room.size()));
    // Controls that are a little squeezed can be used, those beyond the edge can't.
    if (window.minimumWidth() > place.width()) {
        window.setMinimumWidth(place.width());
    }
    if (window.minimumHeight() > place.height()) {
        window.setMinimumHeight(place.height());
    }
    const bool hasPlace =
        window.testAttribute(Qt::WA_Moved) || window.testAttribute(Qt::WA_Mapped) || !place.topLeft().isNull();
    if (HasFrame(window) && !hasPlace) {
        window.resize(place.size());  // the window manager will find a good one
        return;
    }
    place.moveLeft(std::clamp(place.left(), room.left(), room.right() + 1 - place.width()));
    place.moveTop(std::clamp(place.top(), room.top(), room.bottom() + 1 - place.height()));
    window.setGeometry(place);
}

void KeepAllWindowsOnScreen() {
    qApp->installEventFilter(new CScreenKeeper(qApp));
}
