/*
 * Drives a CArtNetManager with datagrams over real sockets and checks what it sends, which nodes
 * it lists and which levels it takes. The ArtNet tests run on loopback addresses, where StandIn
 * sockets play the nodes: NodeReply builds an answer, Settle waits until the manager has handled
 * it and StoredNodes gives the list as text. ArtNetAddresses adds four hosts and Poll, one round
 * of asking and answering, so that its tests count time in polls. The ArtNetCard tests need cards,
 * routes and other computers, which TestNetwork and Node set up.
 */
#include <netinet/in.h>
#include <sched.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QElapsedTimer>
#include <QSignalSpy>
#include <algorithm>
#include <thread>

#include "common/network/artnet_manager.h"
#include "common/network/stored_nodes.h"
#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"
#include "tests/harness/network.h"

namespace {

// fromHex skips what is no hex digit, so a text may have spaces between its fields.
QByteArray Hex(const char *text) {
    return QByteArray::fromHex(text);
}

/// "Art-Net" and its zero.
const char kId[] = "4172742d4e657400";

/// A node's answer as nodes send it: 239 bytes.
QByteArray NodeReply(const QByteArray &shortName, int net, int subnet, int ports, const QByteArray &universes) {
    // The sender's address counts, not the one written here: the same bytes sent from two hosts
    // are listed under two addresses. leftJustified does not cut, so a name of more than 18 bytes
    // would shift what follows.
    QByteArray reply = Hex(kId) + Hex("0021") + Hex("7f000002") + Hex("3619") + Hex("0102");
    reply += char(net);
    reply += char(subnet);
    reply += Hex("12340042") + Hex("4c53");
    reply += shortName.leftJustified(18, '\0') + QByteArray("Rack left").leftJustified(64, '\0');
    reply += QByteArray("#0001 [0000] ok").leftJustified(64, '\0');
    reply += char(ports >> 8);
    reply += char(ports);
    reply += Hex("80808080") + Hex("00000000") + Hex("80808080") + Hex("00000000");
    reply += universes.leftJustified(4, '\0');
    // The universes end at byte 194; the filling up to 201 and the 6 and 32 bytes after it make
    // 239.
    return reply.leftJustified(201, '\0') + Hex("020000aabbcc") + QByteArray(32, '\x11');
}

}  // namespace

class ArtNet : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(manager.Open(LoopbackAddress(1))); }

    void FromNode(const QByteArray &data) { node.Send(data, LoopbackAddress(1), 6454); }

    /// Waits until the manager has handled what was sent before.
    void Settle() {
        // Datagrams are handled in the order they come, so the answer to this poll shows that
        // those before it are done. It needs an input, without which no poll is answered, and a
        // node with no unread datagram, or Next would return that one.
        FromNode(Hex(kId) + Hex("0020000e0600"));
        EXPECT_EQ(node.Next().size(), 238);
    }

    // Declared before the manager, whose function reads it at each call, so a test can change it
    // midway. The 5 and the 3 return in the answer to a poll as 0005 and as three ports.
    std::optional<ArtNetInputInfo> input = ArtNetInputInfo{5, 3};
    CArtNetManager manager{16, [this] { return input; }};
    StandIn node{LoopbackAddress(2), 6454};
};

TEST_F(ArtNet, AnswersAPollAsANodeThatTakesLevels) {
    manager.SetNodeNames("A much longer short name", "Stage");
    manager.SetNodeNames("Désk", "Main stage");
    FromNode(Hex(kId) + Hex("0020000e0600"));
    const QByteArray reply = node.Next();

    const QStringList own = LoopbackAddress(1).split('.');
    QByteArray ip;
    for (const QString &number : own) {
        ip += char(number.toInt());
    }
    // Zeros fill each name to its field, and é takes two of the 18 bytes. The whole answer has 238
    // bytes, the size that Settle expects.
    QByteArray expected = Hex(kId) + Hex("0021") + ip + Hex("3619") + Hex("0100") + Hex("0005") + Hex("000000d00000");
    expected += QByteArray("D\xC3\xA9sk").leftJustified(18, '\0') + QByteArray("Main stage").leftJustified(64, '\0');
    expected += QByteArray(64, '\0') + Hex("0003") + Hex("80808000") + QByteArray(8, '\0');
    expected += Hex("00010200") + Hex("00010200") + QByteArray(44, '\0');
    EXPECT_EQ(reply.toHex(), expected.toHex());

    input.reset();
    FromNode(Hex(kId) + Hex("0020000e0600"));
    EXPECT_TRUE(node.IsQuiet()) << "while it takes none";
}

TEST_F(ArtNet, PollsAndSendsLevels) {
    // On the loopback "to all" goes to the own address, where the last one to come gets it.
    StandIn all(LoopbackAddress(1), 6454);
    manager.pollMs = 20;
    manager.StartPolling();
    for (int poll = 0; poll < 3; ++poll) {
        EXPECT_EQ(all.Next().toHex(), Hex(kId).toHex() + "0020000e0600");
    }
    manager.StopPolling();
    // Polls sent before the stop may still lie unread and would be taken for the levels below.
    while (!all.IsQuiet()) {
    }

    quint8 levels[512] = {1, 2, 3};
    levels[511] = 255;
    const QByteArray sent = Hex("010203") + QByteArray(508, '\0') + Hex("ff");
    // An empty address means to all. The port address 0x123 goes out low byte first, as 23 01, and
    // the length 512 high byte first, as 02 00.
    manager.SendPort({}, 0x123, 0, levels);
    EXPECT_EQ(all.Next().toHex(), (Hex(kId) + Hex("0050000e0000230102 00") + sent).toHex());

    manager.EndFrame(true);
    EXPECT_EQ(all.Next().toHex(), "4d61647269784e000151000e00");
    EXPECT_EQ(all.Next().toHex(), "4d61647269784e000151000e01");

    // Byte 12 numbers the frames: it was 00 above and is 01 after one EndFrame.
    manager.SendPort(QHostAddress(LoopbackAddress(2)), 0x13, 1, levels);
    EXPECT_EQ(node.Next().toHex(), (Hex(kId) + Hex("0050000e010113000200") + sent).toHex());

    manager.EndFrame(false);
    // The call above makes the number 2, and 254 more make it 256, which is 0 in a byte. With
    // false nothing else is sent, so the next datagram is the one with levels.
    for (int frame = 2; frame < 256; ++frame) {
        manager.EndFrame(false);
    }
    manager.SendPort({}, 0, 0, levels);
    EXPECT_EQ(int(all.Next().at(12)), 0);
}

