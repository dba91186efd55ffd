#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <vector>

#include "common/network/sp_messages.h"
#include "common/network/udp_endpoint.h"

/// What a program tells its remote-control clients when they ask.
class SpStateSource {
public:
    virtual ~SpStateSource() = default;
    virtual QVector<SpScene> Scenes() = 0;
    virtual QVector<SpScene> Triggers() = 0;
    virtual SpColor Color() = 0;
    virtual SpCommand Command() = 0;
    /// All channels that remote clients hold.
    virtual QVector<SpChannel> HeldChannels() = 0;
    /// Whether scenes stand on pages. If so, clients without pages see the first page alone, its trigger buttons in
    /// the place of scenes and its scenes in the place of programmes.
    virtual bool HasPages() = 0;
};

/// The remote-control server of the desk programs. It knows its clients, gives them the program's state, reports
/// what they ask for and passes it on to the other clients.
/// Requests are checked for their form alone: scenes, pages and universes may be out of the program's range.
class CSpServer : public QObject {
    Q_OBJECT

public:
    CSpServer(SpStateSource &source, quint16 serverPort, quint16 clientPort, QObject *parent = nullptr);

    bool Open(const QString &address);
    void Close();
    bool IsOpen() const { return endpoint.IsOpen(); }
    /// Used from the next `Open` on.
    void SetPorts(quint16 serverPort, quint16 clientPort);
    /// Announced to clients that look for programs; "0000" when empty.
    void SetSerial(const QString &serial);
    /// Lets clients reach this program through the internet. An empty host ends that.
    void SetRelay(const QString &host);

    int GetNbClients() const { return int(clients.size()); }

    void SendSceneState(int id, int page, bool on);
    void SendTriggerState(int id, int page, bool on);
    /// The states of all scenes and trigger buttons.
    void SendList();
    void SendColor();
    void SendCommands();
    void SendTimeLineState(const SpTimeLine &state);

signals:
    void sceneRequested(int id, int page, bool on);
    void triggerRequested(int id, int page, bool on);
    void colorRequested(const SpColor &color);
    void commandRequested(const SpCommand &command);
    void timeLineRequested(const SpTimeLine &command);
    void channelRequested(const SpChannel &channel);
    /// The last channel of a message was reported.
    void channelsApplied();

private:
    /// Which discovery a client last used tells how it addresses scenes.
    struct Client {
        QHostAddress address;
        qint64 lastHeard = 0;
    };
    struct Sender {
        QHostAddress address;
        bool usesPages = false;
        qint64 second = 0;
        int inSecond = 0;
    };

    void OnDatagram(const QByteArray &data, const QHostAddress &from, quint16 fromPort);
    void Apply(const SpMessage &message, bool usesPages);
    Sender &SenderOf(const QHostAddress &address);
    Client *Register(const QHostAddress &address);
    bool UsesPages(const QHostAddress &address) const;
    QByteArray Lists(bool usesPages, bool withNames);
    void SendState(const QHostAddress &to);
    void SendHeldChannels(const QHostAddress &to);
    void SendPieces(const QByteArray &message, const QHostAddress &to);
    void SendToAll(const QByteArray &message);
    void RegisterAtRelay();

    SpStateSource &source;
    quint16 serverPort, clientPort;
    CUdpEndpoint endpoint;
    std::vector<Client> clients;
    std::vector<Sender> senders;
    QElapsedTimer clock;
    QString serial = QStringLiteral("0000");
    QString relayHost;
    QHostAddress relay;
    QTimer relayTimer;
};
