#include "common/network/address_watch.h"

#include <gtest/gtest.h>
#include <QTest>

#include "tests/harness/network.h"

TEST(AddressWatch, TellsWhenAnAddressComesAndGoes) {
    CAddressWatch watch;
    QString told;
    const auto tell = [&told](const char *name) {
        return [&told, name](bool isHere) { told += QString(name) + (isHere ? '+' : '-'); };
    };
    watch.Follow(Connection::ArtNet, "10.0.0.77", tell("late"));
    watch.Follow(Connection::Sacn, "10.0.0.77", tell("forgotten"));
    watch.Follow(Connection::RemoteServer, TestNetwork::kTestAddress, tell("steady"));
    watch.Forget(Connection::Sacn);
    TestNetwork::Configure("address add 10.0.0.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+"; }));
    TestNetwork::Configure("address del 10.0.0.77/24 dev lan\n");
    EXPECT_TRUE(QTest::qWaitFor([&] { return told == "late+late-"; }));
}