TEST_F(ArtNet, ListsNodesThatAnswer) {
    QSignalSpy detected(&manager, &CArtNetManager::nodeDetected);
    // Subnet 1 and universe 3 make the port address 1 * 16 + 3 = 19, which with 16 universes plays
    // 19 % 16 = 3.
    FromNode(NodeReply("Dimmer", 0, 1, 2, Hex("0304")));
    ASSERT_TRUE(detected.wait());
    const CArtNetNode found = manager.GetNode(0);
    EXPECT_EQ(found.ToText(), LoopbackAddress(2) + "|0x01|Dimmer|Rack left|0|19;3;0x03|20;4;0x04");

    FromNode(NodeReply("Dimmer", 0, 1, 2, Hex("0304")));
    Settle();
    EXPECT_EQ(manager.GetNbNodes(), 1);

    FromNode(NodeReply("Far", 2, 0, 1, Hex("07")));
    ASSERT_TRUE(detected.wait());
    EXPECT_EQ(manager.GetNode(1).GetPort(0).address, 0x207);
}

/// Nodes answer the address that has asked, and the system gives that to one of the programs there.
TEST_F(ArtNet, WhatANodeAnswersReachesAllProgramsOfTheComputer) {
    CArtNetManager other(16, [] { return ArtNetInputInfo(); });
    StandIn witness("0.0.0.0", 6454);
    const QString dimmer = LoopbackAddress(2) + "|0x01|Dimmer|Rack left|0|19;3;0x03";
    for (CArtNetManager *last : {&other, &manager}) {
        ASSERT_TRUE(last->Open(LoopbackAddress(1)));
        for (CArtNetManager *program : {&other, &manager}) {
            program->RemoveDetectedNodes();
        }
        FromNode(NodeReply("Dimmer", 0, 1, 1, Hex("03")));
        for (const CArtNetManager *program : {&other, &manager}) {
            EXPECT_TRUE(QTest::qWaitFor([&] { return StoredNodes(*program) == QStringList(dimmer); }));
        }
        // The witness hears what is passed on to all. One copy and then silence shows that no
        // program passes a copy on again.
        EXPECT_FALSE(witness.Next().isNull());
        EXPECT_TRUE(witness.IsQuiet()) << "it goes round once";
    }
}

TEST_F(ArtNet, ANodeOfTheShowKeepsItsUniversesWhileItIsAwayAndWhereverItReturns) {
    const QString known = LoopbackAddress(2) + "|0x00|Dimmer|Rack left|0|0;9;0x00";
    const QString other = LoopbackAddress(9) + "|0x01|Other|Rack left|0|16;3;0x00";
    // Port addresses 0 and 16 would both play universe 0 by themselves, so the 9 and the 3 below
    // can only come from what was saved.
    TakeStoredNodes(manager, {known, other}, 0);
    manager.pollMs = 100;
    EXPECT_TRUE(manager.IsAnyThere()) << "they are taken as they are saved";
    manager.StartPolling();
    EXPECT_FALSE(manager.IsAnyThere());
    QSignalSpy presence(&manager, &CArtNetManager::presenceChanged), detected(&manager, &CArtNetManager::nodeDetected);
    const QByteArray reply = NodeReply("Dimmer", 0, 0, 1, Hex("00"));
    FromNode(reply);
    ASSERT_TRUE(presence.wait());
    EXPECT_TRUE(manager.IsAnyThere());

    const auto isMissing = [this](const QStringList &names) {
        return QTest::qWaitFor([&] { return manager.MissingNodes() == names; });
    };
    const QString dimmerName = "Dimmer " + LoopbackAddress(2), otherName = "Other " + LoopbackAddress(9);
    EXPECT_TRUE(isMissing({dimmerName, otherName}));
    EXPECT_EQ(StoredNodes(manager), (QStringList{known, other}));
    FromNode(reply);
    EXPECT_TRUE(isMissing({otherName}));
    EXPECT_TRUE(isMissing({dimmerName, otherName}));
    EXPECT_EQ(detected.size(), 0);

    StandIn moved(LoopbackAddress(3), 6454);
    moved.Send(reply, LoopbackAddress(1), 6454);
    ASSERT_TRUE(detected.wait());
    const QString dimmerNow = LoopbackAddress(3) + "|0x00|Dimmer|Rack left|0|0;9;0x00";
    EXPECT_EQ(StoredNodes(manager), (QStringList{dimmerNow, other}));

    // This empties the list, yet what was known of the nodes outlives it: they come back with 9
    // and 3, though Other now answers from another address.
    manager.RemoveDetectedNodes();
    EXPECT_EQ(StoredNodes(manager), QStringList());
    moved.Send(reply, LoopbackAddress(1), 6454);
    ASSERT_TRUE(detected.wait());
    moved.Send(NodeReply("Other", 0, 1, 1, Hex("00")), LoopbackAddress(1), 6454);
    ASSERT_TRUE(detected.wait());
    EXPECT_EQ(StoredNodes(manager), (QStringList{dimmerNow, LoopbackAddress(3) + "|0x01|Other|Rack left|0|16;3;0x00"}));
}

