/*
 * Takes away and gives back parts of a desk's network (its own address, interfaces, an Art-Net
 * node) and checks that light returns to each output without help. The fixture sets up one desk, a
 * rack of three interfaces and a node; tests break something, look for the desk's warning icon,
 * mend it and wait for red on channel 0. The waiting helpers demand frames newer than their own
 * call, so light from before a fault can't pass for recovery. Other tests cover the replacement of
 * a failed interface, the choice between node and interfaces, and the dark frames sent when a show
 * is replaced.
 */
#include <gtest/gtest.h>

#include "tests/harness/address.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;
constexpr int kOutput = 2;  // how a port is used

enum { kFirst, kSecond, kNeighbours };  // the last one is somebody else's

/// A desk that plays one universe on two interfaces and an Art-Net node, in a network where things happen.
struct NetworkedShow : testing::Test {
    NetworkedShow() {
        // The rack's second and third interface live at .51 and .52. Nothing uses .53 until a test
        // moves an interface there.
        TestNetwork::Configure(
            "address add 10.0.0.51/24 dev lan\n"
            "address add 10.0.0.52/24 dev lan\n"
            "address add 10.0.0.53/24 dev lan\n");
        // The order gives the indices of the enum above: 0, 1 and the neighbours' 2.
        for (const char *address : {"10.0.0.1", "10.0.0.51", "10.0.0.52"}) {
            rack.Add(address);
        }
        desk.WriteFadingShow("Evening.ol3");
        desk.Configure([this](COptionsStore &options) {
            options.wizard.useEthernet = true;
            options.dmxMode = CAppSettings::InterfacesAndArtNet;
            options.startSpServer = true;
            options.localAddresses.devices = options.localAddresses.artNet = options.localAddresses.remoteServer =
                desk.Address();
            options.devicesOpen = {{"E00001", true}, {"E00002", true}, {"E00003", false}};
            // Device 2 comes first, so deviceConfigs[0] belongs to kSecond and deviceConfigs[1] to
            // kFirst. Tests that change a universe by index rely on this.
            for (const int number : {2, 1}) {
                DeviceConfig &config = options.deviceConfigs.emplace_back();
                config.deviceId = number;
                // The second value is the universe, counted from 0, so port A of both interfaces
                // plays the first one.
                config.ports[0] = {kOutput, 0, 512, 0};
            }
        });
    }
    ~NetworkedShow() override {
        TestNetwork::Configure(
            "address del 10.0.0.51/24 dev lan\n"
            "address del 10.0.0.52/24 dev lan\n"
            "address del 10.0.0.53/24 dev lan\n");
    }

    void Move(int number, const QString &address) {
        rack.With(number, [&](CWiredInterface &interface) { interface.settings.SetAddress(address); });
    }

    /// Whether the light comes from now on.
    bool IsBack(int number) {
        // The old output is wiped first, or the frame from before the fault would count as light.
        rack.With(number, [](CWiredInterface &interface) { interface.outputs = {}; });
        return Until([&] {
            return rack.With(number, [](const CWiredInterface &it) { return it.outputs[0].startsWith(char(kRed)); });
        });
    }
    bool IsNodeBack() {
        // The node keeps its old frames, so only one beyond this count can prove a return. Tests
        // call Record() on a node before they ask.
        const size_t before = node->Recorded().size();
        return Until([&] {
            const auto frames = node->Recorded();
            return frames.size() > before && frames.back().Level(0) == kRed;
        });
    }
    /// An icon blinks while something is missing.
    bool Misses(const QString &icon) { return !desk.Find("tools/" + icon).isNull(); }
    bool MissesNothing() {
        // Both icons must be gone at the same moment, as one may still blink when the other has
        // stopped.
        return Until([this] { return !desk.IsFound("tools/Network") && !desk.IsFound("tools/ArtNet"); });
    }
    /// The longest time without a frame since the last call.
    qint64 LongestGapMs(int number) {
        return rack.With(number, [](CWiredInterface &interface) {
            qint64 gap = 0;
            for (size_t i = 1; i < interface.frames.size(); ++i) {
                gap = std::max(gap, interface.frames[i].timeUs - interface.frames[i - 1].timeUs);
            }
            interface.frames.clear();
            return gap / 1000;
        });
    }

    CDeskProgram desk;
    CInterfaceRack rack{"10.0.0.255"};
    // Optional, so that a test can switch the node off with reset() and on with emplace(). A new
    // node has recorded nothing, so Record() has to follow.
    std::optional<CWire> node{std::in_place};
};

}  // namespace

