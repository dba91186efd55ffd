#include <gtest/gtest.h>

#include <QTest>
#include <algorithm>

#include "tests/harness/network.h"
#include "tests/harness/program.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/wire.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr QPoint kFirstButton{70, 130};  // on the page, in the maximised window

/// The desk opens a show whose first button fades a red light to 200 and back, within a second each.
struct PlayingProgram : testing::Test {
    template <class Change>
    void Start(Change changeOptions) {
        {
            ShowBuilder show;
            CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
            CScene &scene = show.AddScene("Red");
            show.AddStep(scene, 0, 1000, {{par, {200, 0, 0}}});
            scene.fadeIn = scene.fadeOut = 1000;
            show.show.saver.Save(desk.Home() + "/Evening.ol3", {}, {});
            ASSERT_TRUE(show.show.saver.Wait().ok);

            COptionsStore options(desk.Folder());
            options.wizard.showStartPage = options.wizard.showDevicesPage = false;
            changeOptions(options);
            ASSERT_TRUE(options.Save());
        }
        desk.Start({"Evening.ol3"});
        ASSERT_NE(desk.WaitForWindow("Evening"), 0u) << desk.Output().toStdString();
    }

    CProgramUnderTest desk{"Tarvik"};
};

}  // namespace

TEST_F(PlayingProgram, APressedButtonFadesTheLightInAndOut) {
    CWire wire;
    Start([this](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << "the desk found no node";

    desk.Display().Click(kFirstButton);
    ASSERT_TRUE(wire.WaitForLevel(0, 200));
    const std::vector<quint8> rise = wire.History(0);
    EXPECT_TRUE(std::is_sorted(rise.begin(), rise.end()));
    EXPECT_GT(rise.size(), 20u) << "a second of fading has forty frames";

    desk.Display().Click(kFirstButton);
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    EXPECT_GT(wire.History(0).size(), rise.size() + 20);
    desk.Kill();
}

TEST_F(PlayingProgram, TheLevelsLeaveThroughAnInterface) {
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    const auto shows = [&rack](int level) {
        return QTest::qWaitFor(
            [&] {
                return rack.With(0, [level](CWiredInterface &interface) {
                    return !interface.outputs[0].isEmpty() && quint8(interface.outputs[0][0]) == level;
                });
            },
            20000);
    };
    Start([this](COptionsStore &options) {
        options.wizard.useEthernet = true;
        options.localAddresses.devices = desk.Address();
    });
    ASSERT_TRUE(shows(0)) << desk.Output().toStdString();
    desk.Display().Click(kFirstButton);
    EXPECT_TRUE(shows(200));
    EXPECT_EQ(desk.Close(), 0);
    rack.With(0, [](CWiredInterface &interface) {
        EXPECT_FALSE(interface.hasDesk) << "the desk said goodbye";
        EXPECT_EQ(interface.complaints.join('\n'), "");
    });
}
