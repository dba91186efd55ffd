/*
 * Plays random evenings with a real desk server and two remotes, Sorvane's and Quorbel's, over the
 * loopback network. Deeds at the desk and on the remotes are mixed with sleep, a lost link and
 * restarts of the server. After each round the remotes get time to catch up; then all three must
 * show the same scenes and commands, and the desk may have fired only what somebody tapped.
 * Nothing moves by itself: Step() has to be called again and again to pass time to both remotes
 * and let the desk send its list.
 */
#include <QElapsedTimer>
#include <QRandomGenerator>

#include "common/network/sp_client_port.h"
#include "common/network/sp_server.h"
#include "quorbel/link/live_state.h"
#include "quorbel/link/panel_link.h"
#include "tests/harness/network.h"
#include "tests/sorvane/support/remote_rig.h"

using namespace sorvane;

namespace {

/// A desk with the real server. Its shows have one page, of which Quorbel sees the scenes as programmes.
struct Desk : SpStateSource {
    Desk() {
        Open();
        QObject::connect(&server, &CSpServer::sceneRequested, [this](int id, int, bool on) {
            // Ids are positions counted from 1, so id 3 means scenes[2].
            scenes[id - 1].on = on;
            fired << scenes[id - 1].name + (on ? " on" : " off");
            isListOutdated = true;
        });
        QObject::connect(&server, &CSpServer::commandRequested, [this](const SpCommand &wanted) { command = wanted; });
        QObject::connect(&server, &CSpServer::channelRequested, [this](const SpChannel &channel) {
            // A release arrives as a channel that isn't held: the old entry goes in either case
            // and only a held one is put back. The casts to void give both branches the same type.
            held.remove(channel.channel);
            channel.held ? void(held.insert(channel.channel, channel)) : void();
        });
    }
    void Open() { EXPECT_TRUE(server.Open(LoopbackAddress(5))); }
    void Tick() {
        // However many scenes changed since the last tick, one list goes out for them.
        if (std::exchange(isListOutdated, false)) {
            server.SendList();
        }
    }
    QVector<SpScene> Scenes() override {
        // Ids are given anew at each call, so inserting, removing or swapping scenes changes them.
        // Only the name follows a scene through such edits.
        for (int i = 0; i < scenes.size(); ++i) {
            scenes[i].id = i + 1;
        }
        return scenes;
    }
    QVector<SpScene> Triggers() override { return {}; }
    SpColor Color() override { return {}; }
    SpCommand Command() override { return command; }
    QVector<SpChannel> HeldChannels() override { return held.values().toVector(); }
    bool HasPages() override { return true; }

    QVector<SpScene> scenes;
    SpCommand command;
    QMap<int, SpChannel> held;
    QStringList fired;
    bool isListOutdated = false;
    // Comes last because it is given the desk as its source: the members above exist before it is
    // built and until it is gone.
    CSpServer server{*this, kSpServerPort, kSpClientPort};
};

/// Quorbel's link on the network.
struct Panel : PanelSocket {
    Panel() {
        QObject::connect(
            &desks, &CSpClientPort::datagram, &link,
            [this](const QByteArray &data, const QHostAddress &from) { link.OnDatagram(data, from, kSpClientPort); });
        link.SetSearchAddress(QHostAddress(LoopbackAddress(5)));
        link.Refresh();
    }
    // The wanted port is ignored, since the client port object is bound to its own; the link is
    // told that each datagram arrived at kSpClientPort.
    bool Bind(quint16) override { return desks.Open(LoopbackAddress(1)); }
    void Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) override {
        desks.Send(datagram, to, port);
    }

    CSpClientPort desks{QStringLiteral("127.0.0.3")};
    CPanelLink link{*this};
    CLiveState state{link};
};