namespace {

/// Up to four nodes with one port each, which are known by their names. Each plays a universe of its own.
struct ArtNetAddresses : ArtNet {
    // Host 0 is at the loopback address 11, as in hosts below. Port address 0 plays universe 0
    // unless something else is known, so a node with 0 in these tests has no universe from the
    // show.
    static QString Stored(const char *name, int host, int universe) {
        return LoopbackAddress(11 + host) + QStringLiteral("|0x00|%1|Rack left|0|0;%2;0x00").arg(name).arg(universe);
    }
    /// A poll, and who answers from where.
    void Poll(const std::vector<std::pair<const char *, int>> &answers) {
        // Starting again counts as a new poll, also without a stop in between; who stays silent
        // has missed it.
        manager.StartPolling();
        for (const auto &[name, host] : answers) {
            hosts[host].Send(NodeReply(name, 0, 0, 1, {}), LoopbackAddress(1), 6454);
        }
        // The copies have to be queued before the poll that Settle sends, so the witness must see
        // them first. One left unread would also be counted by the next Poll.
        for (size_t answer = 0; answer < answers.size(); ++answer) {  // each is handed on, and comes again
            EXPECT_FALSE(witness.Next().isNull());
        }
        Settle();
    }

    StandIn witness{"0.0.0.0", 6454};
    StandIn hosts[4] = {{LoopbackAddress(11), 6454},
                        {LoopbackAddress(12), 6454},
                        {LoopbackAddress(13), 6454},
                        {LoopbackAddress(14), 6454}};
};

}  // namespace

/// As after a power cut, through which the computer may have run.
TEST_F(ArtNetAddresses, EachNodeKeepsItsUniverseHoweverTheNetworkDealsThemAnew) {
    // Goes through 6 placings, 6 orders of answering and both histories, 72 runs. Both arrays have
    // to start sorted, as next_permutation stops after the last order.
    constexpr const char *kNames[] = {"Left", "Right", "Back"};
    std::array<int, 3> places = {0, 1, 2};
    do {
        std::array<int, 3> order = {0, 1, 2};
        do {
            for (const bool wasRunning : {false, true}) {
                TakeStoredNodes(manager, {Stored("Left", 0, 4), Stored("Right", 1, 5), Stored("Back", 2, 6)}, 0);
                if (wasRunning) {
                    Poll({{"Left", 0}, {"Right", 1}, {"Back", 2}});
                    manager.Close();  // its own network has no power either
                    for (int lost = 0; lost < 4; ++lost) {
                        manager.StartPolling();
                    }
                    ASSERT_TRUE(manager.Open(LoopbackAddress(1)));
                }
                for (int poll = 0; poll < 2; ++poll) {
                    std::vector<std::pair<const char *, int>> answers;
                    for (const int node : order) {
                        answers.emplace_back(kNames[node], places[node]);
                    }
                    Poll(answers);
                }
                EXPECT_EQ(StoredNodes(manager),
                          (QStringList{Stored("Left", places[0], 4), Stored("Right", places[1], 5),
                                       Stored("Back", places[2], 6)}));
            }
        } while (std::next_permutation(order.begin(), order.end()));
    } while (std::next_permutation(places.begin(), places.end()));
}

TEST_F(ArtNetAddresses, WhoAnswersFromTheAddressOfAnotherIsThatOneUnlessItsNameSaysWhoItIs) {
    // The name goes before the address: Left at host 1 remains Left with 4, and Node, which was
    // saved there, is listed at host 0 instead. A name that fits nobody who is missing takes over
    // what is saved for its address, so New at host 0 plays 4.
    const QStringList saved = {Stored("Left", 0, 4), Stored("Node", 1, 5)};
    const struct {
        std::vector<std::pair<const char *, int>> answers;
        QStringList now;
        const char *why;
    } cases[] = {
        {{{"Node", 0}, {"Node", 1}},
         {Stored("Node", 0, 4), Stored("Node", 1, 5)},
         "a new one in the place of the left"},
        {{{"New", 0}}, {Stored("New", 0, 4), Stored("Node", 1, 5)}, "the same, while the other is off"},
        {{{"Left", 1}}, {Stored("Left", 1, 4), Stored("Node", 0, 5)}, "the left one has moved, and the other is off"},
    };
    for (const auto &row : cases) {
        TakeStoredNodes(manager, saved, 0);
        for (int poll = 0; poll < 5; ++poll) {
            Poll(row.answers);
        }
        EXPECT_EQ(StoredNodes(manager), row.now) << row.why;
    }

    // The left one breaks while the other is at home, and a spare of the same make takes its place.
    TakeStoredNodes(manager, saved, 0);
    Poll({{"Left", 0}});
    for (int poll = 0; poll < 10; ++poll) {
        // Left is silent for five polls, then Node answers at its host for five. The round after
        // the loop, with Node also at host 1, shows that there are two of them, so the one at host
        // 0 plays 4 for Left.
        poll < 5 ? Poll({}) : Poll({{"Node", 0}});
    }
    Poll({{"Node", 0}, {"Node", 1}});
    EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 0, 4), Stored("Node", 1, 5)}));

    // The user looks for them anew while they are off.
    TakeStoredNodes(manager, saved, 0);
    for (int poll = 0; poll < 5; ++poll) {
        Poll({});
    }
    manager.RemoveDetectedNodes();
    Poll({{"Node", 0}, {"Left", 1}});
    EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 0, 5), Stored("Left", 1, 4)}));
}

