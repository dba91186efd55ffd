/*
 * Lets the desk talk to remote clients, Art-Net nodes and the visualiser over real UDP sockets on
 * addresses of this machine, and checks the icons that report errors. Links is both the test
 * fixture and the published main window, so code that asks for the main window reaches this desk's
 * live controls. Client and StandIn play the other side. Messages arrive through the event loop,
 * so tests wait for their effect instead of checking at once, while lists of what plays and DMX
 * levels go out when a test calls Tick.
 */
#include <gtest/gtest.h>

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QMainWindow>
#include <QTemporaryDir>
#include <QToolBar>

#include "common/network/artnet_manager.h"
#include "common/network/sp_link.h"
#include "common/windows/shell/error_icons.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/links/device_links.h"
#include "tarvik/shell/links/error_rows.h"
#include "tarvik/shell/links/remote_link.h"
#include "tarvik/shell/links/visualiser_link.h"
#include "tarvik/shell/playing/live_controls.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"
#include "tests/harness/network.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/shell/listening_desk.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// The DMX thread needs a receiver for its input; this one drops everything, because no test here
// looks at input data.
struct Silence : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8 *, bool) override {}
    void Text(const QString &) override {}
};

/// The parts of the main window that speak to the network.
struct Links : testing::Test, CMainWnd {
    Links() {
        desk.desk.state.started = true;
        links.SetThread(thread);
        // Client uses the same two ports the other way round: it sends to 18193, where the desk
        // listens, and hears on 18194.
        desk.options.remoteServer = {18193, 18194};
        desk.options.localAddresses.remoteServer = LoopbackAddress();
    }
    // Runs before any member is destroyed, so the links close while the thread and the windows
    // they refer to are still alive.
    ~Links() override { links.Close(); }
    LiveControls &Live() override { return live; }

    bool ShowsError(Connection connection) const { return desk.options.errorFlags[connection]; }

    ShowBuilder desk;
    // Published while the members below don't exist yet. Live() refers to the last but one of
    // them, so nothing may use it before the constructor has finished.
    CPublishedMainWnd published{*this};
    QMainWindow window;
    CDeskWindows windows;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), nullptr};
    Silence silence;
    CDmxThread thread{devices, 4, silence};
    CMainActions actions{window};
    CTicker ticker{windows};
    CErrorIcons errors{desk.options.errorFlags, DeskErrorRows()};
    CDeviceLinks links{window, devices, errors};
    CRemoteLink remote{windows, links, actions};
    CVisualiserLink visualiser{links, actions, ticker};
    CLiveControls live{windows, remote};
    CBoxAnswers boxes;
};

/// A remote client that knows pages, on an address of its own.
struct Client : StandIn {
    // Each request waits for its answer, which keeps the order fixed. The second request brings
    // two messages: the first is kept as state, the other is taken here, so that a test's first
    // Hear gets what the test itself has caused.
    explicit Client(int host) : StandIn(LoopbackAddress(host), 18194) {
        Say(R"({"typ":25})");
        Hear();
        Say(R"({"typ":6})");
        state = Hear();
        EXPECT_EQ(Hear()["typ"].toInt(), int(SpKind::TimeLine));
    }
    void Say(const QByteArray &message) { Send(message, LoopbackAddress(), 18193); }
    // Collects datagrams until they make up a whole message. If none comes in time the result is
    // an empty object, whose numbers read as 0 and whose lists are empty.
    QJsonObject Hear() {
        for (QByteArray datagram = Next(); !datagram.isNull(); datagram = Next()) {
            if (const auto message = pieces.Feed(datagram, QHostAddress())) {
                return QJsonDocument::fromJson(*message).object();
            }
        }
        return {};
    }
    SpReassembler pieces;
    QJsonObject state;
};

// A name that is missing on the way gives an empty list and no failure, so tests check the size
// before they use an entry.
QJsonArray ListOf(const QJsonObject &message, const char *name) {
    return message["content"].toObject()[name].toObject()["content"].toArray();
}

}  // namespace

