#include <gtest/gtest.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QFile>

#include "common/base/texts.h"
#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;
constexpr int kGerman = 2;

enum MouseButton { kLeft = 1, kMiddle, kWheelUp = 4, kWheelDown = 5 };

// On the screen.
constexpr QPoint kNetworkChoiceOfWizard(676, 494), kOptionsMenu(160, 30), kLastErrorIcon(1897, 60);
// In the options dialog.
constexpr QPoint kGeneralPage(48, 40), kLanguage(190, 163), kFontSize(290, 227);
constexpr QPoint kDevicesPage(48, 102), kUniverseA(390, 233), kApplyPorts(700, 250);
constexpr QPoint kArtNetPage(48, 226), kAddNode(180, 97), kArtNetAndDevices(336, 431);
constexpr QPoint kLockPage(48, 412), kPassword(400, 43), kLockEditButtons(118, 281);

struct OptionsProgram : testing::Test {
    void Click(QPoint place, MouseButton button = kLeft, int times = 1) {
        desk.Display().Tool({"mousemove", "--window", QString::number(dialog), QString::number(place.x()),
                             QString::number(place.y()), "click", "--repeat", QString::number(times),
                             QString::number(button)});
    }
    /// The wheel turns only what was clicked. The middle button opens no list.
    void TurnList(QPoint place, MouseButton wheel, int times = 1) {
        Click(place, kMiddle);
        Click(place, wheel, times);
    }
    void Keys(std::initializer_list<const char *> keys) {
        for (const char *key : keys) {
            desk.Display().Key(key);
        }
    }
    bool IsShown(const QString &title) { return desk.Display().IsShown(title); }
    void GoThroughWizard() {
        ASSERT_TRUE(Until([this] { return IsShown("^Tarvik - "); }, [this] { Keys({"Return"}); }));
        desk.WaitForWindow("^Tarvik - ");
    }

    CDeskProgram desk;
    qulonglong dialog = 0;
};

}  // namespace

TEST_F(OptionsProgram, AllIsSetFromAFirstStartAndHoldsAfterTheNext) {
    ASSERT_TRUE(QFile::remove(desk.Folder() + "/Tarvik.ini"));
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        CScene &scene = show.AddScene("Red in the second universe");
        show.AddStep(scene, 0, 1000, {{show.AddFixture(GenericProfile::Rgb, 1, 0), {kRed, 0, 0}}});
        scene.triggers[CScene::StartTrigger].SetShortCut("F5");
    });
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    const auto isPortARed = [&rack] {
        return rack.With(0, [](const CWiredInterface &it) { return it.outputs[0].startsWith(char(kRed)); });
    };
    auto wire = std::make_unique<CWire>(false);

    desk.Start({"Evening.ol3"});
    ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u);
    desk.Display().Click(kNetworkChoiceOfWizard);
    GoThroughWizard();
    Keys({"F5"});
    desk.Display().Click(kOptionsMenu);
    Keys({"Down", "Return"});
    ASSERT_NE(dialog = desk.WaitForWindow("^Options"), 0u);

    Click(kArtNetPage);
    Click(kAddNode);
    ASSERT_NE(desk.WaitForWindow("^Add virtual node"), 0u);
    Keys({"Tab"});
    desk.Display().Type(TestNetwork::kTestAddress);
    Keys({"Tab", "Tab", "Tab", "Down", "Return"});  // its universe is the second
    ASSERT_NE(desk.WaitForWindow("^ArtNet"), 0u) << "asks for the network interface";
    Keys({"Return"});
    ASSERT_TRUE(Until([&] { return wire->WaitForLevel(0, kRed, 500); }, [this] { Click(kArtNetAndDevices); }));

    EXPECT_FALSE(isPortARed());
    Click(kDevicesPage);
    ASSERT_TRUE(Until(isPortARed, [this] {
        TurnList(kUniverseA, kWheelUp, 3);
        TurnList(kUniverseA, kWheelDown);
        Click(kApplyPorts);
        QThread::msleep(1000);  // it gets no levels while it is being set
    }));

    Click(kLockPage);
    Click(kLockEditButtons);
    Click(kPassword);
    desk.Display().Type("backstage");
    Click(kGeneralPage);
    TurnList(kLanguage, kWheelDown, kGerman);
    Click(kFontSize);
    Click(kFontSize, kWheelUp, 2);
    Keys({"Return"});
    ASSERT_TRUE(Until([this] { return !IsShown("^Option"); }));
    desk.WaitForWindow("^Tarvik - ");
    Keys({"ctrl+s"});  // the node goes with the show, and so does the scene that plays
    ASSERT_EQ(desk.Close(), 0);

    wire.reset();
    wire = std::make_unique<CWire>(false);
    rack.With(0, [](CWiredInterface &it) { return it.outputs = {}; });
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u);
    GoThroughWizard();
    EXPECT_TRUE(wire->WaitForLevel(0, kRed));
    EXPECT_TRUE(Until(isPortARed));
    EXPECT_EQ(desk.Close(), 0);
    desk.Configure([](COptionsStore &options) {
        EXPECT_EQ(options.themeFont.size, 11);
        EXPECT_TRUE(options.CheckLockPassword("backstage"));
        EXPECT_TRUE(options.lockFlags[8]);
    });
    EXPECT_EQ(GetLanguage(), kGerman);  // reading the settings has set it here too
    SetLanguage(0);
}

TEST_F(OptionsProgram, AnErrorIconOpensItsPage) {
    desk.Configure([](COptionsStore &options) { options.dmxMode = CAppSettings::ArtNet; });
    int taken = -1;
    desk.OnItsComputer([&taken] { taken = TakePort(6454); });
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^ArtNet"), 0u);
    Keys({"Return"});
    ASSERT_TRUE(Until([this] { return IsShown("^Options"); }, [this] { desk.Display().Click(kLastErrorIcon); }));
    dialog = desk.WaitForWindow("^Options");
    Click(kAddNode);
    EXPECT_NE(desk.WaitForWindow("^Add virtual node"), 0u);
    EXPECT_EQ(desk.Close(), 0);
    close(taken);
}
