#pragma once

#include <QNetworkAddressEntry>

#include "common/network/udp_endpoint.h"

/// The port at which programs answer their remotes. It is the same for all remotes of a computer, so only one of them
/// hears what comes to the computer's address. To the programs of its own computer each speaks from a loopback address
/// of its own, and hears them there alone.
class CSpClientPort : public QObject {
    Q_OBJECT

public:
    /// Each kind of remote has another loopback address.
    explicit CSpClientPort(const QString &loopbackAddress, QObject *parent = nullptr);

    /// As CUdpEndpoint does.
    bool Open(const QString &localAddress);
    void Close();
    bool IsOpen() const { return network.IsOpen(); }
    /// What is for all in a network also reaches this computer's program there.
    void Send(const QByteArray &data, const QHostAddress &to, quint16 toPort) const;

signals:
    void datagram(const QByteArray &data, const QHostAddress &from, quint16 fromPort);

private:
    bool IsHere(const QHostAddress &address) const;

    const QString loopbackAddress;
    CUdpEndpoint network, computer;
    QVector<QNetworkAddressEntry> ownEntries;
};
