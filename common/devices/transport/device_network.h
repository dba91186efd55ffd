#pragma once

#include <QElapsedTimer>
#include <QThread>
#include <memory>
#include <mutex>
#include <vector>

#include "common/devices/device_record.h"
#include "common/devices/link/device_keys.h"

class CPeerLine;
class CUdpEndpoint;

/// What an interface that runs its boot code answers to each call.
inline constexpr char kBootNotice[] = "BOOTLOADER";

/// Takes the datagrams of one interface, on the thread of the network.
class DatagramReceiver {
public:
    virtual ~DatagramReceiver() = default;
    /// False when nobody waits for them now.
    virtual bool OnDatagram(const QByteArray &datagram) = 0;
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
    /// From then on the interface is this program's, to all others of the computer.
    void Attach(DatagramReceiver *receiver, const QHostAddress &address, quint16 port);
    void Detach(DatagramReceiver *receiver);
    /// The interfaces that are attached in other programs of this computer.
    std::vector<QHostAddress> TakenByOthers() const;

    /// Asks all interfaces to answer.
    void CallAll();
    /// Calls wait while one of these is held: an interface that takes its firmware would answer in between.
    std::shared_ptr<void> HoldCalls() { return callHold; }
    /// Those that nobody waits for and that answered to the last call with a packet, or said that they run their boot
    /// code.
    struct Discovered {
        QHostAddress address;
        bool inBootCode = false;
    };
    std::vector<Discovered> Answers() const;

private:
    void OnDatagram(const QByteArray &datagram, const QHostAddress &from, quint16 port, bool isForAll);
    bool Deliver(const QByteArray &datagram, const QHostAddress &from, quint16 port) const;
    void Discover(const QHostAddress &from, bool inBootCode);
    bool IsAnswerDue() const;

    struct Route {
        DatagramReceiver *receiver;
        QHostAddress address;
        quint16 port;
        std::unique_ptr<CPeerLine> line;  ///< lives on the thread
    };
    void OpenLine(Route &route);
    template <class Task>
    void OnThread(Task task) const;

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
    const std::shared_ptr<void> callHold = std::make_shared<char>();
};
