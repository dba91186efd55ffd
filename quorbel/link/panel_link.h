#pragma once

#include <QHostAddress>
#include <QObject>
#include <optional>

#include "common/network/sp_agreement.h"
#include "common/network/sp_link.h"
#include "common/network/sp_messages.h"

class JsonNode;

/// The UDP ports of the panel.
class PanelSocket {
public:
    virtual ~PanelSocket() = default;
    /// Leaves the former port in any case. Beside that of the devices a panel that has a desk listens on that of the
    /// desks. The other way round, one that has a device does so only while no desk on this computer needs the port for
    /// its interfaces.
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
        bool operator==(const Server &other) const { return address == other.address && isDevice == other.isDevice; }

        QString label;
        QHostAddress address;
        bool isDevice = false;
        QString program{};  ///< its serial, or the number of all desks or all mappers; empty while unknown
    };

    explicit CPanelLink(PanelSocket &socket);

    /// The server of this panel: the one that the user has chosen, or else the first desk that it has reached. While
    /// that desk isn't there, the panel may talk to another one, which takes its place after some minutes, or to a
    /// device until a desk answers, but never to a program of another kind, which may start so much faster. For a
    /// chosen device anybody stands in.
    const std::optional<Server> &Home() const { return home; }
    /// The desk that was played last, if that was another one. It may be its own at another address, so no third one is
    /// taken before it.
    std::optional<Server> StandIn() const;
    void SetHome(const std::optional<Server> &server, const std::optional<Server> &standIn = {});
    bool HasDesk() const { return home && !home->isDevice; }
    bool HasDevice() const { return home && home->isDevice; }
    /// Where the search goes, usually the broadcast address of the chosen network.
    void SetSearchAddress(const QHostAddress &address) { searchAddress = address; }
    /// Looks anew for all that answer, and takes its own, or else a desk before a device.
    void Refresh();
    void ChooseServer(int index);
    /// Once a tick. At most one message leaves.
    void Advance(int elapsedMs);
    void OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 toPort);
    /// It leaves with the next tick, unless a newer one has taken its place by then. Without a desk that hears it now
    /// it is dropped, since nobody would expect its effect later; the answer is false then.
    bool Queue(SpKind kind, const JsonNode &content);
    /// A press of a button that may stand for another one by now, if it hasn't left yet.
    void WithdrawPress();
    /// A command that repeats old values, if it hasn't left yet.
    void WithdrawCommand();
    /// The server has changed more than it has told.
    void RequestState() { agreement.RequestState(); }

    /// Sorted by their labels.
    const QVector<Server> &Servers() const { return servers; }
    /// -1 for none.
    int ChosenServer() const { return chosen; }
    QHostAddress RemoteAddress() const { return chosen < 0 ? searchAddress : servers[chosen].address; }
    bool IsDevice() const { return chosen >= 0 && servers[chosen].isDevice; }
    bool IsConnected() const { return deskKnown && !lost; }
    /// A state that comes now may be older than what the user has just done.
    bool IsAhead() const { return pendingKind != SpKind::None || agreement.IsAhead(); }
    /// The server is there and has no room for this panel.
    bool IsRefused() const { return isRefused; }
    /// Nobody to talk to has answered for some seconds.
    bool IsAlone() const { return aloneMs > kAloneMs; }
    bool HasNetwork() const { return bound; }

signals:
    /// The servers, the address or whether it is connected.
    void statusChanged();
    void received(const SpMessage &message);
    void bindFailed();
    /// Once for each time that the server has become full.
    void refused();

private:
    static constexpr int kAloneMs = 5000;

    void Search();
    void LookFor(bool devices);
    void Bind(bool forDevices);
    void Discover();
    /// The one to talk to, of those that have answered; -1 for none.
    int Favourite() const;
    bool IsHome(const Server &server) const;
    void Connect(int index);
    void AddServer(const QString &serial, const QHostAddress &address, bool isDevice);
    void AdvanceHome(int elapsedMs);
    bool IsLongLost() const;
    void AdvanceSearch();
    void AdvanceLink(int elapsedMs);
    void Ask(SpKind question);
    void OnAnswer();
    void OnState();
    void OnRefusal();
    void Send(SpKind kind, const QHostAddress &to, quint16 port, const JsonNode *content = nullptr);

    PanelSocket &socket;
    SpReassembler pieces;
    QHostAddress searchAddress{QStringLiteral("192.168.0.255")};
    QVector<Server> servers;
    QVector<Server> neighbours;  ///< those that were there when the chosen one answered last
    int chosen = -1;
    std::optional<Server> home;
    std::optional<Server> registered;  ///< the last one, which is told when the panel leaves it

    bool isStarted = false, bound = false, isRefused = false;
    bool isOnDevicePort = false;  ///< also for moments while a desk is lost
    bool deskKnown = false;       ///< its whole state has come
    bool lost = false;
    CSpAgreement agreement;
    int sinceSearchMs = 0, sinceAnswerMs = 0, aloneMs = 0;
    int withAnotherMs = 0;  ///< than the home
    SpKind pendingKind = SpKind::None;
    QByteArray pendingMessage;
};
