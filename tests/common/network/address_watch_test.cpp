/*
 * Checks how the address of a connection keeps up with the network cards of the computer. Each
 * test has two cards at first, changes them by command lines and looks at what becomes of a pair
 * of address and LinkCard. FollowCard settles such a pair once and writes the result into the
 * address. CAddressWatch does so over time and calls back, with false when the address is lost and
 * with true when one is there. Changes show with a delay, so the tests wait for them.
 */
#include "common/network/address_watch.h"

#include <gtest/gtest.h>
#include <QTest>

#include "common/network/link_card.h"
#include "common/network/network_addresses.h"
#include "tests/harness/network.h"

namespace {

/// A second network card with the address 10.0.1.5, beside the one with 10.0.0.1.
struct SecondCard : testing::Test {
    SecondCard() {
        TestNetwork::Configure(
            "link add card type veth peer name hub\n"
            "address add 10.0.1.5/24 dev card\n"
            "link set card up\n"
            "link set hub up\n");
        // The tests read the list of cards at once, so the fixture waits until the new address is
        // in it.
        EXPECT_TRUE(QTest::qWaitFor([] { return FindNetworkInterface(ListNetworkInterfaces(), "10.0.1.5") >= 0; }));
    }
    ~SecondCard() override { Pull(); }
    void Pull() {
        // A test may pull the card itself, and the destructor calls this again. The flag lets the
        // first call alone delete it; the other end, hub, goes with its pair.
        if (std::exchange(isIn, false)) {
            TestNetwork::Configure("link del card\n");
        }
    }
    bool isIn = true;
};

}  // namespace

TEST_F(SecondCard, StandsInForOneThatIsGone) {
    const struct {
        const char *address;
        LinkCard link;
        bool takesAny;
        const char *now, *why;
    } cases[] = {
        {"", {}, true, "", "nobody has chosen one"},
        {"10.0.1.5", {}, true, "10.0.1.5", "it is here"},
        {"10.0.7.7", {"10.0.7.7", "10.0.7.7", "card"}, false, "10.0.1.5", "the same card"},
        {"10.0.0.9", {}, true, "10.0.0.1", "the same network"},
        {"10.0.0.9", {}, false, "10.0.0.9", "it was open before"},
        {"192.0.2.1", {}, true, "192.0.2.1", "there are two"},
        {"10.0.0.1", {"10.0.0.1", "10.0.1.5", ""}, false, "10.0.1.5", "the user's choice is back"},
        {"10.0.0.1", {"10.0.1.9", "10.0.1.5", ""}, false, "10.0.0.1", "the user has chosen another one since"},
    };
    for (const auto &row : cases) {
        QString address = row.address;
        LinkCard link = row.link;
        FollowCard(address, link, row.takesAny);
        EXPECT_EQ(address, row.now) << row.why;
    }
    Pull();
    QString address = "192.0.2.1";
    LinkCard link;
    FollowCard(address, link, true);
    EXPECT_EQ(address, TestNetwork::kTestAddress) << "the only card there is";
}

TEST_F(SecondCard, ReplacesTheLoopbackWhereThatWasTheOnlyChoice) {
    const QString loopback = "127.0.0.1";
    QString chosen = loopback, first = loopback, late = loopback, told;
    LinkCard chosenCard, firstCard, lateCard{"10.0.1.5", "10.0.1.5", "card"};
    // This has to run while both cards are up: a loopback followed among several choices stays, as
    // the end of the test shows.
    FollowCard(chosen, chosenCard, true);
    TestNetwork::Configure("link set lan down\nlink set card down\n");
    CAddressWatch watch;
    for (auto &[address, card] : {std::tie(chosen, chosenCard), std::tie(first, firstCard), std::tie(late, lateCard)}) {
        FollowCard(address, card, true);
        EXPECT_EQ(address, loopback);
    }
    // The callback reads the address itself, so the new one has to be written before the call with
    // true.
    watch.Follow(Connection::ArtNet, first, firstCard, [&](bool isHere) { told += isHere ? "+" + first : "-"; });
    TestNetwork::Configure("link set lan up\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+10.0.0.1"; })) << told.toStdString();
    TestNetwork::Configure("link set card up\n");
    EXPECT_TRUE(QTest::qWaitFor([] { return FindNetworkInterface(ListNetworkInterfaces(), "10.0.1.5") >= 0; }));
    FollowCard(late, lateCard, false);
    EXPECT_EQ(late, "10.0.1.5") << "the user's choice of before";
    FollowCard(chosen, chosenCard, true);
    EXPECT_EQ(chosen, loopback) << "it was one of several";
    FollowCard(first, firstCard, true);
    EXPECT_EQ(first, "10.0.0.1") << "now it counts as chosen";
}

TEST_F(SecondCard, IsToldWhenItsAddressComesAndGoes) {
    QString late = "10.0.9.77", steady = TestNetwork::kTestAddress, told;
    LinkCard lateCard, forgottenCard, steadyCard;
    CAddressWatch watch;
    const auto tell = [&told](const char *name) {
        return [&told, name](bool isHere) { told += QString(name) + (isHere ? '+' : '-'); };
    };
    watch.Follow(Connection::ArtNet, late, lateCard, tell("late"));
    watch.Follow(Connection::Sacn, late, forgottenCard, tell("forgotten"));
    watch.Follow(Connection::RemoteServer, steady, steadyCard, tell("steady"));
    watch.Forget(Connection::Sacn);
    // The waits compare the whole text, so a word from the forgotten or the steady connection
    // before the last one would spoil it.
    TestNetwork::Configure("address add 10.0.9.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+"; }));
    TestNetwork::Configure("address del 10.0.9.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+late-"; }));
}

TEST_F(SecondCard, IsFollowedToItsNextAddressAndBack) {
    QString address = "10.0.1.5", told;
    LinkCard link;
    FollowCard(address, link, true);
    CAddressWatch watch;
    watch.Follow(Connection::ArtNet, address, link,
                 [&](bool isHere) { told += isHere ? "+" + address.section('.', 2) : QString("-"); });
    TestNetwork::Configure("address del 10.0.1.5/24 dev card\naddress add 10.0.2.9/24 dev card\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9"; })) << told.toStdString();
    // The card may get an address that never was meant before the one that was.
    TestNetwork::Configure("address add 10.0.1.5/24 dev card\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9-+1.5"; })) << told.toStdString();
    Pull();
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9-+1.5-"; })) << told.toStdString();
}
