/*
 * Drives CSpServer with datagrams on loopback addresses, with a fake program as the source of its
 * state and clients that each have an address of their own. Messages are JSON objects whose typ is
 * a number. What a client asks for arrives through the server's signals and is noted in requests
 * as a line of text, while answers are read with Hear or Next. A bare ping, typ 1, comes back
 * unchanged after everything sent before it, so many tests use it to know that the server has
 * caught up. The tests at the end check reading, cutting and joining of messages without a server.
 */
#include "common/network/sp_server.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "common/network/sp_link.h"
#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"

// The tests change the public fields while the server runs, without telling it. It has to find out
// by asking again.
class FakeProgram : public SpStateSource {
public:
    QVector<SpScene> Scenes() override { return scenes; }
    QVector<SpScene> Triggers() override { return triggers; }
    SpColor Color() override { return {1, 2, 3, 4, true, false, 0}; }
    SpCommand Command() override { return {}; }
    QVector<SpChannel> HeldChannels() override { return held; }
    SpTimeLine TimeLine() override { return {true, false, false, false, false, false}; }
    bool HasPages() override { return hasPages; }

    // The first name has letters beyond ASCII, quotes, braces and a line break, all of which must
    // survive the way into JSON. Both scenes have id 1 and differ only by page, so an id alone
    // doesn't identify a scene.
    QVector<SpScene> scenes = {{QString::fromUtf8("Déjà {\"vu\"}\n"), 1, 0, 0, true}, {"Second page", 1, 1, 0, false}};
    QVector<SpScene> triggers = {{"Fog", 1, 0, 0, false}};
    // Universe 0 is split by an entry of universe 2, so the server has to group the channels
    // itself.
    QVector<SpChannel> held = {{0, 20, 255, true}, {2, 511, 7, true}, {0, 21, 1, true}};
    bool hasPages = true;
};

/// A remote client on an address of its own.
class Client : public StandIn {
public:
    // All clients share one port, so the server can tell them apart only by address.
    explicit Client(int host) : StandIn(LoopbackAddress(host), kPort) {}

    void Say(const QByteArray &message) { Send(message, LoopbackAddress(1), kServerPort); }
    /// The next message, joined from its pieces.
    QByteArray Hear() {
        for (int i = 0; i < 1000; ++i) {
            const QByteArray datagram = Next();
            // Nothing more has come. The empty result also ends the loops that call Hear until a
            // certain message arrives.
            if (datagram.isNull()) {
                return {};
            }
            if (const auto message = pieces.Feed(datagram, QHostAddress())) {
                return *message;
            }
        }
        return {};
    }
    // Goes through the whole greeting: the discovery is answered with the serial from SetUp, and
    // typ 6 with the state. Only a remote, typ 25, gets the time line after it, which must be
    // taken here or it would turn up in the next Hear.
    void Enter(const QByteArray &discovery) {
        Say(discovery);
        EXPECT_EQ(Hear(), R"({"typ":15,"content":{"serial":"0042"}})");
        Say(R"({"typ":6})");
        EXPECT_TRUE(Hear().startsWith(R"({"typ":7,)"));
        if (discovery.contains("25")) {
            EXPECT_TRUE(Hear().startsWith(R"({"typ":23,)"));
        }
    }
    /// The kinds of all that has come before the echo of a ping.
    QList<int> KindsUntilEcho(const QByteArray &ping = R"({"typ":1})") {
        Say(ping);
        QList<int> kinds;
        for (QByteArray message = Hear(); !message.isEmpty() && message != ping; message = Hear()) {
            kinds << int(ReadSpMessage(message).kind);
        }
        return kinds;
    }

    static constexpr quint16 kServerPort = 18093, kPort = 18094;
    // Keeps the pieces of an unfinished message from one Hear to the next.
    SpReassembler pieces;
};

