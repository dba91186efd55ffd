#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "sorvane/link/remote.h"
#include "tests/common/support/loopback.h"
#include "tests/standin/json_device.h"

/// Drives a remote controller beside a stand-in device, on loopback addresses of its own. Its time stands still unless
/// the test lets it pass.
class CRemoteRig {
public:
    explicit CRemoteRig(sorvane::CRemote &remote);

    /// Waits for what the network brings.
    [[nodiscard]] static bool Until(const std::function<bool()> &condition) {
        return QTest::qWaitFor(condition, 20000);
    }
    void Pass(int ms);
    /// Searches until so many peers have answered, and waits for the state of the one that is chosen.
    void Connect(int peers = 1);
    /// Lets `count` queued messages leave, and returns when the device has dealt with all that was sent, and the remote
    /// with its answers.
    void Flush(int count = 0);

    sorvane::CRemote &remote;
    CJsonDevice device{LoopbackAddress(2), LoopbackAddress(1)};
};