TEST_F(Links, ClientsPlayScenesAndSeeWhatPlays) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene("Red", 1);
    desk.AddStep(scene, 0, 1000, {{par, {255, 0, 0}}});
    remote.StartSpServer();
    ASSERT_TRUE(remote.IsRunning());
    Client client(2);
    const QJsonArray scenes = ListOf(client.state, "scn");
    ASSERT_EQ(scenes.size(), 1);
    EXPECT_EQ(scenes[0].toObject()["n"].toString(), "Red");
    EXPECT_EQ(scenes[0].toObject()["a"].toInt(), 1);
    EXPECT_TRUE(ListOf(client.state, "trg").isEmpty());

    // The first two messages name a scene and a page that don't exist and have to be ignored. They
    // go ahead of the valid one, so they have been dealt with by the time the scene plays.
    client.Say(R"({"typ":8,"content":{"id":9,"a":1,"s":true}})");
    client.Say(R"({"typ":8,"content":{"id":1,"a":-1,"s":true}})");
    client.Say(R"({"typ":8,"content":{"id":1,"a":1,"s":true}})");
    ASSERT_TRUE(QTest::qWaitFor([&] { return desk.show.playback.IsScenePlaying(&scene); }));
    desk.Tick();
    EXPECT_EQ(desk.Output(0, 0), 255);
    remote.Tick();
    remote.Tick();
    // Three starts were sent and each is answered with two messages, even the two that found no
    // scene, which makes 6.
    for (int i = 0; i < 6; ++i) {  // colour and commands after each start
        EXPECT_EQ(client.Hear()["typ"].toInt(), int(i % 2 ? SpKind::Command : SpKind::Color));
    }
    // Two ticks have passed, but only the first had something new to tell, so a single list
    // arrives.
    EXPECT_TRUE(ListOf(client.Hear(), "scn").at(0).toObject()["s"].toBool());
    EXPECT_TRUE(client.IsQuiet()) << "one list for each tick that needs it";

    remote.StopSpServer();
    client.Say(R"({"typ":8,"content":{"id":1,"a":1,"s":false}})");
    // Gives the message time to arrive if anyone still listened. The scene goes on playing because
    // the request to stop it reaches nobody.
    QTest::qWait(50);
    EXPECT_TRUE(desk.show.playback.IsScenePlaying(&scene));
}

TEST_F(Links, AClientsPressRunsTheListedButtonsToo) {
    CFakePages pages;
    windows.pages = &pages;
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene("Red", 1);
    desk.AddStep(scene, 0, 1000, {{par, {255, 0, 0}}});
    CPage &page = desk.Page(1);
    CTriggerButtonData &all = page.AddTriggerButton("All"), &one = page.AddTriggerButton("One");
    one.scenes.push_back({1, 0, &page, &scene, true});
    // "All" lists only the button "One", and only "One" lists the scene. The client presses "All",
    // so the scene can play only if the press is passed on.
    all.buttons.push_back({1, 1, &page, &one, true});
    remote.StartSpServer();
    Client client(2);
    client.Say(R"({"typ":9,"content":{"id":1,"a":1,"s":true}})");
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.show.playback.IsScenePlaying(&scene); }));
}

TEST_F(Links, BlackOutOfOneClientShowsOnTheOthers) {
    remote.StartSpServer();
    // Different loopback addresses make these two separate clients, although they use the same
    // port.
    Client one(2), two(3);
    one.Say(R"({"typ":11,"content":{"bo":true,"dim":50,"speed":50}})");
    EXPECT_TRUE(two.Hear()["content"].toObject()["bo"].toBool());
    EXPECT_TRUE(desk.show.live.blackOut);
    // The sender knows what it has sent and gets no echo; a change made at the desk, as below,
    // goes to both.
    EXPECT_TRUE(one.IsQuiet());
    live.SetBlackOut(false, false);
    // The default is true, so a missing field or a missing message fails here instead of passing
    // as false.
    EXPECT_FALSE(one.Hear()["content"].toObject()["bo"].toBool(true));
    EXPECT_EQ(two.Hear()["typ"].toInt(), 11);
}

