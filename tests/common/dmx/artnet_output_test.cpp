/*
 * Sends frames through the function from MakeArtNetSender and counts what arrives at two
 * receivers, one in the place of a node and one for what goes to all. The sender remembers between
 * calls who got levels, so each step of a test builds on the one before it. Whoever loses its
 * levels should get 80 dark frames and then silence, unless the same address is still served the
 * other way.
 */
#include "common/dmx/artnet_output.h"

#include <QDeadlineTimer>
#include <map>

#include "common/network/artnet_manager.h"
#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"

namespace {

constexpr int kLevel = 9, kFrames = 100;
constexpr int kDarkFrames = 80;  // two seconds

/// A node with the ports 1 and 5, which play the first two universes.
struct ArtNetOutput : testing::Test {
    ArtNetOutput() {
        EXPECT_TRUE(isOpen);
        manager.AddNode(CArtNetNode(LoopbackAddress(2) + "|0x00|Node||1|1;0;0x01|5;1;0x05"));
        const quint8 levels[512] = {kLevel};
        frame.Set(0, levels);
        frame.Set(1, levels);
    }

    /// How many frames with levels each port gets, and how many dark ones.
    using Counts = std::map<int, std::pair<int, int>>;
    static void Count(StandIn &receiver, Counts &counts) {
        while (receiver.socket.hasPendingDatagrams()) {
            const QByteArray data = receiver.socket.receiveDatagram().data();
            // In an Art-Net data packet, byte 14 is the low byte of the port address and the
            // levels start at byte 18.
            auto &[lit, dark] = counts[data[14]];
            (data[18] == kLevel ? lit : dark)++;
        }
    }
    void Play() {
        toNode.clear();
        toAll.clear();
        for (int i = 0; i < kFrames; ++i) {
            sender(frame, 8, settings);
            // Emptied after every frame, so that a hundred of them needn't fit into the socket's
            // buffer.
            Count(node, toNode);
            Count(all, toAll);
        }
    }

    CArtNetManager manager{8, [] { return ArtNetInputInfo(); }};
    // Members are set up in the order of their declaration: the manager has to be bound to this
    // address before the receiver "all" joins it there.
    const bool isOpen = manager.Open(LoopbackAddress(1));
    UniverseBank frame{8};
    DmxPassSettings settings;
    const DmxEngine::ArtNetSender sender = MakeArtNetSender(manager, [](int universe) { return universe < 2; });
    StandIn node{LoopbackAddress(2), 6454};
    StandIn all{LoopbackAddress(1), 6454};  // the last one there gets what goes to all
    Counts toNode, toAll;
};

}  // namespace

TEST_F(ArtNetOutput, WhoeverFallsSilentIsDarkForAMomentButNobodyWhoGetsLevelsAnotherWay) {
    const std::pair lit{kFrames, 0}, dark{0, kDarkFrames};
    Play();
    EXPECT_EQ(toNode, (Counts{{1, lit}, {5, lit}}));
    EXPECT_EQ(toAll, Counts());

    settings.artNetByUniverse = true;
    Play();
    // Port 1 is missing here because address 1 now gets levels with what goes to all. Nobody
    // serves address 5 any more, so it goes dark.
    EXPECT_EQ(toNode, (Counts{{5, dark}}));
    EXPECT_EQ(toAll, (Counts{{0, lit}, {1, lit}}));

    settings.artNetByUniverse = false;
    Play();
    EXPECT_EQ(toNode, (Counts{{1, lit}, {5, lit}}));
    EXPECT_EQ(toAll, (Counts{{0, dark}}));

    settings.artNet = false;
    Play();
    EXPECT_EQ(toNode, (Counts{{1, dark}, {5, dark}}));

    settings.artNet = true;
    // Lights the ports again, for only a port that had levels can go dark when its node is
    // removed.
    Play();
    manager.RemoveNode(0);
    Play();
    EXPECT_EQ(toNode, (Counts{{1, dark}, {5, dark}}));
    Play();
    EXPECT_EQ(toNode, Counts());
}

/// The first poll, or the answer to it, got lost.
TEST_F(ArtNetOutput, ANodeKeepsItsLightWhileItIsLookedForAnew) {
    manager.SetNodes({CArtNetNode(LoopbackAddress(2) + "|0x00|Node||0|1;0;0x01")}, 0);
    sender(frame, 8, settings);
    manager.RemoveDetectedNodes();
    for (const QDeadlineTimer end(manager.pollMs + 1000); !end.hasExpired();) {
        sender(frame, 8, settings);
        QTest::qWait(50);
    }
    Count(node, toNode);
    // At 50 ms a frame, more than 40 lit ones cover over two seconds.
    EXPECT_GT(toNode[1].first, 40);
    EXPECT_EQ(toNode[1].second, 0);
}