namespace {

// The discovery decides how the server treats a client afterwards: which lists it gets and what
// its button numbers mean.
const char kRemote[] = R"({"typ":25})", kPanel[] = R"({"typ":14})";

}  // namespace

class SpServer : public testing::Test {
protected:
    void SetUp() override {
        server.SetSerial("0042");
        ASSERT_TRUE(server.Open(LoopbackAddress(1)));
        const auto number = [](int value) { return QString::number(value); };
        // Flags become 1 or 0, so scene 1 on page 3 switched on reads "scene 1 3 1".
        const auto record = [this](const QStringList &parts) { requests << parts.join(' '); };
        QObject::connect(&server, &CSpServer::sceneRequested, [=](int id, int page, bool on) {
            record({"scene", number(id), number(page), number(on)});
        });
        QObject::connect(&server, &CSpServer::triggerRequested, [=](int id, int page, bool on) {
            record({"trigger", number(id), number(page), number(on)});
        });
        QObject::connect(&server, &CSpServer::colorRequested, [=](const SpColor &color) {
            record({"color", number(color.r), number(color.w), number(color.on), number(color.area)});
        });
        QObject::connect(&server, &CSpServer::commandRequested, [=](const SpCommand &command) {
            record({"command", number(command.blackOut), number(command.dim), number(command.speed)});
        });
        QObject::connect(&server, &CSpServer::timeLineRequested, [=](const SpTimeLine &time) {
            record({"time", number(time.play), number(time.stop)});
        });
        QObject::connect(&server, &CSpServer::channelRequested, [=](const SpChannel &channel) {
            record({"channel", number(channel.universe), number(channel.channel), number(channel.level),
                    number(channel.held)});
        });
    }

    // Declared before the server, which keeps asking it, so that it's destroyed after it.
    FakeProgram program;
    CSpServer server{program, Client::kServerPort, Client::kPort};
    QStringList requests;
};

TEST_F(SpServer, TellsANewRemoteEverything) {
    Client remote(2);
    remote.Enter(kRemote);
    remote.Say(R"({"typ":6})");
    const QByteArray state = remote.Hear();
    EXPECT_EQ(state,
              QByteArray(R"({"typ":7,"content":{"scn":{"typ":8,"content":[)") +
                  R"({"n":"Déjà \u007B\"vu\"\u007D\u000A","id":1,"a":0,"l":0,"s":true},)" +
                  R"({"n":"Second page","id":1,"a":1,"l":0,"s":false}]},)" +
                  R"("trg":{"typ":9,"content":[{"n":"Fog","id":1,"a":0,"l":0,"s":false}]},)" +
                  R"("clr":{"typ":10,"content":{"color":{"r":1,"g":2,"b":3,"w":4},"rgbw":true,"s":false,"a":0}},)" +
                  R"("cmd":{"typ":11,"content":{"bo":false,"next":false,"prev":false,"white":false,)" +
                  R"("hold":false,"dim":50,"speed":50,"a":0}}}})");
    EXPECT_TRUE(remote.Hear().startsWith(R"({"typ":23,"content":{"play":true,)"));
    // Asks for the held channels. The answer is one message for each universe from 0 to 3, even
    // for those that hold nothing.
    remote.Say(R"({"typ":20})");
    EXPECT_EQ(remote.Hear(), R"({"typ":13,"content":{"universe":0,"channels":[{"c":20,"l":255,"s":true},)"
                             R"({"c":21,"l":1,"s":true}]}})");
    EXPECT_EQ(remote.Hear(), R"({"typ":13,"content":{"universe":1,"channels":[]}})") << "it may show others";
    EXPECT_EQ(remote.Hear(), R"({"typ":13,"content":{"universe":2,"channels":[{"c":511,"l":7,"s":true}]}})");
    EXPECT_EQ(remote.Hear(), R"({"typ":13,"content":{"universe":3,"channels":[]}})");
    // The odd blanks show that a ping comes back byte for byte and isn't written anew.
    remote.Say(R"({ "typ" : 1 })");
    EXPECT_EQ(remote.Next(), R"({ "typ" : 1 })");
}

