#pragma once

#include <QByteArray>
#include <QHostAddress>
#include <QObject>
#include <memory>
#include <shared_mutex>
#include <vector>

class QUdpSocket;

/// One UDP port on one network interface of the machine: it takes what is sent to the chosen address, to the
/// interface's broadcast addresses and to joined groups, and nothing that comes through other interfaces.
/// Other sockets and programs may share the port. Where they share the address, too, only the last one to open gets
/// what is sent there, and has to hand it on. Datagrams are reported on the owner's thread; `Send` may be called from
/// any thread, allocates nothing and never waits.
class CUdpEndpoint : public QObject {
    Q_OBJECT

public:
    /// Whether no socket on this computer has the port.
    static bool IsFree(quint16 port);
    /// Whether a socket has just this address and port. One that shares them would take over what is sent there.
    static bool IsInUse(const QString &address, quint16 port);

    explicit CUdpEndpoint(QObject *parent = nullptr);
    ~CUdpEndpoint() override;

    /// An empty address stands for all interfaces, port 0 for any free port. Closes first; a failed call leaves it
    /// closed.
    bool Open(const QString &localAddress, quint16 port);
    void Close();
    bool IsOpen() const { return addressed != nullptr; }
    QString LocalAddress() const { return localAddress; }
    quint16 Port() const { return port; }
    /// Where to send what all on the chosen interface shall get.
    QHostAddress Broadcast() const;
    bool JoinGroup(const QHostAddress &group);

    bool Send(const char *data, int size, const QHostAddress &to, quint16 toPort) const;
    bool Send(const QByteArray &data, const QHostAddress &to, quint16 toPort) const {
        return Send(data.constData(), data.size(), to, toPort);
    }
    /// For what a host gets all the time. While it is absent the system keeps some of that, but the others lose
    /// nothing. Hosts in the network of the chosen address get it through its interface, also where another one has a
    /// network of the same numbers.
    bool Stream(const char *data, int size, const QHostAddress &to, quint16 toPort);
    /// The same to the broadcast address.
    bool SendToAll(const char *data, int size, quint16 toPort);
    /// To all endpoints of this computer with the same address and port, also to this one. They get it as it came.
    void HandOn(const QByteArray &data, const QHostAddress &from) const;

signals:
    /// `isForAll` when others that share address and port get it by themselves.
    void datagram(const QByteArray &data, const QHostAddress &from, quint16 fromPort, bool isForAll);

private:
    std::unique_ptr<QUdpSocket> Bind(const QHostAddress &address, quint16 toPort);
    bool StreamTo(const char *data, int size, quint32 to, quint16 toPort);
    int StreamOf(quint32 to) const;  ///< under the lock; -1 for none
    void OpenStream(quint32 to);
    bool IsAmbiguous(quint32 host) const;
    void FindInterface();
    void Read(QUdpSocket &socket);
    bool IsForAll(const QHostAddress &destination, uint interfaceIndex) const;

    std::unique_ptr<QUdpSocket> addressed;  ///< bound to the chosen address
    std::unique_ptr<QUdpSocket> shared;     ///< bound to no address, as only such a socket gets broadcasts and groups

    mutable std::shared_mutex sendLock;  ///< for the next three
    int descriptor = -1;
    quint32 broadcast = 0;
    struct Host {
        quint32 address;
        int socket;
    };
    std::vector<Host> streams;  ///< each host has a socket of its own
    QString localAddress;
    quint16 port = 0;
    uint interface = 0;
    QList<QHostAddress> broadcasts;  ///< all broadcast addresses of the chosen interface
    struct Network {
        quint32 address, mask;
        bool isChosen;
    };
    std::vector<Network> networks;  ///< of all interfaces
};
