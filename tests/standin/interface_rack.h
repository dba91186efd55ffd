#pragma once

#include <QHostAddress>
#include <climits>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "tests/standin/wired_interface.h"

/// How badly the cable of an interface works.
struct CableFaults {
    bool isDead = false;   ///< nothing arrives, nothing leaves
    int losePercent = 0;   ///< of all that arrives, and of all that leaves, by chance
    int loseRequests = 0;  ///< so many of the next ones don't arrive
    int times = INT_MAX;   ///< how many of the next answers suffer from what follows
    int delayMs = 0;
    int copies = 1;         ///< 0 loses them
    int answerBytes = 600;  ///< what goes beyond is cut off
};

/// A shelf full of interfaces on the network, each with an address of its own, served by a thread of their own.
/// Their addresses must belong to this machine.
class CInterfaceRack {
public:
    /// `searchAddress` is where desks send what all interfaces shall get: the broadcast address of their network, or a
    /// desk's own address when that is a loopback address.
    explicit CInterfaceRack(const QString &searchAddress);
    ~CInterfaceRack();

    /// Returns the number of the interface. Throws std::runtime_error when its address can't be used.
    int Add(const QString &address, const InterfaceModel &model = kInterfaceModels[0]);
    int Count() const;

    /// Looks at an interface, or does something to it, while the thread keeps away from it:
    /// `rack.With(0, [](CWiredInterface &interface) { return interface.outputs[0]; })`.
    template <class Task>
    auto With(int number, Task task) {
        std::lock_guard lock(mutex);
        return task(sockets[size_t(number)]->interface);
    }
    void SetFaults(int number, const CableFaults &faults);

    /// From an address of this machine that is no interface of the rack.
    static void SendForeign(const QByteArray &datagram, const QString &from, const QString &to,
                            quint16 port = Wire::kDeskPort);
    /// The clock of the frames' time stamps.
    static qint64 NowUs();

private:
    struct Peer {
        quint32 address = 0;
        quint16 port = 0;
    };
    struct Socket {
        Socket(const InterfaceModel &model, const QString &address, int serial) : interface(model, address, serial) {}
        CWiredInterface interface;
        CableFaults faults;
        int descriptor = -1;
        QString address;
        Peer desk;
    };
    struct Letter {
        Socket *from;
        Peer to;
        QByteArray data;
    };

    void Run();
    void Receive(int descriptor, Socket *only);
    void Deliver(Socket &socket, const QByteArray &data, Peer from, bool toAll, qint64 timeUs);
    void Post(Socket &socket, Peer to, const std::vector<QByteArray> &answers, qint64 delayUs);
    void SendDue(qint64 nowUs);

    mutable std::mutex mutex;  ///< for all below
    std::vector<std::unique_ptr<Socket>> sockets;
    std::multimap<qint64, Letter> letters;  ///< by the time at which they leave
    int searchDescriptor = -1;
    bool isStopping = false;
    std::thread thread;
};
