#pragma once

#include <QByteArray>
#include <QString>

#include <atomic>
#include <chrono>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "tests/harness/child.h"

/// An Art-Net node on the test's network: it says that it is there, and shows what reaches its one output.
class CWire {
public:
    struct Frame {
        std::chrono::steady_clock::time_point time;
        QByteArray levels;
        int Level(int channel) const { return channel < levels.size() ? quint8(levels[channel]) : 0; }
        bool IsDark() const { return levels.count('\0') == levels.size(); }
    };

    /// One that doesn't answer polls gets nothing until the user enters it as a virtual node.
    explicit CWire(bool answersPolls = true);
    ~CWire();

    /// Waits until a channel has the level. False when it doesn't come.
    bool WaitForLevel(int channel, quint8 level, int timeoutMs = kLongestWaitMs) const;
    /// The different levels that a channel has had, in order.
    std::vector<quint8> History(int channel) const;
    /// Whether the next channel once had the level right after the first.
    bool HasPassedOn(quint8 level, int first, int next) const;
    /// From now on every frame is kept, with the time when it came.
    void Record() { isRecording = true; }
    std::vector<Frame> Recorded() const;
    /// While it records: whether the light goes out, and every frame that comes during the deeds is dark.
    bool StaysDark(const std::function<void()> &deeds) const;
    /// Sends a universe in which one channel isn't 0.
    static void Send(const QString &address, int universe, int channel, quint8 level);

private:
    void Run();

    const bool answersPolls;
    mutable std::mutex lock;
    QByteArray levels;
    std::vector<QByteArray> frames;  // that differ from the one before
    std::vector<Frame> recorded;
    std::atomic<bool> isRecording{false}, isEnding{false};
    std::thread thread;
};

/// Takes a UDP port for itself, as another program on the computer would. The caller closes the descriptor.
int TakePort(quint16 port);
