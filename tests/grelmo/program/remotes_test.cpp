#include "tests/grelmo/program/mapper_program.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

bool RedIs(int level) {
    return Arrives(kArtNet, [level](const QByteArray &packet) { return quint8(packet[kArtNet.levelsAt]) == level; });
}

}  // namespace

using RemotesOfTheMapper = MapperProgram;

TEST_F(RemotesOfTheMapper, DarkenItGiveTheLightBackAndHoldNoChannels) {
    WriteProject("Red.ol4", [](CTestProject &red) { red.AddScene("Red", Qt::red); });
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
        options.dmx.artNetOut.allUniverses = true;
        options.remoteServer.startsWithProgram = true;
    });
    CQuorbelProgram panel;
    panel.StartPanel();
    mapper.Start({"Red.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Red"), 0u);
    ASSERT_TRUE(panel.Shows("Red", false)) << "it has waited for the mapper";
    panel.Press("Red");
    ASSERT_TRUE(RedIs(255));
    for (const int level : {0, 255}) {
        panel.Press("Blackout");
        EXPECT_TRUE(RedIs(level));
    }
    panel.PressAt("dimmer/CWideSlider", panel.kBottom);
    EXPECT_TRUE(RedIs(0));
    panel.Press("dimmer/Default value");
    EXPECT_TRUE(RedIs(255));

    CRemote remote(mapper.Address());
    remote.Say(R"({"typ":12,"content":{"univ":0,"chan":5,"level":99,"s":true}})");
    EXPECT_TRUE(remote.Hears(R"({"typ":13,"content":{"universe":0,"channels":[]}})")) << "it would show it as held";
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(mapper.Close(), 0);
}
