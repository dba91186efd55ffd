#pragma once

#include <QCoreApplication>
#include <QString>

/// An address of the loopback network that no other test program on this machine uses, so that tests with fixed ports
/// run side by side. `host` is 1 to 254.
inline QString LoopbackAddress(int host = 1) {
    const qint64 id = QCoreApplication::applicationPid();
    return QStringLiteral("127.%1.%2.%3").arg(1 + id / 256 % 254).arg(id % 256).arg(host);
}
