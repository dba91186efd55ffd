#include <gtest/gtest.h>

#include <QTest>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

enum Channel { kRed, kGreen, kBlue };

// In the maximised desk.
constexpr QPoint kSelectAll{40, 287}, kAddScene{152, 60}, kFadingTab{1303, 220};
constexpr QPoint kRedSwatch{1345, 1063}, kBlueSwatch{1396, 1063}, kGreenSwatch{1446, 1063};
constexpr QPoint kAddStep{737, 135}, kRemoveStep{737, 159}, kUndo{810, 135}, kRecord{834, 159}, kOk{1213, 1064};
constexpr QPoint kImportOut{1418, 97}, kTimeOut{1394, 97}, kFirstOut{1500, 141};
constexpr QPoint kImportIn{1418, 765}, kTimeIn{1394, 765}, kFirstIn{1500, 809}, kPlayFade{1350, 500};
// In their dialogs.
constexpr QPoint kOneSecondMore{191, 53}, kStartRecording{70, 28};

void Start(CDeskProgram &desk, const std::function<void(COptionsStore &)> &configure) {
    desk.Configure([&](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        configure(options);
    });
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) { show.AddFixture(GenericProfile::Rgb, 0, 0); });
    desk.StartDesk({"Evening.ol3"}, "Evening");
}

/// A new scene in its editor. Ctrl is held until the dialog shows that the desk has seen it.
void AddAndEdit(CDeskProgram &desk) {
    desk.Display().Tool({"keydown", "ctrl"});
    desk.Display().Click(kAddScene);
    desk.WaitForWindow("^Add a new scene");
    desk.Display().Tool({"keyup", "ctrl"});
    desk.CloseDialog("^Add a new scene", "Return");
    desk.WaitForWindow("Evening");
}

void SetFourSeconds(CDeskProgram &desk, const QPoint &row, const QPoint &timeButton) {
    desk.Display().Click(row);
    desk.Display().Click(timeButton);
    for (int i = 0; i < 4; ++i) {
        desk.ClickIn("^Fade time", kOneSecondMore);
    }
    desk.CloseDialog("^Fade time", "Return");
}

const CScene &LoadScene(ShowBuilder &saved, const CDeskProgram &desk, int index) {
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

    display.Click(kSelectAll);
    AddAndEdit(desk);
    display.Click(kRedSwatch);
    ASSERT_TRUE(wire.WaitForLevel(kRed, 255));
    display.Click(kAddStep);
    display.Click(kBlueSwatch);
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 255));
    display.Click(kRemoveStep);
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 0));
    display.Click(kUndo);
    display.Click(kOk);
    ASSERT_TRUE(wire.WaitForLevel(kRed, 0));

    AddAndEdit(desk);
    display.Click(kGreenSwatch);
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 255));
    display.Key("Return");
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 0));

    display.Click(CDeskProgram::kFirstButton);
    for (const Channel lit : {kRed, kBlue, kRed, kBlue}) {
        ASSERT_TRUE(wire.WaitForLevel(lit, 255));
    }

    // Both scenes come into both lists; the first is checked to fade out, the second to fade in.
    const QPoint nextRow(0, 20), toCheckBox(-160, 0);
    for (const QPoint &point : {kFadingTab, kImportOut, kImportIn, kFirstOut + toCheckBox}) {
        display.Click(point);
    }
    SetFourSeconds(desk, kFirstOut, kTimeOut);
    SetFourSeconds(desk, kFirstIn + nextRow, kTimeIn);
    const size_t before = wire.History(kGreen).size();
    display.Click(kPlayFade);
    ASSERT_TRUE(wire.WaitForLevel(kGreen, 255));
    const std::vector<quint8> green = wire.History(kGreen);
    EXPECT_GT(green.size(), before + 10);
    EXPECT_TRUE(std::is_sorted(green.begin() + long(before), green.end()));
    // With green gone, a first scene that still played would show.
    display.Click(CDeskProgram::kFirstButton + QPoint(140, 0));
    for (const Channel dark : {kGreen, kRed, kBlue}) {
        EXPECT_TRUE(wire.WaitForLevel(dark, 0));
    }

    desk.WaitForWindow("Evening");
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    ShowBuilder saved;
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
        options.dmxRecording.timeAsFade = false;
    });
    ASSERT_TRUE(wire->WaitForLevel(kRed, 0)) << desk.Output().toStdString();

    AddAndEdit(desk);
    display.Click(kRecord);
    desk.ClickIn("^DMX Recording", kStartRecording);
    const std::vector<quint8> levels{50, 150, 100};
    for (const quint8 level : levels) {
        QTest::qWait(1000);  // how long the step before is to hold
        CWire::Send(desk.Address(), 0, kRed, level);
    }
    QTest::qWait(1000);
    desk.CloseDialog("^DMX Recording", "Return");
    desk.WaitForWindow("Evening");
    display.Click(kOk);
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    wire.emplace();
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire->WaitForLevel(kRed, 0));
    display.Click(CDeskProgram::kFirstButton);
    ASSERT_TRUE(QTest::qWaitFor([&] { return wire->History(kRed).size() > levels.size(); }, 30000));
    const std::vector<quint8> history = wire->History(kRed);
    EXPECT_EQ(std::vector(history.begin() + 1, history.begin() + 4), levels);
    desk.Kill();
}