TEST_F(SpServer, KeepsItsClientsFromAnotherProgramAtTheSameAddress) {
    CSpServer second(program, Client::kServerPort, Client::kPort);
    EXPECT_FALSE(second.Open(LoopbackAddress(1)));
    // The failed attempt of the second server must not have taken anything from the first.
    Client(2).Enter(kRemote);
    // The ports are the same, so a different address is enough for both to run side by side.
    EXPECT_TRUE(second.Open(LoopbackAddress(9)));
    EXPECT_TRUE(server.Open(LoopbackAddress(1))) << "again";
    server.Close();
    EXPECT_TRUE(second.Open(LoopbackAddress(1)));
}

TEST_F(SpServer, ApanelSeesTheFirstPageWithExchangedLists) {
    Client remote(2), panel(3);
    remote.Enter(kRemote);
    panel.Enter(kPanel);
    server.SendList();
    // For a panel the lists change places: scn holds the trigger and prg the scene. Names are left
    // out, and so is the scene on page 1.
    EXPECT_EQ(panel.Hear(), R"({"typ":18,"content":{"scn":{"typ":8,"content":[{"id":1,"a":0,"s":false}]},)"
                            R"("prg":{"typ":9,"content":[{"id":1,"a":0,"s":true}]}}})");
    EXPECT_TRUE(remote.Hear().contains(R"("trg":)"));

    // Each client keeps its own way to number buttons, whoever came last.
    panel.Say(R"({"typ":8,"content":{"id":1,"a":3,"s":true}})");
    // The panel's typ 8 means a trigger and its typ 9 a scene, and its page counts as 0 even when
    // it says 3. The same typ 8 from the remote is scene 1 on page 3.
    panel.Say(R"({"typ":9,"content":{"id":2,"s":false}})");
    remote.Say(R"({"typ":8,"content":{"id":1,"a":3,"s":true}})");
    // Waits for all three requests first, because the lists compared below depend on them.
    ASSERT_TRUE(QTest::qWaitFor([this] { return requests.size() == 3; }));
    EXPECT_EQ(requests, QStringList({"trigger 1 0 1", "scene 2 0 0", "scene 1 3 1"}));
    // No tap is passed on, and after each start both hear that colour and commands still hold. Since that may have got
    // lost, the ping brings the whole state.
    EXPECT_EQ(remote.KindsUntilEcho(), QList<int>({10, 11, 10, 11, 7, 23}));
    EXPECT_EQ(panel.KindsUntilEcho(), QList<int>({18, 10, 11, 18, 10, 11, 7})) << "with a list to drop for each press";

    server.SendSceneState(4, 0, true);
    EXPECT_EQ(panel.Hear(), R"({"typ":9,"content":{"id":4,"a":0,"s":true}})");
    EXPECT_EQ(remote.Hear(), R"({"typ":8,"content":{"id":4,"a":0,"s":true}})");
    // Each of the two calls brings a pair of 10 and 11. Only the call for page 0 also brought the
    // panel a typ 9.
    server.SendSceneState(4, 1, true);
    EXPECT_EQ(panel.KindsUntilEcho(), QList<int>({10, 11, 10, 11, 7})) << "it doesn't show the second page";
}

TEST_F(SpServer, WithoutPagesAllClientsNumberAlike) {
    // Without pages there is no exchange: typ 8 is a scene and typ 9 a trigger for a panel as
    // well.
    program.hasPages = false;
    Client panel(3);
    panel.Enter(kPanel);
    panel.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    panel.Say(R"({"typ":9,"content":{"id":2,"s":true}})");
    ASSERT_TRUE(QTest::qWaitFor([this] { return requests.size() == 2; }));
    EXPECT_EQ(requests, QStringList({"scene 1 0 1", "trigger 2 0 1"}));
}

