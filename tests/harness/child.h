#pragma once

#include <QProcess>

/// How long tests wait for what must come: on a busy machine a program may need a minute to start.
constexpr int kLongestWaitMs = 120000;

/// A process that ends with the test that started it, even when the test is killed.
class CChild : public QProcess {
public:
    /// `network` is the open file of a network namespace to live in; -1 stays in the test's own.
    explicit CChild(int network = -1) : network(network) {}
    ~CChild() override;

protected:
    void setupChildProcess() override;

private:
    int network;
};
