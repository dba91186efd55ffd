#include "common/devices/transport/udp_transport.h"

#include <gtest/gtest.h>
#include <thread>

#include "tests/common/devices/fake_interface.h"
#include "tests/common/support/loopback.h"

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
            for (++ready; ready < 2;) {
            }
            owners += transport.Claim(0) && transport.Open(0);
            for (++done; done < 2;) {
            }
        };
        std::thread other(play, std::ref(mapper));
        play(desk);
        other.join();
        ASSERT_EQ(owners, 1) << "round " << round;
    }
}
