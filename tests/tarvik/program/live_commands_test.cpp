/*
 * Drives the desk's live controls while a scene plays and reads the result from the DMX wire.
 * Window controls and a remote take turns on the same dimmer and colour, so each step relies on
 * the level that the one before it left. Custom channels come last: one of two is removed, and the
 * other has to work on its own, both at once and after the show is saved and opened again.
 */
#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr int kDimmer = 0, kRed = 2, kBlue = 4, kFineDimmer = 10;

constexpr QPoint kBottom{30, -5}, kPlus{25, 25};  // in their controls

void FillShow(ShowBuilder &desk) {
    CScene &scene = desk.AddScene("Blue");
    CFixture &fine = desk.AddFixture(desk.AddProfile16Bit({ChannelType::Dimmer}), 0, kFineDimmer);
    // The lamp's dimmer is 200 and not 255, so that a return to the scene's own level can be told
    // from one to full. The second fixture's two bytes together make 65535.
    desk.AddStep(scene, 0, 1000,
                 {{desk.AddFixture(GenericProfile::Rgbw, 0, 0), {200, 0, 1, 1, 255, 1}}, {fine, {255, 255}}});
}

}  // namespace

TEST(LiveCommandsOfTheProgram, ActOnWhatPlaysAndCustomChannelsKeepTheirOwn) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.Configure([](COptionsStore &options) {
        options.windowParams.sideBySide = false;
        options.windowParams.currentTab = 2;
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 0));
    desk.Press("CPageWnd/Blue");
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 255) && wire.WaitForLevel(kFineDimmer + 1, 255))
        << desk.Output().toStdString();

    desk.Press("CColorWnd/#ff0000");
    EXPECT_TRUE(wire.WaitForLevel(kRed, 255) && wire.WaitForLevel(kBlue, 0));
    desk.PressAt("dimmer/CVWideSlider", kBottom);
    // Channels 10 and 11 are the two bytes of one 16-bit dimmer, and both must reach 0, or the
    // lamp would still glow.
    for (const int channel : {kDimmer, kFineDimmer, kFineDimmer + 1}) {
        ASSERT_TRUE(wire.WaitForLevel(channel, 0)) << channel;
    }
    // The first element spells out its pair type, from which the braced ones take theirs. The
    // levels run 0, 200, 0, 200.
    for (const auto &[control, level] : {std::pair("dimmer/COnOffCtrl", 200), {"Blackout", 0}, {"Blackout", 200}}) {
        desk.Press(control);
        ASSERT_TRUE(wire.WaitForLevel(kDimmer, quint8(level)));
    }
    // The mark only puts the dimmer back when the window knows that it was moved.
    CRemote remote(desk.Address());
    remote.Say(R"({"typ":11,"content":{"dim":0}})");
    ASSERT_TRUE(wire.WaitForLevel(kDimmer, 0));
    desk.Press("dimmer/COnOffCtrl");
    EXPECT_TRUE(wire.WaitForLevel(kDimmer, 200));
    remote.Say(R"({"typ":10,"content":{"color":{"r":0,"g":0,"b":9,"w":77},"s":true}})");
    // White follows blue, on channel 5. The scene holds it at 1, so 77 can only come from the
    // remote.
    EXPECT_TRUE(wire.WaitForLevel(kBlue + 1, 77));

    for (const int row : {0, 1}) {
        desk.PressAt("CAddChannelWnd", kPlus);
        // The dialog counts channels from 1 and the wire from 0: rows 101 and 102 are channels 100
        // and 101 below.
        desk.Enter("CAddChannelDlg/QGroupBox/QLineEdit", QString::number(101 + row));
        desk.Press("CAddChannelDlg/Ok");
    }
    desk.Press("CCustomChannelWnd/Remove");
    desk.CloseDialog("^Warning$", "alt+y");
    desk.Press("CCustomChannelWnd/QPushButton");
    EXPECT_TRUE(wire.WaitForLevel(101, 255));
    // A history of a single 0 means that the removed row's channel never moved, not even for a
    // moment.
    EXPECT_EQ(wire.History(100), std::vector<quint8>{0});

    desk.Display().Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    desk.StartDesk({"Evening.ol3"});
    desk.Press("CCustomChannelWnd/CPresetModeCtrl");  // the show keeps its live levels, and the row's mark releases one
    ASSERT_TRUE(wire.WaitForLevel(101, 0));
    desk.Press("CCustomChannelWnd/QPushButton");
    EXPECT_TRUE(wire.WaitForLevel(101, 255));
    EXPECT_EQ(wire.History(100), std::vector<quint8>{0});
    EXPECT_EQ(desk.Close(), 0);
}