/// The new one plays for the other until that one is there, too: who is there is never dark.
TEST_F(ArtNetAddresses, ANewNodeThatIsReadyFirstAfterAPowerCutDoesNotKeepTheUniverseOfOneThatLooksLikeIt) {
    // When the user has the nodes looked for anew: not at all, before the new node answers or
    // after it. The result is the same for all three.
    enum { Never, WhileItIsDark, WhileTheNewOneIsAlone };
    for (const int looksAnew : {Never, WhileItIsDark, WhileTheNewOneIsAlone}) {
        for (const bool isReplaced : {false, true}) {
            TakeStoredNodes(manager, {Stored("Node", 0, 4)}, 0);
            Poll({{"Node", 0}});
            manager.Close();
            for (int lost = 0; lost < 4; ++lost) {
                manager.StartPolling();
            }
            ASSERT_TRUE(manager.Open(LoopbackAddress(1)));
            if (looksAnew == WhileItIsDark) {
                manager.RemoveDetectedNodes();
            }
            Poll({{"Node", 1}});
            EXPECT_EQ(StoredNodes(manager), QStringList(Stored("Node", 1, 4)));
            if (looksAnew == WhileTheNewOneIsAlone) {
                manager.RemoveDetectedNodes();
            }
            // After 3 more polls alone the new node gives universe 4 back to the one that returns,
            // and has 0. After 12 it counts as the replacement and keeps 4, and the old one gets
            // 0.
            for (int poll = 0; poll < (isReplaced ? 12 : 3); ++poll) {
                Poll({{"Node", 1}});
            }
            Poll({{"Node", 0}});
            QStringList now = StoredNodes(manager);
            now.sort();
            EXPECT_EQ(now, isReplaced ? (QStringList{Stored("Node", 0, 0), Stored("Node", 1, 4)})
                                      : (QStringList{Stored("Node", 0, 4), Stored("Node", 1, 0)}))
                << looksAnew;
        }
    }
}

/// As one that helps itself to another address until the network has its own again.
TEST_F(ArtNetAddresses, ANodeThatReturnsToItsAddressIsListedOnce) {
    for (const int silentPolls : {2, 5}) {
        TakeStoredNodes(manager, {Stored("Node", 0, 4)}, 0);
        // The node answers at host 0, at host 1 and at host 0 again, with silent polls between.
        // Each time there must be one entry with universe 4, and none left at the address before.
        for (const int host : {0, 1, 0}) {
            Poll({{"Node", host}});
            EXPECT_EQ(StoredNodes(manager), QStringList(Stored("Node", host, 4))) << silentPolls;
            for (int poll = 0; poll < (host == 0 ? 5 : silentPolls); ++poll) {
                Poll({});
            }
        }
    }
}

TEST_F(ArtNetAddresses, ARepairedNodeKeepsItsUniverseWhenTheSpareThatPlayedForItJoinsIt) {
    TakeStoredNodes(manager, {Stored("Node", 0, 4)}, 0);
    // The node itself answers for one poll, then a spare for 12, then the node again for 3, each
    // after five silent polls. Being back alone gives the node its claim to 4 again, so the spare
    // has 0 when both answer.
    for (const auto &[host, polls] : {std::pair(0, 1), {1, 12}, {0, 3}}) {
        for (int poll = 0; poll < 5; ++poll) {
            Poll({});
        }
        for (int poll = 0; poll < polls; ++poll) {
            Poll({{"Node", host}});
        }
        EXPECT_EQ(StoredNodes(manager), QStringList(Stored("Node", host, 4)));
    }
    Poll({{"Node", 0}, {"Node", 1}});
    EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 0, 4), Stored("Node", 1, 0)}));
}

TEST_F(ArtNetAddresses, ANodeThatHasMovedLongAgoKeepsItsUniverseWhenTheUserLooksForANewOneAtItsOldAddress) {
    TakeStoredNodes(manager, {Stored("Node", 0, 4)}, 0);
    // Five silent polls and 15 at host 1 make the move final. Looking anew must not undo it,
    // though somebody answers at the old host then: that one gets 0.
    for (int poll = 0; poll < 20; ++poll) {
        poll < 5 ? Poll({}) : Poll({{"Node", 1}});
    }
    manager.RemoveDetectedNodes();
    Poll({{"Node", 1}, {"Node", 0}});
    EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 1, 4), Stored("Node", 0, 0)}));
}

TEST_F(ArtNetAddresses, WhoIsHerePlaysAtOnceWhatAShowFromElsewhereGaveToOneOfItsMakeThatIsNot) {
    // In the second row host 1 is in the show itself, so host 0, which has no part, plays 5 for
    // the absent host 2.
    const struct {
        std::vector<std::pair<const char *, int>> here;
        bool isSecondRemoved;
        QStringList show, now;
        const char *why;
    } cases[] = {
        {{{"Node", 0}}, false, {Stored("Node", 1, 5)}, {Stored("Node", 0, 5)}, "the only one"},
        {{{"Node", 0}, {"Node", 1}},
         false,
         {Stored("Node", 1, 4), Stored("Node", 2, 5)},
         {Stored("Node", 1, 4), Stored("Node", 0, 5)},
         "the one that has no part"},
        {{{"Node", 0}, {"Node", 1}}, true, {Stored("Node", 1, 5)}, {Stored("Node", 1, 5)}, "the user had removed it"},
        {{{"Node", 0}}, false, {Stored("Other", 1, 5)}, {Stored("Other", 1, 5)}, "of another make"},
    };
    for (const auto &row : cases) {
        TakeStoredNodes(manager, {}, 0);
        Poll(row.here);
        if (row.isSecondRemoved) {
            manager.RemoveNode(1);
        }
        // No poll comes between this and the check: the manager has to deal out the universes by
        // who has answered before.
        TakeStoredNodes(manager, row.show, 0);
        EXPECT_EQ(StoredNodes(manager), row.now) << row.why;
    }

    // Of two in the show, one is here at another address. Whichever it is, the other one answers from its own.
    for (const int late : {0, 1}) {
        TakeStoredNodes(manager, {}, 0);
        Poll({{"Node", 2}});
        TakeStoredNodes(manager, {Stored("Node", 0, 4), Stored("Node", 1, 5)}, 0);
        // Host 2 plays 4 for the first of the two and keeps it over the polls. If host 0 then
        // answers, it takes 4 and host 2 goes over to 5. If host 1 answers, it has 5 and nothing
        // changes.
        for (int poll = 0; poll < 3; ++poll) {
            EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 2, 4), Stored("Node", 1, 5)}));
            Poll({{"Node", 2}});
        }
        Poll({{"Node", late}});
        EXPECT_EQ(StoredNodes(manager),
                  (QStringList{Stored("Node", late == 0 ? 0 : 2, 4), Stored("Node", late == 0 ? 2 : 1, 5)}));
    }
}

