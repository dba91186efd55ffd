#include <gtest/gtest.h>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"
#include "tests/tarvik/program/wire.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;

/// A scene that is held by the key Q and a channel of the DMX input, and one that is switched by F5.
void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    for (const char *key : {"Q", "F5"}) {
        CScene &scene = desk.AddScene(key);
        desk.AddStep(scene, 0, 1000, {{par, {quint8(key[0] == 'Q' ? kRed : kRed + 1), 0, 0}}});
        CTriggerSet &set = scene.triggers[CScene::StartTrigger];
        set.SetShortCut(key);
        set.autoRelease = key[0] == 'Q';
        if (set.autoRelease) {
            set.dmxIn.kind = CDmxTrigger::Level;
            set.dmxIn.universe = 1;
            set.dmxIn.channel = 7;
        }
    }
}

}  // namespace

TEST(TriggersOfTheProgram, AllThatComesFromOutsideReachesTheWire) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.artNetIn.enabled = true;
        options.artNetIn.portCount = 2;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = desk.Address();
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(3, 0)) << desk.Output().toStdString();

    desk.Display().Tool({"keydown", "q"});
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    desk.Display().Tool({"keyup", "q"});
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_TRUE(wire.WaitForLevel(3, kRed + 1));
    desk.Display().Key("F5");
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    CWire::Send(desk.Address(), 1, 7, 255);
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    CWire::Send(desk.Address(), 1, 7, 0);
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    CRemote remote(desk.Address());
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":false}})");
    EXPECT_TRUE(wire.WaitForLevel(3, 0));
    EXPECT_EQ(desk.Close(), 0);
}