TEST_F(Links, TheServerGoesToTheAddressThatIsChosenWhileItRuns) {
    remote.StartSpServer();
    desk.options.localAddresses.remoteServer = TestNetwork::kTestAddress;
    // The server is already running on the loopback address and has to move without being stopped
    // and started by hand. An answer at the new address shows that it did.
    links.network.FollowChoices();
    StandIn client(TestNetwork::kTestAddress, 18194);
    client.Send(R"({"typ":25})", TestNetwork::kTestAddress, 18193);
    client.Send(R"({"typ":6})", TestNetwork::kTestAddress, 18193);
    EXPECT_FALSE(client.Next().isNull());
}

TEST_F(Links, ClientsHearWhenTheTimeLineDoesNotStart) {
    remote.StartSpServer();
    Client client(2);
    // No time line has been set up, so neither way of starting it can work. The client must be
    // told so, or it would go on showing a running one.
    for (const char *start : {R"({"typ":23,"content":{"play":true}})", R"({"typ":23,"content":{"go":true}})"}) {
        client.Say(start);
        const QJsonObject answer = client.Hear();
        EXPECT_EQ(answer["typ"].toInt(), int(SpKind::TimeLine));
        EXPECT_FALSE(answer["content"].toObject()["play"].toBool(true));
    }
}