/// What was entered by hand stays as it is, though one with the same default name has answered in the show before.
TEST_F(ArtNetAddresses, ANodeThatWasEnteredByHandKeepsItsAddressWhenItsShowIsOpened) {
    // The fifth field is 1, where the texts of Stored have 0. Such an entry is not moved to a host
    // that is here.
    const auto entered = [](int host) { return LoopbackAddress(11 + host) + "|0x00|New Node||1|0;4;0x00"; };
    TakeStoredNodes(manager, {entered(0)}, 0);
    Poll({{"Node", 0}});
    TakeStoredNodes(manager, {entered(1)}, 0);
    EXPECT_EQ(StoredNodes(manager), QStringList(entered(1)));
}

TEST_F(ArtNetAddresses, ANodeThatPlaysForTheOnlyOneOfTheShowKeepsItsUniverseWhenAnotherJoinsItMuchLater) {
    Poll({{"Node", 2}});
    TakeStoredNodes(manager, {Stored("Node", 0, 4)}, 0);
    // Long enough for host 2 to count as the replacement, so host 0 comes as a new node with 0.
    for (int poll = 0; poll < 15; ++poll) {
        Poll({{"Node", 2}});
    }
    Poll({{"Node", 0}, {"Node", 2}});
    EXPECT_EQ(StoredNodes(manager), (QStringList{Stored("Node", 2, 4), Stored("Node", 0, 0)}));
}

/// Those that are here play for them meanwhile.
TEST_F(ArtNetAddresses, TwoNodesOfTheShowThatAreSwitchedOnMuchLaterHaveTheirUniverses) {
    for (const bool areTwoHere : {false, true}) {
        std::vector<std::pair<const char *, int>> here = {{"Node", 2}};
        QStringList all = {Stored("Node", 0, 4), Stored("Node", 1, 5), Stored("Node", 2, 0)};
        if (areTwoHere) {
            here.emplace_back("Node", 3);
            all += Stored("Node", 3, 0);
        }
        TakeStoredNodes(manager, {}, 0);
        Poll(here);
        TakeStoredNodes(manager, {Stored("Node", 0, 4), Stored("Node", 1, 5)}, 0);
        // As long as above, where the one that played for another kept its universe. Here two are
        // missing and both return, so they get 4 and 5 back and the others have 0.
        for (int poll = 0; poll < 15; ++poll) {
            Poll(here);
        }
        here.insert(here.begin(), {{"Node", 0}, {"Node", 1}});
        Poll(here);
        EXPECT_EQ(StoredNodes(manager), all);
    }
}

/// The same node is known by its address.
TEST_F(ArtNet, EachPortOfANodeIsListedOnceWhateverTheNodeIsCalledAndWhoHasEnteredIt) {
    const QString address = LoopbackAddress(2);
    const QString byHand = address + "|0x00|By hand||1|1;7;0x01";
    // An older program has listed these twice.
    TakeStoredNodes(manager,
                    {address + "|0x00|Dimmer|Rack left|0|0;9;0x00|1;1;0x01",
                     address + "|0x00|Renamed|Rack left|0|0;0;0x00|1;1;0x01", byHand},
                    0);
    // Port 1 belongs to the entry made by hand, and port 0 to the first that lists it, so it keeps
    // 9. Renamed has no port left and is gone.
    EXPECT_EQ(StoredNodes(manager), (QStringList{address + "|0x00|Dimmer|Rack left|0|0;9;0x00", byHand}));

    // The new name replaces Dimmer, as the address is the same. Port 2 is the one not listed yet
    // and comes as an entry of its own.
    FromNode(NodeReply("New name", 0, 0, 3, Hex("000102")));
    Settle();
    const QString renamed = address + "|0x00|New name|Rack left|0|0;9;0x00";
    const QString further = address + "|0x00|New name|Rack left|0|2;2;0x02";
    EXPECT_EQ(StoredNodes(manager), (QStringList{renamed, byHand, further}));
    manager.RemoveNode(1);
    FromNode(NodeReply("New name", 0, 0, 3, Hex("000102")));
    Settle();
    EXPECT_EQ(StoredNodes(manager), (QStringList{renamed, further}));

    // Looked for anew, they all come at once, and have what the user has set.
    CArtNetNode chosen = manager.GetNode(1);
    chosen.GetPort(0).universe = 5;
    manager.SetNode(1, chosen);
    manager.RemoveDetectedNodes();
    manager.StartPolling();
    FromNode(NodeReply("New name", 0, 0, 3, Hex("000102")));
    Settle();
    // Ports 0 and 2 have the 9 and the 5 that were set, but port 1 has its own 1 and not the 7
    // entered by hand.
    EXPECT_EQ(StoredNodes(manager), QStringList(address + "|0x00|New name|Rack left|0|0;9;0x00|1;1;0x01|2;5;0x02"));
}

