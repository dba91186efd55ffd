/*
 * Finds out from Qt whether an interface has a leased address, and from the kernel's route table
 * which gateway it uses. Query asks for the interface first and changes nothing if it is unknown;
 * GatewayFromRoutes works on plain text and needs no system.
 */
#include "common/platform/ip_config.h"

#include <QFile>
#include <QHostAddress>
#include <QNetworkInterface>
#include <QtEndian>

QString GatewayFromRoutes(const QByteArray &routes, const QString &interfaceName) {
    for (const QByteArray &line : routes.split('\n')) {
        const QList<QByteArray> cells = line.simplified().split(' ');  // interface, destination, gateway, flags...
        // A destination of zeros is the default route. The table's heading and blank lines drop
        // out here too.
        if (cells.size() < 3 || cells[0] != interfaceName.toUtf8() || cells[1] != "00000000") {
            continue;
        }
        bool isNumber = false;
        const quint32 address = cells[2].toUInt(&isNumber, 16);  // in network order, read as a number of this machine
        if (isNumber && address != 0) {
            return QHostAddress(qFromBigEndian(address)).toString();
        }
    }
    return QString();
}

bool SystemIpConfig::Query(const QString &interfaceName, bool &dhcp, QString &gateway) {
    const QNetworkInterface interface = QNetworkInterface::interfaceFromName(interfaceName);
    if (!interface.isValid()) {
        return false;
    }
    dhcp = false;
    for (const QNetworkAddressEntry &entry : interface.addressEntries()) {
        const bool isIpv4 = entry.ip().protocol() == QAbstractSocket::IPv4Protocol;
        // One IPv4 address with a limited lifetime is enough to count as DHCP.
        dhcp = dhcp || (isIpv4 && entry.isLifetimeKnown() && !entry.isPermanent());
    }
    QFile routes(QStringLiteral("/proc/net/route"));
    if (routes.open(QIODevice::ReadOnly)) {
        const QString found = GatewayFromRoutes(routes.readAll(), interface.name());
        // Without a default route the caller's gateway stays, and the answer is still true.
        gateway = found.isEmpty() ? gateway : found;
    }
    return true;
}
