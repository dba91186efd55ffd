#pragma once

#include <deque>

#include "common/devices/transport/device_network.h"
#include "common/devices/transport/interface_transport.h"
#include "common/devices/wake_up.h"

/// Datagrams to and from one interface on the network.
class CUdpTransport : public InterfaceTransport, private DatagramReceiver {
public:
    /// Arriving datagrams wake the interface's thread through the record's mailbox.
    CUdpTransport(CDeviceNetwork &network, CDeviceRecord &record);
    ~CUdpTransport() override;

    /// The places where it may be. Each look around calls all interfaces; who answers counts in the next one.
    int Count() override;
    bool Claim(int nth) override;
    bool Open(int nth) override;
    void Close() override;
    bool IsOpen() const override { return isOpen; }
    bool Write(const QByteArray &packet, bool waitReady) override;
    int Read(char *to, int room) override;
    bool Flush() override;
    Rules GetRules() const override;
    void ExpectAt(const QHostAddress &address) override;
    QHostAddress SettleDown() override;

private:
    bool OnDatagram(const QByteArray &datagram) override;
    /// Keeps the other programs of this computer away from the interface there.
    void Hold(const QHostAddress &address);

    CDeviceNetwork &network;
    CDeviceRecord &record;
    std::vector<QHostAddress> homes;   ///< where it was, or was told to be
    std::vector<QHostAddress> places;  ///< as counted last
    size_t place = 0;
    QHostAddress held;        ///< null for none
    bool isExpected = false;  ///< it restarts, and stays this program's while it is closed
    std::atomic<bool> isOpen = false;
    std::mutex lock;
    std::deque<QByteArray> arrived;
};
