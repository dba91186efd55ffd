#pragma once

#include <gtest/gtest.h>

#include <QDeadlineTimer>
#include <QNetworkDatagram>
#include <QUdpSocket>

/// Asks the remote server of a program, which may still be starting, until it answers.
inline bool GetsAnswer(QUdpSocket &socket, const QString &address, const char *question) {
    const QDeadlineTimer deadline(30000);
    do {
        socket.writeDatagram(question, QHostAddress(address), 8093);
    } while (!socket.waitForReadyRead(1000) && !deadline.hasExpired());
    return socket.hasPendingDatagrams();
}

inline bool AnswersRemotes(const QString &address) {
    QUdpSocket socket;
    return socket.bind(QHostAddress::AnyIPv4, 8094) && GetsAnswer(socket, address, R"({"typ":25})");
}

/// A remote control that has joined the desk.
class CRemote {
public:
    explicit CRemote(const QString &address) : address(address) {
        EXPECT_TRUE(socket.bind(QHostAddress::AnyIPv4, 8094));
        for (const char *question : {R"({"typ":25})", R"({"typ":6})"}) {
            EXPECT_TRUE(GetsAnswer(socket, address, question)) << question;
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
