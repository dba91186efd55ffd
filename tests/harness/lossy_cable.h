#pragma once

#include <QString>

#include <atomic>
#include <thread>

/// A bad cable between a computer of the test's network and the switch: every fifth datagram gets lost, in both
/// directions. Afterwards the computer has its good one again.
class CLossyCable {
public:
    explicit CLossyCable(const QString &address);
    ~CLossyCable();

private:
    void Run();

    const QString port;
    int computer = -1, network = -1;  // the two ends
    std::atomic<bool> isEnding{false};
    std::thread thread;
};
