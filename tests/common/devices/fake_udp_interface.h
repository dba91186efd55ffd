/*
 * Puts the simulated device behind a real UDP socket, so its answers need a running event loop.
 * Answers and pushed datagrams go to whoever sent last, so something must arrive before Send can
 * reach anyone.
 */
#pragma once

#include <gtest/gtest.h>
#include <QUdpSocket>

#include "tests/common/devices/fake_interface.h"

/// An interface on the network, reached through loopback on the test's thread.
class CFakeUdpInterface : public QObject {
public:
    CFakeUdpInterface(const QByteArray &serial, const QString &address) : device(serial, 1) {
        device.version = QByteArray("\x02\x05\x03\x01", 4);
        device.model = "KELDA-E 1024";
        // Port 0 lets the system pick a free one, which Port() then tells.
        EXPECT_TRUE(socket.bind(QHostAddress(address), 0));
        connect(&socket, &QUdpSocket::readyRead, this, [this] {
            // Empties the socket each time, since readyRead isn't repeated for datagrams left
            // unread.
            while (socket.hasPendingDatagrams()) {
                QByteArray datagram(int(socket.pendingDatagramSize()), '\0');
                socket.readDatagram(datagram.data(), datagram.size(), &peer, &peerPort);
                isResetEchoed = isResetEchoed || datagram == "RESET";
                for (const QByteArray &answer : device.Take(datagram)) {
                    Send(answer);
                }
            }
        });
    }

    void Send(const QByteArray &datagram) { socket.writeDatagram(datagram, peer, peerPort); }
    quint16 Port() const { return socket.localPort(); }

    CFakeInterface device;
    bool isResetEchoed = false;  ///< by the desk

private:
    QUdpSocket socket;
    QHostAddress peer;
    quint16 peerPort = 0;
};
