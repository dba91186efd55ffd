/*
 * Builds scenes in the editor of the running desk and checks them three ways: live on the wire,
 * when played from their buttons, and in the saved file. The first test makes a scene of two steps
 * and one of a single step and fades from one to the other. The second records levels that arrive
 * over Art-Net, restarts the desk and expects the same levels in the same order. The helpers are
 * shared and rely on one RGB fixture at address 0.
 */
#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

// The values are also the channel numbers, as the only fixture starts at 0.
enum Channel { kRed, kGreen, kBlue };

void Start(CDeskProgram &desk, const std::function<void(COptionsStore &)> &configure) {
    desk.Configure([&](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        // Comes after the common options, so a test can add to them or override them.
        configure(options);
    });
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) { show.AddFixture(GenericProfile::Rgb, 0, 0); });
    desk.StartDesk({"Evening.ol3"}, "Evening");
}

/// A new scene in its editor.
void AddAndEdit(CDeskProgram &desk) {
    desk.Display().Tool({"keydown", "ctrl"});
    desk.Press("tools/Add");
    // Ctrl is let go before the next press, which would otherwise count as pressed with it.
    desk.Display().Tool({"keyup", "ctrl"});
    desk.Press("CAddSceneDlg/Ok");
}

/// In one of the two lists of scenes that fade.
void SetFourSeconds(CDeskProgram &desk, const QString &list, const QString &scene) {
    desk.Press(list + "/Scenes - " + scene);
    desk.Press(list + "/Fade time");
    // The tab moves on to the next field: 0 goes into the first and 4 into the second, which is
    // saved as 4000 milliseconds.
    desk.Enter("CTimePairDlg/Fade time :/QLineEdit", "0\t4");
    desk.Press("CTimePairDlg/Ok");
}

const CScene &LoadScene(ShowBuilder &saved, const CDeskProgram &desk, int index) {
    // An ASSERT cannot be used in a function that returns a value. The scene belongs to saved,
    // which has to outlive the reference.
    EXPECT_TRUE(saved.show.LoadFromFile(desk.Home() + "/Evening.ol3").ok);
    return *saved.Page().scenes.At(index);
}

}  // namespace

TEST(ScenesOfTheProgram, AnEditedSceneAlternatesAndCrossFadesIntoAnother) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    CWire wire;
    Start(desk, [](COptionsStore &) {});
    ASSERT_TRUE(wire.WaitForLevel(kRed, 0)) << desk.Output().toStdString();

    desk.Press("Select All");
    AddAndEdit(desk);
    desk.Press("fixed colors/#ff0000");
    ASSERT_TRUE(wire.WaitForLevel(kRed, 255));
    desk.Press("CSceneToolBar/Add");
    desk.Press("fixed colors/#0000ff");
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 255));
    // Removing the blue step darkens its channel, and Undo brings the step back; the two steps in
    // the saved file confirm it.
    desk.Press("CSceneToolBar/Remove");
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 0));
    desk.Press("CSceneToolBar/Undo");
    desk.Press("CEditSceneWnd/Ok");
    // Leaving the editor ends its preview, so the next scene starts from dark.
    ASSERT_TRUE(wire.WaitForLevel(kRed, 0));

    AddAndEdit(desk);
    desk.Press("fixed colors/#00ff00");
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 255));
    display.Key("Return");
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 0));

    desk.Press("CPageWnd/Scene 1");
    // Red and blue twice over shows that the scene loops and does not stop after its second step.
    for (const Channel lit : {kRed, kBlue, kRed, kBlue}) {
        ASSERT_TRUE(wire.WaitForLevel(lit, 255));
    }

    // Both scenes come into both lists; the first is checked to fade out, the second to fade in.
    for (const char *control : {"CVTabsWnd/Fade", "fading out/Import scenes from current tab",
                                "fading in/Import scenes from current tab", "fading out/CFadingSceneList[0,0]"}) {
        desk.Press(control);
    }
    SetFourSeconds(desk, "fading out", "Scene 1");
    SetFourSeconds(desk, "fading in", "Scene 2");
    // Green has been lit in the editor before, so just the entries from here on belong to the
    // fade.
    const size_t before = wire.History(kGreen).size();
    desk.Press("CFadingWnd/Play");
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 255));
    const std::vector<quint8> green = wire.History(kGreen);
    // More than ten new levels, none lower than the one before, mean a fade and not a jump.
    EXPECT_GT(green.size(), before + 10);
    EXPECT_TRUE(std::is_sorted(green.begin() + long(before), green.end()));
    // With green gone, a first scene that still played would show.
    desk.Press("CPageWnd/Scene 2");
    for (const Channel dark : {kGreen, kRed, kBlue}) {
        EXPECT_TRUE(wire.WaitForLevel(dark, 0));
    }

    desk.WaitForWindow("Evening");
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    ShowBuilder saved;
    // LoadScene fills saved, so it has to stand before the second scene is read from it.
    const CScene &first = LoadScene(saved, desk, 0), &second = *saved.Page().scenes.At(1);
    ASSERT_EQ(first.steps.Count(), 2);
    EXPECT_EQ(first.loopLength, 2000);
    EXPECT_EQ(std::pair(first.customFadeOut, second.customFadeIn), std::pair(4000, 4000));
    EXPECT_TRUE(first.checkedOut && second.checkedIn);
}

TEST(ScenesOfTheProgram, RecordedInputIsReplayedAfterReopening) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    std::optional<CWire> wire(std::in_place);
    Start(desk, [](COptionsStore &options) {
        options.artNetIn.enabled = true;
        // With the time taken as a hold and not as a fade, the replay has no levels in between and
        // can be compared exactly.
        options.dmxRecording.timeAsFade = false;
    });
    ASSERT_TRUE(wire->WaitForLevel(kRed, 0)) << desk.Output().toStdString();

    AddAndEdit(desk);
    desk.Press("CSceneToolBar/Record");
    desk.Press("CRecordDmxDlg/Record");
    // The last level is below the one before, so the replay has to follow a fall as well as a
    // rise.
    const std::vector<quint8> levels{50, 150, 100};
    for (const quint8 level : levels) {
        QTest::qWait(1000);  // how long the step before is to hold
        CWire::Send(desk.Address(), 0, kRed, level);
    }
    // The last level needs its time too before the recording ends.
    QTest::qWait(1000);
    desk.CloseDialog("^DMX Recording", "Return");
    desk.WaitForWindow("Evening");
    desk.Press("CEditSceneWnd/Ok");
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    // A fresh wire, as the old one has already seen levels during the recording.
    wire.emplace();
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire->WaitForLevel(kRed, 0));
    desk.Press("CPageWnd/Scene 1");
    // The dark start and three levels make four entries: 0, 50, 150, 100. The comparison below
    // skips the first.
    ASSERT_TRUE(QTest::qWaitFor([&] { return wire->History(kRed).size() > levels.size(); }, 30000));
    const std::vector<quint8> history = wire->History(kRed);
    EXPECT_EQ(std::vector(history.begin() + 1, history.begin() + 4), levels);
    desk.Kill();
}
