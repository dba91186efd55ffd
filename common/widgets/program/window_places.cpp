/*
 * Remembers for each window the place and state it should have, and brings it back there when
 * screens come and go. Such a change leads to ScreensChange, which runs PutAll soon and, through
 * the calm timer, once more when nothing has moved for a while. Settle later compares where
 * windows are with `shown`, where they were last found, to tell the user's moves from others.
 * `screens` is 0 for a window at home; otherwise it is away, and that many screens must be there
 * before it returns.
 */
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

// Becomes null when its object goes: PlaceOf and ScreenOf then answer with what the window itself
// says.
QPointer<CWindowPlaces> shared;

bool KeepsPlace(const QWidget &window) {
    const Qt::WindowType type = window.windowType();
    return window.isWindow() && (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

QRect Present(const QWidget &window) {
    if (window.isMaximized()) {  // some window managers let it be dragged to another screen as it is
        return CWindowPlaces::OnScreen(*window.screen(), window.normalGeometry());
    }
    return window.isMinimized() || window.isFullScreen() ? window.normalGeometry() : window.geometry();
}

/// Also when it reaches over an edge by less than anybody would notice.
bool HasScreens(const QRect &place) {
    // With a screen that begins at 0, a window at -50 that is 800 wide is tested from 10 on, and
    // passes. One that is 100 wide has no core left after 60 from both sides, so its centre
    // decides.
    const QRect core = place.adjusted(kFrame, kFrame, -kFrame, -kFrame);
    return place.isValid() && IsRectOnScreens(core.isValid() ? core : QRect(place.center(), QSize(1, 1)));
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
        for (auto &[window, stay] : stays) {  // the cable may be in another socket now
            // The new screen takes over a lost name only if at least as many are connected as the
            // window waits for.
            if (!stay.output.isEmpty() && !HomeOf(stay) && QGuiApplication::screens().size() >= stay.screens) {
                stay.output = screen->name();
            }
        }
        Watch(*screen);
        ScreensChange();
    });
    connect(qApp, &QGuiApplication::screenRemoved, this, [this](const QScreen *screen) {
        // The others may move up to its place, so that this can't be told later.
        for (auto &[window, stay] : stays) {
            const bool isOwn = stay.state == Qt::WindowFullScreen ? stay.output == screen->name()
                                                                  : screen->geometry().contains(stay.place.center());
            if (stay.screens == 0 && isOwn) {
                // The removed one isn't counted any more, hence the 1: of two screens one is left,
                // and the window waits for 2. A count above 0 stays, so that a second loss doesn't
                // lower it.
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
    // Also for a place without a screen: the window goes there when one appears.
    Keep(window, place, state);
}

void CWindowPlaces::Keep(QWidget &window, const QRect &place, Qt::WindowState state) {
    if (!shared || !place.isValid()) {
        return;
    }
    Stay &stay = shared->StayOf(window);
    // A record that knows its output keeps it and its count, or storing the same again would
    // forget which screen it waits for.
    const bool isSame = !stay.output.isEmpty() && stay.place == place && stay.state == state;
    if (!isSame) {
        stay = {place, state, {}, HasScreens(place) ? 0 : 1, true, {}};
    }
    if (state == Qt::WindowFullScreen) {
        FollowOutput(stay);
    }
}

QRect CWindowPlaces::PlaceOf(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    const bool isUnmoved = stay && (window.geometry() == stay->shown || stay->state == Qt::WindowFullScreen);
    return isUnmoved || StandsIn(window) ? stay->place : window.geometry();
}

bool CWindowPlaces::StandsIn(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    // Away, and not moved by the user since. While screens change, or before Settle has noted a
    // place, no move is taken for his.
    return stay && stay->screens > 0 &&
           (shared->isChanging || stay->shown.isNull() || IsNear(Present(window), stay->shown));
}

const QScreen *CWindowPlaces::ScreenOf(const QWidget &window) {
    const Stay *const stay = shared ? shared->Find(window) : nullptr;
    if (!stay || stay->place.isNull()) {
        return window.screen();
    }
    // A window manager that doesn't know the new screen yet would have the picture fill another one.
    const bool waits = shared->isChanging && stay->screens > 0 && stay->state == Qt::WindowFullScreen &&
                       !(window.windowState() & (Qt::WindowFullScreen | Qt::WindowMaximized));
    // Null tells the caller that its screen is missing or not ready yet.
    return waits ? nullptr : HomeOf(*stay);
}

QRect CWindowPlaces::OnScreen(const QScreen &screen, QRect place) {
    if (!screen.geometry().contains(place.center())) {
        place.moveCenter(screen.geometry().center());
    }
    return place;
}

// --- What happens to them

const QScreen *CWindowPlaces::HomeOf(const Stay &stay) {
    const QList<QScreen *> screens = QGuiApplication::screens();
    const auto own = std::find_if(screens.begin(), screens.end(),
                                  [&stay](const QScreen *screen) { return screen->name() == stay.output; });
    if (own != screens.end()) {
        return *own;
    }
    // With too few screens, the one that now lies at the place may be another that has moved up
    // there.
    const bool isMissing = !stay.output.isEmpty() || screens.size() < stay.screens;
    return isMissing ? nullptr : QGuiApplication::screenAt(stay.place.center());
}

void CWindowPlaces::FollowOutput(Stay &stay) {
    const QScreen *const own = HomeOf(stay);
    if (!own) {
        // At least 1 marks it as away; the name stays, so that the screen can be found again.
        stay.screens = std::max(stay.screens, 1);
        return;
    }
    stay.output = own->name();
    stay.screens = shared->isChanging ? stay.screens : 0;
    stay.place = OnScreen(*own, stay.place);
}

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
                // Settle shall take the next place it finds as a start, not as a move.
                StayOf(window).shown = {};
            } else if (type == QEvent::Resize && StayOf(window).screens > 0) {
                // Only when the resize is done, and not at all if the window is gone by then.
                QTimer::singleShot(0, &window, [this, &window] { BringIn(window); });
            }
            // Each event starts the wait anew, so places are compared only after a second of rest.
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
        if (stay.place.isNull() || !window->isWindow()) {  // a dock has one while it floats
            continue;
        }
        // The count may have been 2. Nothing lies at the place now, so a single screen that covers
        // it will do. Where another has moved up there, the count stays, and the window waits for
        // as many as before.
        if (!isChanging && !QGuiApplication::screenAt(stay.place.center())) {
            stay.screens = 1;  // whichever comes there
        }
        if (stay.state == Qt::WindowFullScreen) {
            FollowOutput(stay);
        } else if (!HasScreens(stay.place) || QGuiApplication::screens().size() < stay.screens) {
            stay.screens = std::max(stay.screens, 1);
            if (window->isVisible()) {
                KeepOnScreen(*window);
            }
        } else if (stay.screens > 0) {
            GoTo(*window, stay.place, stay.state == Qt::WindowMaximized);
            // Kept during a change, so that the second PutAll puts the window again if it has been
            // moved meanwhile.
            stay.screens = isChanging ? stay.screens : 0;
        }
        stay.shown = {};
        stay.isPut = true;
    }
    emit changed();
}

/// Nothing has moved for a while.
void CWindowPlaces::Settle() {
    // The screens have just come to rest: windows are put once more, and only a later timeout
    // looks for moves.
    if (std::exchange(isChanging, false)) {
        PutAll();
        calm.start();
        return;
    }
    for (auto &[window, stay] : stays) {
        if (!window->isVisible() || !window->isWindow() || stay.state == Qt::WindowFullScreen) {
            continue;
        }
        // A window that was made anew may never hear where it has come to. Only a change from there is the user's
        // doing.
        const QRect place = Present(*window);
        const bool isFirst = stay.shown.isNull(), isAtHome = stay.screens == 0;
        // A first look takes the place over only at home, and if neither Keep nor PutAll has set
        // it; else it is just noted as `shown`. Later any change counts at home, but away only one
        // of more than 60 at the corner: 20 across and 30 down make 50, and the window still
        // returns.
        if (isFirst ? isAtHome && !stay.isPut : isAtHome ? place != stay.shown : !IsNear(place, stay.shown)) {
            stay.place = stay.shown = place;
            stay.screens = 0;
        } else if (isFirst) {
            stay.shown = place;
        }
        // Away, it keeps the old state, so that it can be maximised again on its return.
        if (stay.screens == 0) {
            stay.state = window->isMaximized() ? Qt::WindowMaximized : Qt::WindowNoState;
        }
        stay.isPut = false;
    }
}
