#pragma once

#include <QString>

/// Where the machine's network interfaces have their address and gateway from. May take a while to answer.
class IpConfigSource {
public:
    virtual ~IpConfigSource() = default;
    /// False when nothing is known of the interface; both values stay as they are then.
    virtual bool Query(const QString &interfaceName, bool &dhcp, QString &gateway) = 0;
};

/// What the operating system knows.
class SystemIpConfig : public IpConfigSource {
public:
    bool Query(const QString &interfaceName, bool &dhcp, QString &gateway) override;
};

/// The gateway of an interface in the text of the kernel's route table; empty when there is none.
QString GatewayFromRoutes(const QByteArray &routes, const QString &interfaceName);