TEST_F(Links, ClientsHoldChannels) {
    desk.AddFixture(GenericProfile::Rgb, 0, 0);
    remote.StartSpServer();
    Client client(2);
    client.Say(R"({"typ":13,"content":{"universe":0,"channels":[{"c":1,"l":77,"s":true},{"c":2,"l":9,"s":true}]}})");
    // The desk has 4 universes, so universe 99 is ignored. The next message lets go of channel 2,
    // and of the two held channels only channel 1 with level 77 is left.
    client.Say(R"({"typ":12,"content":{"univ":99,"chan":1,"level":7,"s":true}})");
    client.Say(R"({"typ":12,"content":{"univ":0,"chan":2,"level":0,"s":false}})");
    ASSERT_TRUE(QTest::qWaitFor([&] { return remote.HeldChannels().size() == 1; }));
    EXPECT_EQ(desk.Output(0, 1), 77);

    // The desk is started again, and whoever comes then can release what the show has kept.
    const QTemporaryDir folder;
    desk.show.saver.Save(folder.filePath("held.ol3"), {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok);
    // A new show lets go of the held channels, so what is found below can only have come from the
    // file.
    desk.show.NewShow();
    EXPECT_TRUE(remote.HeldChannels().isEmpty());
    ASSERT_TRUE(desk.show.LoadFromFile(folder.filePath("held.ol3")).ok);
    // A second link that has never heard from the client, as after a restart. It has to learn from
    // the loaded show which channels are held.
    CRemoteLink next(windows, links, actions);
    next.TakeShowLevels();
    ASSERT_EQ(next.HeldChannels().size(), 1);
    EXPECT_EQ(next.HeldChannels()[0].level, 77);
}

TEST_F(Links, AMissingNetworkIsAskedForAndTold) {
    // Another card takes the place of one that has gone, if there is only one.
    desk.options.localAddresses.artNet = "203.0.113.7";
    links.StartArtNet(true);
    EXPECT_TRUE(links.ArtNet()->IsOpen());
    EXPECT_EQ(desk.options.localAddresses.artNet, TestNetwork::kTestAddress);
    EXPECT_EQ(boxes.Said(), QStringList());
    links.Close();
    // With a second card there is no single replacement any more, so the user has to be asked.
    TestNetwork::Configure("address add 10.0.5.1/24 dev lan\n");

    // A cancelled question changes nothing.
    desk.options.localAddresses.artNet = "203.0.113.7";
    desk.options.dmxMode = CAppSettings::InterfacesAndArtNet;
    boxes.Cancel();
    links.StartArtNet(true);
    EXPECT_FALSE(links.ArtNet()->IsOpen());
    EXPECT_EQ(desk.options.localAddresses.artNet, "203.0.113.7");
    EXPECT_EQ(desk.options.dmxMode, CAppSettings::InterfacesAndArtNet);
    EXPECT_FALSE(ShowsError(Connection::ArtNet));

    // What the user chose is kept.
    desk.options.localAddresses.remoteServer = "203.0.113.7";
    remote.StartSpServer();
    EXPECT_TRUE(remote.IsRunning());
    EXPECT_NE(desk.options.localAddresses.remoteServer, "203.0.113.7");
    // One question about Art-Net, which was cancelled, and one about the remote server.
    EXPECT_EQ(boxes.Said().size(), 2);

    // A port that another program has for itself: an icon tells it, and the desk goes on.
    remote.StopSpServer();
    QUdpSocket other;
    ASSERT_TRUE(other.bind(QHostAddress::AnyIPv4, 18193, QUdpSocket::DontShareAddress));
    remote.StartSpServer();
    EXPECT_FALSE(remote.IsRunning());
    EXPECT_TRUE(ShowsError(Connection::RemoteServer));
    // With the port free again the next start succeeds, and the same start takes the error away.
    other.close();
    remote.StartSpServer();
    EXPECT_TRUE(remote.IsRunning());
    EXPECT_FALSE(ShowsError(Connection::RemoteServer));
}

TEST_F(Links, WithoutArtNetTheInterfacesKeepTheOutput) {
    QUdpSocket other;
    // Holds the Art-Net port for the whole test, so both starts below fail.
    ASSERT_TRUE(other.bind(QHostAddress::AnyIPv4, 6454, QUdpSocket::DontShareAddress));
    for (const int mode : {CAppSettings::ArtNet, CAppSettings::InterfacesAndArtNet}) {
        desk.options.dmxMode = mode;  // the second time the user chooses a card that has just failed
        links.StartArtNet(true);
        EXPECT_TRUE(ShowsError(Connection::ArtNet));
        EXPECT_EQ(desk.options.dmxMode, mode) << "for when it works again";
    }
    // Its input isn't another question.
    boxes.Said();
    desk.options.artNetIn.enabled = true;
    // Input needs the same link that has just failed. The icon already shows that, so no further
    // box may open.
    links.UpdateDmxInputState();
    EXPECT_EQ(boxes.Said(), QStringList());
}

TEST_F(Links, ArtNetInputStartsWithAShowThatHasNodes) {
    desk.options.localAddresses.artNet = LoopbackAddress();
    desk.options.artNetIn.enabled = true;
    // Stored in the same text form in which a show keeps its nodes.
    desk.show.Content().artNetNodes =
        QStringList(CArtNetNode(0, QHostAddress(LoopbackAddress(2)), "Node", "Long", true).ToText());
    // Comes first because the input is started for a show that has nodes, and this call hands them
    // to the link.
    links.TakeShowNodes();
    links.UpdateDmxInputState();
    EXPECT_TRUE(links.ArtNet()->IsOpen());
    EXPECT_TRUE(desk.desk.state.dmxInputAvailable);
}

TEST_F(Links, ArtNetNodesSwitchTheOutputUnlessInterfacesAreInUse) {
    desk.options.localAddresses.artNet = LoopbackAddress();
    CArtNetNode node(0, QHostAddress(LoopbackAddress(2)), "Node", "Long", true);
    for (const bool inUse : {true, false}) {
        node.ports = {CArtNetPort(0, inUse ? 1 : 2, 4)};
        thread.areInterfacesInUse = inUse;
        links.StartArtNet(false);
        // Does by hand what an answer from the network would do. The output goes over to Art-Net
        // only in the second round, when no interface is in use.
        links.ArtNet()->AddNode(node);
        EXPECT_EQ(desk.options.dmxMode, inUse ? CAppSettings::Interfaces : CAppSettings::ArtNet);
    }

    // They go with the show. One that was made without a network keeps its nodes.
    links.StoreShowNodes();
    EXPECT_EQ(desk.show.Content().artNetNodes.size(), 2);
    links.Close();
    // The link is closed and knows no nodes now. Storing must leave the show's list alone instead
    // of emptying it.
    links.StoreShowNodes();
    EXPECT_EQ(desk.show.Content().artNetNodes.size(), 2);
    // Brings the link back from the stored nodes, although it was closed before.
    links.TakeShowNodes();
    ASSERT_NE(links.ArtNet(), nullptr);
    EXPECT_EQ(links.ArtNet()->GetNbNodes(), 2);
}

TEST_F(Links, TheVisualiserGetsPatchAndLevels) {
    desk.AddFixture(GenericProfile::Rgb, 0, 0).name = "Front";
    StandIn program("127.0.0.1", C3DManager::kVisualiserPort);
    const auto say = [&program](char type) { program.Send(QByteArray(1, type), "127.0.0.1", C3DManager::kDeskPort); };
    visualiser.On3DLink();
    ASSERT_TRUE(visualiser.IsRunning());
    say(1);
    EXPECT_EQ(program.Next().at(0), 2);
    EXPECT_EQ(program.Next().at(0), 5);
    // Takes the remaining answers off the socket, so that the next datagram read belongs to the
    // levels.
    while (!program.IsQuiet()) {
    }
    say(7);
    // The request only marks the output as changed; the levels are sent by the tick that follows.
    ASSERT_TRUE(QTest::qWaitFor([this] { return bool(ticker.steps.outputChanged); }));
    ticker.Tick(25);
    for (int universe = 0; universe < 4; ++universe) {
        // One datagram for each universe, in order: a 6, then the universe's number, then what
        // this check cuts off.
        EXPECT_EQ(program.Next().left(2), QByteArray("\x06") + char(universe));
    }
    say(3);
    ASSERT_TRUE(QTest::qWaitFor([this] { return !visualiser.IsRunning(); }));
    // The visualiser has ended the link, so this tick answers with a 3 and sends no more levels.
    ticker.Tick(25);
    EXPECT_EQ(program.Next().at(0), 3);
    EXPECT_TRUE(program.IsQuiet());
}

TEST_F(Links, ErrorsBlinkAtTheEndOfTheToolBar) {
    CSkinManager::Load(1);
    errors.Error(Connection::Usb, true);  // the start wizard reports before there is a tool bar
    actions.Build();
    // Has to catch up with the error that was reported before there were any icons, which is why
    // the first one is visible at once.
    errors.Build(actions.ToolBar());
    errors.Error(Connection::Sacn, true);
    const QList<QAction *> icons = errors.Icons();
    EXPECT_TRUE(icons[0]->isVisible());
    EXPECT_FALSE(icons[2]->isVisible());
    // The blank picture is smaller than the 32 pixels asked for, which tells the two halves of the
    // blinking apart.
    const auto isBlank = [&] { return icons[0]->icon().pixmap(32, 32).width() < 32; };
    EXPECT_FALSE(isBlank());
    // Ticks add up: 499 + 1 reaches the 500 ms at which the icon goes blank, and 500 more bring it
    // back.
    errors.Tick(499);
    EXPECT_FALSE(isBlank());
    errors.Tick(1);
    EXPECT_TRUE(isBlank());
    errors.Tick(500);
    EXPECT_FALSE(isBlank());
    errors.Error(Connection::Usb, false);
    EXPECT_FALSE(icons[0]->isVisible());
}