TEST_F(ArtNet, ARemovedNodeStaysAwayUntilTheUserLooksForItAgain) {
    QSignalSpy detected(&manager, &CArtNetManager::nodeDetected);
    const QByteArray reply = NodeReply("Dimmer", 0, 0, 1, Hex("00"));
    FromNode(reply);
    ASSERT_TRUE(detected.wait());
    manager.RemoveNode(0);
    FromNode(reply);
    Settle();
    EXPECT_EQ(manager.GetNbNodes(), 0);
    manager.StartPolling();
    FromNode(reply);
    Settle();
    EXPECT_EQ(manager.GetNbNodes(), 1);

    manager.StopPolling();
    // An empty list that was set stays empty while this program does not poll; the same answer was
    // listed above, after StartPolling.
    manager.SetNodes({}, 16);
    FromNode(reply);
    Settle();
    EXPECT_EQ(manager.GetNbNodes(), 0) << "another program has asked, and the user keeps the list as it is";
}

TEST_F(ArtNet, PortsFollowAnotherNumberOfUniversesToTheirOwnUnlessTheUserHasSetThem) {
    const QString node = "10.0.0.5|0x00|A|B|0|";
    // With 4 universes, port address 4 had 4 % 4 = 0 as its own, so the 0 was no choice and
    // becomes 4 % 16 = 4. Port address 5 had 5 % 4 = 1, so the saved 2 was chosen and stays. With
    // 0 as the number no port is moved to its own.
    const struct {
        int universesThen;
        const char *saved, *now;
    } cases[] = {
        {4, "0;0;0x00|4;0;0x04|5;2;0x05|20;0;0x04", "0;0;0x00|4;4;0x04|5;2;0x05|20;0;0x04"},  // 20 goes on sharing
        {0, "4;0;0x04", "4;0;0x04"},
        {0, "0;3;0x00|1;1;0x01|0;5;0x00", "0;3;0x00|1;1;0x01|0;3;0x00"},  // one address has the frames of one universe
        {32, "20;20;0x04|36;4;0x04", "20;4;0x04|36;4;0x04"},
        {6, "6;2;0x06|7;3;0x07|8;5;0x08|4;0;0x04", "6;6;0x06|7;7;0x07|8;5;0x08|4;0;0x04"},  // from 4 to 6 to 16
    };
    for (const auto &row : cases) {
        TakeStoredNodes(manager, {node + row.saved}, row.universesThen);
        EXPECT_EQ(manager.GetNode(0).ToText(), node + row.now);
    }
}

TEST_F(ArtNet, TakesLevelsByPortAddress) {
    QSignalSpy levels(&manager, &CArtNetManager::artDmx);
    const QByteArray head = Hex(kId) + Hex("0050000e0007");
    // 83 00 is the port address 0x83, subnet 8 and universe 3; 01 01 is 0x101, subnet 16 and
    // universe 1. A subnet of -1 marks the row that must give no signal.
    struct {
        QByteArray datagram;
        int subnet, universe, length;
    } const cases[] = {
        {head + Hex("83000080") + QByteArray(128, '\x21'), 8, 3, 128},
        {head + Hex("01010200") + QByteArray(82, '\x22'), 16, 1, 82},   // fewer levels than stated
        {head + Hex("00000258") + QByteArray(600, '\x23'), 0, 0, 512},  // more than a universe has
        {head + Hex("00000002") + Hex("2424"), 0, 0, 2},
        {head + Hex("00ff0002"), -1, 0, 0},  // too short
    };
    for (const auto &row : cases) {
        levels.clear();
        FromNode(row.datagram);
        Settle();
        ASSERT_EQ(levels.size(), row.subnet < 0 ? 0 : 1);
        if (row.subnet >= 0) {
            EXPECT_EQ(levels[0], QVariantList({row.subnet, row.universe, row.length}));
            EXPECT_EQ(manager.Received()[row.length - 1], quint8(row.datagram[18]));
        }
    }
}

TEST(ArtNetCard, HearsAnotherProgramOfItsComputerButNotItself) {
    QString neighbour;
    const int cable = TestNetwork::AddComputer(&neighbour);  // a card without one sends nothing to all
    CArtNetManager manager(16, [] { return ArtNetInputInfo(); });
    ASSERT_TRUE(manager.Open(TestNetwork::kTestAddress));
    StandIn other(TestNetwork::kTestAddress, 6454);
    QStringList heard;
    QObject::connect(&manager, &CArtNetManager::artDmx, [&](int, int universe, int) {
        heard += QStringLiteral("%1: %2").arg(universe).arg(manager.Received()[0]);
    });
    const quint8 levels[512] = {7};
    for (int frame = 0; frame < 200; ++frame) {
        manager.SendPort({}, frame % 16, 0, levels);
        manager.EndFrame(true);
    }
    QTest::qWait(100);
    EXPECT_EQ(heard, QStringList());

    // Whoever sends the same levels at the same moment counts all the same.
    manager.SendPort({}, 3, 0, levels);
    // The same bytes as the manager has just sent: 200 frames have ended, so byte 12 is 200, and
    // the universe is 3. The contents cannot tell this from an echo.
    const QByteArray same = Hex(kId) + Hex("0050000e") + char(200) + Hex("0003000200") +
                            QByteArray(reinterpret_cast<const char *>(levels), 512);
    other.Send(same, "10.0.0.255", 6454);
    other.Send(Hex(kId) + Hex("0050000e0000040000022a00"), "10.0.0.255", 6454);
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard.size() == 2; }));
    EXPECT_EQ(heard, (QStringList{"3: 7", "4: 42"}));
    close(cable);
}

namespace {

/// A computer of its own on the network that takes levels.
class Node {
public:
    Node() {
        Configure({});  // makes the socket there
    }
    ~Node() {
        close(socket);
        close(network);
    }

