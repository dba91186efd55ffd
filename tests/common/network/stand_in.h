#pragma once

#include <gtest/gtest.h>

#include <QNetworkDatagram>
#include <QTest>
#include <QUdpSocket>

/// Plays the other side: a socket that sends and gets bare datagrams.
class StandIn {
public:
    StandIn(const QString &address, quint16 port) {
        EXPECT_TRUE(socket.bind(QHostAddress(address), port, QUdpSocket::ShareAddress))
            << socket.errorString().toStdString();
    }

    void Send(const QByteArray &data, const QString &to, quint16 port) {
        socket.writeDatagram(data, QHostAddress(to), port);
    }

    /// The next datagram, or nothing after a while.
    QByteArray Next(int waitMs = 2000) {
        const bool hasCome = QTest::qWaitFor([this] { return socket.hasPendingDatagrams(); }, waitMs);
        return hasCome ? socket.receiveDatagram().data() : QByteArray();
    }

    /// True when nothing arrives for a while.
    bool IsQuiet() { return Next(50).isNull(); }

    QUdpSocket socket;
};
