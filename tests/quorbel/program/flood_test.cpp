/*
 * Bombards a running Quorbel with mutated datagrams, once through a simulated desk and once
 * through a simulated device, then checks that a press still gets through and that the program
 * exits with 0. Each test awaits a first scene before its flood begins.
 */
#include "tests/common/support/flood.h"

#include "tests/harness/network.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/standin/json_desk.h"
#include "tests/standin/json_device.h"

namespace {

/// Floods the one port at which it hears its server, then presses the first scene.
void FloodAndPlay(quint16 port, CQuorbelProgram &panel, const CFlood::Send &tell, const std::function<bool()> &plays) {
    CFlood flood(panel);
    flood.Add(port, CFlood::OfServer, tell);
    flood.Run();

    // A try may fail on what a mutant left behind, so the condition itself acts and repeats the
    // whole sequence, with three seconds for each try and a minute for all.
    const auto pressed = [&] {
        if (panel.IsFound("CMessageBox/OK")) {  // a mutant has said that the server is full
            panel.Press("CMessageBox/OK");
        }
        // The press on One needs this state: in the device test the panel has only been seen with
        // Sunrise.
        tell(CFlood::ServerState());
        panel.Press("One");
        return QTest::qWaitFor(plays, 3000);
    };
    EXPECT_TRUE(QTest::qWaitFor(pressed, 60000));
    EXPECT_EQ(panel.Close(), 0);
}

}  // namespace

TEST(FloodedQuorbel, PlaysAndClosesAfterMutantsOfADesk) {
    CQuorbelProgram panel;
    CJsonDesk desk(TestNetwork::kTestAddress, "10.0.0.255", panel.Address(), CFlood::ServerState());
    panel.StartPanel();
    ASSERT_TRUE(panel.Shows("One", false));
    FloodAndPlay(
        CJsonDesk::kClientPort, panel, [&](const QByteArray &datagram) { desk.Tell(datagram); },
        [&] { return desk.presses > 0; });
}

TEST(FloodedQuorbel, PlaysAndClosesAfterMutantsOfADevice) {
    CQuorbelProgram panel;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    panel.StartPanel();
    ASSERT_TRUE(panel.Shows("Sunrise", false));
    FloodAndPlay(
        8012, panel, [&](const QByteArray &datagram) { device.Tell(datagram); },
        [&] { return !device.State().Heard(8).isEmpty(); });
}