TEST_F(SpServer, AppliesRequestsAndPassesThemOn) {
    struct {
        const char *message;
        QStringList requests;
        bool isPassedOn;
    } const cases[] = {
        {R"({"typ":10,"content":{"color":{"r":300,"g":1,"b":1},"s":true,"a":1}})", {"color 255 255 1 1"}, false},
        {R"({"typ":10,"content":{"color":{"r":7},"s":true,"a":0}})", {"color 7 255 1 0"}, true},
        {R"({"typ":11,"content":{"bo":true,"dim":101}})", {"command 1 100 50"}, true},
        {R"({"typ":12,"content":{"chan":511,"univ":3,"level":9,"s":true}})", {"channel 3 511 9 1"}, true},
        {R"({"typ":12,"content":{"chan":512,"univ":0,"level":9,"s":true}})", {}, true},
        {R"({"typ":13,"content":{"universe":1,"channels":[{"c":0,"l":1,"s":true},7,{"c":-1},{"c":2}]}})",
         {"channel 1 0 1 1", "channel 1 2 0 0"},
         false},
        {R"({"typ":23,"content":{"play":true}})", {"time 1 0"}, true},
        {R"({"typ":16,"content":{"any":1}})", {}, true},
        {R"({"typ":29,"content":{"any":1}})", {}, true},
        {R"({"typ":10,"content":7})", {}, false},
        {R"({"typ":99,"content":{}})", {}, false},
    };
    Client first(2), second(3);
    first.Enter(kRemote);
    second.Enter(kRemote);
    for (const auto &row : cases) {
        requests.clear();
        first.Say(row.message);
        // Once the echo is back, the message before it has been handled, so requests can be
        // compared without another wait.
        first.Say(R"({"typ":1})");
        EXPECT_EQ(first.Next(), R"({"typ":1})");  // its own message doesn't come back
        EXPECT_EQ(requests, row.requests) << row.message;
        if (row.isPassedOn) {
            EXPECT_EQ(second.Next(), row.message);
        } else if (ReadSpMessage(row.message).kind == SpKind::Channels) {  // all that the universe holds instead
            EXPECT_EQ(second.Hear(), R"({"typ":13,"content":{"universe":1,"channels":[]}})");
        }
    }
    // Together with the exact match in each row, this shows that the second client got nothing
    // from the rows that aren't passed on.
    EXPECT_TRUE(second.IsQuiet());
}

TEST_F(SpServer, TellsRemotesWhatKindOfProgramItIs) {
    // Without a serial of its own the server announces one that depends on the program and the
    // client: 10002 with pages and 10005 without for a remote, 0000 for a panel.
    server.SetSerial({});
    Client client(2);
    for (const auto &[hasPages, discovery, serial] :
         {std::tuple(true, kRemote, "10002"), std::tuple(false, kRemote, "10005"), std::tuple(true, kPanel, "0000")}) {
        program.hasPages = hasPages;
        client.Say(discovery);
        EXPECT_EQ(ReadSpAnnouncement(ReadSpMessage(client.Hear()).content).serial, serial);
    }
}

TEST_F(SpServer, ClientsOfAnEarlierRunGetTheListsBeforeTheyFireAnything) {
    Client remote(2), panel(3);
    // The same JSON apart from a line break after the first brace. That alone makes the server
    // take the sender for a panel: it gets no 23, and its typ 8 becomes a trigger.
    const QByteArray tap = R"({"typ":8,"content":{"id":1,"a":0,"s":false}})", panelTap = "{\n" + tap.mid(1);
    remote.Say(tap);  // the program may have come back with another show
    // Compares only the start, since more may follow the lists.
    EXPECT_EQ(remote.KindsUntilEcho().mid(0, 2), QList<int>({7, 23}));
    panel.Say(panelTap);
    EXPECT_EQ(panel.KindsUntilEcho(), QList<int>({7}));
    EXPECT_EQ(requests, QStringList());

    remote.Say(R"({"typ":20})");
    EXPECT_EQ(remote.KindsUntilEcho(), QList<int>({13, 13, 13, 13}));
    // The answer to typ 20 goes only to the client that asked.
    EXPECT_EQ(panel.KindsUntilEcho(), QList<int>());
    remote.Say(tap);
    panel.Say(panelTap);
    EXPECT_TRUE(QTest::qWaitFor([this] { return requests == QStringList({"scene 1 0 0", "trigger 1 0 0"}); }));
}

