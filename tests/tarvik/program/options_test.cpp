/*
 * Sets up a desk through its wizard and options dialog and proves each setting by its effect, then
 * starts it again to see that all of it was kept. The node on the wire and port A of an interface
 * show the same red scene from the second universe, so each lights up only once its own universe
 * is set. A further test blocks the Art-Net port to see that the warning icon leads to the right
 * page.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QFile>

#include "common/base/texts.h"
#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;
constexpr int kGerman = 2;

struct OptionsProgram : testing::Test {
    void Keys(std::initializer_list<const char *> keys) {
        for (const char *key : keys) {
            desk.Display().Key(key);
        }
    }
    bool IsShown(const QString &title) { return desk.Display().IsShown(title); }
    void GoThroughWizard() {
        // Return is pressed until the main window is there, so the number of the wizard's pages
        // doesn't matter.
        ASSERT_TRUE(Until([this] { return IsShown("^Tarvik - "); }, [this] { Keys({"Return"}); }));
        desk.WaitForWindow("^Tarvik - ");
    }

    CDeskProgram desk;
};

}  // namespace

TEST_F(OptionsProgram, AllIsSetFromAFirstStartAndHoldsAfterTheNext) {
    // Without its settings file the desk behaves as on a first start.
    ASSERT_TRUE(QFile::remove(desk.Folder() + "/Tarvik.ini"));
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        CScene &scene = show.AddScene("Red in the second universe");
        // Universes count from 0 here, so 1 is what the dialogs call the second.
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
    desk.Press("LAN / WLAN");
    GoThroughWizard();
    Keys({"F5"});
    desk.Press("QMenuBar/Options");
    desk.Press("QMenu/Options");

    desk.Press("COptionsDlg/QListWidget[3,0]");  // Art-Net
    desk.Press("Add virtual node");
    ASSERT_NE(desk.WaitForWindow("^Add virtual node"), 0u);
    Keys({"Tab"});
    desk.Display().Type(TestNetwork::kTestAddress);
    Keys({"Tab", "Tab", "Tab", "Down", "Return"});  // its universe is the second
    ASSERT_NE(desk.WaitForWindow("^ArtNet"), 0u) << "asks for the network interface";
    Keys({"Return"});
    // The mode button is pressed again after each half second without light.
    ASSERT_TRUE(Until([&] { return wire->WaitForLevel(0, kRed, 500); }, [this] { desk.Press("ArtNet + Device"); }));

    // Port A isn't on the second universe yet. Were it red already, the check after the next steps
    // would prove nothing.
    EXPECT_FALSE(isPortARed());
    desk.Press("COptionsDlg/QListWidget[1,0]");  // the interfaces
    // The first press opens the list, whose entries live in a popup of their own, and the choice
    // counts only after Apply.
    for (const char *control : {"CPortBox/universe A", "QComboBoxPrivateContainer/DMX Universe 2", "CPortBox/Apply"}) {
        desk.Press(control);
    }
    ASSERT_TRUE(Until(isPortARed));

    desk.Press("COptionsDlg/QListWidget/Lock");
    desk.Press("CLockPage/Edition locked");
    desk.Enter("CLockPage/Password :/QLineEdit", "backstage");
    desk.Press("COptionsDlg/QListWidget/General");
    desk.Press("CLanguageBox/QComboBox");
    desk.Press("QComboBoxPrivateContainer/Deutsch");
    desk.Enter("CGeneralPage/QSpinBox", "11");
    Keys({"Return"});
    // The pattern also fits the German title, in case the language has changed by then.
    ASSERT_TRUE(Until([this] { return !IsShown("^Option"); }));
    desk.WaitForWindow("^Tarvik - ");
    Keys({"ctrl+s"});  // the node goes with the show, and so does the scene that plays
    ASSERT_EQ(desk.Close(), 0);

    // Assigning alone would build the new wire while the old one still exists, so the old one goes
    // first.
    wire.reset();
    wire = std::make_unique<CWire>(false);
    // The rack outlives the desk's first run, and its red from then would pass for the second
    // run's.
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
    // The language belongs to the whole process, so it is put back for the tests that follow.
    SetLanguage(0);
}

TEST_F(OptionsProgram, AnErrorIconOpensItsPage) {
    desk.Configure([](COptionsStore &options) { options.dmxMode = CAppSettings::ArtNet; });
    int taken = -1;
    // The port is taken where the desk runs, so the desk can't have it. It stays taken until the
    // descriptor is closed at the end.
    desk.OnItsComputer([&taken] { taken = TakePort(6454); });
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^ArtNet"), 0u);
    Keys({"Return"});
    // The press on the icon is the only way taken to the Art-Net page, so finding its button
    // proves that the icon opened it.
    desk.Press("tools/ArtNet");
    desk.Press("Add virtual node");
    EXPECT_NE(desk.WaitForWindow("^Add virtual node"), 0u);
    EXPECT_EQ(desk.Close(), 0);
    close(taken);
}
