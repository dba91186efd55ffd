/*
 * Lets Quorbel pass its network dialog without any key and checks whose scenes appear: the desk's
 * at first, then, after a kill and a change of address, the device's until the desk is back.
 */
#include "tests/common/support/flood.h"
#include "tests/harness/network.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/standin/json_desk.h"
#include "tests/standin/json_device.h"

TEST(QuorbelOnAWall, ReachesItsDeskWithoutAHand) {
    CQuorbelProgram panel;
    std::optional<CJsonDesk> desk;
    const auto startDesk = [&desk](const QString &client) {
        desk.emplace(TestNetwork::kTestAddress, "10.0.0.255", client, CFlood::ServerState());
    };
    const auto startPanel = [&panel] {
        panel.Start();
        ASSERT_NE(panel.WaitForWindow("^Network Interface$"), 0u) << panel.Output().toStdString();
        ASSERT_NE(panel.WaitForWindow(panel.kTitle), 0u) << "it goes on by itself";
    };
    startDesk(panel.Address());
    startPanel();
    ASSERT_TRUE(panel.Shows("One", false));
    panel.Kill();
    desk.reset();

    // The device needs no time to start, the desk does, and the panel's card has got another address.
    const CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    panel.OnItsComputer([&panel] {
        TestNetwork::Configure("address del " + panel.Address() +
                               "/24 dev eth0\naddress add 10.0.0.99/24 broadcast 10.0.0.255 dev eth0\n");
    });
    startPanel();
    EXPECT_TRUE(panel.Shows("Noon", false)) << "the device stands in for the desk";
    // The device goes on running, so One can show only if the panel leaves it for the desk.
    startDesk("10.0.0.99");
    EXPECT_TRUE(panel.Shows("One", false));
    EXPECT_EQ(panel.Close(), 0);
}