TEST_F(SpServer, ATapOnAnOutdatedListFiresNothing) {
    Client remote(2), idle(3);
    remote.Enter(kRemote);
    idle.Enter(kPanel);
    const QByteArray tap = R"({"typ":8,"content":{"id":1,"a":0,"s":false}})";
    // The server isn't told of the new name. It must compare the lists when the tap comes, drop
    // the tap, and send the new list to both clients, even the one that did nothing.
    program.scenes[0].name = "Strobe";
    remote.Say(tap);
    EXPECT_TRUE(remote.Hear().contains("Strobe"));
    EXPECT_TRUE(idle.Hear().contains("Strobe"));
    remote.Say(tap);  // as if the new list had been lost
    EXPECT_TRUE(remote.KindsUntilEcho().contains(7));
    EXPECT_EQ(requests, QStringList());

    // The ping has brought the list once more and the client has gone on to its next question, so
    // the same tap counts now.
    remote.Say(R"({"typ":20})");
    remote.Say(tap);
    // Called for its wait: the tap has been handled when the echo is back.
    remote.KindsUntilEcho();
    EXPECT_EQ(requests, QStringList("scene 1 0 0"));

    program.triggers.clear();  // nobody tells the server
    EXPECT_TRUE(idle.Hear().startsWith(R"({"typ":7,)"));
}

TEST_F(SpServer, ANamedButtonFiresOnlyUnderItsName) {
    program.scenes = {{"Smoke", 1, 0, 0, false}, {"White", 2, 0, 0, false}};
    Client remote(2), panel(3);
    remote.Enter(kRemote);
    panel.Enter(kPanel);
    // White moves from id 2 to id 1, the old place of Smoke. By number alone, a press on Smoke
    // would now start White.
    program.scenes = {{"White", 1, 0, 0, false}};
    for (Client *client : {&remote, &panel}) {  // both are away
        // A panel sends its scenes as typ 9, so both clients press the same button.
        const QByteArray kind = client == &panel ? "9" : "8";
        client->Say("{\"typ\":" + kind + R"(,"content":{"n":"Smoke","id":1,"a":0,"s":true}})");
        EXPECT_TRUE(client->KindsUntilEcho().contains(7));
        EXPECT_EQ(requests, QStringList());
        client->Say("{\"typ\":" + kind + R"(,"content":{"n":"White","id":1,"a":0,"s":true}})");
        client->KindsUntilEcho();
        // Empties the list as it compares, so that the second client starts with none.
        EXPECT_EQ(std::exchange(requests, {}), QStringList("scene 1 0 1"));
    }
}

