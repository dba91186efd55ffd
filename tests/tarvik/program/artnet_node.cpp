/*
 * Answers Art-Net polls over UDP and collects the level packets that arrive. There is no thread
 * behind it: datagrams wait in the socket until WaitForLevel calls Receive, which also sends the
 * replies. WaitForLevel leaves the collected frames in place, while TakeLevels reads only what is
 * already collected and then empties the list.
 */
#include "tests/tarvik/program/artnet_node.h"

#include <QElapsedTimer>
#include <QNetworkDatagram>
#include <stdexcept>

static constexpr quint16 kPort = 6454;

/// As the protocol's paper has it: one output port for universe 0.
static QByteArray PollReply() {
    QByteArray reply("Art-Net\0\x00\x21", 10);
    reply.append(QByteArray::fromHex("0a000001"));  // 10.0.0.1
    // 6454 is 0x1936, sent with the low byte first.
    reply.append(QByteArray::fromHex("3619"));      // the port
    reply.append(QByteArray::fromHex("0100 0000 0000 0000 0000"));
    // The fields have fixed places in the packet, so a short name is filled up with zeros to its
    // full width.
    reply.append(QByteArray("Dimmer rack").leftJustified(18, '\0'));
    reply.append(QByteArray("Dimmer rack").leftJustified(64, '\0'));
    reply.append(QByteArray("#0001 [0000] fine").leftJustified(64, '\0'));
    reply.append(QByteArray::fromHex("0001 80000000 00000000 80000000 00000000 00000000"));
    return reply.leftJustified(239, '\0');
}

CArtNetNodeStandIn::CArtNetNodeStandIn() {
    if (!socket.bind(QHostAddress::AnyIPv4, kPort)) {
        throw std::runtime_error("The Art-Net port is taken");
    }
}

void CArtNetNodeStandIn::Receive(int waitMs) {
    if (!socket.hasPendingDatagrams()) {
        socket.waitForReadyRead(waitMs);
    }
    while (socket.hasPendingDatagrams()) {
        const QNetworkDatagram datagram = socket.receiveDatagram();
        const QByteArray data = datagram.data();
        if (data.startsWith(QByteArray("Art-Net\0\x00\x20", 10))) {
            socket.writeDatagram(PollReply(), datagram.senderAddress(), kPort);
        } else if (data.startsWith(QByteArray("Art-Net\0\x00\x50", 10)) && data.size() == 18 + 512) {
            const QByteArray levels = data.mid(18);
            // A sender may repeat unchanged levels, and only a change adds a frame. After
            // TakeLevels has emptied the list, the next frame is kept in any case.
            if (frames.isEmpty() || frames.last() != levels) {
                frames.append(levels);
            }
        }
    }
}

bool CArtNetNodeStandIn::WaitForLevel(int channel, int level, int timeoutMs) {
    QElapsedTimer clock;
    clock.start();
    // The collected frames are searched before each wait, so a level that came earlier is found at
    // once. The short wait lets the loop look at the clock again.
    while (clock.elapsed() < timeoutMs) {
        for (const QByteArray &frame : qAsConst(frames)) {
            if (quint8(frame[channel]) == level) {
                return true;
            }
        }
        Receive(50);
    }
    return false;
}

QVector<int> CArtNetNodeStandIn::TakeLevels(int channel) {
    QVector<int> levels;
    for (const QByteArray &frame : qAsConst(frames)) {
        const int level = quint8(frame[channel]);
        // Frames also differ in other channels, so repeats are dropped here: 0, 0, 90, 90, 0
        // becomes 0, 90, 0.
        if (levels.isEmpty() || levels.last() != level) {
            levels.append(level);
        }
    }
    frames.clear();
    return levels;
}
