#include "tests/common/support/flood.h"
#include "tests/harness/network.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/standin/json_desk.h"
#include "tests/standin/json_device.h"
#include "tests/standin/relay.h"

namespace {

/// Starts the scene with this number in each zone, and gives the device another address.
void PlayAndConfigure(CSorvaneProgram &sorvane, CJsonDevice &device, int id, const QString &address) {
    const auto until = [&](auto condition) {
        return QTest::qWaitFor([&] { return condition(device.State()); }, 30000);
    };
    const JsonDeviceState before = device.State();
    for (const JsonDeviceState::Button &scene : before.scenes) {
        if (scene.id == id) {
            sorvane.Press(QString("Zone %1").arg(scene.zone + 1));
            ASSERT_TRUE(sorvane.Shows(scene.name, false));
            sorvane.Press(scene.name);
            EXPECT_TRUE(until([&](const JsonDeviceState &state) { return state.Playing(scene.zone) == id; }));
        }
    }
    sorvane.PressMenu("Timeline or device");
    sorvane.Press("Name and address");
    sorvane.Enter("IP address", address);
    sorvane.Press("Restart the device");
    EXPECT_TRUE(until([&](const JsonDeviceState &state) { return state.reboots == before.reboots + 1; }));
    EXPECT_EQ(device.State().node["ip"].toString(), address);
}

}  // namespace

TEST(SorvaneWithADevice, PlaysAndConfiguresItDirectlyAndThroughTheRelay) {
    CSorvaneProgram sorvane;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    RelayState accounts;
    accounts.accounts["crew"] = {"backstage", {}, {"12"}};
    CRelay relay(TestNetwork::kTestAddress, accounts);
    device.RegisterAt(TestNetwork::kTestAddress);
    sorvane.StartSorvane();
    PlayAndConfigure(sorvane, device, 1, "10.0.0.88");

    sorvane.PressMenu("Parameters");
    sorvane.Press("Network");
    sorvane.Press("Internet");
    sorvane.Enter("Relay server", TestNetwork::kTestAddress + "\tcrew\tbackstage");
    sorvane.Press("Check the account");
    EXPECT_TRUE(QTest::qWaitFor([&] { return relay.State().heard.back().typ == 100; }, 30000));
    sorvane.Press("Local network");  // off
    ASSERT_TRUE(QTest::qWaitFor([&] { return device.State().heard.back().from.port >= 10000; }, 30000));
    sorvane.PressMenu("Scenes");
    PlayAndConfigure(sorvane, device, 2, "10.0.0.99");

    const int leaves = device.State().Heard(3).size();
    sorvane.Display().Key("Escape");
    sorvane.Press("CMessageWnd/OK");
    EXPECT_TRUE(QTest::qWaitFor([&] { return device.State().Heard(3).size() == leaves + 1; }, 30000));
    EXPECT_EQ(sorvane.Close(), 0);
    QFile settings(sorvane.Folder() + "/Sorvane.ini");
    ASSERT_TRUE(settings.open(QIODevice::ReadOnly));
    const QString kept = settings.readAll();
    EXPECT_TRUE(kept.contains("SvLogin=crew"));
    EXPECT_FALSE((kept + sorvane.Output()).contains("backstage"));

    sorvane.StartSorvane();
    EXPECT_TRUE(sorvane.Shows("Noon", true));
    EXPECT_EQ(sorvane.Close(), 0);
}

TEST(SorvaneWithADevice, ATapOnABusyTabletStartsWhatWasShownThere) {
    CSorvaneProgram sorvane;
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    sorvane.StartSorvane();
    for (const bool isSameShow : {true, false}) {
        const QString shown = isSameShow ? "Noon" : "Sunrise";
        ASSERT_TRUE(sorvane.Shows(shown, false));
        const QPoint place = sorvane.Find(shown).center();
        device.With([=](JsonDeviceState &state) {
            state.scenes[0].name = isSameShow ? "Sunrise" : "Pyro";
            state.isSilent = true;  // the tap comes before its answer
        });
        sorvane.WhileItIsBusy(
            {"mousemove", QString::number(place.x()), QString::number(place.y()), "click", "1", "sleep", "3"});
        QTest::qWait(200);
        device.With([](JsonDeviceState &state) { state.isSilent = false; });
        EXPECT_TRUE(sorvane.Shows(isSameShow ? "Noon" : "Pyro", isSameShow));
        EXPECT_TRUE(Until([&device] { return device.State().Playing(0) == 2; })) << "Noon";
        QTest::qWait(500);
        EXPECT_EQ(device.State().Playing(0), 2) << "and stays so";
    }
    EXPECT_EQ(sorvane.Close(), 0);
}

TEST(SorvaneWithADevice, AFingerMaySlipWhileItTapsAndScrollsWhenItGoesOn) {
    CSorvaneProgram sorvane({1024, 600});
    CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    device.With([](JsonDeviceState &state) {
        for (int id = 10; id < 50; ++id) {
            state.scenes.push_back({"More", 0, id});
        }
    });
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Noon", false));
    const QRect noon = sorvane.Find("Noon");
    sorvane.Display().slip = {0, 10};
    sorvane.Press("Noon");
    EXPECT_TRUE(sorvane.Shows("Noon", true));
    EXPECT_EQ(sorvane.Find("Noon"), noon);

    constexpr QPoint kWay(0, -30);
    sorvane.Display().Drag(noon.center(), noon.center() + kWay);
    EXPECT_TRUE(Until([&] { return sorvane.Find("Noon") == noon.translated(kWay); }));
    EXPECT_EQ(device.State().Playing(0), 2) << "Noon";
    EXPECT_EQ(sorvane.Close(), 0);
}

TEST(SorvaneWithADevice, PlaysItUntilItsDeskIsThere) {
    CSorvaneProgram sorvane;
    std::optional<CJsonDesk> desk;
    const auto startDesk = [&] {
        desk.emplace(TestNetwork::kTestAddress, "10.0.0.255", sorvane.Address(), CFlood::ServerState());
    };
    startDesk();
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("One", false));
    EXPECT_EQ(sorvane.Close(), 0);
    desk.reset();

    const CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    for (int start = 0; start < 2; ++start) {
        sorvane.StartSorvane();
        ASSERT_TRUE(sorvane.Shows("Noon", false)) << start;
        sorvane.Kill();
    }
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Noon", false));
    startDesk();
    EXPECT_TRUE(sorvane.Shows("One", false));
    EXPECT_EQ(sorvane.Close(), 0);
}
