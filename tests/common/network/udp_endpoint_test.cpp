#include "common/network/udp_endpoint.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QTimer>
#include <atomic>
#include <thread>

#include "common/network/network_addresses.h"
#include "tests/common/network/stand_in.h"
#include "tests/common/support/loopback.h"

TEST(UdpEndpoint, TakesWhatIsForItsAddressAndForAll) {
    CUdpEndpoint endpoint;
    ASSERT_TRUE(endpoint.Open("127.0.0.1", 0));
    QStringList heard;
    QObject::connect(&endpoint, &CUdpEndpoint::datagram, [&](const QByteArray &data, const QHostAddress &from) {
        heard << QString(data) + " from " + from.toString();
    });
    StandIn other(LoopbackAddress(), 0);
    // Whoever gets a stream answers as before.
    EXPECT_TRUE(endpoint.Stream("levels", 6, QHostAddress(LoopbackAddress()), other.socket.localPort()));
    ASSERT_TRUE(QTest::qWaitFor([&] { return other.socket.hasPendingDatagrams(); }));
    EXPECT_EQ(other.socket.receiveDatagram().senderPort(), endpoint.Port());
    other.Send("to you", "127.0.0.1", endpoint.Port());
    other.Send("to a neighbour", LoopbackAddress(77), endpoint.Port());
    other.Send("to all", "127.255.255.255", endpoint.Port());
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard.size() == 2; }));
    QTest::qWait(50);  // for what isn't for it
    heard.sort();      // they come through two sockets
    EXPECT_EQ(heard, QStringList({"to all from " + LoopbackAddress(), "to you from " + LoopbackAddress()}));
}

TEST(UdpEndpoint, OpensAgainAndClosesOnFailure) {
    CUdpEndpoint endpoint;
    ASSERT_TRUE(endpoint.Open(LoopbackAddress(1), 0));
    const quint16 port = endpoint.Port();
    EXPECT_FALSE(endpoint.Open("10.255.1.2", port));  // no address of this machine
    EXPECT_FALSE(endpoint.IsOpen());
    EXPECT_FALSE(endpoint.Send("x", QHostAddress(LoopbackAddress(2)), port));
    EXPECT_FALSE(endpoint.Open("no address", port));
    EXPECT_TRUE(endpoint.Open(LoopbackAddress(1), port));

    CUdpEndpoint sharing;
    EXPECT_TRUE(sharing.Open(LoopbackAddress(1), port));
}

TEST(UdpEndpoint, MayBeClosedByWhoGetsItsDatagram) {
    CUdpEndpoint endpoint;
    ASSERT_TRUE(endpoint.Open(LoopbackAddress(), 0));
    int heard = 0;
    QObject::connect(&endpoint, &CUdpEndpoint::datagram, [&] {
        heard++;
        endpoint.Close();
    });
    StandIn other(LoopbackAddress(2), 0);
    other.Send("one", LoopbackAddress(), endpoint.Port());
    other.Send("two", LoopbackAddress(), endpoint.Port());
    EXPECT_TRUE(QTest::qWaitFor([&] { return heard > 0; }));
    QTest::qWait(50);  // for the second
    EXPECT_EQ(heard, 1);
}

/// The system announces such a datagram, and drops it when it is read.
TEST(UdpEndpoint, HearsOnAfterADatagramThatWasDamagedOnItsWay) {
    const int wire = socket(AF_INET, SOCK_RAW, IPPROTO_UDP);
    if (wire < 0) {
        GTEST_SKIP() << "No right to send such a datagram";
    }
    CUdpEndpoint endpoint;
    ASSERT_TRUE(endpoint.Open(LoopbackAddress(), 0));
    int heard = 0;
    QObject::connect(&endpoint, &CUdpEndpoint::datagram, [&] { heard++; });
    constexpr quint16 kBytes = 200, kWrongSum = 1;  // shorter ones are checked at once
    const std::array<quint16, kBytes / 2> damaged{htons(9999), htons(endpoint.Port()), htons(kBytes), kWrongSum};
    sockaddr_in target = {};
    target.sin_family = AF_INET;
    target.sin_addr.s_addr = htonl(QHostAddress(LoopbackAddress()).toIPv4Address());
    StandIn other(LoopbackAddress(2), 0);
    for (int i = 1; i <= 3; ++i) {
        EXPECT_EQ(sendto(wire, damaged.data(), kBytes, 0, reinterpret_cast<sockaddr *>(&target), sizeof(target)),
                  kBytes);
        QTest::qWait(20);
        other.Send("whole", LoopbackAddress(), endpoint.Port());
        EXPECT_TRUE(QTest::qWaitFor([&] { return heard == i; }, 2000)) << i;
    }
    close(wire);
}

TEST(UdpEndpoint, SendsWhileItIsOpenedAnew) {
    CUdpEndpoint endpoint;
    StandIn other(LoopbackAddress(2), 0);
    std::atomic<bool> isDone = false;
    std::thread sender([&] {
        while (!isDone) {
            endpoint.Send("level", QHostAddress(LoopbackAddress(2)), other.socket.localPort());
            endpoint.SendToAll("level", 5, other.socket.localPort());
        }
    });
    for (int i = 0; i < 50; ++i) {
        EXPECT_TRUE(endpoint.Open(LoopbackAddress(), 0));
    }
    EXPECT_EQ(other.Next(), "level");
    isDone = true;
    sender.join();
}

TEST(UdpEndpoint, AFloodLeavesTimeForOtherWork) {
    CUdpEndpoint endpoint;
    ASSERT_TRUE(endpoint.Open(LoopbackAddress(), 0));
    QTimer timer;
    int ticks = 0;
    QObject::connect(&timer, &QTimer::timeout, [&] { ticks++; });
    timer.start(5);
    std::atomic<bool> isDone = false;
    std::thread sender([&, port = endpoint.Port()] {
        QUdpSocket socket;
        while (!isDone) {
            socket.writeDatagram("x", QHostAddress(LoopbackAddress()), port);
        }
    });
    EXPECT_TRUE(QTest::qWaitFor([&] { return ticks > 20; }, 5000));
    isDone = true;
    sender.join();
}

TEST(NetworkAddresses, TheLoopbackIsListedOnceAndLast) {
    const QVector<NetworkInterface> interfaces = ListNetworkInterfaces();
    EXPECT_EQ(FindNetworkInterface(interfaces, "127.0.0.1"), interfaces.size() - 1);
    EXPECT_EQ(interfaces.last().display, "Localhost : 127.0.0.1");
    EXPECT_EQ(interfaces.last().kind, NetworkInterface::Loopback);
    EXPECT_EQ(FindNetworkInterface(interfaces, "10.9.9.9"), -1);

    QStringList labels = {"old"}, addresses = {"old"};
    FillLocalAddressLists(labels, addresses);
    EXPECT_EQ(addresses.size(), interfaces.size());
    EXPECT_EQ(labels.last(), "Localhost : 127.0.0.1");
}

TEST(NetworkAddresses, WhatAnInterfaceIsCalledFor) {
    EXPECT_EQ(BroadcastAddressOf(""), "");
    EXPECT_EQ(BroadcastAddressOf("127.0.0.1"), "127.0.0.1");
    EXPECT_EQ(BroadcastAddressOf("10.9.9.9"), "192.168.0.255");
    EXPECT_EQ(MacAddressOf("10.9.9.9"), "");
    EXPECT_EQ(MacAddressOf("127.0.0.1"), "00:00:00:00:00:00");
    EXPECT_FALSE(ListLocalAddresses().contains("127.0.0.1"));
}
