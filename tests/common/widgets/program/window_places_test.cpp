/*
 * Makes the screen smaller and larger again with xrandr and watches windows whose places lie
 * beyond 1024 pixels. While its screen is gone a window stands somewhere on the small one, yet
 * PlaceOf() goes on answering its real place, to which it returns later; a move by the user in the
 * meantime replaces that place. The pauses of kCalmMs let one change settle before the next, since
 * the window manager answers in its own time.
 */
#include "common/widgets/program/window_places.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QDockWidget>
#include <QMainWindow>
#include <QProcess>
#include <QScreen>
#include <QTest>

namespace {

constexpr int kCalmMs = 1500;

/// The screen of the tests, which can be a smaller one for a while. What lay beyond it has lost its screen.
class CChangingScreen {
public:
    // This just makes the mode of 1024 by 600 known; Change() switches to it. Where the mode
    // exists already xrandr fails, which Run() ignores.
    CChangingScreen() {
        Run({"--newmode", "small", "0", "1024", "1024", "1024", "1024", "600", "600", "600", "600"});
        Run({"--addmode", "screen", "small"});
    }
    ~CChangingScreen() { Change("1920x1080", 1920); }

    // ASSERT_TRUE needs a function that returns nothing, and on failure it leaves just this
    // function, not the test.
    static void Change(const QString &mode, int width) {
        Run({"--output", "screen", "--mode", mode});
        ASSERT_TRUE(QTest::qWaitFor([width] { return QGuiApplication::primaryScreen()->size().width() == width; }));
    }
    static QRect Room() { return QGuiApplication::primaryScreen()->geometry(); }

private:
    static void Run(const QStringList &arguments) { QProcess::execute("xrandr", arguments); }
};

}  // namespace

TEST(WindowPlaces, WithoutItsScreenAWindowOnlyStandsIn) {
    CWindowPlaces places(qApp);
    CChangingScreen screen;
    QDialog window(nullptr, Qt::Tool);
    const QRect home(1400, 700, 300, 200);
    CWindowPlaces::Restore(window, home);
    window.show();
    QDialog reachingOver(nullptr, Qt::Tool);
    CWindowPlaces::Restore(reachingOver, {1400, 300, 300, 200});
    reachingOver.show();
    QMainWindow desk;
    desk.setGeometry(100, 100, 500, 400);
    auto *panel = new QDockWidget(&desk);
    desk.addDockWidget(Qt::LeftDockWidgetArea, panel);
    desk.show();
    panel->setFloating(true);
    panel->move(1400, 100);
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    QTest::qWait(kCalmMs);
    // With a width of 300 it now ends at 1960, 40 pixels beyond the screen, and must still come
    // back afterwards.
    reachingOver.move(1660, 300);  // by a few pixels
    // Docked again, the panel belongs to the desk's layout, and its floating place at 1400 must
    // not be restored.
    panel->setFloating(false);
    QTest::qWait(kCalmMs);
    const QRect docked = panel->geometry();

    screen.Change("small", 1024);
    EXPECT_TRUE(QTest::qWaitFor([&] { return screen.Room().contains(window.geometry()); }));
    EXPECT_EQ(CWindowPlaces::PlaceOf(window), home) << "at once";
    QTest::qWait(2 * kCalmMs);
    EXPECT_TRUE(screen.Room().contains(window.geometry()));
    EXPECT_EQ(CWindowPlaces::PlaceOf(window), home);

    screen.Change("1920x1080", 1920);
    EXPECT_TRUE(QTest::qWaitFor([&] { return window.geometry() == home; }));
    QTest::qWait(2 * kCalmMs);
    EXPECT_EQ(window.geometry(), home);
    EXPECT_GT(reachingOver.x(), 1600);
    EXPECT_EQ(panel->geometry(), docked);

    screen.Change("small", 1024);
    QTest::qWait(2 * kCalmMs);
    const QPoint moved(200, 150);
    window.move(moved);
    QTest::qWait(kCalmMs);
    const QRect here = window.geometry();
    EXPECT_EQ(CWindowPlaces::PlaceOf(window), here) << "the user has moved it";
    screen.Change("1920x1080", 1920);
    QTest::qWait(2 * kCalmMs);
    EXPECT_EQ(window.geometry(), here);
}

TEST(WindowPlaces, APictureGoesBackToItsScreenOnceTheWindowManagerKnowsIt) {
    CWindowPlaces places(qApp);
    CChangingScreen screen;
    screen.Change("small", 1024);
    QWidget picture, opened;
    CWindowPlaces::Keep(picture, {1400, 100, 400, 300}, Qt::WindowFullScreen);
    QTest::qWait(kCalmMs);
    QVector<bool> mayGo;
    // The change is announced at first while the picture still has no screen to go to, and again
    // once it has one: the list must begin with false and contain a true.
    QObject::connect(&places, &CWindowPlaces::changed, [&] { mayGo += CWindowPlaces::ScreenOf(picture) != nullptr; });
    screen.Change("1920x1080", 1920);
    CWindowPlaces::Keep(opened, {100, 100, 400, 300}, Qt::WindowFullScreen);
    EXPECT_TRUE(CWindowPlaces::ScreenOf(opened)) << "it was there all the time";
    EXPECT_TRUE(QTest::qWaitFor([&] { return mayGo.contains(true); }));
    EXPECT_FALSE(mayGo.first());
}
