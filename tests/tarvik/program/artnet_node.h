#pragma once

#include <QUdpSocket>

/// A lighting node on the network of the test: it answers the desk's search and keeps the levels that it gets.
class CArtNetNodeStandIn {
public:
    CArtNetNodeStandIn();

    /// Whether the level of a channel became that within the time. Everything that came before counts, too.
    bool WaitForLevel(int channel, int level, int timeoutMs = 10000);
    /// All different levels of a channel since the last call, in order.
    QVector<int> TakeLevels(int channel);

private:
    void Receive(int waitMs);

    QUdpSocket socket;
    QVector<QByteArray> frames;  // those that differ from the one before
};
