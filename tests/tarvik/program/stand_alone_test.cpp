/*
 * Takes the desk through its stand alone mode and checks what arrives in a simulated interface, in
 * the file for an SD card and in the show that is loaded back. The fixture holds the desk and a
 * rack of interfaces: a test writes its show, adds an interface, opens the window, starts a write
 * and then looks into the interface's memory. The show has to be there as Club.ol3 before the
 * window is opened. Message boxes are answered before the next step, and waits poll the memory
 * because writing goes on in another process.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QTest>

#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"
#include "tests/standin/show_image.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

// First argument of Block. In the calls below scenes count from 1 and steps from 0, so
// Block(kStep, 1, 2, 1) is the second step of the second scene.
enum Block { kSceneHead = 0x50, kTrigger = 0x60, kStep = 0x70 };

struct StandAloneProgram : testing::Test {
    // Polls for up to a minute while Qt events are still handled, and returns as soon as the
    // condition holds.
    static bool Soon(const std::function<bool()> &isSo) { return QTest::qWaitFor(isSo, 60000); }
    bool IsShown(const QString &title) { return desk.Display().IsShown(title); }
    /// With the first steps of a new user, since his settings don't exist or have the wizard on.
    void OpenStandAloneWindow() {
        desk.Start({"Club.ol3"});
        ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u);
        desk.Press("LAN / WLAN");
        // The wizard's title begins with "Tarvik" too, so only the " - " before the show's name
        // tells that the desk itself is there.
        ASSERT_TRUE(Until([this] { return IsShown("^Tarvik - "); }, [this] { desk.Display().Key("Return"); }, 2000));
        desk.Press("Tarvik/Stand alone mode");
    }
    // Hands the card back through its argument, because the fatal assertions need a void function.
    // They leave this function alone, hence the ASSERT_NO_FATAL_FAILURE around the calls.
    void WriteCard(ShowImage &image) {
        const QString path = desk.Home() + "/sdcardshowv2.sdq";
        // A card left by an earlier call would end the wait for the file before the new one is
        // written.
        QFile::remove(path);
        desk.Press("CSaWriteBar/Save in Memory");
        desk.Press("CWriteMemoryDlg/Save on external SD Card");
        desk.Press("CWriteMemoryDlg/Ok");
        ASSERT_NE(desk.WaitForWindow("^Select a SD Card drive"), 0u);
        desk.Display().Type(desk.Home());
        ASSERT_TRUE(Until([this] { return !IsShown("^Select a SD"); }, [this] { desk.Display().Key("Return"); }, 2000));
        ASSERT_TRUE(Soon([&] { return QFile::exists(path); }));
        // The file can exist before it is complete, so it is read only after this box was
        // answered.
        desk.Press("QMessageBox/OK");
        image = ShowImage::ReadFile(path);
        ASSERT_EQ(image.fault, "");
    }
    template <class Look>
    auto Interface(Look look) {
        return rack.With(0, look);
    }
    // Gives a copy of the memory as it is at this moment; a wait has to call it anew inside its
    // condition.
    CShowMemory Memory() {
        return Interface([](const CWiredInterface &it) { return it.memory; });
    }

    CDeskProgram desk;
    CInterfaceRack rack{"10.0.0.255"};
};

}  // namespace

TEST_F(StandAloneProgram, TwoScenesGoIntoAnInterfaceAndOntoACard) {
    ASSERT_TRUE(QFile::remove(desk.Folder() + "/Tarvik.ini"));
    desk.WriteShow("Club.ol3", [](ShowBuilder &show) {
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &red = show.AddScene("Red"), &chase = show.AddScene("Chase");
        show.AddStep(red, 0, 1000, {{par, {200, 0, 0}}});
        show.AddStep(chase, 0, 400, {{par, {1, 2, 3}}});
        show.AddStep(chase, 80, 400, {{par, {4, 5, 6}}});
        red.triggers[CScene::StartTrigger].SetShortCut("F5");
    });
    rack.Add(TestNetwork::kTestAddress);
    ASSERT_NO_FATAL_FAILURE(OpenStandAloneWindow());

    desk.Press("Stand alone mode/Down");
    // Puts the second scene on button 1, which the card shows later as buttons[0][1] == 2.
    desk.DragAndDrop(desk.Find("Stand alone mode/Chase").center(), desk.Find("CSaButtons/1").center());
    desk.Press("CSaWriteBar/Save in Memory");
    desk.Press("CWriteMemoryDlg/Ok");
    // This is the last step of the show, so the scene heads and triggers are looked at only once
    // the write has come that far.
    ASSERT_TRUE(Soon([this] { return !Memory().Block(kStep, 1, 2, 1).isEmpty(); }));
    desk.Press("QMessageBox/OK");
    EXPECT_TRUE(Memory().Block(kSceneHead, 0, 1).contains("Red") && Memory().Block(kSceneHead, 0, 2).contains("Chase"));
    // Times are stored in units of 40 ms, high byte first: 80 ms becomes 0002 and 400 ms becomes
    // 000a. The levels 4, 5 and 6 and a zero follow.
    EXPECT_EQ(Memory().Block(kStep, 1, 2, 1).left(8).toHex(), "0002000a04050600");
    EXPECT_EQ(Memory().Block(kTrigger, 0, 2).left(2).toHex(), "0001");

    desk.WaitForWindow("^Stand alone mode");
    desk.Display().Key("F5");
    ASSERT_TRUE(Soon([this] { return Interface([](auto &it) { return it.outputs[0].startsWith(char(200)); }); }))
        << desk.SavedPicture();

    for (const char *control : {"Start schedule :", "Repeat every year", "daily start/QLineEdit"}) {
        desk.Press(control);
    }
    // The last press left the focus in the start time, so its text is selected and replaced. The
    // tab moves from the hours to the minutes, which makes 20:00.
    desk.Display().Key("ctrl+a");
    desk.Display().Type("20\t0");
    desk.Press("CSaDeviceTabs/Clock");
    desk.Press("Set current Date and Time");
    EXPECT_TRUE(Soon([this] { return Memory().Clock(CInterfaceRack::NowUs() / 1000).date() == QDate::currentDate(); }));

    ShowImage image;
    ASSERT_NO_FATAL_FAILURE(WriteCard(image));
    // Reduces a card to the values that the test has set, so that the card written after the
    // restart can be held against the same tuple.
    const auto summary = [](const ShowImage &it) {
        const ShowImage::Scene &chase = it.scenes.at(1);
        return std::tuple(it.scenes.at(0).name, chase.name, chase.startTime, chase.weekDays, it.buttons[0][1],
                          chase.steps.at(1).levels.at(0).left(4).toHex());
    };
    const auto expected = std::tuple("Red", "Chase", QTime(20, 0), 0x7F, 2, "04050600");
    EXPECT_EQ(summary(image), expected);
    EXPECT_EQ(Interface([](auto &it) { return it.complaints.join(", "); }), "");

    ShowBuilder reopened;
    const QStringList backups = QDir(desk.Home()).entryList({"Club_backup_*.ol3"});
    // Without a backup value(0) is empty, the path names the folder itself and loading fails here,
    // before the scene is looked at.
    ASSERT_TRUE(reopened.show.LoadFromFile(desk.Home() + '/' + backups.value(0)).ok);
    const CScene &saved = *reopened.Page().scenes.At(1);
    EXPECT_TRUE(saved.memory && saved.timeTrigger.button == 0 && saved.timeTrigger.startTime == QTime(20, 0));
    EXPECT_TRUE(IsShown("^Tarvik - Club.ol3"));

    desk.WaitForWindow("^Stand alone mode");
    desk.Display().Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    // Nothing is assigned or scheduled in this second run: the card can match only if the button
    // and the start time came back with the saved show.
    ASSERT_NO_FATAL_FAILURE(OpenStandAloneWindow());
    ASSERT_NO_FATAL_FAILURE(WriteCard(image));
    EXPECT_EQ(summary(image), expected);
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(StandAloneProgram, AShowThatWasPulledOutIsNamedAndWrittenAgainAndTheDeskEndsAfterTheWrite) {
    // Enough steps to keep a write going while the cable is pulled or the desk is told to end.
    constexpr int kSteps = 200;
    ASSERT_TRUE(QFile::remove(desk.Folder() + "/Tarvik.ini"));
    desk.WriteShow("Club.ol3", [](ShowBuilder &show) {
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &day = show.AddScene("Day"), &chase = show.AddScene("Chase");
        show.AddStep(day, 0, 1000, {{par, {200, 100, 50}}});
        for (int i = 0; i < kSteps; ++i) {
            show.AddStep(chase, 0, 50, {{par, {quint8(i), 1, 2}}});
        }
        day.dimmer = 20;
        day.triggers[CScene::StartTrigger].SetShortCut("F5");
        // The start lies at eight tomorrow, so the schedule doesn't light the scene during the
        // test and F5 is what does.
        day.timeTrigger.hasStart = true;
        day.timeTrigger.startDate = QDate::currentDate().addDays(1);
        day.timeTrigger.startTime = QTime(8, 0);
        // Marks both scenes for the memory in the show itself, so nothing has to be dragged in the
        // window.
        day.memory = chase.memory = true;
    });
    rack.Add(TestNetwork::kTestAddress);
    ASSERT_NO_FATAL_FAILURE(OpenStandAloneWindow());
    CableFaults slow, pulled;
    slow.delayMs = 5;
    pulled.isDead = true;
    // Starts a write over a slowed cable and returns true once the given step is stored, which for
    // a low step is in the middle of the write.
    const auto write = [&](int reachedStep) {
        // Steps of an earlier write would satisfy the wait at once, so the count of erasures has
        // to rise as well.
        const int erasures = Memory().erasures;
        rack.SetFaults(0, slow);
        desk.Press("CSaWriteBar/Save in Memory");
        desk.WaitForWindow("^Save in Memory");
        desk.Display().Key("Return");
        return Soon(
            [&] { return Memory().erasures > erasures && !Memory().Block(kStep, 1, 2, reachedStep).isEmpty(); });
    };
    ASSERT_TRUE(write(20)) << desk.SavedPicture();
    rack.SetFaults(0, pulled);
    EXPECT_FALSE(desk.Find("CSaProgressDlg/Device #1 : !! Error while writing memory !!").isNull());
    desk.Press("CSaProgressDlg/Ok");
    rack.SetFaults(0, {});
    EXPECT_FALSE(desk.Find("Device #1 : OLSA E PRO").isNull());

    // Waits for step 199, the last one, so this write gets through where the first was cut off.
    ASSERT_TRUE(write(kSteps - 1)) << desk.SavedPicture();
    EXPECT_FALSE(desk.Find("QMessageBox/The show has been written to:").isNull());
    desk.Press("QMessageBox/OK");
    desk.WaitForWindow("^Stand alone mode");
    desk.Display().Key("F5");
    // The three bytes behind the two times are the levels. The scene asks for 200 at a dimmer of
    // 20, so a first byte below 200 shows that the dimmer was worked in before writing.
    const QByteArray held = Memory().Block(kStep, 1, 1, 0).mid(4, 3);
    EXPECT_LT(quint8(held[0]), 200);
    EXPECT_TRUE(Soon([&] { return Interface([&](auto &it) { return it.outputs[0].startsWith(held); }); }));

    // Returns while later steps are still to come, so Terminate meets a running write.
    ASSERT_TRUE(write(20));
    EXPECT_EQ(desk.Terminate(), 0);
    EXPECT_FALSE(Memory().Block(kStep, 1, 2, kSteps - 1).isEmpty()) << "the write comes first";
}
