#include <gtest/gtest.h>

#include "tests/common/support/media_files.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"
#include "tests/tarvik/program/wire.h"

namespace {

constexpr quint8 kFirst = 200, kSecond = 90;
constexpr char kRuns[] = R"("play":true,"pause":false)", kHolds[] = R"("play":true,"pause":true)";

/// The time line floats, so that its places don't depend on the other panes.
constexpr QRect kWindow(300, 600, 1300, 400);
constexpr QPoint kPlay = kWindow.topLeft() + QPoint(16, 18), kOpen = kPlay + QPoint(0, 34);
constexpr QPoint kPause = kPlay + QPoint(64, 0), kPauseMarker = kPlay + QPoint(902, 0);
constexpr QPoint kFirstBlock = kWindow.topLeft() + QPoint(220, 147), kSecondBlock = kFirstBlock + QPoint(60, 0);
constexpr QPoint kMarker = kSecondBlock - QPoint(0, 52);

void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    desk.AddStep(desk.AddScene("First"), 0, 1000, {{par, {kFirst, 0, 0}}});
    desk.AddStep(desk.AddScene("Second"), 0, 1000, {{par, {kSecond, 0, 0}}});
    CTimeLineData timeLine;
    timeLine.length = 60000;
    timeLine.playFrom = false;
    desk.show.Content().timeLineSet.timeLines = {timeLine};
}

void DragScene(CDisplay &display, QPoint from, QPoint to) {
    const QString gesture =
        "mousemove %1 %2 keydown shift mousedown 1 sleep 0.5 keyup shift mousemove %3 %4 sleep 0.3 "
        "mousemove_relative 0 1 sleep 0.3 mouseup 1 sleep 0.3";
    display.Tool(gesture.arg(from.x()).arg(from.y()).arg(to.x()).arg(to.y()).split(' '));
}

}  // namespace

TEST(TimeLineOfTheProgram, TwoScenesAndAPauseMarkerPlayTheSameAfterSavingWhoeverStartsThem) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = desk.Address();
        options.toolWindows.back() = kWindow;
        options.commandTriggers[COptionsStore::PlayTimeLine].SetShortCut("P");
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    // The first scene has to hold until the show goes on, and nothing may flash in between.
    const auto playThrough = [&wire](CRemote &remote, const auto &start, const auto &resume, const auto &stop) {
        const size_t before = wire.History(0).size();
        start();
        ASSERT_TRUE(remote.Hears(kHolds));
        ASSERT_TRUE(wire.WaitForLevel(0, kFirst));
        resume();
        ASSERT_TRUE(wire.WaitForLevel(0, kSecond));
        stop();
        ASSERT_TRUE(wire.WaitForLevel(0, 0));
        const std::vector<quint8> levels = wire.History(0);
        EXPECT_EQ(std::vector(levels.begin() + long(before), levels.end()), (std::vector<quint8>{kFirst, kSecond, 0}));
    };
    const auto click = [&display](QPoint point) { return [&display, point] { display.Click(point); }; };

    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    {
        CRemote remote(desk.Address());
        ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
        DragScene(display, CDeskProgram::kFirstButton, kFirstBlock);
        DragScene(display, CDeskProgram::kFirstButton + QPoint(140, 0), kSecondBlock);
        display.Key("Return");
        display.Click(kMarker);
        display.Click(kPauseMarker);
        display.Click(kOpen);
        ASSERT_TRUE(desk.EnterFile("^Open media", MakeMedia("evening.wav", Clicks(10))));
        ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
        playThrough(remote, click(kPlay), click(kPause), click(kPlay));
        EXPECT_TRUE(remote.Hears(kRuns));
    }
    ASSERT_NE(desk.WaitForWindow("Evening"), 0u);
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    ShowBuilder saved;
    ASSERT_TRUE(saved.show.LoadFromFile(desk.Home() + "/Evening.ol3").ok);
    const CTimeLineTrack &music = saved.show.Content().timeLineSet.timeLines.at(0).tracks.at(0);
    EXPECT_EQ(music.blocks.at(0).stop, 10000);

    desk.StartDesk({"Evening.ol3"}, "Evening");
    CRemote remote(desk.Address());
    const auto pressP = [&display] { display.Key("p"); };
    const auto play = [&remote] { remote.Say(R"({"typ":23,"content":{"play":true}})"); };
    const auto stop = [&remote] { remote.Say(R"({"typ":23,"content":{"stop":true}})"); };
    playThrough(remote, pressP, pressP, stop);
    playThrough(remote, play, play, stop);
    EXPECT_EQ(desk.Close(), 0);
}