/// Somebody at the desk and two with a remote do what comes to their minds.
class Evening : public testing::Test {
protected:
    // Without SEED the variable reads as 0, which is a fixed seed too.
    Evening() : random(quint32(qEnvironmentVariableIntValue("SEED"))) {
        for (auto &show : shows) {
            for (int i = 0; i < 6; ++i) {
                show.append(NewScene());
            }
        }
        // The desk starts with a copy, so shows[0] keeps its six scenes until a change of show
        // swaps it with the desk's.
        desk.scenes = shows[0];
        NetworkInterface card;
        card.address = LoopbackAddress(1);
        remote.discovery.listInterfaces = [card] { return QVector<NetworkInterface>{card}; };
        remote.discovery.RefreshInterfaces();
        remote.store.peerAddress = LoopbackAddress(5);
        remote.discovery.UpdateSingleIp();
        clock.start();
    }

    // Gives 0 to count - 1, so count has to be positive.
    int Draw(int count) { return int(random.bounded(count)); }
    // The counter never goes back, so no name is used twice and a name stands for one scene
    // throughout the evening.
    SpScene NewScene() { return {QString::number(++names)}; }
    void Step(int sleptMs = 0) {
        // Adds time that nobody waited for: after 20 real milliseconds, Step(3000) lets both
        // remotes believe that 3020 have passed.
        const int elapsedMs = int(clock.restart()) + sleptMs;
        remote.Advance(elapsedMs);
        panel.link.Advance(elapsedMs);
        desk.Tick();
    }
    void Wait(int ms) {
        for (; ms > 0; ms -= CRemote::kStepMs) {
            QTest::qWait(CRemote::kStepMs);
            Step();
        }
    }
    // The desk and both remotes talk over lo, so this cuts all of them off at once.
    void Plug(bool isIn) { TestNetwork::Configure(isIn ? "link set lo up\n" : "link set lo down\n"); }

    void AtTheDesk() {
        const int at = Draw(desk.scenes.size());
        // The edits in cases 0 to 4 don't mark the list as outdated, yet the remotes have to learn
        // of them all the same. Only switching a scene, which two draws in eight do, asks for a
        // list.
        switch (Draw(8)) {
            case 0:
                desk.scenes[at].name = NewScene().name;
                return;
            case 1:
                desk.scenes.insert(at, NewScene());
                return;
            case 2:
                // Two scenes always remain, so the draw of a position above never gets a count of
                // 0.
                return desk.scenes.size() > 2 ? desk.scenes.remove(at) : void();
            case 3:
                return std::swap(desk.scenes[0], desk.scenes[at]);
            case 4:
                // A swap keeps the edits of the show that leaves, and it may come back later. Held
                // channels don't go along to the other show.
                std::swap(desk.scenes, shows[Draw(2)]);
                return desk.held.clear();
            case 5:
                desk.command.blackOut = !desk.command.blackOut;
                return desk.server.SendCommands();
            default:
                desk.scenes[at].on = !desk.scenes[at].on;
                desk.isListOutdated = true;
        }
    }
    void OnARemote() {
        const QVector<SceneTile> &tiles = remote.scenes.Tiles();
        const SceneList &buttons = panel.state.Buttons(CLiveState::kPrograms);
        const int channel = Draw(4);
        switch (Draw(8)) {
            case 0:
                return remote.zones.SetDimmer(0, Draw(100));
            case 1:
                return panel.state.SetDimmer(Draw(100));
            case 2:
                return remote.channels.IsHeld(0, channel) ? remote.channels.Release(0, channel, 0)
                                                          : remote.channels.Hold(0, channel, Draw(256));
            case 3:
            case 4:
                if (!buttons.isEmpty()) {
                    // A copy, as Switch() may change the list to which a reference would point.
                    const SceneEntry button = buttons[Draw(buttons.size())];
                    // Noted is what the user means by the tap, judged by what this remote shows,
                    // even if the desk has moved on since.
                    tapped << button.name + (button.active ? " off" : " on");
                    panel.state.Switch(CLiveState::kPrograms, button.id, !button.active);
                }
                return;
            default:
                if (!tiles.isEmpty()) {
                    const SceneTile tile = tiles[Draw(tiles.size())];
                    // The same form as in the desk's record of fired scenes, so that the two can
                    // be matched as text.
                    tapped << tile.reportedName + (tile.on ? " off" : " on");
                    remote.scenes.Tap(tile.Key());
                }
        }
    }
    void Sleep() {
        // By chance the network is up or down while the desk changes something. The remote is then
        // used before it notices how long it slept, which is 3 to 63 seconds, and so acts on an
        // old picture.
        Plug(Draw(2));
        AtTheDesk();
        desk.Tick();
        Plug(true);
        OnARemote();
        Step(3000 + Draw(60000));
    }
    void LoseTheLink() {
        Plug(false);
        Wait(Draw(3000));
        AtTheDesk();
        // This tap is made while the link is down; it is noted like any other, although it may
        // never arrive.
        OnARemote();
        Plug(true);
    }
    void RestartTheDesk() {
        desk.server.Close();
        // Held channels don't survive the restart, whereas scenes and commands do.
        desk.held.clear();
        Wait(Draw(3000));
        desk.Open();
    }

