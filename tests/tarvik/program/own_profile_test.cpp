#include <gtest/gtest.h>

#include <QFileInfo>
#include <QTest>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

const QString kDialog = "^Add profile";

// In the maximised desk.
constexpr QPoint kAddFixtures{14, 133}, kAssignIds{40, 181};
// In the dialog for adding fixtures.
constexpr QPoint kPatchTab{32, 18}, kProfileTab{90, 18}, kFirstChannel{210, 446}, kPatch{210, 550};
constexpr QPoint kDimmer{72, 296}, kRgb{141, 296}, kGoboWheel{515, 296}, kAddChannel{30, 335}, kEditFifth{542, 389};
// In that of a channel.
constexpr QPoint kFirstGobo{74, 92}, kSecondGobo{133, 92}, kAddPreset{430, 22};
constexpr QPoint kPlay{28, 28};

TEST(OwnProfileProgram, AUserDescribesHisLampAndLightsIt) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    const CWire wire;
    desk.StartDesk();

    display.Click(kAddFixtures);
    for (const QPoint &point : {kProfileTab, kDimmer, kAddChannel, kRgb, kAddChannel, kGoboWheel, kAddChannel}) {
        desk.ClickIn(kDialog, point);
    }
    for (int tries = 0; tries < 20; ++tries) {  // a new card ignores its buttons for a moment
        desk.ClickIn(kDialog, kEditFifth);
        if (QTest::qWaitFor([&] { return display.IsShown("^Gobo wheel"); }, 2000)) {
            break;
        }
    }
    for (const QPoint &point : {kFirstGobo, kAddPreset, kSecondGobo, kAddPreset}) {
        desk.ClickIn("^Gobo wheel", point);
    }
    desk.CloseDialog("^Gobo wheel", "Return");

    desk.WaitForWindow(kDialog);
    display.Key("ctrl+s");
    ASSERT_NE(desk.WaitForWindow("^Save profile"), 0u);
    display.Key("ctrl+a");
    display.Type("MyPar");
    desk.CloseDialog("^Save profile", "Return");

    desk.ClickIn(kDialog, kPatchTab);
    desk.ClickIn(kDialog, kFirstChannel);
    display.Type("101");
    display.Key("Return");
    desk.ClickIn(kDialog, kPatch);
    desk.CloseDialog(kDialog, "Return");
    desk.CloseDialog("^Effects", "Escape");

    desk.WaitForWindow("^Tarvik - ");
    display.Click(kAssignIds);
    desk.ClickIn("^Assign IDs", kPlay);
    for (int channel = 100; channel < 105; ++channel) {
        EXPECT_TRUE(wire.WaitForLevel(channel, 255)) << channel;
    }
    EXPECT_EQ(wire.History(0), std::vector<quint8>{0});
    EXPECT_EQ(wire.History(105), std::vector<quint8>{0});

    CProfile saved;
    ASSERT_TRUE(saved.Load(desk.Folder() + "/Profiles/MyPar.op1", kMapperProfiles));
    ASSERT_EQ(saved.GetChannelCount(), 5);
    const OwnedList<CProfilePreset> &gobos = saved.GetChannel(4)->presets;
    ASSERT_EQ(gobos.Count(), 2);
    EXPECT_EQ(gobos.At(1)->dmxStart, 128);
    EXPECT_TRUE(QFileInfo::exists(desk.Folder() + '/' + gobos.At(1)->picture));
    desk.Kill();
}

}  // namespace
