/*
 * Runs CUdpTransport and the CDeviceNetwork beneath it over real sockets, on loopback addresses or
 * in a test network. Each test opens the network first; a transport then takes its address from a
 * CDeviceRecord, and Claim(0) comes before Open(0). The tests look at how this gets along with its
 * surroundings: a rival program, a stuck one, descriptors that belong to others, and interfaces
 * that are off.
 */
#include "common/devices/transport/udp_transport.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QElapsedTimer>
#include <QTest>
#include <QUdpSocket>
#include <thread>

#include "tests/common/devices/fake_interface.h"
#include "tests/common/support/loopback.h"
#include "tests/harness/network.h"

/// Both start with the computer, or wait for an interface that gets its power now.
TEST(UdpTransport, OneOfTwoProgramsGetsAnInterfaceAlsoWhenBothTryAtOnce) {
    const DeviceKeys keys = TestDeviceKeys();
    CDeviceNetwork desk(keys), mapper(keys);
    ASSERT_TRUE(desk.Open(LoopbackAddress(), kLocalDevicePort, kDevicePort));
    ASSERT_TRUE(mapper.Open(LoopbackAddress(), kLocalDevicePort, kDevicePort));
    for (int round = 0; round < 200; ++round) {
        std::atomic<int> ready = 0, owners = 0, done = 0;
        const auto play = [&](CDeviceNetwork &network) {
            CDeviceRecord record(kWiredDevice);
            record.address = QHostAddress(LoopbackAddress(2));
            CUdpTransport transport(network, record);
            // Spins until both threads have got here, so that the two claims start at nearly the
            // same moment.
            for (++ready; ready < 2;) {
            }
            owners += transport.Claim(0) && transport.Open(0);
            // Keeps this transport alive until the other side has tried as well. Destroyed
            // earlier, it could give the interface back, and the other thread would then get it
            // too and make two owners.
            for (++done; done < 2;) {
            }
        };
        std::thread other(play, std::ref(mapper));
        play(desk);
        other.join();
        ASSERT_EQ(owners, 1) << "round " << round;
    }
}

/// It may have been stopped by a debugger, or be no program of ours.
TEST(UdpTransport, AProgramThatNeverEndsItsTurnHoldsUpNoSearch) {
    const int other = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // The leading zero byte puts the name into Linux's abstract namespace: no file is made, and
    // the name is free again once the socket is closed. As bind gets sizeof(name), the zeros after
    // the text are part of the name.
    const sockaddr_un name = {AF_UNIX, "\0DMX interfaces"};
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return bind(other, reinterpret_cast<const sockaddr *>(&name), sizeof(name)) == 0; }));
    const DeviceKeys keys = TestDeviceKeys();
    CDeviceNetwork network(keys);
    ASSERT_TRUE(network.Open(LoopbackAddress(), kLocalDevicePort, kDevicePort));
    QElapsedTimer clock;
    clock.start();
    for (int i = 0; i < 20; ++i) {
        CDeviceRecord record(kWiredDevice);
        record.address = QHostAddress(LoopbackAddress(i + 2));
        CUdpTransport transport(network, record);
        EXPECT_TRUE(transport.Claim(0));
    }
    // 20 claims in less than 5000 ms leave under 250 ms for each on average.
    EXPECT_LT(clock.elapsed(), 5000);
    close(other);
}

/// As after both have moved to another network.
TEST(UdpTransport, OneThatCantBeReachedKeepsNoAnswersFromOthers) {
    const DeviceKeys keys = TestDeviceKeys();
    CDeviceNetwork network(keys);
    ASSERT_TRUE(network.Open(LoopbackAddress(), kLocalDevicePort, kDevicePort));
    CDeviceRecord record(kWiredDevice);
    record.address = QHostAddress(QStringLiteral("192.0.2.1"));  // loopback has no way there
    auto transport = std::make_unique<CUdpTransport>(network, record);
    ASSERT_TRUE(transport->Claim(0));
    // The system hands out the lowest free descriptor number. If the transport had closed a
    // descriptor and closed the same number again when destroyed, it would hit this file, and the
    // close at the end would fail.
    const int file = open("/dev/null", O_RDONLY | O_CLOEXEC);

    network.CallAll();
    QUdpSocket other;
    ASSERT_TRUE(other.bind(QHostAddress(LoopbackAddress(2)), 0));
    other.writeDatagram(kBootNotice, QHostAddress(LoopbackAddress()), kLocalDevicePort);
    EXPECT_TRUE(QTest::qWaitFor([&] { return network.Answers().size() == 1; }));

    transport.reset();
    EXPECT_EQ(close(file), 0) << "nobody else has closed it";
}

/// The system keeps what is for an absent interface until it has looked for it.
TEST(UdpTransport, NobodyWaitsForInterfacesThatAreOff) {
    QString neighbour;
    const int cable = TestNetwork::AddComputer(&neighbour);
    const DeviceKeys keys = TestDeviceKeys();
    CDeviceNetwork network(keys);
    ASSERT_TRUE(network.Open(TestNetwork::kTestAddress, kLocalDevicePort, kDevicePort));
    const QByteArray levels(540, '\0');
    for (int frame = 0; frame < 200; ++frame) {
        for (int off = 100; off < 170; ++off) {
            network.Send(levels, QHostAddress(QStringLiteral("10.0.0.%1").arg(off)), kDevicePort);
        }
        ASSERT_TRUE(network.Send(levels, QHostAddress(neighbour), kDevicePort)) << frame;
    }
    close(cable);
}