TEST_F(SpServer, SaysAgainWhatMayHaveGotLost) {
    Client early(2), counting(3);
    early.Enter(kRemote);
    counting.Enter(kRemote);
    // A ping with content comes back with the number of messages sent to this client, its own echo
    // included. Other messages are skipped, and kind None, which an empty Hear gives, ends the
    // loop when nothing comes.
    const auto sent = [&counting] {
        counting.Say(R"({"typ":1,"content":{"sent":0}})");
        SpMessage message;
        do {
            message = ReadSpMessage(counting.Hear());
        } while (message.kind != SpKind::Ping && message.kind != SpKind::None);
        return message.content["sent"].toInt();
    };
    const int before = sent();
    for (int i = 0; i < 3; ++i) {
        server.SendColor();
    }
    // Three colours and the echo make 4. The next ping adds only its own echo, so a client that
    // counts isn't sent the whole state each time.
    EXPECT_EQ(sent(), before + 4) << "with the echo; so it knows that it has missed something";
    EXPECT_EQ(sent(), before + 5);
    // A bare ping can't show whether the colours arrived, so the state follows them once. With
    // nothing sent since, the second ping brings only its echo.
    EXPECT_EQ(early.KindsUntilEcho(), QList<int>({10, 10, 10, 7, 23}));
    EXPECT_EQ(early.KindsUntilEcho(), QList<int>()) << "a quiet link costs nothing";

    program.held.clear();  // the desk has released them
    for (Client *client : {&early, &counting}) {
        // Universes 0 and 2 were the ones with held channels, so these two are reported as empty,
        // without being asked for.
        EXPECT_EQ(client->Hear(), R"({"typ":13,"content":{"universe":0,"channels":[]}})");
        EXPECT_EQ(client->Hear(), R"({"typ":13,"content":{"universe":2,"channels":[]}})");
    }
}

TEST_F(SpServer, ALostPieceIsNoticedAndADoubledOneSkipped) {
    program.scenes.clear();
    program.triggers.clear();
    for (int i = 0; i < 150; ++i) {
        // Fills three pages of 50, so the state needs many pieces: i = 149 becomes id 50 on page
        // 2.
        program.scenes.append({QString("Scene %1").arg(i), 1 + i % 50, i / 50, 0, false});
        program.triggers.append({QString("Button %1").arg(i), 1 + i % 50, i / 50, 0, false});
    }
    Client remote(2);
    remote.Say(R"({"typ":6})");
    QVector<QByteArray> pieces;
    for (QByteArray piece = remote.Next(); !piece.isEmpty() && !piece.startsWith(R"({"typ":23)");
         piece = remote.Next()) {
        pieces << piece;
    }
    // Gives the first state that counts as whole, or an empty object. A text with a piece missing
    // may still join into readable JSON, so reading it isn't proof enough.
    const auto taken = [](const QVector<QByteArray> &datagrams) {
        SpReassembler reassembler;
        for (const QByteArray &datagram : datagrams) {
            const QJsonObject content = ReadSpMessage(reassembler.Feed(datagram, {}).value_or("")).content;
            if (ReadSpState(content).IsWhole()) {
                return content;
            }
        }
        return QJsonObject();
    };
    ASSERT_GT(pieces.size(), 10);
    const QJsonObject whole = taken(pieces);
    EXPECT_FALSE(whole.isEmpty());
    // Leaves out the first and the last piece. For i = 1 the doubled run is 0, 1, 1, 2 and so on.
    for (int i = 1; i < pieces.size() - 1; ++i) {
        EXPECT_TRUE(taken(pieces.mid(0, i) + pieces.mid(i + 1)).isEmpty()) << "lost " << i;
        EXPECT_TRUE(taken(pieces.mid(0, i + 1) + pieces.mid(i)) == whole) << "doubled " << i;
    }
}

TEST_F(SpServer, TenClientsAtMost) {
    std::vector<std::unique_ptr<Client>> clients;
    for (int i = 0; i < 10; ++i) {
        clients.push_back(std::make_unique<Client>(2 + i));
        clients.back()->Enter(kRemote);
    }
    Client late(20);
    late.Say(R"({"typ":6})");
    // Typ 2 refuses the eleventh client, whether it asks for the state or presses a button.
    EXPECT_EQ(late.Next(), R"({"typ":2})");
    late.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    EXPECT_EQ(late.Next(), R"({"typ":2})");
    EXPECT_TRUE(requests.isEmpty());
    // Typ 3 signs a client off, which makes room for the late one.
    clients[3]->Say(R"({"typ":3})");
    late.Enter(kRemote);
    EXPECT_EQ(server.GetNbClients(), 10);
}

