#pragma once

#include <QHostAddress>
#include <QObject>

#include "common/network/sp_link.h"
#include "common/network/sp_messages.h"

class JsonNode;

/// The one UDP port of the panel.
class PanelSocket {
public:
    virtual ~PanelSocket() = default;
    /// Leaves the former port in any case.
    virtual bool Bind(quint16 port) = 0;
    virtual void Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) = 0;
};

/// Finds desks and devices, registers with one and keeps the link to it alive. Only that one is listened to. Until one
/// has answered, and when that one is lost, it asks again and again. What its messages mean is the business of
/// CLiveState.
class CPanelLink : public QObject {
    Q_OBJECT

public:
    struct Server {
        QString label;
        QHostAddress address;
    };
    struct Ports {
        quint16 local, remote;
    };

    explicit CPanelLink(PanelSocket &socket) : socket(socket) {}

    /// Where the search goes, usually the broadcast address of the chosen network.
    void SetSearchAddress(const QHostAddress &address) { searchAddress = address; }
    /// Begins anew on the desks' ports: with the chosen server, or with a search while none is known.
    void Refresh();
    void ChooseServer(int index);
    /// Once a tick. At most one message leaves.
    void Advance(int elapsedMs);
    void OnDatagram(const QByteArray &datagram, const QHostAddress &from);
    /// It leaves with the next tick, unless a newer one has taken its place by then. Without a desk that hears it now
    /// it is dropped, since nobody would expect its effect later; the answer is false then.
    bool Queue(SpKind kind, const JsonNode &content);

    /// Sorted by their labels.
    const QVector<Server> &Servers() const { return servers; }
    int ChosenServer() const { return chosen; }
    QHostAddress RemoteAddress() const { return remoteAddress; }
    bool IsConnected() const { return deskKnown && !lost; }
    /// The server is there and has no room for this panel.
    bool IsRefused() const { return isRefused; }
    bool HasNetwork() const { return bound; }

signals:
    /// The servers, the address or whether it is connected.
    void statusChanged();
    void received(const SpMessage &message);
    void bindFailed();
    /// Once for each time that the server has become full.
    void refused();

private:
    void SwitchPorts(Ports newPorts);
    void Register();
    void ForgetServers();
    void Leave();
    void AddServer(const QString &serial, const QHostAddress &address);
    void OnState();
    void OnRefused();
    void Send(SpKind kind) { Send(kind, remoteAddress); }
    void Send(SpKind kind, const QHostAddress &to);

    PanelSocket &socket;
    SpReassembler pieces;
    Ports ports{kSpClientPort, kSpServerPort};
    QHostAddress searchAddress{QStringLiteral("192.168.0.255")}, remoteAddress = searchAddress;
    QVector<Server> servers;
    int chosen = -1;

    bool isStarted = false, bound = false, registered = false, isRefused = false;
    bool deskKnown = false;  ///< its whole state has come
    bool lost = false;
    bool isUnsure = false;  ///< the user has done something since then, which may have got lost on the way
    qint64 sincePingMs = 0, sinceAnswerMs = 0, sinceRequestMs = 0, sinceSentMs = 0;
    SpKind pendingKind = SpKind::None;
    QByteArray pendingMessage;
};
