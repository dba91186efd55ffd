#pragma once

#include <QByteArray>
#include <QString>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

/// An Art-Net node on the test's network: it says that it is there, and shows what reaches its one output.
class CWire {
public:
    CWire();
    ~CWire();

    /// Waits until a channel has the level. False when it doesn't come.
    bool WaitForLevel(int channel, quint8 level, int timeoutMs = 20000) const;
    /// The different levels that a channel has had, in order.
    std::vector<quint8> History(int channel) const;
    /// Sends a universe in which one channel isn't 0.
    static void Send(const QString &address, int universe, int channel, quint8 level);

private:
    void Run();

    mutable std::mutex lock;
    QByteArray levels;
    std::vector<QByteArray> frames;  // that differ from the one before
    std::atomic<bool> isEnding{false};
    std::thread thread;
};
