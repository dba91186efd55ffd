#include "common/network/address_watch.h"

#include <gtest/gtest.h>
#include <QTest>

#include "common/network/network_addresses.h"
#include "tests/harness/network.h"

TEST(AddressWatch, TellsWhenAnAddressComesAndGoes) {
    QString late = "10.0.0.77", steady = TestNetwork::kTestAddress, told;
    CAddressWatch watch;
    const auto tell = [&told](const char *name) {
        return [&told, name](bool isHere) { told += QString(name) + (isHere ? '+' : '-'); };
    };
    watch.Follow(Connection::ArtNet, late, tell("late"));
    watch.Follow(Connection::Sacn, late, tell("forgotten"));
    watch.Follow(Connection::RemoteServer, steady, tell("steady"));
    watch.Forget(Connection::Sacn);
    TestNetwork::Configure("address add 10.0.0.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+"; }));
    TestNetwork::Configure("address del 10.0.0.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+late-"; }));
}

TEST(AddressWatch, FollowsACardToItsNextAddressAndBack) {
    TestNetwork::Configure(
        "link add card type veth peer name hub\n"
        "address add 10.0.1.5/24 dev card\n"
        "link set card up\n"
        "link set hub up\n");
    QString address = "10.0.1.5", told;
    ASSERT_TRUE(QTest::qWaitFor([&] { return FindNetworkInterface(ListNetworkInterfaces(), address) >= 0; }));
    CAddressWatch watch;
    watch.Follow(Connection::ArtNet, address,
                 [&](bool isHere) { told += isHere ? "+" + address.section('.', 2) : QString("-"); });
    TestNetwork::Configure("address del 10.0.1.5/24 dev card\naddress add 10.0.2.9/24 dev card\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9"; })) << told.toStdString();
    // The card may get an address that never was meant before the one that was.
    TestNetwork::Configure("address add 10.0.1.5/24 dev card\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9-+1.5"; })) << told.toStdString();
    TestNetwork::Configure("link del card\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "-+2.9-+1.5-"; })) << told.toStdString();
}
