#include "tests/common/support/flood.h"

#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"

TEST_F(MapperProgram, PlaysAndClosesAfterMutantsAtEveryPort) {
    constexpr quint16 kRemoteControl = 8093;
    constexpr int kInputUniverse = 1;  // what comes in would hide the scene in the first
    WriteRedProject("Evening.ol4");
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false, false, true};
        auto &addresses = options.localAddresses;
        addresses.artNet = addresses.devices = addresses.remoteServer = addresses.sacn = mapper.Address();
        DmxSettings &dmx = options.dmx;
        dmx.artNetIn.enabled = dmx.sacn = dmx.sacnIn.enabled = dmx.saTriggers = true;
        dmx.sacnIn.universe = dmx.artNetIn.portUniverse[0] = kInputUniverse;
        options.remoteServer.startsWithProgram = true;
    });
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    const auto isRed = [&rack] {
        // Index 300 is the red of pixel 100 at three channels each. Too short an output gives an
        // empty rest, which isn't red.
        const QByteArray levels = rack.With(0, [](const CWiredInterface &it) { return it.outputs[0]; });
        return levels.mid(300).startsWith(QByteArray("\xFF\0\0", 3));
    };
    mapper.Start({"Evening.ol4"});
    ASSERT_TRUE(Until(isRed)) << mapper.Output().toStdString();

    CFlood flood(mapper);
    flood.Add(kArtNet.port, CFlood::ArtNet);
    flood.Add(kSacn.port, CFlood::Sacn);
    flood.Add(Wire::kDeskPort, CFlood::OfInterface);
    flood.AddRemoteControls(kRemoteControl);
    flood.Run();

    QUdpSocket remote;
    // The flood may have left the time line running or the dimmer down, so these are set before
    // the scene is switched.
    const auto play = [&](const char *scene) {
        for (const char *message :
             {R"({"typ":25})", R"({"typ":6})", R"({"typ":20})", R"({"typ":23,"content":{"stop":true}})",
              R"({"typ":10,"content":{"s":false}})", R"({"typ":11,"content":{"dim":100}})", scene}) {
            remote.writeDatagram(message, QHostAddress(mapper.Address()), kRemoteControl);
        }
    };
    // Off comes first: red that merely stood there since before the flood would prove nothing
    // about the remote control.
    EXPECT_TRUE(Until([&] { return !isRed(); }, [&] { play(R"({"typ":8,"content":{"id":2,"s":false}})"); }));
    EXPECT_TRUE(Until(isRed, [&] { play(R"({"typ":8,"content":{"id":2,"s":true}})"); }));
    EXPECT_EQ(mapper.Close(), 0);
}