TEST_F(NetworkedShow, EachOutputIsBackWithoutAClickAndTheOthersNeverStop) {
    // After a power cut the desk is there before its network.
    TakeAddress(desk);
    desk.Start({"Evening.ol3"});
    ASSERT_NE(desk.WaitForWindow("^Device"), 0u);
    GiveAddress(desk);
    ASSERT_NE(desk.WaitForWindow("^Tarvik - .*Evening"), 0u) << desk.Output().toStdString();
    desk.Press("CPageWnd/Red");
    node->Record();
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(IsNodeBack());
    EXPECT_TRUE(AnswersRemotes(desk.Address()));

    // A cable is pulled, and the interface has another address when it is back.
    EXPECT_TRUE(MissesNothing());
    // Called for its side effect: the frames so far are dropped, and the next call measures just
    // the time of the pulled cable.
    LongestGapMs(kFirst);
    CableFaults pulled;
    pulled.isDead = true;
    rack.SetFaults(kSecond, pulled);
    EXPECT_TRUE(Misses("Network"));
    // The move happens while the cable is still out, so the interface never answers at its old
    // address again and the desk has to find it anew.
    Move(kSecond, "10.0.0.53");
    rack.SetFaults(kSecond, {});
    EXPECT_TRUE(IsBack(kSecond));
    // The working interface may not pause for half a second while the desk misses and seeks the
    // other one.
    EXPECT_LT(LongestGapMs(kFirst), 500);

    // The desk's own network goes and comes.
    EXPECT_TRUE(MissesNothing());
    // Marks where the outage begins in the recording, as frames from before it don't matter for
    // the check below.
    const size_t before = node->Recorded().size();
    TakeAddress(desk);
    EXPECT_TRUE(Misses("ArtNet"));
    GiveAddress(desk);
    EXPECT_TRUE(IsNodeBack());
    const auto frames = node->Recorded();
    // A single dark frame on the way out or back would black out the stage, so each one since the
    // mark is checked, not just the last.
    EXPECT_TRUE(std::none_of(frames.begin() + long(before), frames.end(), std::mem_fn(&CWire::Frame::IsDark)))
        << "it keeps its light";
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(AnswersRemotes(desk.Address()));
    EXPECT_EQ(desk.Close(), 0);

    // One interface has no power when the desk starts again.
    rack.SetFaults(kFirst, pulled);
    desk.StartDesk({"Evening.ol3"});
    desk.Press("CPageWnd/Red");
    EXPECT_TRUE(IsBack(kSecond));
    EXPECT_TRUE(IsNodeBack());
    rack.SetFaults(kFirst, {});
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_EQ(desk.Close(), 0);

    // The third interface was marked as not to be opened, and in both runs it must have got no
    // frame and no desk.
    const auto isUntouched = [](const CWiredInterface &it) { return it.frames.empty() && !it.hasDesk; };
    EXPECT_TRUE(rack.With(kNeighbours, isUntouched));
    // The outages must not have changed the saved mode, or the next start would leave out one kind
    // of output.
    desk.Configure([](COptionsStore &options) { EXPECT_EQ(options.dmxMode, CAppSettings::InterfacesAndArtNet); });
}

