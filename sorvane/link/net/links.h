#pragma once

#include <QObject>
#include <set>

#include "common/network/sp_client_port.h"
#include "common/network/sp_link.h"
#include "common/network/sp_messages.h"

namespace sorvane {

class CDataStore;

enum class Link { Software, Device, Relay };

/// One end of a conversation.
struct Route {
    Link link = Link::Software;
    QHostAddress address;
    quint16 port = 0;
};

/// The three UDP ports of Sorvane: to programs, to devices, and to the relay and what lies behind it. Reports whole
/// messages, whoever sent them. What is sent on a closed link is dropped.
class CLinks : public QObject {
    Q_OBJECT

public:
    explicit CLinks(const CDataStore &store);

    /// Closes all, then opens those that the switches for LAN and Internet allow. False when none is open then.
    bool Open(const std::set<Link> &wanted, const QString &interfaceAddress);
    void Close();
    /// Whether a desk on this computer listens to its interfaces. It would miss what comes to this device link. Closes
    /// all, since the own link would count, too.
    bool DisturbsDesk();
    bool IsOpen() const;

    void Send(const QByteArray &message, const Route &to);
    /// To the relay of the settings and nowhere else, since these messages hold the password. Opens its link.
    void SendToRelay(const QByteArray &message);
    bool IsRelay(const QHostAddress &address) const;

signals:
    /// A datagram, whole or not.
    void heard(const sorvane::Route &from);
    /// `isJoined`: it came in several pieces, some of which may have been lost.
    void received(const SpMessage &message, const sorvane::Route &from, bool isJoined);

private:
    void OpenRelayLink();
    void Read(const QByteArray &datagram, const Route &from);

    const CDataStore &store;
    const quint16 relayLocalPort;
    CSpClientPort programs{QStringLiteral("127.0.0.2")};
    CUdpEndpoint devices, relayed;
    SpReassembler pieces;
    QString relayName;  ///< the setting from which `relay` was found
    QHostAddress relay;
};

}  // namespace sorvane
