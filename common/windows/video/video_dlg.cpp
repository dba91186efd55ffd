/*
 * Shows the video in a window of its own, free on the desktop or filling a screen. What the user
 * wants is kept in the host's VideoWindow data; the real window differs from it while its screen
 * is missing and it stands in elsewhere. ApplyMaximized and FollowScreens both lead to
 * ShowInPlace, which brings the window in line with the data. OnMaximize and OnTop change the data
 * and tell the host so. Keys other than Escape are passed to the main window.
 */
#include "common/windows/video/video_dlg.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QMenu>
#include <QScreen>
#include <QToolBar>
#include <QVBoxLayout>
#include <QWindow>

#include "common/base/texts.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/program/window_places.h"
#include "common/widgets/theme.h"
#include "common/widgets/video/video_player.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/time_line_host.h"

namespace {

constexpr QSize kSmallest(320, 220);
// After a change of screens a visible, maximized window is checked 20 times, the first at once and
// the others 250 ms apart, so for nearly 5 seconds.
constexpr int kLookMs = 250, kLooks = 20;

/// By DisplayMode.
constexpr std::pair<Text, LinePic> kDisplayModes[] = {
    {Text::Stretch, LinePic::Stretch}, {Text::Adjust, LinePic::Adjust}, {Text::Center, LinePic::Center}};

/// A quarter of the screen, in its middle.
QRect DefaultPlace(const QRect &screen) {
    // Three eighths stay free on either side: on 1920 x 1080 the corner is at 720, 405 and the
    // size is 480 x 270.
    return {screen.topLeft() + QPoint(screen.width() * 3 / 8, screen.height() * 3 / 8), screen.size() / 4};
}

/// The keys of the show work here too, though the window has no parent to pass them to.
void PassKeyOn(TimeLineHost &host, QKeyEvent &event) {
    if (QWidget *window = host.MainWindow()) {
        QCoreApplication::sendEvent(window, &event);
    }
}

}  // namespace

CVideoDlg::CVideoDlg(TimeLineHost &host, const TimeLineLook &look)
    : QDialog(nullptr, Qt::Window),
      host(host),
      look(look),
      player(new CVideoPlayer(host.PlayerType(kVideoTrack), this)),
      toolBar(NewSmallToolBar(look, this)),
      displayBox(new QComboBox(this)) {
    setMinimumSize(kSmallest);
    if (host.MainWindow()) {
        setWindowIcon(host.MainWindow()->windowIcon());
        ShareShortcuts(*host.MainWindow(), *this);
        host.MainWindow()->installEventFilter(this);
    }
    // This window doesn't keep the program running once the others are closed, and showing it
    // leaves the keyboard where it is.
    setAttribute(Qt::WA_QuitOnClose, false);
    setAttribute(Qt::WA_ShowWithoutActivating);

    // Texts stay empty here and in the box below until Retranslate fills them at the end of the
    // constructor.
    onTopAction = toolBar->addAction({}, this, &CVideoDlg::OnTop);
    onTopAction->setCheckable(true);
    // This only asks for the change; player and icon follow when SetSound is called.
    soundAction = toolBar->addAction({}, this, [this] { emit soundChanged(!player->IsSoundEnabled()); });
    for (size_t i = 0; i < std::size(kDisplayModes); ++i) {
        displayBox->addItem({});
    }
    displayBox->setFocusPolicy(Qt::NoFocus);
    displayBox->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    toolBar->addWidget(displayBox);
    maximizeAction = toolBar->addAction({}, this, &CVideoDlg::OnMaximize);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(toolBar);
    column->addWidget(player, 1);

    // activated comes from the user's choice alone, so a SetDisplay from outside sends no
    // displayChanged back.
    connect(displayBox, qOverload<int>(&QComboBox::activated), this, [this](int mode) {
        SetDisplay(mode);
        emit displayChanged(mode);
    });
    connect(player, &CVideoPlayer::showMenu, this, &CVideoDlg::ShowMenu);
    connect(&Theme(), &CTheme::changed, this, &CVideoDlg::Retranslate);
    if (const CWindowPlaces *places = CWindowPlaces::Shared()) {
        connect(places, &CWindowPlaces::changed, this, [this] {
            looksLeft = kLooks;
            FollowScreens();
        });
    }
    check.setSingleShot(true);
    check.setInterval(kLookMs);
    connect(&check, &QTimer::timeout, this, &CVideoDlg::FollowScreens);
    Retranslate();
}