TEST_F(NetworkedShow, ComesToLightWithoutAHandWhateverIsLateOrMoved) {
    desk.WriteShow("House.ol3", [](ShowBuilder &show) {
        CScene &scene = show.AddScene("Red");
        // Universes 0 and 2 each get a red lamp, so that the two interfaces can be checked apart.
        show.AddStep(scene, 0, 1000,
                     {{show.AddFixture(GenericProfile::Rgb, 0, 0), {kRed, 0, 0}},
                      {show.AddFixture(GenericProfile::Rgb, 2, 0), {kRed, 0, 0}}});
        show.Start(scene);
    });
    desk.Configure([this](COptionsStore &options) {
        // Later starts name no file, so the desk has to open this show by itself.
        options.lastShow.path = desk.Home() + "/House.ol3";
        options.devicesOpen = {{"E00001", true}, {"E00003", false}};  // the second one is new
        options.devicesInUse = {{"E00001", true}};
        // Two universes are 0 and 1, so the second lamp's universe 2 lies beyond what the settings
        // allow for.
        options.nbUniverses = 2;  // the show has come from a greater desk
        // This is device 2, the second interface: it shows red only if universe 2 is played.
        options.deviceConfigs[0].ports[0].universe = 2;
    });
    const auto start = [this] {
        desk.Start();
        // A failed assertion leaves just this lambda, and the test goes on.
        ASSERT_NE(desk.WaitForWindow("^Tarvik - .*House"), 0u) << desk.Output().toStdString();
    };
    const auto isAllBack = [this] { return IsBack(kFirst) && IsBack(kSecond) && IsNodeBack() && MissesNothing(); };

    // Interfaces and node need longer than the computer.
    CableFaults off;
    off.isDead = true;
    rack.SetFaults(kFirst, off);
    rack.SetFaults(kSecond, off);
    // The node is gone before the desk starts, so nothing at all answers at first.
    node.reset();
    start();
    EXPECT_TRUE(Misses("Network"));
    rack.SetFaults(kFirst, {});
    // The first interface must light up while the second one and the node are still missing.
    EXPECT_TRUE(IsBack(kFirst));
    rack.SetFaults(kSecond, {});
    node.emplace();
    node->Record();
    EXPECT_TRUE(isAllBack());

    // The node goes and comes.
    node.reset();
    EXPECT_TRUE(Misses("ArtNet"));
    node.emplace();
    node->Record();
    EXPECT_TRUE(isAllBack());
    // Killed rather than closed, so the next start follows a run without an orderly end.
    desk.Kill();

    // The computer's card has another address, and nobody answers the wizard.
    desk.Configure(
        [](COptionsStore &options) { options.wizard.showStartPage = options.wizard.showDevicesPage = true; });
    desk.OnItsComputer([this] {
        // The settings still name the old address, which no longer exists on this card. The
        // network stays the same, so interfaces and node can be reached from .99.
        TestNetwork::Configure("address del " + desk.Address() +
                               "/24 dev eth0\naddress add 10.0.0.99/24 broadcast 10.0.0.255 dev eth0\n");
    });
    start();
    EXPECT_TRUE(isAllBack());
    EXPECT_TRUE(AnswersRemotes("10.0.0.99"));
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(NetworkedShow, ASpareInterfacePlaysWhatAFailedOneHadAlsoAfterARestart) {
    constexpr int kUniverse = 2, kSpare = kNeighbours;
    desk.WriteShow("Tour.ol3", [](ShowBuilder &show) {
        CScene &scene = show.AddScene("Red");
        show.AddStep(scene, 0, 1000, {{show.AddFixture(GenericProfile::Rgb, kUniverse, 0), {kRed, 0, 0}}});
        show.Start(scene);
    });
    desk.Configure([this](COptionsStore &options) {
        options.lastShow.path = desk.Home() + "/Tour.ol3";
        // With no saved choice, the third interface isn't marked as somebody else's and may step
        // in here.
        options.devicesOpen.clear();
        // Index 1 is device 1, the first interface. Its port A plays universe 2, the only one that
        // the show lights, and device 2 stays on universe 0. Red on the spare can therefore only
        // come from what the first one had.
        options.deviceConfigs[1].ports[0].universe = kUniverse;
        options.deviceConfigs[1].ports[1] = {kOutput, kUniverse + 1, 512, 0};
    });
    CableFaults off;
    off.isDead = true;
    // The spare is off at the start and comes only after the failure, so it can't have been given
    // a part of its own before.
    rack.SetFaults(kSpare, off);
    desk.StartDesk();
    EXPECT_TRUE(IsBack(kFirst));
    rack.SetFaults(kFirst, off);
    EXPECT_TRUE(Misses("Network"));
    rack.SetFaults(kSpare, {});
    EXPECT_TRUE(IsBack(kSpare));
    EXPECT_EQ(desk.Close(), 0);
    // The first interface is still dead here, so the spare must play its part again from what was
    // saved.
    desk.StartDesk();
    EXPECT_TRUE(IsBack(kSpare));
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(NetworkedShow, InterfacesPlayWhileItHasNoNodeAndTheNextNodePlaysByItself) {
    node.emplace(false);  // only an entry in the show knows of it
    desk.WriteShow("Node.ol3", [](ShowBuilder &show) {
        show.show.Content().artNetNodes = QStringList("10.0.0.1|0x00|Box||1|0;0;0x00");
        CScene &scene = show.AddScene("Red");
        show.AddStep(scene, 0, 1000, {{show.AddFixture(GenericProfile::Rgb, 0, 0), {kRed, 0, 0}}});
        show.Start(scene);
    });
    // In this mode the interfaces are not asked for, which makes their light after the node's
    // removal a stand-by.
    desk.Configure([](COptionsStore &options) { options.dmxMode = CAppSettings::ArtNet; });
    desk.StartDesk({"Node.ol3"});
    ASSERT_TRUE(node->WaitForLevel(0, kRed));
    desk.Press("QMenuBar/Options");
    desk.Press("QMenu/Options");
    desk.Press("COptionsDlg/QListWidget/Art-Net");
    desk.Press("COptionsDlg/Remove");
    // Without a node left, the interfaces take over the show, and the node that was removed must
    // be told to go dark.
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(node->WaitForLevel(0, 0));

    desk.Press("Add virtual node");
    ASSERT_NE(desk.WaitForWindow("^Add virtual node"), 0u);
    desk.Display().Key("Tab");
    desk.Display().Type(TestNetwork::kTestAddress);
    desk.Display().Key("Return");
    // The new entry alone brings the light back; no mode is chosen again.
    EXPECT_TRUE(node->WaitForLevel(0, kRed));
    EXPECT_EQ(desk.Close(), 0);
    // The interfaces played for a while, but the saved mode is still the one that the user chose.
    desk.Configure([](COptionsStore &options) { EXPECT_EQ(options.dmxMode, CAppSettings::ArtNet); });
}

TEST_F(NetworkedShow, TheFirstNetworkThatComesIsTakenWhereThereWasNoChoice) {
    // Empty addresses mean that no network was ever chosen, so the desk asks once each for
    // interfaces, Art-Net and the remotes' server.
    desk.Configure([](COptionsStore &options) { options.localAddresses = {}; });
    TakeAddress(desk);
    desk.Start({"Evening.ol3"});
    for (const char *question : {"^Device", "^ArtNet", "^Start Smartphones server"}) {
        desk.CloseDialog(question, "Return");  // "Localhost" is all that it offers
    }
    ASSERT_NE(desk.WaitForWindow("^Tarvik - .*Evening"), 0u) << desk.Output().toStdString();
    desk.Press("CPageWnd/Red");
    node->Record();
    // Given only after all questions are answered, so the desk itself has to leave "Localhost" for
    // the new network.
    GiveAddress(desk);
    EXPECT_TRUE(IsBack(kFirst));
    EXPECT_TRUE(IsNodeBack());
    EXPECT_TRUE(AnswersRemotes(desk.Address()));
    EXPECT_EQ(desk.Close(), 0);
}

/// Receivers hold the last frame that they got.
TEST(ArtNetOfTheDesk, GoesDarkForAMomentWhereTheNextShowPlaysNothing) {
    for (const bool isToAll : {true, false}) {
        CDeskProgram desk;
        desk.JoinNetwork();
        desk.Configure([isToAll](COptionsStore &options) { options.artNetOut.allUniverses = isToAll; });
        const auto nodeAt = [](const char *address) { return QStringList(QString(address) + "|0x00|Box||1|0;0;0x00"); };
        desk.WriteShow("Red.ol3", [&](ShowBuilder &show) {
            show.show.Content().artNetNodes = nodeAt("10.0.0.1");
            CScene &scene = show.AddScene("Red");
            show.AddStep(scene, 0, 1000, {{show.AddFixture(GenericProfile::Rgb, 0, 0), {kRed, 0, 0}}});
            show.Start(scene);
        });
        // The next show names another node, so its own list no longer leads to the receiver that
        // still holds red.
        desk.WriteShow("Empty.ol3", [&](ShowBuilder &show) { show.show.Content().artNetNodes = nodeAt("10.0.0.250"); });
        CWire wire(false);
        desk.StartDesk({"Red.ol3"}, "Red");
        ASSERT_TRUE(wire.WaitForLevel(0, kRed));
        desk.Display().Key("ctrl+o");
        desk.Press("CMessageBox/Yes");  // the scene may be stopped
        ASSERT_TRUE(desk.EnterFile("^Open", desk.Home() + "/Empty.ol3"));
        ASSERT_TRUE(wire.WaitForLevel(0, 0)) << isToAll;
        wire.Record();
        std::vector<CWire::Frame> dark;
        ASSERT_TRUE(Until([&] {
            // The last frame has to be over a second old, which tells the end of the dark frames
            // from a pause between two of them.
            dark = wire.Recorded();
            return !dark.empty() && std::chrono::steady_clock::now() - dark.back().time > std::chrono::seconds(1);
        })) << "then it is silent";
        EXPECT_TRUE(std::all_of(dark.begin(), dark.end(), std::mem_fn(&CWire::Frame::IsDark)));
        // One dark frame could get lost, so they must go on for more than a second before the
        // silence.
        EXPECT_GT(dark.back().time - dark.front().time, std::chrono::milliseconds(1000)) << isToAll;
        EXPECT_EQ(desk.Close(), 0);
    }
}
