/*
 * Builds a lamp profile by hand in the desk's windows, patches the lamp and lights it, then reads
 * the saved profile back. The wire shows that exactly the patched channels light up, and the
 * loaded file shows that the presets and their pictures were kept. The order matters: the profile
 * must be saved before the lamp is patched with it.
 */
#include <gtest/gtest.h>

#include <QFileInfo>
#include <QTest>
#include <QThread>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

TEST(OwnProfileProgram, AUserDescribesHisLampAndLightsIt) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    const CWire wire;
    desk.StartDesk();

    desk.Press("CCustomToolBar/Add");
    desk.Press("CAddFixturesDlg/Profile");
    // RGB adds three channels, so the lamp has five: dimmer 0, colours 1 to 3 and gobo wheel 4.
    for (const char *channel : {"Dimmer", "RGB", "Gobo wheel"}) {
        desk.Press(QString("CChannelsList/") + channel);
        desk.Press("CChannelsPanel/Add");
    }
    QThread::msleep(500);  // a new card takes no press for so long, lest the one that made it reaches its buttons
    desk.Press("CProfileChannelsWnd/Gobo wheel/Edit");
    for (const char *gobo : {"CPresetsList[0,0]", "CPresetsList[1,0]"}) {
        desk.Press(gobo);
        desk.Press("CEditChannelDlg/Add");
    }
    desk.Press("CEditChannelDlg/Ok");

    desk.Press("CProfileTab/Save");
    ASSERT_TRUE(desk.EnterFile("^Save profile", "MyPar"));

    desk.Press("QTabBar/Patch");
    desk.Press("First DMX channel :");
    // The dialog counts from 1, so 101 puts the five channels at 100 to 104 on the wire.
    display.Type("101");
    display.Key("Return");
    for (const char *button : {"CPatchTab/Patch", "CAddFixturesDlg/Ok", "CAddEffectsDlg/Cancel",
                               "CCustomToolBar/Assign IDs", "CAssignIdsDlg/Play"}) {
        desk.Press(button);
    }
    for (int channel = 100; channel < 105; ++channel) {
        EXPECT_TRUE(wire.WaitForLevel(channel, 255)) << channel;
    }
    // Channel 105 is the first one after the lamp; a profile that is too long would light it.
    EXPECT_EQ(wire.History(0), std::vector<quint8>{0});
    EXPECT_EQ(wire.History(105), std::vector<quint8>{0});

    CProfile saved;
    ASSERT_TRUE(saved.Load(desk.Folder() + "/Profiles/MyPar.op1", kMapperProfiles));
    ASSERT_EQ(saved.GetChannelCount(), 5);
    const OwnedList<CProfilePreset> &gobos = saved.GetChannel(4)->presets;
    ASSERT_EQ(gobos.Count(), 2);
    // Two presets share the 256 values evenly, so the second one starts at 128.
    EXPECT_EQ(gobos.At(1)->dmxStart, 128);
    // The profile names its picture relative to the desk's folder.
    EXPECT_TRUE(QFileInfo::exists(desk.Folder() + '/' + gobos.At(1)->picture));
    desk.Kill();
}

}  // namespace