void CVideoDlg::Retranslate() {
    setWindowTitle(Translate(Text::Video));
    onTopAction->setText(Translate(Text::AlwaysOnTop));
    onTopAction->setIcon(look.Picture(LinePic::OnTop));
    soundAction->setText(Translate(Text::Sound));
    maximizeAction->setIcon(look.Picture(LinePic::Maximize));
    int mode = 0;
    for (const auto &[text, picture] : kDisplayModes) {
        displayBox->setItemText(mode, Translate(text));
        displayBox->setItemIcon(mode++, look.Picture(picture));
    }
    displayBox->view()->setMinimumWidth(displayBox->view()->sizeHintForColumn(0));  // the box alone is too narrow
    SetSound(player->IsSoundEnabled());
}

void CVideoDlg::SetSound(bool on) {
    soundAction->setIcon(look.Picture(on ? LinePic::SoundOn : LinePic::SoundOff));
    if (on != player->IsSoundEnabled()) {
        player->EnableSound(on);
    }
}

void CVideoDlg::SetDisplay(int mode) {
    displayBox->setCurrentIndex(mode);
    player->SetDisplayMode(mode);
}

// --- Its place

void CVideoDlg::ApplyMaximized() {
    VideoWindowData &data = host.VideoWindow();
    if (!data.videoRect.isValid()) {
        data.videoRect = FirstPlace();
    }
    // Has to come before ShowInPlace, since MayBeOnTop refuses while lowered is set.
    lowered = false;
    CWindowPlaces::Keep(*this, data.videoRect, data.maximized ? Qt::WindowFullScreen : Qt::WindowNoState);
    ShowInPlace();
    if (CoversProgram()) {  // Escape leaves it
        activateWindow();
    }
}

bool CVideoDlg::CoversProgram() const {
    const QWidget *const mainWindow = host.MainWindow();
    return isFullScreen() && mainWindow && CWindowPlaces::ScreenOf(*this) == mainWindow->screen();
}

void CVideoDlg::ShowInPlace() {
    const VideoWindowData &data = host.VideoWindow();
    const QScreen *const own = CWindowPlaces::ScreenOf(*this);
    // Without a screen of its own even a maximized picture gets a normal window, with its tool
    // bar, at FirstPlace.
    const bool fills = own && data.maximized;
    SetOnTop(MayBeOnTop());
    onTopAction->setChecked(IsOnTop());
    toolBar->setHidden(fills);
    // Full screen is left before the move and entered after it, so that the window fills the
    // screen it was moved to.
    setWindowState(Qt::WindowNoState);
    setGeometry(fills ? own->geometry() : own ? data.videoRect : FirstPlace());
    setWindowState(fills ? Qt::WindowFullScreen : Qt::WindowNoState);
    show();
}

void CVideoDlg::FollowScreens() {
    const QScreen *const own = CWindowPlaces::ScreenOf(*this);
    const bool isThere = own ? isFullScreen() && geometry() == own->geometry() : !isFullScreen();
    VideoWindowData &data = host.VideoWindow();
    // Done before the return below, so the rectangle is brought up to date even while the window
    // is hidden.
    if (own && data.maximized) {
        data.videoRect = CWindowPlaces::OnScreen(*own, data.videoRect);
    }
    if (!isVisible() || !data.maximized) {
        return;
    }
    if (!isThere) {
        hide();  // only a window that opens leaves the keyboard to the desk for certain
        ShowInPlace();
    }
    if (--looksLeft > 0) {
        check.start();
    }
}

QRect CVideoDlg::FirstPlace() const {
    return DefaultPlace((host.MainWindow() ? host.MainWindow()->screen() : screen())->geometry());
}

void CVideoDlg::StoreGeometry() {
    VideoWindowData &data = host.VideoWindow();
    // In full screen videoRect has to keep the place to which the window returns.
    if (isVisible() && !data.maximized) {
        data.videoRect = CWindowPlaces::PlaceOf(*this);
    }
}