TEST_F(SpServer, AFloodingClientDoesNotHoldUpOthers) {
    Client flooding(2), other(3);
    other.Enter(kRemote);
    flooding.Enter(kRemote);
    for (int i = 0; i < 3000; ++i) {
        flooding.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
        if (i % 100 == 99) {
            QTest::qWait(1);  // the system keeps only so many datagrams
        }
    }
    other.Say(R"({"typ":23,"content":{"play":true}})");
    EXPECT_TRUE(QTest::qWaitFor([this] { return requests.contains("time 1 0"); }, 5000));
    // The one request of the other client is in this count too, so at most 600 of the 3000 presses
    // get through.
    EXPECT_LE(requests.size(), 601);

    // Blanks after the object leave its meaning as it is and only make the datagram costly to
    // handle.
    const QByteArray large = R"({"typ":23,"content":{"stop":true}})" + QByteArray(60000, ' ');
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < 1500) {
        flooding.Say(large);
        QTest::qWait(1);
    }
    EXPECT_LE(requests.count("time 0 1"), 3) << "each takes as long as sixty others";
}

TEST_F(SpServer, MeetsClientsThroughTheRelay) {
    // Both must listen before SetRelay, or the announcement to the relay would be missed.
    StandIn relay(LoopbackAddress(50), 8020), far(LoopbackAddress(2), 4711);
    server.SetRelay(LoopbackAddress(50));
    EXPECT_EQ(relay.Next(), R"({"typ":15,"content":{"serial":"0042"}})");

    const QByteArray meet = R"({"typ":101,"content":{"ip":")" + LoopbackAddress(2).toUtf8() + R"(","port":4711}})";
    far.Send(meet, LoopbackAddress(1), Client::kServerPort);  // only the relay may say so
    EXPECT_TRUE(far.IsQuiet());
    // An address that can't be read is passed over, and the valid message after it still works.
    relay.Send(R"({"typ":101,"content":{"ip":"nowhere","port":4711}})", LoopbackAddress(1), Client::kServerPort);
    relay.Send(meet, LoopbackAddress(1), Client::kServerPort);
    // The server speaks first to the address the relay named. This client uses port 4711 instead
    // of the usual one, so answers must go to the port from the message.
    EXPECT_EQ(far.Next(), R"({"typ":1})");
    far.Send(R"({"typ":6})", LoopbackAddress(1), Client::kServerPort);
    EXPECT_TRUE(far.Next().startsWith(R"({"typ":7,)"));
}

TEST_F(SpServer, NoDatagramDoesHarm) {
    Client client(2);
    client.Enter(kRemote);
    const QByteArray whole = R"({"typ":13,"content":{"universe":1,"channels":[{"c":0,"l":1,"s":true}]}})";
    const QByteArray datagrams[] = {
        "",
        "{",
        "[]",
        "{\"typ\":1e99}",
        "{\"typ\":\"8\",\"content\":{}}",
        "{\"typ\":8,\"content\":{\"id\":1e300,\"a\":null,\"s\":[]}}",
        "{\"typ\":13,\"content\":{\"universe\":-5,\"channels\":{\"c\":1}}}",
        QByteArray(60000, '['),
        QByteArray(60000, '\xff'),
        QByteArray("{\"a\":").repeated(5000),
    };
    for (const QByteArray &datagram : datagrams) {
        client.Say(datagram);
    }
    // Sends every beginning of a valid message, from nothing up to one character short of the
    // whole.
    for (int size = 0; size < whole.size(); ++size) {
        client.Say(whole.left(size));
    }
    QTest::qWait(1100);
    // The greeting expects the serial as the very next message, so it also fails if any of the
    // datagrams above was answered.
    client.Enter(kRemote);
}