    /// What plays, and what each remote shows of it.
    QStringList Faces() {
        // One line each for the desk, the remote and the panel: "3* 5 " means that scene 3 is on
        // and 5 is off, in this order. The commands follow, so that a single comparison covers
        // both.
        QStringList faces{"", "", ""};
        for (const SpScene &scene : desk.Scenes()) {
            faces[0] += scene.name + (scene.on ? "* " : " ");
        }
        for (const SceneTile &tile : remote.scenes.Tiles()) {
            faces[1] += tile.reportedName + (tile.on ? "* " : " ");
        }
        for (const SceneEntry &button : panel.state.Buttons(CLiveState::kPrograms)) {
            faces[2] += button.name + (button.active ? "* " : " ");
        }
        const SpCommand commands[] = {desk.command, remote.zones.Command(0), panel.state.Commands()};
        for (int i = 0; i < faces.size(); ++i) {
            faces[i] += SpCommandContent(commands[i]);
        }
        return faces;
    }
    bool DoAgree() {
        const QStringList faces = Faces();
        bool areHeld = true;
        // Held channels are compared apart from the faces, since only one of the remotes handles
        // them. Four are enough, as OnARemote() draws from 0 to 3.
        for (int channel = 0; channel < 4; ++channel) {
            areHeld = areHeld && remote.channels.IsHeld(0, channel) == desk.held.contains(channel);
        }
        return areHeld && faces[0] == faces[1] && faces[0] == faces[2];
    }

    QRandomGenerator random;
    QElapsedTimer clock;
    int names = 0;
    std::array<QVector<SpScene>, 2> shows;
    QStringList tapped;
    Desk desk;
    CRemote remote;
    Panel panel;
};

}  // namespace

/// SEED plays another evening, LONGER=10 one that is ten times as long.
TEST_F(Evening, RemotesShowWhatPlaysAndStartWhatTheyShow) {
    // Eight rounds, or 80 with LONGER=10; an unset or zero LONGER counts as 1.
    for (int round = 0; round < 8 * std::max(qEnvironmentVariableIntValue("LONGER"), 1); ++round) {
        for (int deeds = Draw(10); deeds > 0; --deeds) {
            // Of twenty draws one is a sleep, one a lost link, one a restart, seven are deeds at
            // the desk and ten on a remote.
            const int kind = Draw(20);
            kind == 0   ? Sleep()
            : kind == 1 ? LoseTheLink()
            : kind == 2 ? RestartTheDesk()
            : kind < 10 ? AtTheDesk()
                        : OnARemote();
            // At least half of the deeds follow each other without a pause; the others wait up to
            // 599 ms.
            Wait(Draw(2) * Draw(600));
        }
        Wait(1000);  // for what is still on its way
        ASSERT_TRUE(QTest::qWaitFor(
            [this] {
                // The remotes need their time while the test waits, or they would never catch up.
                Step();
                return DoAgree();
            },
            20000))
            << "round " << round << '\n'
            << Faces().join('\n').toStdString();
        for (const QString &deed : std::exchange(desk.fired, {})) {
            // Each tap pays for one firing only, so a scene that was started twice by one tap
            // fails here, as does one that nobody tapped.
            EXPECT_TRUE(tapped.removeOne(deed)) << "round " << round << ": " << deed.toStdString();
        }
        // Taps that started nothing are forgiven, because the link or the desk may have been away.
        // They must not excuse a firing in the next round.
        tapped.clear();
    }
}
