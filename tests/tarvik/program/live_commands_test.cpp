#include <gtest/gtest.h>

#include <QTest>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"
#include "tests/tarvik/program/wire.h"

namespace {

constexpr int kDimmer = 0, kRed = 2, kBlue = 4;

// With the panes one above the other.
constexpr QPoint kScene{60, 530}, kRedCell{275, 689}, kDimmerBottom{627, 1025}, kDimmerMark{627, 1050};
constexpr QPoint kBlackOut{728, 729}, kFirstCustom{878, 641}, kToNextRow{100, 0};
constexpr QPoint kPlus{25, 25}, kRemove{11, 43}, kPicture{50, 76}, kMark{50, 409};  // in a row

void FillShow(ShowBuilder &desk) {
    CScene &scene = desk.AddScene("Blue");
    desk.AddStep(scene, 0, 1000, {{desk.AddFixture(GenericProfile::Rgbw, 0, 0), {200, 0, 1, 1, 255, 1}}});
}

}  // namespace

TEST(LiveCommandsOfTheProgram, ActOnWhatPlaysAndCustomChannelsKeepTheirOwn) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = desk.Address();
        options.windowParams.sideBySide = false;
        options.windowParams.currentTab = 2;
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 0));
    desk.Display().Click(kScene);
    ASSERT_TRUE(wire.WaitForLevel(kBlue, 255)) << desk.Output().toStdString();

    desk.Display().Click(kRedCell);
    EXPECT_TRUE(wire.WaitForLevel(kRed, 255) && wire.WaitForLevel(kBlue, 0));
    for (const auto &[point, level] :
         {std::pair(kDimmerBottom, 0), {kDimmerMark, 200}, {kBlackOut, 0}, {kBlackOut, 200}}) {
        desk.Display().Click(point);
        ASSERT_TRUE(wire.WaitForLevel(kDimmer, quint8(level)));
    }
    // The mark only puts the dimmer back when the window knows that it was moved.
    CRemote remote(desk.Address());
    remote.Say(R"({"typ":11,"content":{"dim":0}})");
    ASSERT_TRUE(wire.WaitForLevel(kDimmer, 0));
    desk.Display().Click(kDimmerMark);
    EXPECT_TRUE(wire.WaitForLevel(kDimmer, 200));
    remote.Say(R"({"typ":10,"content":{"color":{"r":0,"g":0,"b":9,"w":77},"s":true}})");
    EXPECT_TRUE(wire.WaitForLevel(kBlue + 1, 77));

    for (const int row : {0, 1}) {
        desk.Display().Click(kFirstCustom + row * kToNextRow + kPlus);
        desk.ClickIn("^Channel$", {100, 236});
        desk.Display().Type(QString::number(101 + row));
        desk.CloseDialog("^Channel$", "Return");
    }
    desk.Display().Click(kFirstCustom + kRemove);
    desk.CloseDialog("^Warning$", "alt+y");
    desk.Display().Click(kFirstCustom + kPicture);
    EXPECT_TRUE(wire.WaitForLevel(101, 255));
    EXPECT_EQ(wire.History(100), std::vector<quint8>{0});

    desk.Display().Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    desk.StartDesk({"Evening.ol3"});
    // The show keeps its live levels, so the row's mark releases one. Until the window is up and takes the click.
    ASSERT_TRUE(QTest::qWaitFor(
        [&] {
            desk.Display().Click(kFirstCustom + kMark);
            return wire.WaitForLevel(101, 0, 5000);
        },
        40000));
    desk.Display().Click(kFirstCustom + kPicture);
    EXPECT_TRUE(wire.WaitForLevel(101, 255));
    EXPECT_EQ(wire.History(100), std::vector<quint8>{0});
    EXPECT_EQ(desk.Close(), 0);
}
