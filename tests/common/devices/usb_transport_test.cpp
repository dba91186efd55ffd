/*
 * Drives CUsbTransport against a fake bus whose socket plays the interface and records what is
 * written to it. The socket's variantAnswer has to be set before Open, which depends on it; Write
 * then cuts packets into chunks and waits through the replaceable sleep function.
 */
#include <gtest/gtest.h>

#include "common/devices/transport/usb_transport.h"
#include "tests/common/devices/fake_usb_bus.h"

TEST(UsbTransport, SplitsLongPackets) {
    const struct {
        int variantAnswer;
        std::vector<int> writes;
    } cases[] = {
        {0x04030201, {-0x80, 584, -0x82, -0x80, 416, -0x82}},
        {600, {-0x80, 600, -0x82, -0x80, 400, -0x82}},
    };
    for (const auto &test : cases) {
        CFakeUsbBus bus;
        CFakeUsbBus::Socket &socket = bus.Plug(std::make_shared<CFakeInterface>("X16A01B00001"));
        socket.variantAnswer = test.variantAnswer;
        CUsbTransport transport(bus);
        ASSERT_TRUE(transport.Open(0));
        // 1000 bytes leave as 584 + 416 or as 600 + 400, each chunk between its own -0x80 and
        // -0x82 entry.
        EXPECT_TRUE(transport.Write(QByteArray(1000, 'x'), true));
        EXPECT_EQ(socket.writes, test.writes);
    }
}

TEST(UsbTransport, RefusesInterfacesWithoutChunkSize) {
    CFakeUsbBus bus;
    CFakeUsbBus::Socket &socket = bus.Plug(std::make_shared<CFakeInterface>("X16A01B00001"));
    for (const int answer : {0, -1}) {
        socket.variantAnswer = answer;
        CUsbTransport transport(bus);
        EXPECT_FALSE(transport.Open(0));
        // A refused interface must not stay open either.
        EXPECT_FALSE(socket.open);
    }
}

TEST(UsbTransport, WaitsForABusyInterface) {
    CFakeUsbBus bus;
    CFakeUsbBus::Socket &socket = bus.Plug(std::make_shared<CFakeInterface>("X16A01B00001"));
    socket.variantAnswer = 600;
    CUsbTransport transport(bus);
    ASSERT_TRUE(transport.Open(0));
    socket.busy = true;
    int naps = 0;
    // Stands in for real waiting: true means go on, so Write has to try again until the third nap
    // frees the socket.
    transport.sleep = [&](int) {
        if (++naps == 3) {
            socket.busy = false;
        }
        return true;
    };
    EXPECT_TRUE(transport.Write("packet", true));
    socket.busy = true;
    transport.sleep = [](int) { return false; };
    EXPECT_FALSE(transport.Write("packet", true)) << "the thread is told to end";
}
