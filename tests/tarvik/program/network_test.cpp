#include <gtest/gtest.h>

#include <QtEndian>

#include "tests/harness/address.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;
constexpr int kOutput = 2;  // how a port is used

enum { kFirst, kSecond, kNeighbours };  // the last one is somebody else's

/// A desk that plays one universe on two interfaces and an Art-Net node, in a network where things happen.
struct NetworkedShow : testing::Test {
    NetworkedShow() {
        TestNetwork::Configure(
            "address add 10.0.0.51/24 dev lan\n"
            "address add 10.0.0.52/24 dev lan\n"
            "address add 10.0.0.53/24 dev lan\n");
        for (const char *address : {"10.0.0.1", "10.0.0.51", "10.0.0.52"}) {
            rack.Add(address);
        }
        desk.WriteFadingShow("Evening.ol3");
        desk.Configure([this](COptionsStore &options) {
            options.wizard.useEthernet = true;
            options.dmxMode = CAppSettings::InterfacesAndArtNet;
            options.startSpServer = true;
            options.localAddresses.devices = options.localAddresses.artNet = options.localAddresses.remoteServer =
                desk.Address();
            options.devicesOpen = {{"E00001", true}, {"E00002", true}, {"E00003", false}};
            options.deviceConfigs.resize(1);
            options.deviceConfigs[0].deviceId = 2;
            options.deviceConfigs[0].ports[0] = {kOutput, 0, 512, 0};
        });
    }
    ~NetworkedShow() override {
        TestNetwork::Configure(
            "address del 10.0.0.51/24 dev lan\n"
            "address del 10.0.0.52/24 dev lan\n"
            "address del 10.0.0.53/24 dev lan\n");
    }

    void Move(int number, const QString &address) {
        rack.With(number, [&](CWiredInterface &interface) {
            QByteArray block = interface.settings.Block(0xA1);
            qToBigEndian(QHostAddress(address).toIPv4Address(), block.data() + 1);
            interface.settings.SetBlock(0xA1, block);
        });
    }

    /// Whether the light comes from now on.
    bool IsBack(int number) {
        rack.With(number, [](CWiredInterface &interface) { interface.outputs = {}; });
        return Until([&] {
            return rack.With(number, [](const CWiredInterface &it) { return it.outputs[0].startsWith(char(kRed)); });
        });
    }
    bool IsNodeBack() {
        const size_t before = node.Recorded().size();
        return Until([&] {
            const auto frames = node.Recorded();
            return frames.size() > before && frames.back().Level(0) == kRed;
        });
    }
    /// An icon blinks while something is missing.
    bool Misses(const QString &icon) { return !desk.Find("tools/" + icon).isNull(); }
    bool MissesNothing() {
        return Until([this] { return !desk.IsFound("tools/Network") && !desk.IsFound("tools/ArtNet"); });
    }
    /// The longest time without a frame since the last call.
    qint64 LongestGapMs(int number) {
        return rack.With(number, [](CWiredInterface &interface) {
            qint64 gap = 0;
            for (size_t i = 1; i < interface.frames.size(); ++i) {
                gap = std::max(gap, interface.frames[i].timeUs - interface.frames[i - 1].timeUs);
            }
            interface.frames.clear();
            return gap / 1000;
        });
    }

    CDeskProgram desk;
    CInterfaceRack rack{"10.0.0.255"};
    CWire node;
};

}  // namespace

TEST_F(NetworkedShow, EachOutputIsBackWithoutAClickAndTheOthersNeverStop) {
    // After a power cut the desk is there before its network.
    TakeAddress(desk);
    desk.Start({"Evening.ol3"});
    ASSERT_NE(desk.WaitForWindow("^Device"), 0u);
    GiveAddress(desk);
    ASSERT_NE(desk.WaitForWindow("^Tarvik - .*Evening"), 0u) << desk.Output().toStdString();
    desk.Press("CPageWnd/Red");
    node.Record();
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(IsNodeBack());
    EXPECT_TRUE(AnswersRemotes(desk.Address()));

    // A cable is pulled, and the interface has another address when it is back.
    EXPECT_TRUE(MissesNothing());
    LongestGapMs(kFirst);
    CableFaults pulled;
    pulled.isDead = true;
    rack.SetFaults(kSecond, pulled);
    EXPECT_TRUE(Misses("Network"));
    Move(kSecond, "10.0.0.53");
    rack.SetFaults(kSecond, {});
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_LT(LongestGapMs(kFirst), 500);

    // The desk's own network goes and comes.
    EXPECT_TRUE(MissesNothing());
    TakeAddress(desk);
    EXPECT_TRUE(Misses("ArtNet"));
    GiveAddress(desk);
    EXPECT_TRUE(IsNodeBack());
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(AnswersRemotes(desk.Address()));
    EXPECT_EQ(desk.Close(), 0);

    // One interface has no power when the desk starts again.
    rack.SetFaults(kFirst, pulled);
    desk.StartDesk({"Evening.ol3"});
    desk.Press("CPageWnd/Red");
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(IsNodeBack());
    rack.SetFaults(kFirst, {});
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_EQ(desk.Close(), 0);

    const auto isUntouched = [](const CWiredInterface &it) { return it.frames.empty() && !it.hasDesk; };
    EXPECT_TRUE(rack.With(kNeighbours, isUntouched));
    desk.Configure([](COptionsStore &options) { EXPECT_EQ(options.dmxMode, CAppSettings::InterfacesAndArtNet); });
}
