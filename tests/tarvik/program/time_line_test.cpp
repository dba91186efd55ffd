/*
 * Plays time lines in the running desk and judges them by the changes of level on the wire.
 * FillShow makes two scenes for one channel and an empty time line; the blocks are then dropped
 * with the mouse or written into the show before the desk loads it. The wire's history grows from
 * the moment the CWire is made, so a test notes its size before an action and looks only at what
 * came after. The wait for level 0 after a start makes sure that the output runs before anything
 * is played.
 */
#include <gtest/gtest.h>

#include "tests/common/support/media_files.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr quint8 kFirst = 200, kSecond = 90;
// In milliseconds. The fade test has its first block from 0 to 10000 and its second from 10000 to
// 20000.
constexpr int kFadeStart = 10000;
// Pieces of the state that a remote is told. A time line held in a pause still has play set, so a
// hold differs from a stop.
constexpr char kRuns[] = R"("play":true,"pause":false)", kHolds[] = R"("play":true,"pause":true)";

// In the time line and in the ruler above it.
constexpr QPoint kFirstBlock(20, 15), kSecondBlock(80, 15), kMarker(80, 25);

// Both scenes use channel 0 at different levels, so one history tells which of them plays and in
// what order.
void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    desk.AddStep(desk.AddScene("First"), 0, 1000, {{par, {kFirst, 0, 0}}});
    desk.AddStep(desk.AddScene("Second"), 0, 1000, {{par, {kSecond, 0, 0}}});
    CTimeLineData timeLine;
    timeLine.length = 60000;
    timeLine.playFrom = false;
    desk.show.Content().timeLineSet.timeLines = {timeLine};
}

}  // namespace

