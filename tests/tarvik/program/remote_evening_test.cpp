#include <QFile>
#include <QNetworkDatagram>
#include <QThread>
#include <QUdpSocket>
#include <csignal>

#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/standin/json_device.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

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

/// What it has written down.
QByteArray SettingsOf(const CSorvaneProgram &sorvane) {
    QFile file(sorvane.Folder() + "/Sorvane.ini");
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// Waits until a remote on the test's network has looked for a desk again, in vain.
bool SearchesAgain() {
    constexpr int kSearches = 2;
    QUdpSocket desk;
    EXPECT_TRUE(desk.bind(QHostAddress::AnyIPv4, 8093));
    for (int i = 0; i < kSearches; ++i) {
        if (!desk.hasPendingDatagrams() && !desk.waitForReadyRead(30000)) {
            return false;
        }
        desk.receiveDatagram();
    }
    return true;
}

void Move(const CProgramUnderTest &program, const QString &address) {
    program.OnItsComputer([&] {
        TestNetwork::Configure("address del " + program.Address() + "/24 dev eth0\naddress add " + address +
                               "/24 broadcast 10.0.0.255 dev eth0\n");
    });
}

}  // namespace

/// Sorvane is the only control: the desk is closed and opens another show, the link is cut, the remote is killed.
TEST(AnEveningWithSorvane, LightsOnlyWhatIsTapped) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", ShowWith({"Warm", "Cold", "Strobe"}));
    desk.WriteShow("Night.ol3", ShowWith({"Pyro", "Smoke", "Strobe", "Laser"}));
    CWire wire;
    CSorvaneProgram sorvane;
    sorvane.StartSorvane();
    ASSERT_TRUE(SearchesAgain());
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(sorvane.Shows("Strobe", false)) << sorvane.Output().toStdString();

    // The live commands hold from the second page, too.
    sorvane.Press("Zone 2");
    sorvane.Press("House light");
    ASSERT_TRUE(wire.WaitForLevel(kSecond, 200));
    sorvane.PressMenu("Colours and commands");
    sorvane.Press("Commands");
    for (const quint8 level : {0, 200}) {
        sorvane.Press("Black-out");
        EXPECT_TRUE(wire.WaitForLevel(kSecond, level));
    }

    // A scene is hidden, which holds when the remote is killed a moment later, and in this show alone.
    sorvane.PressMenu("Scenes");
    sorvane.Press("Zone 1");
    sorvane.HideScene("Warm");
    ASSERT_TRUE(Until([&] { return !sorvane.IsFound("Warm"); }));
    ASSERT_TRUE(Until([&] { return SettingsOf(sorvane).contains("Warm"); }));
    sorvane.Kill();
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Cold", false));
    EXPECT_FALSE(sorvane.IsFound("Warm"));

    // Taps without a link: neither the scene nor the black-out comes when it returns.
    const QImage linked = sorvane.PictureOf("CLinkIndicator");
    TestNetwork::Plug(sorvane.Address(), false);
    sorvane.Press("Cold");
    ASSERT_TRUE(Until([&] { return sorvane.PictureOf("CLinkIndicator") != linked; }));
    sorvane.Press("Cold");
    sorvane.PressMenu("Colours and commands");
    sorvane.Press("Commands");
    sorvane.Press("Black-out");
    sorvane.PressMenu("Scenes");
    desk.Display().Key("F7");
    ASSERT_TRUE(wire.WaitForLevel(0, 30));
    TestNetwork::Plug(sorvane.Address(), true);
    ASSERT_TRUE(sorvane.Shows("Strobe", true));
    QThread::sleep(3);
    EXPECT_EQ(wire.History(0), (std::vector<quint8>{0, 30}));
    EXPECT_EQ(wire.History(kSecond), (std::vector<quint8>{0, 200, 0, 200}));

    EXPECT_EQ(desk.Close(), 0);
    desk.StartDesk({"Night.ol3"});
    ASSERT_TRUE(sorvane.Shows("Pyro", false));
    QThread::sleep(1);  // a tap at once would mean "Warm"
    sorvane.Press("Pyro");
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
    ASSERT_TRUE(SearchesAgain());
    desk.StartDesk({"Evening.ol3"});
    EXPECT_TRUE(panel.Shows("Warm", false));
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}

/// The desk opens another show while the tablet sleeps, gets another address, as the remotes do, and goes home. A
/// device plays on until it comes back.
TEST(AnEveningWithBothRemotes, TheyPlayWhatTheyShow) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", ShowWith({"Warm", "Cold", "Strobe"}));
    desk.WriteShow("Night.ol3", ShowWith({"Pyro", "Smoke", "Laser", "Fog"}));
    CWire wire;
    const CJsonDevice device(TestNetwork::kTestAddress, "10.0.0.255");
    desk.StartDesk({"Evening.ol3"});
    CSorvaneProgram sorvane;
    CQuorbelProgram panel;
    sorvane.StartSorvane();
    panel.StartPanel();
    const auto bothShow = [&](const QString &scene) {
        return sorvane.Shows(scene, false) && panel.Shows(scene, false);
    };
    /// Again and again, until the remote has found the desk.
    const auto plays = [&wire](CProgramUnderTest &remote, const QString &scene, quint8 level) {
        const bool isOn = Until([&] { return wire.WaitForLevel(0, level, 100); }, [&] { remote.Press(scene); }, 2000);
        remote.Press(scene);
        return isOn && wire.WaitForLevel(0, 0);
    };
    ASSERT_TRUE(bothShow("Warm"));
    const QPoint warm = sorvane.Find("Warm").center();

    sorvane.Signal(SIGSTOP);
    desk.Display().Key("ctrl+o");
    ASSERT_TRUE(desk.EnterFile("^Open", desk.Home() + "/Night.ol3"));
    EXPECT_TRUE(panel.Shows("Pyro", false));
    QThread::sleep(3);
    sorvane.Display().Tool({"mousemove", QString::number(warm.x()), QString::number(warm.y()), "click", "1"});
    sorvane.Signal(SIGCONT);
    EXPECT_TRUE(sorvane.Shows("Pyro", false));
    EXPECT_TRUE(plays(panel, "Smoke", 20) && plays(sorvane, "Laser", 30));
    EXPECT_EQ(wire.History(0), (std::vector<quint8>{0, 20, 0, 30, 0})) << "the tap meant \"Warm\"";

    Move(desk, "10.0.0.77");
    EXPECT_TRUE(plays(panel, "Smoke", 20)) << panel.SavedPicture();
    EXPECT_TRUE(plays(sorvane, "Laser", 30)) << sorvane.SavedPicture();
    Move(panel, "10.0.0.78");
    EXPECT_TRUE(plays(panel, "Fog", 40)) << panel.SavedPicture();
    Move(sorvane, "10.0.0.79");
    EXPECT_TRUE(plays(sorvane, "Fog", 40)) << sorvane.SavedPicture();

    EXPECT_EQ(desk.Close(), 0);
    EXPECT_TRUE(bothShow("Noon"));
    desk.StartDesk({"Evening.ol3"});
    EXPECT_TRUE(bothShow("Cold"));
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}
