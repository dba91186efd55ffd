/*
 * Checks that dialogs, extra windows and locks leave a running show playable. The fixture writes a
 * show with an open scene on a key and a guarded one behind a password, each on its own channel,
 * so the wire tells which of them has started. Start is separate from the constructor, because the
 * desk reads its options and its show when it starts, and a test may change both before that.
 */
#include <gtest/gtest.h>

#include <QFileInfo>
#include <QTest>

#include "common/base/password.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

// What must not get in the way of a show that runs.

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;
constexpr int kOpenChannel = 0, kGuardedChannel = 3;
constexpr int kLivePanelLock = 2;  // as the settings count them

/// A scene on the key Q, and another one behind a button with a password.
void FillShow(ShowBuilder &desk) {
    CScene &open = desk.AddScene("Open"), &guarded = desk.AddScene("Guarded");
    desk.AddStep(open, 0, 1000, {{desk.AddFixture(GenericProfile::Rgb, 0, kOpenChannel), {kRed, 0, 0}}});
    desk.AddStep(guarded, 0, 1000, {{desk.AddFixture(GenericProfile::Rgb, 0, kGuardedChannel), {kRed, 0, 0}}});
    open.triggers[CScene::StartTrigger].SetShortCut("Q");
    CPage &page = *desk.show.Content().currentPage;
    CTriggerButtonData &button = page.AddTriggerButton("Pyro");
    // The show keeps the result of ProtectPassword; the tests type the password itself.
    button.password = ProtectPassword("fire");
    // The 1 is the index of "Guarded", the second scene added.
    button.scenes.push_back({0, 1, &page, &guarded, true});
}

struct RunningShow : testing::Test {
    RunningShow() {
        desk.JoinNetwork();
        desk.WriteShow("Evening.ol3", FillShow);
    }
    void Start() {
        desk.StartDesk({"Evening.ol3"});
        ASSERT_TRUE(wire.WaitForLevel(kOpenChannel, 0)) << desk.Output().toStdString();
    }

    CDeskProgram desk;
    CWire wire;
};

}  // namespace

TEST_F(RunningShow, RemotesAreHeardWhileAPasswordIsAskedAndEscapeKeepsTheShow) {
    Start();
    EXPECT_FALSE(desk.Output().contains(QRegularExpression("MIDI|seq|jack", QRegularExpression::CaseInsensitiveOption)))
        << desk.Output().toStdString();
    CRemote remote(desk.Address());
    // This message and the next differ only in their typ: 9 asks for the password of the button, 8
    // plays the open scene.
    remote.Say(R"({"typ":9,"content":{"id":1,"a":0,"s":true}})");
    ASSERT_NE(desk.WaitForWindow("^Lock$"), 0u);
    // Sent while the password dialog is still open, which must not hold up the remote.
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    EXPECT_TRUE(wire.WaitForLevel(kOpenChannel, kRed));
    // Asking alone must not start the guarded scene.
    EXPECT_EQ(wire.History(kGuardedChannel), std::vector<quint8>{0});
    desk.Display().Type("fire");
    desk.CloseDialog("^Lock$", "Return");
    EXPECT_TRUE(wire.WaitForLevel(kGuardedChannel, kRed));

    desk.WaitForWindow("^Tarvik - ");
    desk.Display().Key("ctrl+n");
    desk.CloseDialog("^Warning$", "Escape");
    EXPECT_NE(desk.WaitForWindow("^Tarvik - .*Evening"), 0u);
    // Escape at the warning keeps the show loaded and also playing: the light is still on.
    EXPECT_EQ(wire.History(kGuardedChannel).back(), kRed);
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(RunningShow, TheTempoWindowComesBackInFrontAndKeysWorkFromItAndInTheLivePanel) {
    desk.Configure([](COptionsStore &options) {
        options.beat.enabled = options.beat.levelDisplay = options.windowParams.livePanel = true;
        options.beat.mode = CAppSettings::ManualBeats;
    });
    Start();
    // The window tool takes and returns ids as text, so the id is kept as a string for the
    // comparison below.
    const QString tempo = QString::number(desk.WaitForWindow("^BPM$"));
    // The key is pressed with the tempo window open and must still reach the scene on Q.
    desk.Display().Key("q");
    EXPECT_TRUE(wire.WaitForLevel(kOpenChannel, kRed));

    desk.WaitForWindow("^Tarvik - ");
    // The click lands 5 pixels inside the tempo window, which must then be the active one.
    desk.Display().Tool({"mousemove", "--window", tempo, "5", "5", "click", "1"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Display().Tool({"getactivewindow"}).trimmed() == tempo; }, 30000));
    desk.WaitForWindow("^Tarvik - ");
    const QString show = desk.Home() + "/Evening.ol3";
    const QDateTime written = QFileInfo(show).lastModified();
    desk.Display().Key("ctrl+s");
    // A later time of the file shows that Ctrl+S worked in the live panel.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFileInfo(show).lastModified() > written; }, 30000));
    desk.Kill();
}

TEST_F(RunningShow, AStatusIconOpensNoOptionsToVisitorsOfTheLockedPanel) {
    desk.Configure([](COptionsStore &options) {
        options.windowParams.livePanel = options.LockFlag(kLivePanelLock) = true;
        options.SetLockPassword("crew");
    });
    // Replaces the file that the constructor wrote, so it has to come before Start. The show
    // expects a node that does not answer, which gives the status icon something to report.
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        FillShow(show);
        show.show.Content().artNetNodes = QStringList{"10.0.0.250|0x00|Balcony|Balcony|0|0;0;0x00"};
    });
    Start();
    desk.Press("ArtNet");  // once the node is missed
    // Either title ends the wait, so options that did open are caught by the next check and not by
    // a timeout.
    EXPECT_NE(desk.WaitForWindow("^(Lock|Options)$"), 0u);
    EXPECT_FALSE(desk.IsFound("COptionsDlg"));
    desk.Kill();
}
