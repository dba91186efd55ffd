#pragma once

#include <QString>

/// One of many addresses of the computer itself. `host` is 1 to 254.
inline QString LoopbackAddress(int host = 1) {
    return QStringLiteral("127.0.1.%1").arg(host);
}
