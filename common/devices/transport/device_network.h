#pragma once

#include <QElapsedTimer>
#include <QThread>
#include <mutex>
#include <vector>

#include "common/devices/device_record.h"
#include "common/devices/link/device_keys.h"

class CUdpEndpoint;

/// Takes the datagrams of one interface, on the thread of the network.
class DatagramReceiver {
public:
    virtual ~DatagramReceiver() = default;
    virtual void OnDatagram(const QByteArray &datagram) = 0;
};

/// The one socket to all DMX interfaces on the network. A thread of its own receives, so that answers arrive even while
/// the windows are busy. All calls are safe from any thread.
class CDeviceNetwork {
public:
    explicit CDeviceNetwork(const DeviceKeys &keys);
    ~CDeviceNetwork();

    bool Open(const QString &localAddress, quint16 localPort, quint16 devicePort);
    void Close();
    bool IsOpen() const { return isOpen; }
    QString LocalAddress() const;
    quint16 DevicePort() const { return devicePort; }

    bool Send(const QByteArray &datagram, const QHostAddress &to, quint16 port) const;
    void Attach(DatagramReceiver *receiver, const QHostAddress &address, quint16 port);
    void Detach(DatagramReceiver *receiver);

    /// Asks all interfaces to answer.
    void CallAll();
    /// Those that nobody is attached to and that answered to the last call with a packet, or said that they run their
    /// boot code.
    struct Discovered {
        QHostAddress address;
        bool inBootCode = false;
    };
    std::vector<Discovered> Answers() const;

private:
    void OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 port);
    void Discover(const QByteArray &datagram, const QHostAddress &from);
    bool IsAnswerDue() const;

    struct Route {
        DatagramReceiver *receiver;
        QHostAddress address;
        quint16 port;
    };

    const DeviceKeys &keys;
    QThread thread;
    std::unique_ptr<CUdpEndpoint> endpoint;  ///< lives on the thread
    std::atomic<bool> isOpen = false;
    std::atomic<quint16> devicePort = kDevicePort;

    mutable std::mutex lock;
    QString localAddress;
    QHostAddress broadcast;
    std::vector<Route> routes;
    std::vector<Discovered> discovered;
    QElapsedTimer lastCall;
};