void CVideoDlg::OnMaximize() {
    VideoWindowData &data = host.VideoWindow();
    data.maximized = !isFullScreen();
    if (data.maximized) {
        data.videoRect = geometry();  // also of one that stands in: he wants this screen
    }
    ApplyMaximized();
    host.MarkModified();
}

void CVideoDlg::OnTop() {
    bool &onTop = host.VideoWindow().onTop;
    onTop = !IsOnTop();
    // A click on the tool bar has toggled the action already, but a choice in the menu has not.
    onTopAction->setChecked(onTop);
    SetOnTop(onTop);
    host.MarkModified();
}

bool CVideoDlg::IsOnTop() const {
    return windowFlags().testFlag(Qt::WindowStaysOnTopHint);
}

/// Not by setWindowFlag, which takes the window off the screen for a moment.
void CVideoDlg::SetOnTop(bool on) {
    // The override changes the widget's own flags, the handle the window on the screen. Before
    // there is a handle, the flags are enough, as it will be created with them.
    overrideWindowFlags(windowFlags().setFlag(Qt::WindowStaysOnTopHint, on));
    if (QWindow *handle = windowHandle()) {
        handle->setFlag(Qt::WindowStaysOnTopHint, on);
    }
}

void CVideoDlg::SuspendOnTop() {
    const QWidget *const mainWindow = host.MainWindow();
    // Gives way only where the two windows overlap. The wish in the data stays, and lowered tells
    // ResumeOnTop that there is something to restore.
    if (isVisible() && IsOnTop() && mainWindow && frameGeometry().intersects(mainWindow->frameGeometry())) {
        lowered = true;
        SetOnTop(false);
    }
}

void CVideoDlg::ResumeOnTop() {
    // The flag is cleared before MayBeOnTop reads it; otherwise the window would stay down.
    if (std::exchange(lowered, false)) {
        SetOnTop(MayBeOnTop());
    }
}

/// One that only stands in for a picture on another screen stays in nobody's way.
bool CVideoDlg::MayBeOnTop() const {
    return host.VideoWindow().onTop && !lowered && CWindowPlaces::ScreenOf(*this);
}

// --- Events

/// The keyboard is the picture's while nobody sees the main window for it: Escape leaves it at once.
bool CVideoDlg::eventFilter(QObject *, QEvent *event) {
    // A picture that isn't on top doesn't take the keyboard back, as the main window can come in
    // front of it. Returning false lets the main window handle the event too.
    if (event->type() == QEvent::WindowActivate && CoversProgram() && IsOnTop()) {
        activateWindow();
    }
    return false;
}

void CVideoDlg::ShowMenu(const QPoint &point) {
    // Full screen hides the tool bar, so the menu stands in for it. Exit can use OnMaximize, which
    // toggles.
    if (!isFullScreen()) {
        return;
    }
    QMenu &menu = *NewPopupMenu(this);
    AddCheck(menu, Translate(Text::AlwaysOnTop), host.VideoWindow().onTop, [this] { OnTop(); });
    AddCheck(menu, Translate(Text::Sound), player->IsSoundEnabled(), [this] { soundAction->trigger(); });
    menu.addAction(Translate(Text::Exit), this, &CVideoDlg::OnMaximize);
    PopUpBeside(menu, player->mapToGlobal(point));
}

void CVideoDlg::keyPressEvent(QKeyEvent *event) {
    if (event->key() != Qt::Key_Escape) {
        return PassKeyOn(host, *event);
    }
    // Otherwise a key held down would leave full screen and then close the window as well.
    if (event->isAutoRepeat()) {
        return;
    }
    if (isFullScreen()) {
        OnMaximize();
    } else {
        close();
    }
}

void CVideoDlg::keyReleaseEvent(QKeyEvent *event) {
    PassKeyOn(host, *event);
}

void CVideoDlg::closeEvent(QCloseEvent *event) {
    // The window still counts as visible during this event, which StoreGeometry needs.
    StoreGeometry();
    event->accept();
    emit closed();
}
