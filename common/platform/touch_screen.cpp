#include "common/platform/touch_screen.h"

#include <QFile>
#include <QRegularExpression>

bool HasTouchScreen() {
    QFile devices(QStringLiteral("/proc/bus/input/devices"));
    // One of a device's properties, as bits in hexadecimal digits: it points at what it shows.
    static const QRegularExpression direct(QStringLiteral("PROP=[0-9a-f]*[2367abef]$"),
                                           QRegularExpression::MultilineOption);
    return devices.open(QFile::ReadOnly) && direct.match(QString::fromLatin1(devices.readAll())).hasMatch();
}
