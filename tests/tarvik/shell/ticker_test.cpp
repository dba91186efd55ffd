/*
 * Drives CTicker by hand with chosen times and checks the DMX output, what the windows are told
 * and what the step callbacks report. The Ticks fixture joins a ShowBuilder desk, a window list
 * and a counting listener, and a tick passes from the ticker to the show and the listener.
 */
#include "tarvik/shell/ticker.h"

#include <gtest/gtest.h>

#include <QTest>

#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct Listener : CDeskWindow {
    void TimerTick(int elapsedMs) override { time += elapsedMs; }
    void PlaybackChanged(const TickResult &) override { changes++; }
    int time = 0, changes = 0;
};

struct Ticks : testing::Test {
    Ticks() { windows.Add(listener); }

    ShowBuilder desk;
    CDeskWindows windows;
    Listener listener;
    // Holds on to the window list, so it is declared after it and goes before it.
    CTicker ticker{windows};
};

}  // namespace

TEST_F(Ticks, AdvanceByTheTimeThatPassed) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 100, {{par, {1, 0, 0}}});
    desk.AddStep(scene, 1000, 5000, {{par, {201, 0, 0}}});
    desk.Start(scene);
    for (int i = 0; i < 8; ++i) {
        ticker.Tick(25);
    }
    const int before = desk.Output(0, 0);
    ticker.Tick(500);
    ticker.Tick(25);  // shows what was reached before it
    // The second step climbs from 1 to 201 in 1000 ms, 0.2 a millisecond, so 525 ms more give 105.
    EXPECT_NEAR(desk.Output(0, 0) - before, 105, 2);
    EXPECT_EQ(listener.time, 725);

    desk.desk.state.dmxMute = true;
    ticker.Tick(100);
    EXPECT_EQ(desk.Output(0, 0), 0);
    desk.desk.state.dmxMute = false;
    ticker.Tick(500);
    ticker.Tick(25);
    EXPECT_EQ(desk.Output(0, 0), 201) << "the scene went on";
}

TEST_F(Ticks, ADialogThatIdentifiesFixturesHoldsTheScenes) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{par, {200, 0, 0}}});
    desk.Start(scene);
    desk.desk.state.identify = 1;
    // Written straight into the scene layer: it stays at 33 because the running scene isn't
    // computed while identify is set.
    desk.show.layers.sceneLevels[1][7] = 33;
    ticker.Tick(25);
    EXPECT_EQ(desk.Output(1, 7), 33);
    EXPECT_EQ(desk.Output(0, 0), 0);
    EXPECT_EQ(listener.time, 0);
    windows.monitor = &listener;
    ticker.Tick(25);
    EXPECT_EQ(listener.time, 25) << "what goes out is shown";
}

TEST_F(Ticks, TellOnlyWhatChanged) {
    QVector<int> universes;
    int releases = 0;
    ticker.steps.outputChanged = [&](int universe, const Levels &) { universes.append(universe); };
    ticker.steps.releaseActions = [&] { releases++; };
    ticker.Tick(25);
    EXPECT_EQ(universes.size(), 4);  // whoever starts to listen hears all
    universes.clear();
    releases = 0;
    desk.AddFixture(GenericProfile::Rgb, 2, 0);
    desk.show.layers.liveLevels[2][0] = 9;
    desk.show.layers.liveMarks[2][0] = 1;
    desk.desk.state.levelsChanged = true;
    // The first of these ticks reports universe 2 and the second finds nothing new, hence one
    // entry and one release.
    ticker.Tick(25);
    ticker.Tick(25);
    EXPECT_EQ(universes, QVector<int>({2}));
    EXPECT_EQ(releases, 1);
}