    void Configure(const QString &lines) {
        // setns moves only the thread that calls it, so a thread of its own goes there and the
        // test stays where it is. A socket belongs to the network it was made in, so Count can
        // read it from outside.
        std::thread([&] {
            ASSERT_EQ(setns(network, CLONE_NEWNET), 0);
            TestNetwork::Configure(lines);
            if (socket < 0) {
                sockaddr_in place = {};
                place.sin_family = AF_INET;
                // No address is set, so the socket takes what comes for this port at any address
                // of the computer, also at those added later.
                place.sin_port = htons(6454);
                socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
                ASSERT_EQ(bind(socket, reinterpret_cast<const sockaddr *>(&place), sizeof(place)), 0);
            }
        }).join();
    }
    /// How much has come since the last time.
    int Count() {
        int count = 0;
        // Each recv takes a whole datagram and drops what does not fit into the one byte. The
        // socket does not block, so an empty queue gives -1 and ends the loop; 0 is an empty
        // datagram and counts.
        for (char byte; recv(socket, &byte, 1, 0) >= 0;) {
            count++;
        }
        return count;
    }

    QString address;

private:
    // Has to be declared after address, as AddComputer writes into it.
    const int network = TestNetwork::AddComputer(&address);
    int socket = -1;
};

constexpr quint8 kLevels[512] = {7};

}  // namespace

/// The system keeps what is for an absent node until it has looked for it.
TEST(ArtNetCard, NobodyWaitsForNodesThatAreOffAndWhoComesBackIsLit) {
    Node node, late;
    TestNetwork::Plug(late.address, false);
    CArtNetManager manager(16, [] { return ArtNetInputInfo(); });
    ASSERT_TRUE(manager.Open(TestNetwork::kTestAddress));
    const auto sendFrame = [&] {
        // 70 absent addresses come first in each frame and the node that is there comes last, so
        // waiting for an absent one would cost it levels.
        for (int off = 100; off < 170; ++off) {
            manager.SendPort(QHostAddress(QStringLiteral("10.0.0.%1").arg(off)), 0, 0, kLevels);
        }
        manager.SendPort(QHostAddress(late.address), 0, 0, kLevels);
        manager.SendPort(QHostAddress(node.address), 0, 0, kLevels);
    };
    constexpr int kFrames = 200;
    int lit = 0;
    for (int frame = 0; frame < kFrames; ++frame) {
        sendFrame();
        lit += node.Count();
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return (lit += node.Count()) == kFrames; }, 500)) << lit;

    TestNetwork::Plug(late.address, true);
    QElapsedTimer clock;
    clock.start();
    EXPECT_TRUE(QTest::qWaitFor([&] {
        sendFrame();
        return late.Count() > 0;
    }));
    EXPECT_LT(clock.elapsed(), 1500);
}

/// As with Wi-Fi and the nodes both at 192.168.1.x.
TEST(ArtNetCard, SendsThroughTheChosenCardAlsoWhereAnotherOneWithItsNumbersCameFirst) {
    Node node, onWifi;
    TestNetwork::Configure(QString("link set WIFI nomaster\n"
                                   "address del 10.0.0.1/24 dev lan\n"
                                   "address add 10.0.0.77/24 broadcast 10.0.0.255 dev WIFI\n"
                                   "address add 10.0.0.129/26 dev WIFI\n"
                                   "address add 10.0.0.1/24 broadcast 10.0.0.255 dev lan\n"
                                   "route replace default dev lan\n"
                                   "route add 10.9.0.0/24 via ROUTER dev WIFI\n")
                               .replace("WIFI", "port" + onWifi.address.section('.', 3))
                               .replace("ROUTER", onWifi.address));
    onWifi.Configure("address add 10.9.0.5/24 dev lo\naddress add 10.0.0.150/24 dev eth0\n");
    StandIn here("10.0.0.77", 6454);
    CArtNetManager manager(16, [] { return ArtNetInputInfo(); });
    ASSERT_TRUE(manager.Open(TestNetwork::kTestAddress));

    manager.StartPolling();
    manager.StopPolling();
    EXPECT_TRUE(QTest::qWaitFor([&] { return node.Count() == 1; })) << "the search";
    manager.SendPort(QHostAddress(node.address), 0, 0, kLevels);
    EXPECT_TRUE(QTest::qWaitFor([&] { return node.Count() == 1; })) << "the light";
    EXPECT_EQ(onWifi.Count(), 0);
    // Here the chosen card does not count: a route that fits these addresses better than its own
    // network goes first.
    for (const char *address : {"10.9.0.5", "10.0.0.150"}) {
        manager.SendPort(QHostAddress(address), 0, 0, kLevels);
        EXPECT_TRUE(QTest::qWaitFor([&] { return onWifi.Count() == 1; })) << address << " has a way of its own";
    }
    manager.SendPort(QHostAddress("10.0.0.77"), 0, 0, kLevels);
    EXPECT_FALSE(here.Next().isNull()) << "a visualiser on this computer";
}

TEST(ArtNetCard, FollowsItsAddressToAnotherCard) {
    Node node;
    node.Configure("address add 10.0.1.2/24 dev eth0\n");
    const QString port = "port" + node.address.section('.', 3);
    TestNetwork::Configure("link set " + port + " nomaster\naddress add 10.0.1.1/24 dev " + port + "\n");
    CArtNetManager manager(16, [] { return ArtNetInputInfo(); });
    ASSERT_TRUE(manager.Open("10.0.1.1"));
    const auto isLit = [&] {
        manager.SendPort(QHostAddress("10.0.1.2"), 0, 0, kLevels);
        return node.Count() > 0;
    };
    EXPECT_TRUE(QTest::qWaitFor(isLit));
    // The address goes from the port to a new bridge, which has the port as its member. The
    // manager is not opened again, so it has to find the new card by the address.
    TestNetwork::Configure(
        "link add card type bridge mcast_snooping 0\nlink set card up\naddress del 10.0.1.1/24 dev " + port +
        "\nlink set " + port + " master card\naddress add 10.0.1.1/24 dev card\n");
    EXPECT_TRUE(QTest::qWaitFor(isLit));
    TestNetwork::Configure("link del card\n");
}

