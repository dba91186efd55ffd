#include <QThread>

#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

using Screen = CSorvaneProgram;

constexpr int kSecond = 8;  // the first channel of the second fixture

/// A scene for each name gives the first channel 10, 20, 30. One on the second page lights the second fixture.
std::function<void(ShowBuilder &)> ShowWith(const QStringList &names) {
    return [names](ShowBuilder &desk) {
        CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        CFixture &house = desk.AddFixture(GenericProfile::Rgb, 0, kSecond);
        quint8 level = 0;
        for (const QString &name : names) {
            CScene &scene = desk.AddScene(name);
            desk.AddStep(scene, 0, 1000, {{par, {level += 10, 0, 0}}});
            scene.triggers[CScene::StartTrigger].SetShortCut(QStringLiteral("F%1").arg(4 + level / 10));
        }
        CScene &light = desk.AddScene("House light", 1);
        desk.AddStep(light, 0, 1000, {{house, {200, 0, 0}}});
    };
}

}  // namespace

/// Sorvane is the only control: the desk is closed and opens another show, the link is cut, the remote is killed.
TEST(AnEveningWithSorvane, LightsOnlyWhatIsTapped) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.startSpServer = true;
        options.localAddresses.artNet = options.localAddresses.remoteServer = desk.Address();
    });
    desk.WriteShow("Evening.ol3", ShowWith({"Warm", "Cold", "Strobe"}));
    desk.WriteShow("Night.ol3", ShowWith({"Pyro", "Smoke", "Strobe", "Laser"}));
    CWire wire;
    Screen sorvane;
    sorvane.StartSorvane();  // it waits for the desk
    QThread::sleep(6);
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(sorvane.WaitForTile(2, Screen::kOff)) << sorvane.Output().toStdString();

    // The live commands hold from the second page, too.
    sorvane.TouchToolBar(1);
    ASSERT_TRUE(sorvane.WaitForTile(1, Screen::kNoTile));
    sorvane.TouchTile(0);
    ASSERT_TRUE(wire.WaitForLevel(kSecond, 200));
    sorvane.TouchMenu(Screen::kColors);
    sorvane.TouchCommands();
    for (const quint8 level : {0, 200}) {
        sorvane.TouchBlackOut();
        EXPECT_TRUE(wire.WaitForLevel(kSecond, level));
    }

    // The first scene is hidden, which holds when the remote is killed a moment later, and in this show alone.
    sorvane.TouchMenu(Screen::kScenes);
    sorvane.TouchToolBar(0);
    sorvane.HideFirstScene();
    ASSERT_TRUE(sorvane.WaitForTile(2, Screen::kNoTile));
    QThread::sleep(2);
    sorvane.Kill();
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.WaitForTile(1, Screen::kOff));
    EXPECT_TRUE(sorvane.WaitForTile(2, Screen::kNoTile));

    // Taps without a link: neither the scene nor the white comes when it returns.
    TestNetwork::Plug(sorvane.Address(), false);
    sorvane.TouchTile(0);
    QThread::sleep(10);
    sorvane.TouchTile(0);
    sorvane.TouchMenu(Screen::kColors);
    sorvane.TouchCommands();
    sorvane.TouchBlackOut();
    sorvane.TouchMenu(Screen::kScenes);
    QThread::sleep(3);
    desk.Display().Key("F7");
    ASSERT_TRUE(wire.WaitForLevel(0, 30));
    TestNetwork::Plug(sorvane.Address(), true);
    ASSERT_TRUE(sorvane.WaitForTile(1, Screen::kOn));
    QThread::sleep(3);
    EXPECT_EQ(wire.History(0), (std::vector<quint8>{0, 30}));
    EXPECT_EQ(wire.History(kSecond), (std::vector<quint8>{0, 200, 0, 200}));

    EXPECT_EQ(desk.Close(), 0);
    desk.StartDesk({"Night.ol3"});
    ASSERT_TRUE(sorvane.WaitForTile(2, Screen::kOff));
    sorvane.TouchTile(0);  // not hidden
    ASSERT_TRUE(wire.WaitForLevel(0, 10));
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}

TEST(QuorbelWithTheDesk, WaitsForIt) {
    CQuorbelProgram panel;
    panel.StartPanel();
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.startSpServer = true;
        options.localAddresses.remoteServer = desk.Address();
    });
    desk.WriteShow("Evening.ol3", ShowWith({"Warm"}));
    QThread::sleep(5);
    desk.StartDesk({"Evening.ol3"});
    EXPECT_TRUE(panel.Shows({90, 95}, false));
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}
