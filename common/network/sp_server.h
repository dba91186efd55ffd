#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <functional>
#include <list>
#include <map>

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
    /// Only `play` and `pause` count.
    virtual SpTimeLine TimeLine() { return {}; }
    /// All channels that remote clients hold.
    virtual QVector<SpChannel> HeldChannels() = 0;
    /// Whether scenes stand on pages. If so, clients without pages see the first page alone, its trigger buttons in
    /// the place of scenes and its scenes in the place of programmes.
    virtual bool HasPages() = 0;
};

/// The remote-control server of the desk programs. It knows its clients, gives them the program's state, reports
/// what they ask for and passes it on to the other clients.
/// Buttons are numbered by their places, so it watches the lists: when they change, clients get them anew, and taps
/// that were meant for the old ones are dropped.
/// The network may lose anything. Clients that count what they hear ask again; the others get the whole state once more
/// with the ping that follows a change.
/// Requests are checked for their form alone: scenes, pages and universes may be out of the program's range.
class CSpServer : public QObject {
    Q_OBJECT

public:
    CSpServer(SpStateSource &source, quint16 serverPort, quint16 clientPort, QObject *parent = nullptr);

    /// False also when another program has the port at this address: it would lose its clients.
    bool Open(const QString &address);
    void Close();
    bool IsOpen() const { return endpoint.IsOpen(); }
    /// Used from the next `Open` on.
    void SetPorts(quint16 serverPort, quint16 clientPort);
    /// Announced to clients that look for programs. Without one, live panels get "0000" and remote controllers a
    /// number that tells desk and mapper apart.
    void SetSerial(const QString &serial);
    /// Lets clients reach this program through the internet. An empty host ends that.
    void SetRelay(const QString &host);

    int GetNbClients() const;

    void SendSceneState(int id, int page, bool on);
    void SendTriggerState(int id, int page, bool on);
    /// The states of all scenes and trigger buttons.
    void SendList();
    void SendColor();
    void SendCommands();
    void SendTimeLineState(const SpTimeLine &state);
    /// All that clients hold in a universe. They show at once what they ask for, so a program that holds less than that
    /// has to say so.
    void SendUniverse(int universe) { SendUniverse(universe, nullptr); }

signals:
    void sceneRequested(int id, int page, bool on);
    void triggerRequested(int id, int page, bool on);
    void colorRequested(const SpColor &color);
    void commandRequested(const SpCommand &command);
    void timeLineRequested(const SpTimeLine &command);
    void channelRequested(const SpChannel &channel);
    void channelsDone();  ///< all channels of a message were reported

private:
    /// Whoever wrote lately. Clients are those that registered.
    struct Peer {
        QHostAddress address;
        quint16 port = 0;        ///< where it listens
        bool isStranger = true;  ///< its first message is yet to come
        bool usesPages = false;
        /// Has the names of the buttons as they are now, for all that can be known. A remote controller confirms them
        /// by asking for the held channels.
        bool knowsLists = true;
        bool isClient = false;
        bool hasNews = false;  ///< was told something since its last ping
        int sent = 0;          ///< datagrams that have gone to it
        qint64 lastHeard = 0;
        qint64 second = 0;  ///< of the share that follows
        int shareOfSecond = 0;
    };

    void OnDatagram(const QByteArray &data, const QHostAddress &from);
    void OnRelayMessage(const SpMessage &message);
    void Answer(const SpMessage &message, const QByteArray &data, Peer &peer);
    void Meet(Peer &stranger, SpKind kind, const QByteArray &data);
    void OnPing(const SpMessage &message, const QByteArray &data, Peer &peer);
    void OnRequest(const SpMessage &message, const QByteArray &data, Peer &peer);
    /// What a client's message means; its button may not exist.
    struct Press {
        bool isScene;
        int id, page;
        bool on;
    };
    Press PressOf(const SpMessage &message, const Peer &peer) const;
    bool IsMeant(const SpMessage &message, const Peer &peer) const;
    void Apply(const SpMessage &message, const Peer &peer);
    void PassOn(const SpMessage &message, const QByteArray &data, const Peer &from);
    Peer &PeerAt(const QHostAddress &address);
    /// False when there are too many clients; the peer knows then.
    bool Register(Peer &peer);

    /// True when they have changed; the clients have the new ones then.
    bool WatchLists();
    /// The program lets go what clients hold, when its user releases it.
    void WatchChannels();
    /// All that clients hold, as a message for each universe.
    std::map<int, QByteArray> ChannelMessages();
    QByteArray ListMembers(bool usesPages, bool withNames);
    void SendState(Peer &to);
    /// To a client that has asked for it, or may have missed it.
    void AnswerState(Peer &to);
    void SendUniverse(int universe, const Peer *except);
    void SendWhole(const QByteArray &message, Peer &to);
    void SendPieces(const QByteArray &message, Peer &to);
    void SendButton(bool isScene, int id, int page, bool on);
    /// An empty message isn't sent.
    void SendToClients(const std::function<QByteArray(const Peer &)> &messageFor);
    QByteArray Announcement(bool usesPages) const;
    void FindRelay();
    void RegisterAtRelay();

    SpStateSource &source;
    quint16 serverPort, clientPort;
    CUdpEndpoint endpoint;
    QElapsedTimer clock;
    std::list<Peer> peers;
    QVector<SpScene> toldScenes, toldTriggers;
    std::map<int, QByteArray> toldChannels;
    QTimer listTimer;
    QString serial;
    QString relayHost;
    int relayLookup = -1;
    QHostAddress relay;  ///< once its name is known
    QTimer relayTimer;
};
