#include "common/widgets/program/window_places.h"

#include <QApplication>
#include <QPointer>
#include <QScreen>
#include <algorithm>

#include "common/widgets/program/screen_place.h"

namespace {

/// As long as a window manager may take to move windows after the screens have changed.
constexpr int kCalmMs = 1000;
/// Window managers misplace windows by the width of a frame. No user moves one by so little to have it elsewhere.
constexpr int kFrame = 60;

QPointer<CWindowPlaces> shared;

bool KeepsPlace(const QWidget &window) {
    const Qt::WindowType type = window.windowType();
    return window.isWindow() && (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

QRect Present(const QWidget &window) {
    return window.isMaximized() || window.isMinimized() || window.isFullScreen() ? window.normalGeometry()
                                                                                 : window.geometry();
}

bool IsNear(const QRect &one, const QRect &other) {
    return (one.topLeft() - other.topLeft()).manhattanLength() <= kFrame;
}

void GoTo(QWidget &window, const QRect &place, bool isMaximized) {
    const bool isThere = window.isMaximized() ? isMaximized && window.screen()->geometry().contains(place.center())
                                              : !isMaximized && window.geometry() == place;
    if (isThere) {
        return;
    }
    // Window managers don't move a maximised window.
    window.setWindowState(window.windowState() & ~Qt::WindowMaximized);
    window.setGeometry(place);
    if (isMaximized) {
        window.setWindowState(window.windowState() | Qt::WindowMaximized);
    }
}

}  // namespace

CWindowPlaces::CWindowPlaces(QObject *application) : QObject(application) {
    shared = this;
    application->installEventFilter(this);
    calm.setSingleShot(true);
    calm.setInterval(kCalmMs);
    connect(&calm, &QTimer::timeout, this, &CWindowPlaces::Settle);
    for (const QScreen *screen : QGuiApplication::screens()) {
        Watch(*screen);
    }
    connect(qApp, &QGuiApplication::screenAdded, this, [this](const QScreen *screen) {
        Watch(*screen);
        ScreensChange();
    });
    connect(qApp, &QGuiApplication::screenRemoved, this, [this](const QScreen *screen) {
        // The others may move up to its place, so that this can't be told later.
        for (auto &[window, stay] : stays) {
            if (stay.screens == 0 && screen->geometry().contains(stay.place.center())) {
                stay.screens = QGuiApplication::screens().size() + 1;
            }
        }
        ScreensChange();
    });
}

CWindowPlaces *CWindowPlaces::Shared() {
    return shared;
}

// --- For the windows' owners

void CWindowPlaces::Restore(QWidget &window, const QRect &place, Qt::WindowState state) {
    if (place.isValid() && QGuiApplication::screenAt(place.center())) {
        window.setGeometry(place);
        KeepOnScreen(window);
    }
    Keep(window, place, state);
}

void CWindowPlaces::Keep(QWidget &window, const QRect &place, Qt::WindowState state) {
    if (shared && place.isValid()) {
        shared->StayOf(window) = {place, state, {}, IsRectOnScreens(place) ? 0 : 1, true};
    }
}

QRect CWindowPlaces::PlaceOf(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    const bool isUnmoved = stay && window.geometry() == stay->shown;
    return isUnmoved || StandsIn(window) ? stay->place : window.geometry();
}

bool CWindowPlaces::StandsIn(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    return stay && stay->screens > 0 &&
           (shared->isChanging || stay->shown.isNull() || IsNear(Present(window), stay->shown));
}

const QScreen *CWindowPlaces::ScreenOf(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    if (!stay || stay->place.isNull()) {
        return window.screen();
    }
    return QGuiApplication::screens().size() < stay->screens ? nullptr
                                                             : QGuiApplication::screenAt(stay->place.center());
}

// --- What happens to them

const CWindowPlaces::Stay *CWindowPlaces::Find(const QWidget &window) const {
    const auto stay = stays.find(const_cast<QWidget *>(&window));
    return stay == stays.end() ? nullptr : &stay->second;
}

CWindowPlaces::Stay &CWindowPlaces::StayOf(QWidget &window) {
    const auto [stay, isNew] = stays.try_emplace(&window);
    if (isNew) {
        connect(&window, &QObject::destroyed, this, [this, gone = &window] { stays.erase(gone); });
    }
    return stay->second;
}

bool CWindowPlaces::eventFilter(QObject *object, QEvent *event) {
    const QEvent::Type type = event->type();
    if ((type == QEvent::Show || type == QEvent::Move || type == QEvent::Resize) && object->isWidgetType()) {
        if (auto &window = static_cast<QWidget &>(*object); KeepsPlace(window)) {
            if (type == QEvent::Show) {
                StayOf(window).shown = {};
            } else if (type == QEvent::Resize && StayOf(window).screens > 0) {
                QTimer::singleShot(0, &window, [this, &window] { BringIn(window); });
            }
            calm.start();
        }
    }
    return false;
}

/// One that was maximised when it lost its screen shrinks to its place there.
void CWindowPlaces::BringIn(QWidget &window) {
    Stay &stay = StayOf(window);
    if (stay.screens > 0 && stay.state == Qt::WindowMaximized && !window.isMaximized() && window.isVisible() &&
        !QGuiApplication::screenAt(window.geometry().center())) {
        KeepOnScreen(window);
        stay.shown = {};
    }
}

void CWindowPlaces::Watch(const QScreen &screen) {
    connect(&screen, &QScreen::geometryChanged, this, &CWindowPlaces::ScreensChange);
}

void CWindowPlaces::ScreensChange() {
    isChanging = true;
    calm.start();
    QTimer::singleShot(0, this, &CWindowPlaces::PutAll);
}

void CWindowPlaces::PutAll() {
    for (auto &[window, stay] : stays) {
        if (stay.place.isNull()) {
            continue;
        }
        if (!isChanging && !QGuiApplication::screenAt(stay.place.center())) {
            stay.screens = 1;  // whichever comes there
        }
        const bool movesItself = stay.state == Qt::WindowFullScreen;
        if (!IsRectOnScreens(stay.place) || QGuiApplication::screens().size() < stay.screens) {
            stay.screens = std::max(stay.screens, 1);
            if (window->isVisible() && !movesItself) {
                KeepOnScreen(*window);
            }
        } else if (stay.screens > 0) {
            if (!movesItself) {
                GoTo(*window, stay.place, stay.state == Qt::WindowMaximized);
            }
            stay.screens = isChanging ? stay.screens : 0;
        }
        stay.shown = {};
        stay.isPut = true;
    }
    emit changed();
}

/// Nothing has moved for a while.
void CWindowPlaces::Settle() {
    if (std::exchange(isChanging, false)) {
        PutAll();
        calm.start();
        return;
    }
    for (auto &[window, stay] : stays) {
        if (!window->isVisible() || stay.state == Qt::WindowFullScreen) {
            continue;
        }
        // A window that was made anew may never hear where it has come to. Only a change from there is the user's
        // doing.
        const QRect place = Present(*window);
        const bool isFirst = stay.shown.isNull(), isAtHome = stay.screens == 0;
        if (isFirst ? isAtHome && !stay.isPut : isAtHome ? place != stay.shown : !IsNear(place, stay.shown)) {
            stay.place = stay.shown = place;
            stay.screens = 0;
        } else if (isFirst) {
            stay.shown = place;
        }
        if (stay.screens == 0) {
            stay.state = window->isMaximized() ? Qt::WindowMaximized : Qt::WindowNoState;
        }
        stay.isPut = false;
    }
}
