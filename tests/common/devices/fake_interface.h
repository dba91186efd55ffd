#pragma once

#include <QByteArray>
#include <QMap>
#include <QVector>
#include <atomic>
#include <mutex>

#include "common/devices/link/device_keys.h"

/// A DMX interface that lies in memory: it takes packets and answers them. Used from any thread.
class CFakeInterface {
public:
    struct Request {
        quint8 sequence, port, cls, group, command;
        QByteArray header;  ///< all 26 bytes, deciphered
        QByteArray payload;
    };

    explicit CFakeInterface(const QByteArray &serial, int keySlot = 0) : serial(serial), keySlot(keySlot) {}

    /// The packets that it answers with.
    QVector<QByteArray> Take(const QByteArray &packet);
    /// What it sends by itself.
    QByteArray Push(quint8 group, const QByteArray &payload, quint8 port = 1) const;

    QVector<Request> Requests(quint8 group) const;
    QVector<Request> Requests(quint8 group, quint8 command) const;
    QByteArray LastLevels(int port) const;
    int FrameCount() const { return frames; }

    QByteArray model = "OLSA 1024", serial;
    QByteArray version = QByteArray("\x02\x04\x01\x03", 4);
    QByteArray portConfig = QByteArray("\x21\xFF\x03", 3);
    std::atomic<bool> silent = false;
    /// What it answers to other questions, by group and command. Set before it is used.
    QMap<QPair<int, int>, QByteArray> answers;
    /// A command of group 0x50 that it doesn't answer.
    int refused = -1;

private:
    QByteArray Seal(quint8 sequence, quint8 port, quint8 cls, quint8 group, const QByteArray &parameters,
                    const QByteArray &payload) const;
    QByteArray AnswerPayload(const Request &request) const;

    int keySlot;
    mutable std::mutex lock;
    QVector<Request> requests;
    QByteArray levels[4];
    std::atomic<int> frames = 0;
};
