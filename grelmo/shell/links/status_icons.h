#pragma once

#include <QPixmap>

#include "common/windows/shell/error_icons.h"

class CDeviceManager;

/// At the end of the tool bar, an icon for each way out: dark while nothing is sent there, lit while it works, blinking
/// when it has failed.
class CStatusIcons : public CErrorIcons {
public:
    explicit CStatusIcons(CDeviceManager &devices);

    /// Whether a protocol's socket is open.
    void SetRunning(Connection connection, bool isRunning);
    /// As it is now, without blinking.
    QPixmap Picture(Connection connection) const;
    QPixmap Picture(Connection connection, Look look) const;

private:
    bool IsOn(Connection connection) const;

    CDeviceManager &devices;
    std::array<bool, size_t(Connection::Count)> running{};
};
