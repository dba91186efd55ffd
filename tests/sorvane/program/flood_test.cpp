#include "tests/common/support/flood.h"

#include <QFile>

#include "tests/harness/network.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/standin/json_desk.h"
#include "tests/standin/json_device.h"
#include "tests/standin/relay.h"

namespace {

/// Floods the one port at which it hears its peer, then presses the first scene.
void FloodAndPlay(CSorvaneProgram &sorvane, quint16 port, const CFlood::Send &tell,
                  const std::function<bool()> &plays) {
    CFlood flood(sorvane);
    flood.Add(port, CFlood::OfServer, tell);
    flood.Run();

    const auto pressed = [&] {  // not at the first try, when the mutants' scenes have only just gone
        tell(CFlood::ServerState());
        // A mutant may have said that the server is full. The box closes by itself, since the state has come.
        if (!QTest::qWaitFor([&] { return !sorvane.IsFound("CMessageBox"); }, 3000)) {
            return false;
        }
        sorvane.Press("Zone 1");
        if (sorvane.Shows("One", false)) {
            sorvane.Press("One");
        }
        return QTest::qWaitFor(plays, 3000);
    };
    EXPECT_TRUE(QTest::qWaitFor(pressed, 60000));
    EXPECT_EQ(sorvane.Close(), 0);
}

void FloodAndPlay(CSorvaneProgram &sorvane, quint16 port, CJsonDevice &device) {
    FloodAndPlay(
        sorvane, port, [&](const QByteArray &datagram) { device.Tell(datagram); },
        [&] { return device.State().Playing(0) == 1; });
}

}  // namespace

TEST(FloodedSorvane, PlaysAndClosesAfterMutantsOfADesk) {
    CSorvaneProgram sorvane;
    CJsonDesk desk(TestNetwork::kTestAddress, "10.0.0.255", sorvane.Address(), CFlood::ServerState());
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("One", false));
    FloodAndPlay(
        sorvane, CJsonDesk::kClientPort, [&](const QByteArray &datagram) { desk.Tell(datagram); },
        [&] { return desk.presses > 0; });
}

TEST(FloodedSorvane, PlaysAndClosesAfterMutantsOfADevice) {
    CSorvaneProgram sorvane;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Sunrise", false));
    FloodAndPlay(sorvane, 8012, device);
}

TEST(FloodedSorvane, PlaysAndClosesAfterMutantsThroughTheRelay) {
    CSorvaneProgram sorvane;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    RelayState accounts;
    accounts.accounts["crew"] = {"backstage", {}, {"12"}};
    CRelay relay(TestNetwork::kTestAddress, accounts);
    device.RegisterAt(TestNetwork::kTestAddress);
    QFile settings(sorvane.Folder() + "/Sorvane.ini");
    ASSERT_TRUE(settings.open(QIODevice::WriteOnly));
    settings.write("Lan=0\nInternet=1\nSvLogin=crew\nSvPwd=backstage\nSvAddress=" + TestNetwork::kTestAddress.toUtf8() +
                   "\n");
    settings.close();
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Sunrise", false));
    FloodAndPlay(sorvane, device.State().heard.back().from.port, device);
}
