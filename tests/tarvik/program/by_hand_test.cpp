#include <gtest/gtest.h>

#include <QTest>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

// In the maximised desk, with its panes one above the other.
constexpr QPoint kAdd{14, 133}, kAddScene{152, 60}, kReleaseLive{322, 60};
constexpr QPoint kAbovePars{715, 160}, kBelowPars{830, 250}, kHead{751, 271};
constexpr QPoint kScene{70, 530};
constexpr QPoint kRed{65, 1062}, kShutterOpen{656, 1025}, kStarGobo{858, 993};
constexpr QPoint kInField{100, 1000}, kFurtherInField{250, 850};
// In dialogs.
constexpr QPoint kRgbProfile{60, 220}, kHeadProfile{90, 202}, kCount{190, 513}, kPatch{210, 550};
constexpr QPoint kWithLiveLevels{11, 43};
constexpr QPoint kFirstBar{12, 34};

// Channels of the head.
constexpr int kPan = 12, kTilt = 14, kShutter = 18, kGobo = 20;

void ExpectTheLook(const CWire &wire) {
    for (int channel = 0; channel < kPan; ++channel) {
        EXPECT_TRUE(wire.WaitForLevel(channel, channel % 3 == 0 ? 255 : 0)) << channel;
    }
    for (const auto &[channel, level] :
         {std::pair{kPan, 89}, {kPan + 1, 255}, {kTilt, 90}, {kShutter, 14}, {kGobo, 39}}) {
        EXPECT_TRUE(wire.WaitForLevel(channel, quint8(level))) << channel;
    }
}

bool MonitorShowsAFullFirstChannel(CDeskProgram &desk) {
    const qulonglong monitor = desk.WaitForWindow("^DMX Levels");
    desk.Display().Tool({"mousemove", "--window", QString::number(monitor), QString::number(kFirstBar.x()),
                         QString::number(kFirstBar.y())});
    const QList<QByteArray> words = desk.Display().Tool({"getmouselocation"}).replace(':', ' ').split(' ');
    const QPoint pixel(words.value(1).toInt(), words.value(3).toInt());
    desk.Display().Tool({"mousemove", "0", "0"});  // pictures show the pointer
    return QTest::qWaitFor([&] { return desk.Display().Picture().pixel(pixel) == qRgb(186, 166, 225); }, 20000);
}

}  // namespace

TEST(LightByHand, ALookThatIsSetWithThePresetsBecomesASceneAndComesBack) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        options.windowParams.sideBySide = false;
        options.windowParams.outerSplitterSizes = {373, 618};
        options.windowParams.innerSplitterSizes = {218, 396};
    });
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk();

    display.Click(kAdd);
    for (const auto &[profile, count] : {std::pair{kRgbProfile, "4"}, {kHeadProfile, "1"}}) {
        desk.ClickIn("^Add profile", profile);
        desk.ClickIn("^Add profile", kCount);
        display.Key("ctrl+a");
        display.Type(count);
        desk.ClickIn("^Add profile", kPatch);
    }
    desk.CloseDialog("^Add profile", "Return");
    desk.CloseDialog("^Effects", "Escape");

    display.Drag(kAbovePars, kBelowPars);
    // The controls stand in their places once they were laid out.
    ASSERT_TRUE(QTest::qWaitFor([&] { return display.Picture().pixel(kRed) == qRgb(255, 0, 0); }, 20000));
    display.Click(kRed);
    ASSERT_TRUE(wire->WaitForLevel(9, 255));
    const QRgb before = display.Picture().pixel(kStarGobo);
    display.Click(kHead);
    ASSERT_TRUE(QTest::qWaitFor([&] { return display.Picture().pixel(kStarGobo) != before; }, 20000));
    display.Click(kShutterOpen);
    display.Click(kStarGobo);
    display.Drag(kInField, kFurtherInField);
    ExpectTheLook(*wire);

    display.Key("ctrl+d");
    EXPECT_TRUE(MonitorShowsAFullFirstChannel(desk));
    desk.CloseDialog("^DMX Levels", "Escape");

    display.Click(kAddScene);
    desk.ClickIn("^Add a new scene", kWithLiveLevels);
    desk.CloseDialog("^Add a new scene", "Return");
    display.Click(kReleaseLive);
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    EXPECT_TRUE(wire->WaitForLevel(kGobo, 0));

    desk.WaitForWindow("^Tarvik - ");
    display.Key("ctrl+s");
    ASSERT_NE(desk.WaitForWindow("^project1"), 0u);
    display.Key("ctrl+a");
    display.Type(desk.Home() + "/Look.ol3");
    desk.CloseDialog("^project1", "Return");
    ASSERT_NE(desk.WaitForWindow("^Tarvik - Look"), 0u);
    display.Click(kScene);
    ExpectTheLook(*wire);
    EXPECT_EQ(desk.Close(), 0);

    wire.emplace();
    desk.StartDesk({}, "^Tarvik - Look");
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    display.Click(kScene);
    ExpectTheLook(*wire);
    desk.Kill();
}
