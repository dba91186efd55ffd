#include "tests/grelmo/program/mapper_program.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

using Panel = CQuorbelProgram;

constexpr QPoint kBlackOut(1531, 355), kDimmerBottom(1548, 905), kDimmerReset(1478, 687);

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
    Panel panel;
    panel.StartPanel();
    mapper.Start({"Red.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Red"), 0u);
    ASSERT_TRUE(panel.Shows(Panel::Scene(1), false)) << "it has waited for the mapper";
    panel.Display().Click(Panel::Scene(1));
    ASSERT_TRUE(RedIs(255));
    for (const auto &[control, level] :
         {std::pair(kBlackOut, 0), {kBlackOut, 255}, {kDimmerBottom, 0}, {kDimmerReset, 255}}) {
        panel.Display().Click(control);
        EXPECT_TRUE(RedIs(level)) << control.x() << ' ' << control.y();
    }

    CRemote remote(mapper.Address());
    remote.Say(R"({"typ":12,"content":{"univ":0,"chan":5,"level":99,"s":true}})");
    EXPECT_TRUE(remote.Hears(R"({"typ":13,"content":{"universe":0,"channels":[]}})")) << "it would show it as held";
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(mapper.Close(), 0);
}
