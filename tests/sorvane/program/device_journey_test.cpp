#include "tests/harness/network.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/standin/json_device.h"
#include "tests/standin/relay.h"

namespace {

using Screen = CSorvaneProgram;

/// Starts a scene in each zone, and gives the device another address.
void PlayAndConfigure(Screen &sorvane, CJsonDevice &device, int column, const QString &address) {
    const auto until = [&](auto condition) {
        return QTest::qWaitFor([&] { return condition(device.State()); }, 30000);
    };
    for (const int zone : {0, 1}) {
        sorvane.TouchToolBar(zone);
        ASSERT_TRUE(sorvane.WaitForTile(column, Screen::kOff));
        sorvane.TouchTile(column);
        EXPECT_TRUE(until([&](const JsonDeviceState &state) { return state.Playing(zone) == column + 1; })) << zone;
    }
    const int reboots = device.State().reboots;
    sorvane.TouchMenu(Screen::kDevice);
    sorvane.Touch(0.8, 0.14);
    ASSERT_TRUE(sorvane.WaitForColor(0.22, 0.385, qRgb(35, 35, 40)));  // the address can be typed: DHCP is off
    sorvane.Touch(0.6, 0.385);
    sorvane.Display().Key("ctrl+a");
    sorvane.Display().Type(address);
    sorvane.TouchToolBar(3);
    EXPECT_TRUE(until([&](const JsonDeviceState &state) { return state.reboots == reboots + 1; }));
    EXPECT_EQ(device.State().node["ip"].toString(), address);
}

}  // namespace

TEST(SorvaneWithADevice, PlaysAndConfiguresItDirectlyAndThroughTheRelay) {
    Screen sorvane;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    RelayState accounts;
    accounts.accounts["crew"] = {"backstage", {}, {"12"}};
    CRelay relay(TestNetwork::kTestAddress, accounts);
    device.RegisterAt(TestNetwork::kTestAddress);
    sorvane.StartSorvane();
    PlayAndConfigure(sorvane, device, 0, "10.0.0.88");

    sorvane.TouchMenu(Screen::kParameters);
    sorvane.TouchToolBar(2);
    sorvane.Touch(0.25, 0.45);  // Internet on
    sorvane.Touch(0.5, 0.53);
    sorvane.Display().Type(TestNetwork::kTestAddress + "\tcrew\tbackstage");
    sorvane.Touch(0.91, 0.53);
    EXPECT_TRUE(QTest::qWaitFor([&] { return relay.State().heard.back().typ == 100; }, 30000));
    sorvane.Touch(0.25, 0.135);  // local network off
    ASSERT_TRUE(QTest::qWaitFor([&] { return device.State().heard.back().from.port >= 10000; }, 30000));
    sorvane.TouchMenu(Screen::kScenes);
    PlayAndConfigure(sorvane, device, 1, "10.0.0.99");

    const int leaves = device.State().Heard(3).size();
    sorvane.Display().Key("Escape");
    sorvane.Touch(0.35, 0.55);
    EXPECT_TRUE(QTest::qWaitFor([&] { return device.State().Heard(3).size() == leaves + 1; }, 30000));
    EXPECT_EQ(sorvane.Close(), 0);
    QFile settings(sorvane.Folder() + "/Sorvane.ini");
    ASSERT_TRUE(settings.open(QIODevice::ReadOnly));
    const QString kept = settings.readAll();
    EXPECT_TRUE(kept.contains("SvLogin=crew"));
    EXPECT_FALSE((kept + sorvane.Output()).contains("backstage"));

    sorvane.StartSorvane();
    EXPECT_TRUE(sorvane.WaitForTile(1, Screen::kOn));
    EXPECT_EQ(sorvane.Close(), 0);
}
