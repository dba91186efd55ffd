/*
 * Works the desk by mouse and keyboard and checks on the wire what reaches the stage. The first
 * test sets a look with presets, stores it as a scene, saves the show and plays the scene again,
 * also after a restart. The second types levels into a number box and looks at the whole history
 * of the channel. Options and shows are written before the desk starts.
 */
#include <gtest/gtest.h>

#include <QTest>
#include <array>

#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr QRect kPars(34, 39, 115, 90);  // on the plan
// Presets are a column of pictures, the first at the bottom.
constexpr QPoint kSecondPreset(16, -48), kThirdPreset(16, -80);

// Channels of the head. Pan and tilt have two each.
constexpr int kPan = 12, kTilt = 14, kShutter = 18, kGobo = 20;
using Position = std::array<quint8, 4>;

/// The head looks where it was sent by hand.
void ExpectTheLook(const CWire &wire, const Position &position) {
    for (int channel = 0; channel < kPan; ++channel) {
        // Four RGB fixtures take the channels 0 to 11, so red is at 0, 3, 6 and 9, and the head
        // begins at 12.
        EXPECT_TRUE(wire.WaitForLevel(channel, channel % 3 == 0 ? 255 : 0)) << channel;
    }
    for (size_t i = 0; i < position.size(); ++i) {
        EXPECT_TRUE(wire.WaitForLevel(kPan + int(i), position[i])) << i;
    }
    EXPECT_TRUE(wire.WaitForLevel(kShutter, 14) && wire.WaitForLevel(kGobo, 39));
}

}  // namespace

TEST(LightByHand, ALookThatIsSetWithThePresetsBecomesASceneAndComesBack) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        // Fixed splitter sizes keep the views where the pixel offsets above expect them.
        options.windowParams.sideBySide = false;
        options.windowParams.outerSplitterSizes = {373, 618};
        options.windowParams.innerSplitterSizes = {218, 396};
    });
    // The optional allows the wire to be replaced for the second run of the desk.
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk();

    desk.Patch("RGB", 4);
    desk.Patch("Moving Head 16 bit", 1);
    desk.Press("CAddFixturesDlg/Ok");
    desk.Press("CAddEffectsDlg/Cancel");

    const QPoint plan = desk.Find("CFixturesView").topLeft();
    display.Drag(plan + kPars.topLeft(), plan + kPars.bottomRight());
    desk.Press("fixed colors/#ff0000");
    // Channel 9 is the red of the fourth fixture, so the drag has reached the last one, too.
    ASSERT_TRUE(wire->WaitForLevel(9, 255));
    desk.Press("CFixturesView/5");  // the head's number
    desk.PressAt("Shutter/CChannelPresetList", kSecondPreset);
    desk.PressAt("Gobo wheel/CChannelPresetList", kThirdPreset);
    const QRect field = desk.Find("CPanTiltGridCtrl");
    display.Drag(field.center(), field.center() + QPoint(field.width(), -field.height()) / 4);
    // The position has to be on its way before it's stored, and 0 is where tilt starts.
    ASSERT_TRUE(QTest::qWaitFor([&] { return wire->History(kTilt).back() != 0; }, 20000));

    desk.Press("DMX Levels");
    EXPECT_FALSE(desk.Find("CDMXLevelsWnd/255 1").isNull()) << "the first channel is full";
    desk.CloseDialog("^DMX Levels", "Escape");

    for (const char *control : {"tools/Add", "CAddSceneDlg/Ok"}) {
        desk.Press(control);
    }
    Position position;
    for (size_t i = 0; i < position.size(); ++i) {
        // Where exactly the drag sends the head isn't known beforehand, so the position is read
        // from the wire and serves as the measure from here on.
        position[i] = wire->History(kPan + int(i)).back();
    }
    ExpectTheLook(*wire, position);
    desk.Press("tools/Release Live actions");
    // The look must be gone first, or the scene couldn't show that it brings it back.
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    EXPECT_TRUE(wire->WaitForLevel(kGobo, 0));

    desk.WaitForWindow("^Tarvik - ");
    display.Key("ctrl+s");
    ASSERT_TRUE(desk.EnterFile("^Save as", desk.Home() + "/Look.ol3"));
    ASSERT_NE(desk.WaitForWindow("^Tarvik - Look"), 0u);
    desk.Press("CPageWnd/Scene 1");
    ExpectTheLook(*wire, position);
    EXPECT_EQ(desk.Close(), 0);

    // The old wire is destroyed before the new one is made, so the second run is judged by a new
    // object.
    wire.emplace();
    desk.StartDesk({}, "^Tarvik - Look");
    // After the restart the stage is dark until the scene is pressed.
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    desk.Press("CPageWnd/Scene 1");
    ExpectTheLook(*wire, position);
    desk.Kill();
}

TEST(LightByHand, WhatIsTypedReachesTheStageOnceItIsWhole) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.JoinNetwork();
    desk.WriteShow("Cue.ol3", [](ShowBuilder &made) {
        CFixture &dimmer = made.AddFixture(GenericProfile::Dimmer, 0, 0);
        made.AddStep(made.AddScene("Cue"), 0, 1000, {{dimmer, {90}}});
    });
    CWire wire;
    desk.StartDesk({"Cue.ol3"}, "Cue");
    desk.Press("CPageWnd/Cue");
    ASSERT_TRUE(wire.WaitForLevel(0, 90));
    desk.Press("CFixturesView/1");
    const auto type = [&](const char *level) {
        desk.Press("Dimmer/coarse/CLiveNumberBox");
        display.Key("ctrl+a");
        display.Type(level);
        // The pause gives a half-typed number time to reach the wire, where the history would show
        // it.
        QTest::qWait(500);
    };
    type("100");
    display.Key("Return");
    ASSERT_TRUE(wire.WaitForLevel(0, 100));
    type("120");
    // A shortcut has to hand over the typed number just as Return does, and so does the press on a
    // button below.
    display.Key("ctrl+s");
    ASSERT_TRUE(wire.WaitForLevel(0, 120));
    type("150");
    desk.Press("tools/Add");  // takes no keyboard
    ASSERT_TRUE(wire.WaitForLevel(0, 150));
    // Levels such as 1, 10, 12 or 15 would stand here if single digits were sent.
    EXPECT_EQ(wire.History(0), (std::vector<quint8>{0, 90, 100, 120, 150}));
    desk.Kill();
}
