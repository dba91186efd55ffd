/*
 * Works the mapper from outside, with the panel program and with plain messages of a remote, and
 * reads the outcome from its Art-Net packets. Every light check waits for a packet sent after the
 * request, so the steps must stay in order, each building on the light that the last one left.
 */
#include "tests/grelmo/program/mapper_program.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

bool RedIs(int level) {
    // Levels are bytes without a sign. Where char has one, 255 would compare as -1 without the
    // cast.
    return Arrives(kArtNet, [level](const QByteArray &packet) { return quint8(packet[kArtNet.levelsAt]) == level; });
}

}  // namespace

using RemotesOfTheMapper = MapperProgram;

TEST_F(RemotesOfTheMapper, DarkenItGiveTheLightBackAndHoldNoChannels) {
    // The scene is added but not played, so red can come only from the panel's press.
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
    // The same button is pressed twice: the first press darkens, the second gives the light back.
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

TEST_F(RemotesOfTheMapper, SwitchAScenesLightOffWhereverItLies) {
    enum { kRed = 2, kBlue };  // behind the blackout
    WriteProject("Corner.ol4", [](CTestProject &made) {
        const int red = made.AddScene("Red", Qt::red);
        made.AddScene("Blue", Qt::blue);
        // Red plays on the corner pixel alone, whose three levels the cases read. Then the whole
        // selection is chosen, so that the remote's request meets a scene that lies elsewhere.
        made.PlayOn(made.AddSelection({{0, 0, 1, 1}}), red);
        made.Choose(made.project.choices.WholeSelection());
    });
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
        options.dmx.artNetOut.allUniverses = true;
        options.remoteServer.startsWithProgram = true;
    });
    mapper.Start({"Corner.ol4"});
    ASSERT_TRUE(RedIs(255));
    CRemote remote(mapper.Address());
    const struct {
        int scene;
        bool on;
        QByteArray light;
    } cases[] = {
        {kRed, false, {"\0\0\0", 3}},  // which plays on another selection than the current one
        {kRed, true, {"\xff\0\0", 3}},  {kBlue, true, {"\0\0\xff", 3}},
        {kRed, false, {"\0\0\xff", 3}}, {kBlue, false, {"\0\0\0", 3}},
    };
    // The order counts, as each case starts from the light of the one before. Blue takes the place
    // of red, so switching red off after that must leave the blue light as it is.
    for (const auto &c : cases) {
        const QString request = R"({"typ":8,"content":{"id":%1,"s":%2}})";
        remote.Say(request.arg(c.scene).arg(c.on ? "true" : "false").toLatin1());
        EXPECT_TRUE(remote.Hears(R"({"typ":18,)"));
        EXPECT_TRUE(
            Arrives(kArtNet, [&c](const QByteArray &packet) { return packet.mid(kArtNet.levelsAt, 3) == c.light; }))
            << c.scene << c.on;
    }
    EXPECT_EQ(mapper.Close(), 0);
}