TEST(ArtNetCard, GoesOnWhenItIsUnpluggedForAMoment) {
    Node node;
    node.Configure("address add 10.0.1.2/24 dev eth0\n");
    const auto plug = [&node] {
        TestNetwork::Configure(
            "link add card type bridge mcast_snooping 0\naddress add 10.0.1.1/24 dev card\n"
            "link set card up\nlink set port" +
            node.address.section('.', 3) + " master card\n");
    };
    plug();
    CArtNetManager manager(16, [] { return ArtNetInputInfo(); });
    ASSERT_TRUE(manager.Open("10.0.1.1"));
    const auto isLit = [&] {
        manager.SendPort(QHostAddress("10.0.1.2"), 0, 0, kLevels);
        return node.Count() > 0;
    };
    EXPECT_TRUE(QTest::qWaitFor(isLit));
    TestNetwork::Configure("link del card\n");
    EXPECT_FALSE(isLit());
    // The manager was not closed, so the same card coming back has to be enough for it to send
    // again.
    plug();
    EXPECT_TRUE(QTest::qWaitFor(isLit));
    TestNetwork::Configure("link del card\n");
}

TEST_F(ArtNet, KnowsItsOwnAnswerWhateverItsNameHolds) {
    // The | also separates the fields of a node's text form. The answer comes from the address of
    // node, so it is its names that show it as the manager's own.
    manager.SetNodeNames("A|B", "Rack left");
    FromNode(NodeReply("A|B", 0, 0, 1, {}));
    Settle();
    EXPECT_EQ(manager.GetNbNodes(), 0);
}

TEST_F(ArtNet, ANodeWithAnAnswerForEachUniverseIsListedWholeAndLeavesRoomForOthers) {
    for (int i = 0; i < 1100; ++i) {
        // Each answer has one port with the address i. For i = 1000 the net is 3, the subnet 14
        // and the universe 8, and 3 * 256 + 14 * 16 + 8 = 1000.
        FromNode(NodeReply("Wall", i / 256, i / 16 % 16, 1, QByteArray(1, char(i % 16))));
        // Settles after every 32 answers, so that they do not pile up in the queue of the socket.
        if (i % 32 == 31) {
            Settle();
            EXPECT_TRUE(manager.GetNbNodes() == i + 1 || i > 128);
        }
    }
    Settle();
    QSignalSpy detected(&manager, &CArtNetManager::nodeDetected);
    StandIn other(LoopbackAddress(3), 6454);
    other.Send(NodeReply("Dimmer", 0, 0, 1, {}), LoopbackAddress(1), 6454);
    EXPECT_TRUE(detected.wait(1000));
}

TEST_F(ArtNet, NoDatagramDoesHarm) {
    const QByteArray whole[] = {Hex(kId) + Hex("0020000e0600"), NodeReply("Dimmer", 0, 1, 4, Hex("03040506")),
                                Hex(kId) + Hex("0050000e000000000200") + QByteArray(512, '\1')};
    for (const QByteArray &datagram : whole) {
        for (int size = 0; size < datagram.size(); size += size < 30 ? 1 : 7) {
            FromNode(datagram.left(size));
        }
    }
    FromNode(NodeReply("No port", 0, 0, 0, {}));
    FromNode(NodeReply("Too many", 0x7F, 15, 65535, Hex("ffffffff")));
    FromNode(NodeReply("A|B\x01", 0, 0, 1, {}));
    // Settle needs a node with no unread datagram, and a cut poll may have left an answer there.
    QTest::qWait(50);
    for (const CArtNetNode &listed : manager.Nodes()) {
        EXPECT_LE(listed.GetNbPorts(), 16);
        EXPECT_NE(listed.ShortName(), "No port");
        EXPECT_TRUE(CArtNetNode(listed.ToText()).SharesPort(listed)) << listed.ToText().toStdString();
    }
}

TEST(ArtNetNode, TextForm) {
    const QString defaultNode = "2.0.0.11|0x00|Node|Virtual Node|1|0;0;0x00";
    // Without ports a node gets one default port; an incomplete port becomes that one as well, and
    // a fifth field of 2 becomes 0. Where the field of the ports is missing altogether, nothing is
    // taken and the default node results.
    struct {
        QString text, again;
    } const cases[] = {
        {"10.0.0.5|0x01|A|B|0|17;5;0x01|18;6;0x02", "10.0.0.5|0x01|A|B|0|17;5;0x01|18;6;0x02"},
        {"10.0.0.5|0x01|A|B|1|", "10.0.0.5|0x01|A|B|1|0;0;0x00"},
        {"10.0.0.5||A|B|2|1;2", "10.0.0.5||A|B|0|0;0;0x00"},
        {"10.0.0.5|0x01|A|B|1", defaultNode},
        {"", defaultNode},
    };
    for (const auto &row : cases) {
        EXPECT_EQ(CArtNetNode(row.text).ToText(), row.again);
    }
    EXPECT_EQ(CArtNetPort(0, 20, 16).ToText(), "20;4;");
}

TEST(ArtNetName, FieldsEndWithAZeroBetweenCharacters) {
    ArtNetName name(18);
    // 18 bytes hold 17 letters and the zero, so the last 4 of these 21 are dropped.
    name.Set("ABCDEFGHIJKLMNOPQRSTU");
    EXPECT_EQ(name.Text(), "ABCDEFGHIJKLMNOPQ");
    name.Set(QString::fromUtf8("ABCDEFGHIJKLMNOPé"));  // its second byte would be the 18th
    EXPECT_EQ(name.Text(), "ABCDEFGHIJKLMNOP");
    name.Set("XY");
    EXPECT_EQ(name.Field(), "XY" + QByteArray(16, '\0'));
    // E8 followed by a letter is not valid UTF-8, so it is read as Latin-1, and the text ends at
    // the zero. The length 9 is needed, or QByteArray would end there, too.
    EXPECT_EQ(ArtNetName::Read(QByteArray("Sc\xE8ne\0old", 9)), QString::fromLatin1("Sc\xE8ne"));
}
