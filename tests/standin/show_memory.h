#pragma once

#include <QDateTime>
#include <QMap>
#include <QStringList>
#include <tuple>

#include "tests/standin/interface_wire.h"

/// What an interface needs to play without a desk: shows and settings in its memory, a clock, and a card.
class CShowMemory {
public:
    /// Where a block belongs: command, port or page, scene, step.
    using Place = std::tuple<int, int, int, int>;

    explicit CShowMemory(int clockBase) : clockBase(clockBase) {}

    /// False for a request that the interface doesn't understand and leaves unanswered.
    bool Take(const Wire::Packet &request, qint64 nowMs, QByteArray &answer, QStringList &complaints);

    QByteArray Block(int command, int port = 0, int scene = 0, int step = 0) const {
        return blocks.value({command, port, scene, step});
    }
    int BlockCount() const { return blocks.size(); }
    QDateTime Clock(qint64 nowMs) const { return clockSetTo.addMSecs(nowMs - clockSetAtMs); }
    /// Clock, scenes and card, for a person to read.
    QStringList Describe(qint64 nowMs) const;

    quint32 memoryBytes = 0x00200000;
    bool hasCard = true;
    QByteArray card;  ///< what was last written to the card
    int cardBytes = 1 << 30;
    int erasures = 0;
    bool hasRefused = false;  ///< the last request, since memory or card is full

private:
    bool TakeCard(const Wire::Packet &request, QByteArray &answer, QStringList &complaints);
    bool Read(int command, qint64 nowMs, QByteArray &answer) const;
    QByteArray ClockBytes(qint64 nowMs) const;
    void SetClock(const QByteArray &bytes, qint64 nowMs, QStringList &complaints);

    int clockBase;
    quint32 stepBytes = 0;
    bool isOpen = false;
    bool isCardOpen = false, isCardCut = false;
    QMap<Place, QByteArray> blocks;
    QDateTime clockSetTo{QDate(2020, 1, 1), QTime(0, 0), Qt::UTC};
    qint64 clockSetAtMs = 0;
};
