#pragma once

#include <gtest/gtest.h>

#include <QDeadlineTimer>
#include <QNetworkDatagram>
#include <QUdpSocket>

/// Whether the remote server of a program is there, or comes soon.
inline bool AnswersRemotes(const QString &address) {
    QUdpSocket socket;
    EXPECT_TRUE(socket.bind(QHostAddress::AnyIPv4, 8094));
    const QDeadlineTimer deadline(30000);
    do {
        socket.writeDatagram(R"({"typ":25})", QHostAddress(address), 8093);
    } while (!socket.waitForReadyRead(1000) && !deadline.hasExpired());
    return socket.hasPendingDatagrams();
}

/// A remote control that has joined the desk.
class CRemote {
public:
    explicit CRemote(const QString &address) : address(address) {
        EXPECT_TRUE(socket.bind(QHostAddress::AnyIPv4, 8094));
        for (const char *question : {R"({"typ":25})", R"({"typ":6})"}) {
            Say(question);
            EXPECT_TRUE(socket.waitForReadyRead(10000)) << question;
            while (socket.hasPendingDatagrams()) {
                socket.receiveDatagram();
            }
        }
    }
    void Say(const char *message) { socket.writeDatagram(message, QHostAddress(address), 8093); }

    /// Waits for a message that holds the text, and drops those before it.
    bool Hears(const char *text) {
        const QDeadlineTimer deadline(30000);
        while (socket.hasPendingDatagrams() || socket.waitForReadyRead(int(deadline.remainingTime()))) {
            if (socket.receiveDatagram().data().contains(text)) {
                return true;
            }
        }
        return false;
    }

private:
    const QString address;
    QUdpSocket socket;
};
