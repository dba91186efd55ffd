#pragma once

#include <QHostAddress>
#include <QSocketNotifier>
#include <functional>
#include <memory>
#include <vector>

/// What one peer sends to this computer's address and port. The system prefers it to all sockets that share these, so
/// several programs may talk to peers of their own there, and it shows them who has whom. Belongs to one thread.
class CPeerLine {
public:
    using Receiver = std::function<void(const QByteArray &datagram)>;

    CPeerLine(const QHostAddress &local, quint16 localPort, const QHostAddress &peer, quint16 peerPort,
              Receiver receiver);
    ~CPeerLine();
    Q_DISABLE_COPY(CPeerLine)

    /// Whom all programs of this computer have lines to.
    static std::vector<QHostAddress> Peers(quint16 peerPort);

private:
    void Read();

    const Receiver receiver;
    int descriptor;  ///< -1 where the peer can't be reached
    std::unique_ptr<QSocketNotifier> notifier;
};

/// Held by whoever looks whether a peer is free and opens a line to it, so that of two programs of this computer only
/// one finds it free.
class CPeerTurn {
public:
    CPeerTurn();
    ~CPeerTurn();
    Q_DISABLE_COPY(CPeerTurn)

private:
    const int descriptor;
};