TEST(TimeLineOfTheProgram, TwoScenesAndAPauseMarkerPlayTheSameAfterSavingWhoeverStartsThem) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.JoinNetwork();
    desk.Configure([](COptionsStore &options) {
        options.toolWindows.back() = {300, 600, 1300, 400};  // it floats beside the page
        options.commandTriggers[COptionsStore::PlayTimeLine].SetShortCut("P");
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    // The first scene has to hold until the show goes on, and nothing may flash in between.
    const auto playThrough = [&wire](CRemote &remote, const auto &start, const auto &resume, const auto &stop) {
        const size_t before = wire.History(0).size();
        start();
        // The pause has to be reached before resume is called: the same button or key is used for
        // both, and too early it would not mean going on.
        ASSERT_TRUE(remote.Hears(kHolds));
        ASSERT_TRUE(wire.WaitForLevel(0, kFirst));
        resume();
        ASSERT_TRUE(wire.WaitForLevel(0, kSecond));
        stop();
        ASSERT_TRUE(wire.WaitForLevel(0, 0));
        const std::vector<quint8> levels = wire.History(0);
        // Exactly three changes are allowed: 200, 90, 0. A moment of darkness at the marker would
        // give 200, 0, 90, 0 and fail.
        EXPECT_EQ(std::vector(levels.begin() + long(before), levels.end()), (std::vector<quint8>{kFirst, kSecond, 0}));
    };
    // Makes a function for later use. It keeps only the pointer to the name, which is enough for
    // the string literals passed here.
    const auto press = [&desk](const char *button) {
        return [&desk, button] { desk.Press(QString("CTransportBar/") + button); };
    };

    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    {
        // The inner block ends this connection before the desk is closed; the second run needs a
        // new one.
        CRemote remote(desk.Address());
        ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
        for (const auto &[scene, place] :
             {std::pair("CPageWnd/First", kFirstBlock), {"CPageWnd/Second", kSecondBlock}}) {
            desk.DragAndDrop(desk.Find(scene).center(), desk.Find("CTimeLineCtrl").topLeft() + place);
        }
        display.Key("Return");
        desk.PressAt("CTimeScaleCtrl", kMarker);
        desk.Press("CMarkerBar/Pause");
        desk.Press("CTransportBar/Open");
        ASSERT_TRUE(desk.EnterFile("^Open media", MakeMedia("evening.wav", Clicks(10))));
        ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
        playThrough(remote, press("Play"), press("Pause"), press("Stop"));
        EXPECT_TRUE(remote.Hears(kRuns));
    }
    ASSERT_NE(desk.WaitForWindow("Evening"), 0u);
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    ShowBuilder saved;
    ASSERT_TRUE(saved.show.LoadFromFile(desk.Home() + "/Evening.ol3").ok);
    const CTimeLineTrack &music = saved.show.Content().timeLineSet.timeLines.at(0).tracks.at(0);
    // The ten seconds from Clicks(10) are found again in the saved show as 10000 ms.
    EXPECT_EQ(music.blocks.at(0).stop, 10000);

    desk.StartDesk({"Evening.ol3"}, "Evening");
    CRemote remote(desk.Address());
    const auto pressP = [&display] { display.Key("p"); };
    const auto play = [&remote] { remote.Say(R"({"typ":23,"content":{"play":true}})"); };
    const auto stop = [&remote] { remote.Say(R"({"typ":23,"content":{"stop":true}})"); };
    // One key and one message each serve twice, first to start the time line and then to carry on
    // from the pause.
    playThrough(remote, pressP, pressP, stop);
    playThrough(remote, play, play, stop);
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TimeLineOfTheProgram, LightPlaysOnInAPauseUntilAButtonHaltsItAndBelongsToItsPlaceAfterAJump) {
    constexpr quint8 kSteps[] = {50, 100, 150, 200, 250}, kOther = 90;
    // The steps last a second each, so the marker at 2500 ms lies in the middle of the third one,
    // which has level 150.
    constexpr int kStepMs = 1000, kMarkerMs = 2500;
    // The first point lies on the second track, the other one far to the right of the blocks,
    // where no light is due.
    constexpr QPoint kOtherLine(20, 47), kNothingThere(500, 50);
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        options.toolWindows.back() = {300, 600, 1300, 400};
    });
    desk.WriteShow("Evening.ol3", [&](ShowBuilder &made) {
        CFixture &par = made.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &chase = made.AddScene("Chase");
        for (const quint8 level : kSteps) {
            made.AddStep(chase, 0, kStepMs, {{par, {level, 0, 0}}});
        }
        CFixture &other = made.AddFixture(GenericProfile::Rgb, 0, 10);
        made.AddStep(made.AddScene("Other"), 0, 1000, {{other, {kOther, 0, 0}}});
        CTimeLineData timeLine;
        timeLine.length = 60000;
        timeLine.playFrom = false;
        timeLine.tracks.resize(2);
        CTimeBlockData &block = timeLine.tracks.front().blocks.emplace_back();
        block.page = &made.Page();
        block.scene = &chase;
        block.start = 0;
        block.length = 10000;
        CTimeMarkerData &marker = timeLine.markers.emplace_back();
        marker.time = kMarkerMs;
        marker.pause = true;
        // The time line is copied here, so whatever belongs to it has to be filled in before.
        made.show.Content().timeLineSet.timeLines = {timeLine};
        CTriggerButtonData &button = made.Page().AddTriggerButton("Hold");
        button.mode = CTriggerButtonData::OnOff;
        button.pause = true;
    });
    CWire wire;

    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
    // The first drop is taken back at once and done again, so the block that plays was made after
    // an undo. The ctrl+z further down then removes this second one.
    for (const bool isUndone : {true, false}) {
        desk.DragAndDrop(desk.Find("CPageWnd/Other").center(), desk.Find("CTimeLineCtrl").topLeft() + kOtherLine);
        if (isUndone) {
            desk.Display().Key("ctrl+z");
        }
    }
    desk.Press("CTransportBar/Play");
    // The time line stops at 2500 ms, but the steps with 200 and 250 begin at 3000 and 4000 ms.
    // Their arrival shows that the light runs on in the pause.
    ASSERT_TRUE(wire.WaitForLevel(0, 250));
    EXPECT_EQ(wire.History(0), (std::vector<quint8>{0, 50, 100, 150, 200, 250}));
    EXPECT_EQ(wire.History(10).back(), kOther);

    desk.Display().Key("ctrl+z");
    EXPECT_TRUE(wire.WaitForLevel(10, 0)) << "the block that played it is gone";
    desk.PressAt("CTimeScaleCtrl", kNothingThere);
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    const size_t dark = wire.History(0).size();
    desk.Press("CMarkerBar/Previous");
    ASSERT_TRUE(wire.WaitForLevel(0, 200));
    // The marker at 2500 ms is half a second into the third step, so the first level after the
    // dark is 150 and not the 50 of the first step. The wait for 200 above makes sure that this
    // entry exists.
    EXPECT_EQ(wire.History(0).at(dark), 150) << "a jump begins no scene anew";
    EXPECT_EQ(wire.History(10), (std::vector<quint8>{0, kOther, 0}));

    desk.Press("CTransportBar/Pause");
    desk.Press("CPageWnd/Hold");
    // Gives the halt time to take effect before the changes are counted.
    QTest::qWait(kStepMs / 2);
    const size_t halted = wire.History(0).size();
    // One and a half steps: a chase still running would change the level at least once in this
    // time.
    QTest::qWait(kStepMs * 3 / 2);
    EXPECT_EQ(wire.History(0).size(), halted);
    desk.Press("CTransportBar/Pause");  // it goes on without the light
    desk.Press("CPageWnd/Hold");
    // Asks for two further changes, since a single one could come from letting go of the light
    // alone.
    EXPECT_TRUE(QTest::qWaitFor([&] { return wire.History(0).size() > halted + 1; }, 30000));
    desk.Press("CTransportBar/Stop");

    desk.Press("CPageWnd/Other");
    ASSERT_TRUE(wire.WaitForLevel(10, kOther));
    desk.PressAt("CTimeScaleCtrl", kNothingThere);
    desk.Display().Key("ctrl+y");
    EXPECT_TRUE(wire.WaitForLevel(10, 0)) << "the key is that of Release All, also behind a click into the time line";
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TimeLineOfTheProgram, ABlockFadesFromTheLightBeforeItWhereverPlayingBegins) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", [](ShowBuilder &made) {
        FillShow(made);
        CScene &second = *made.Page().scenes.At(1);
        second.fadeIn = 1000;
        CTimeLineData &timeLine = made.show.Content().timeLineSet.timeLines.front();
        timeLine.playFrom = true;
        // Playing begins right at the second block, so the first one isn't played before it and
        // its light has to be known all the same.
        timeLine.currentTime = kFadeStart;
        timeLine.tracks.resize(1);
        for (const auto &[scene, start] : {std::pair(made.Page().scenes.At(0), 0), std::pair(&second, kFadeStart)}) {
            CTimeBlockData &block = timeLine.tracks.front().blocks.emplace_back();
            block.page = &made.Page();
            block.scene = scene;
            block.start = start;
            block.length = kFadeStart;
        }
        CTriggerButtonData &button = made.Page().AddTriggerButton("Jump");
        button.go = true;
        // Lands 10 ms before the second block, which leaves the first scene hardly any time to
        // come on before the fade.
        button.goTime = kFadeStart - 10;
    });
    CWire wire;
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    CRemote remote(desk.Address());
    const std::pair<const char *, std::function<void()>> ways[] = {
        {"start", [&remote] { remote.Say(R"({"typ":23,"content":{"play":true}})"); }},
        {"jump", [&desk] { desk.Press("CPageWnd/Jump"); }},
    };
    for (const auto &[name, begin] : ways) {
        SCOPED_TRACE(name);
        const size_t before = wire.History(0).size();
        begin();
        // In the second round the channel already stands at 90, and the wait for kSecond would end
        // at once without a change seen first.
        ASSERT_TRUE(QTest::qWaitFor([&] { return wire.History(0).size() > before; }, 30000));
        ASSERT_TRUE(wire.WaitForLevel(0, kSecond));
        const std::vector<quint8> levels = wire.History(0);
        // The middle of 200 and 90 is 145. A fade that starts from the first scene begins above
        // it, one that starts from darkness begins far below.
        EXPECT_GT(levels.at(before), (kFirst + kSecond) / 2);
        // From there the level may only fall or stay; a rise would mean that the fade came up from
        // a darker light.
        EXPECT_TRUE(std::is_sorted(levels.begin() + long(before), levels.end(), std::greater<>()));
    }
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TimeLineOfTheProgram, GoesOnAfterACrashThoughPlayingIsLocked) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        options.toolWindows.back() = {300, 600, 1300, 400};
        options.LockFlag(16) = true;  // playing the time line
        options.SetLockPassword("sesame");
    });
    desk.WriteShow("Evening.ol3", [](ShowBuilder &made) {
        FillShow(made);
        CTimeLineData &timeLine = made.show.Content().timeLineSet.timeLines.front();
        // An hour, so that the block still covers the current place after the kill and the
        // restart.
        timeLine.length = 3600000;
        timeLine.tracks.resize(1);
        CTimeBlockData &block = timeLine.tracks.front().blocks.emplace_back();
        block.page = &made.Page();
        block.scene = made.Page().scenes.At(0);
        block.length = timeLine.length;
    });
    auto wire = std::make_unique<CWire>();
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    ASSERT_NE(desk.WaitForWindow("Timeline"), 0u);
    desk.Press("CTransportBar/Play");
    ASSERT_NE(desk.WaitForWindow("^Lock$"), 0u);
    desk.Display().Type("sesame");
    desk.Display().Key("Return");
    ASSERT_TRUE(wire->WaitForLevel(0, kFirst));

    const QString show = desk.Home() + "/Evening.ol3";
    const QDateTime written = QFileInfo(show).lastModified();
    ASSERT_NE(desk.WaitForWindow("Evening"), 0u);
    desk.Display().Key("ctrl+s");
    // The save is finished only when the file has a newer time; killing the desk earlier could
    // lose it.
    ASSERT_TRUE(QTest::qWaitFor([&] { return QFileInfo(show).lastModified() > written; }, 30000));
    // No orderly end takes place, so what the next start goes by must have been stored while the
    // desk was running.
    desk.Kill();
    // The old wire has to be gone before the new one is made; assigning directly would have both
    // alive for a moment. The new one also starts with an empty history, so the level below
    // belongs to the second run.
    wire.reset();
    wire = std::make_unique<CWire>();

    desk.StartDesk({"Evening.ol3"}, "Evening");
    // No password is typed this time: the lock holds back a new start of playing, not its
    // continuation.
    EXPECT_TRUE(wire->WaitForLevel(0, kFirst));
    EXPECT_EQ(desk.Close(), 0);
}