// Qt's parser loses such a value for good; the leak checker watches the whole run.
TEST(SpMessages, AMemberThatReplacesAnObjectRefusesTheMessage) {
    // Refused is a name that comes again after an object or array, even when one of the two is
    // written with an escape. Repeated plain values are read, as are equal names in separate
    // objects and quotes or braces within a string.
    const std::tuple<const char *, bool> cases[] = {
        {R"({"typ":6,"content":{"a":{"b":1},"a":2}})", false},
        {R"({"typ" : 6, "content" : [1], "content":{"id":1}})", false},
        {R"({"typ":6,"content":{"a":{"b":1},"\u0061":2}})", false},
        {R"({"typ":6,"typ":6,"content":{"id":1,"id":2}})", true},
        {R"({"typ":6,"content":[{"a":{"b":1}},{"a":{"b":1}},"\"a\":{","a"]})", true},
        {"{\"typ\":6,\"content\":{\"\x80\":{\"b\":1},\"\x81\":2}}", false},  // both would be the same half letter
    };
    for (const auto &[json, isRead] : cases) {
        EXPECT_EQ(ReadSpMessage(json).kind == SpKind(6), isRead) << json;
    }
}

TEST(SpMessages, ANameThatADeviceHasCutWithinALetterIsRead) {
    // The name ends in the first byte of a two-byte letter. Only its start is compared below,
    // since the cut letter can't be restored.
    const QJsonObject content = ReadSpMessage("{\"typ\":8,\"content\":{\"n\":\"Abend \xC3\",\"id\":3}}").content;
    EXPECT_EQ(ReadSpScene(content).id, 3);
    EXPECT_TRUE(ReadSpScene(content).name.startsWith("Abend "));
}

TEST(SpPieces, JoinToTheSameText) {
    QByteArray message = "{\"typ\":7,\"content\":[";
    for (int i = 0; i < 400; ++i) {
        // Braces and an escaped quote within the names would mislead a count of braces that
        // ignores strings, and the changing length moves them against the cuts.
        message += "{\"typ\":8,\"n\":\"" + QByteArray(i % 17, '}') + "\\\"\"},";
    }
    message += "0]}";
    const QHostAddress desk("10.0.0.1"), other("10.0.0.2");
    const QVector<QByteArray> pieces = SpPieces(message);
    SpReassembler reassembler;
    // The end of an earlier message got lost, and another desk talks at the same time.
    EXPECT_FALSE(reassembler.Feed(pieces[0], desk));
    for (int i = 0; i < pieces.size(); ++i) {
        EXPECT_LE(pieces[i].size(), 1003);
        // The last piece has the mark too, so the end shows only from the JSON being complete.
        EXPECT_TRUE(pieces[i].endsWith("!#("));
        EXPECT_EQ(reassembler.Feed("{\"typ\":1}", other), QByteArray("{\"typ\":1}"));
        // Leaves an unfinished message from the other desk, which must neither mix with the first
        // desk's pieces nor spoil the ping in the next round.
        EXPECT_FALSE(reassembler.Feed("{\"typ\":9,!#(", other));
        const auto joined = reassembler.Feed(pieces[i], desk);
        EXPECT_EQ(joined.has_value(), i == pieces.size() - 1);
        // Before the last piece there is no value, and message then stands in for it, so the
        // comparison counts only at the end.
        EXPECT_EQ(joined.value_or(message), message);
    }
}

TEST(SpPieces, AnEndlessMessageIsDropped) {
    SpReassembler reassembler;
    const QHostAddress desk("10.0.0.1");
    EXPECT_FALSE(reassembler.Feed("{\"typ\":7,\"content\":[!#(", desk));
    // Adds 1,100,000 characters without an end. The collected text must be given up on the way, or
    // the complete message below would vanish into it.
    for (int i = 0; i < 1100; ++i) {
        EXPECT_FALSE(reassembler.Feed(QByteArray(1000, 'x') + "!#(", desk));
    }
    EXPECT_TRUE(reassembler.Feed("{\"typ\":7}!#(", desk));
}
