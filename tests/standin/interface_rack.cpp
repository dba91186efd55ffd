/*
 * Serves a set of simulated interfaces over UDP from one thread. Each turn of its loop reads
 * datagrams, hands them to the interfaces, collects what these say by themselves, sends what is
 * due and moves interfaces whose address has changed. Answers wait in a queue ordered by time,
 * where cable faults can delay, copy or shorten them. One mutex guards the interfaces and the
 * queue, so other threads can add or change interfaces while the loop runs.
 */
#include "tests/standin/interface_rack.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QRandomGenerator>
#include <chrono>
#include <cstring>
#include <stdexcept>

namespace {

constexpr int kTickMs = 5;  // how often interfaces may speak by themselves
constexpr int kDatagramBytes = 2200;
constexpr int kBufferBytes = 4 * 1024 * 1024;

sockaddr_in ToSystem(quint32 address, quint16 port) {
    sockaddr_in result = {};
    result.sin_family = AF_INET;
    result.sin_addr.s_addr = htonl(address);
    result.sin_port = htons(port);
    return result;
}

// The socket must not block, because Receive reads until nothing is left. Throws
// std::runtime_error when the address can't be bound.
int Bind(const QString &address, quint16 port) {
    const int descriptor = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int yes = 1;
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    // Has the kernel attach the time of arrival to each datagram, for ArrivalUs to read.
    setsockopt(descriptor, SOL_SOCKET, SO_TIMESTAMPNS, &yes, sizeof(yes));
    setsockopt(descriptor, SOL_SOCKET, SO_RCVBUF, &kBufferBytes, sizeof(kBufferBytes));
    const sockaddr_in own = ToSystem(QHostAddress(address).toIPv4Address(), port);
    if (bind(descriptor, reinterpret_cast<const sockaddr *>(&own), sizeof(own)) != 0) {
        // Read before close, which may change errno.
        const std::string reason = strerror(errno);
        close(descriptor);
        throw std::runtime_error(address.toStdString() + ": " + reason);
    }
    return descriptor;
}

bool IsLost(const CableFaults &faults) {
    static QRandomGenerator random(3);  // only for the rack's thread
    // The numbers run from 0 to 99, so 0 percent loses nothing and 100 percent loses all.
    return random.bounded(100) < faults.losePercent;
}

void Send(int descriptor, const QByteArray &data, quint32 address, quint16 port) {
    const sockaddr_in to = ToSystem(address, port);
    sendto(descriptor, data.constData(), size_t(data.size()), MSG_NOSIGNAL, reinterpret_cast<const sockaddr *>(&to),
           sizeof(to));
}

}  // namespace

// The thread is the last member, so all that Run uses exists before it starts.
CInterfaceRack::CInterfaceRack(const QString &searchAddress)
    : searchDescriptor(Bind(searchAddress, Wire::kInterfacePort)), thread([this] { Run(); }) {}

CInterfaceRack::~CInterfaceRack() {
    {
        std::lock_guard lock(mutex);
        isStopping = true;
    }
    // Joined without the lock, which Run needs to see isStopping, and before the descriptors that
    // it uses are closed.
    thread.join();
    close(searchDescriptor);
    for (const auto &socket : sockets) {
        close(socket->descriptor);
    }
}

int CInterfaceRack::Add(const QString &address, const InterfaceModel &model) {
    std::lock_guard lock(mutex);
    const int number = int(sockets.size());
    auto socket = std::make_unique<Socket>(model, address, number + 1);
    // Bind may throw. The socket joins the rack only afterwards, so a failure leaves the rack as
    // it was.
    socket->descriptor = Bind(address, Wire::kInterfacePort);
    socket->address = address;
    sockets.push_back(std::move(socket));
    return number;
}

int CInterfaceRack::Count() const {
    std::lock_guard lock(mutex);
    return int(sockets.size());
}

void CInterfaceRack::SetFaults(int number, const CableFaults &faults) {
    std::lock_guard lock(mutex);
    sockets[size_t(number)]->faults = faults;
}

void CInterfaceRack::SendForeign(const QByteArray &datagram, const QString &from, const QString &to, quint16 port) {
    const int descriptor = Bind(from, Wire::kInterfacePort);
    Send(descriptor, datagram, QHostAddress(to).toIPv4Address(), port);
    close(descriptor);
}

qint64 CInterfaceRack::NowUs() {
    return std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

void CInterfaceRack::Run() {
    std::vector<pollfd> waiting;
    std::vector<Socket *> owners;
    while (true) {
        {
            // The list is copied under the lock so that poll can wait without it. The first entry
            // is the search socket, which has no owner. The pointers stay good, since no interface
            // is ever removed and each lives in its own allocation.
            std::lock_guard lock(mutex);
            if (isStopping) {
                return;
            }
            waiting = {{searchDescriptor, POLLIN, 0}};
            owners = {nullptr};
            for (const auto &socket : sockets) {
                waiting.push_back({socket->descriptor, POLLIN, 0});
                owners.push_back(socket.get());
            }
        }
        // The timeout gives news, due letters and isStopping their turn without any traffic. poll
        // passes over negative descriptors, which interfaces without a usable address have.
        poll(waiting.data(), waiting.size(), kTickMs);
        std::lock_guard lock(mutex);
        for (size_t i = 0; i < waiting.size(); ++i) {
            if (waiting[i].revents & POLLIN) {
                Receive(waiting[i].fd, owners[i]);
            }
        }
        const qint64 nowUs = NowUs();
        for (const auto &socket : sockets) {
            const std::vector<QByteArray> news = socket->interface.News(nowUs);
            // Port 0 means that no desk is known yet; the news is then dropped.
            if (socket->desk.port != 0) {
                Post(*socket, socket->desk, news, 0);
            }
        }
        SendDue(nowUs);
        for (const auto &socket : sockets) {
            // An interface that was given a new address moves there.
            const QString address = socket->interface.settings.Address();
            if (address != socket->address) {
                close(socket->descriptor);
                // Stays -1 if Bind fails, so that a closed number is not used again. The address
                // is noted before the attempt, which keeps a failure from being repeated in each
                // turn.
                socket->descriptor = -1;
                socket->address = address;
                try {
                    socket->descriptor = Bind(address, Wire::kInterfacePort);
                } catch (const std::runtime_error &) {
                    // No address of this machine: nobody reaches the interface any more.
                }
            }
        }
    }
}

namespace {

/// When the datagram reached the machine, however long it waited to be read.
qint64 ArrivalUs(const msghdr &message) {
    for (cmsghdr *part = CMSG_FIRSTHDR(&message); part; part = CMSG_NXTHDR(const_cast<msghdr *>(&message), part)) {
        if (part->cmsg_level == SOL_SOCKET && part->cmsg_type == SCM_TIMESTAMPNS) {
            timespec arrival = {}, now = {};
            memcpy(&arrival, CMSG_DATA(part), sizeof(arrival));
            clock_gettime(CLOCK_REALTIME, &now);
            // The stamp is in real time but frames are timed by the steady clock, so only the age
            // is carried over. From 9.999 s to 10.002 s it is 1000000 - 997000 = 3000
            // microseconds.
            const qint64 ageUs = (now.tv_sec - arrival.tv_sec) * 1000000 + (now.tv_nsec - arrival.tv_nsec) / 1000;
            return CInterfaceRack::NowUs() - ageUs;
        }
    }
    return CInterfaceRack::NowUs();
}

}  // namespace

// Empties the socket: recvmsg fails once no datagram is left. Without `only` the datagram came to
// the search address and goes to each interface, whose faults are applied separately.
void CInterfaceRack::Receive(int descriptor, Socket *only) {
    char bytes[kDatagramBytes];
    while (true) {
        sockaddr_in sender = {};
        alignas(cmsghdr) char control[128];
        iovec room = {bytes, sizeof(bytes)};
        msghdr message = {};
        message.msg_name = &sender;
        message.msg_namelen = sizeof(sender);
        message.msg_iov = &room;
        message.msg_iovlen = 1;
        message.msg_control = control;
        message.msg_controllen = sizeof(control);
        const ssize_t size = recvmsg(descriptor, &message, 0);
        if (size < 0) {
            return;
        }
        const Peer from = {ntohl(sender.sin_addr.s_addr), ntohs(sender.sin_port)};
        const QByteArray data(bytes, int(size));
        const qint64 timeUs = ArrivalUs(message);
        if (only) {
            Deliver(*only, data, from, false, timeUs);
            continue;
        }
        for (const auto &socket : sockets) {
            Deliver(*socket, data, from, true, timeUs);
        }
    }
}

void CInterfaceRack::Deliver(Socket &socket, const QByteArray &data, Peer from, bool toAll, qint64 timeUs) {
    CableFaults &faults = socket.faults;
    if (faults.isDead || IsLost(faults)) {
        return;
    }
    // Counts only requests that got past the losses by chance above.
    if (faults.loseRequests > 0) {
        faults.loseRequests--;
        return;
    }
    // Compared after the request to find out whether it erased memory, in which case the answers
    // are held back for eraseMs.
    const int erasures = socket.interface.memory.erasures;
    const std::vector<QByteArray> answers =
        socket.interface.Take(data, QHostAddress(from.address).toString(), toAll, timeUs);
    // Remembers whom later news goes to.
    if (socket.interface.hasDesk) {
        socket.desk = from;
    }
    const bool hasErased = socket.interface.memory.erasures != erasures;
    Post(socket, from, answers, hasErased ? qint64(socket.interface.eraseMs) * 1000 : 0);
}

void CInterfaceRack::Post(Socket &socket, Peer to, const std::vector<QByteArray> &answers, qint64 delayUs) {
    for (const QByteArray &answer : answers) {
        CableFaults faults;
        // Counts answers, not copies: with `times` at 2, the first two of three answers suffer and
        // the third gets the defaults, one copy without delay.
        if (socket.faults.times > 0) {
            socket.faults.times--;
            faults = socket.faults;
        }
        const qint64 timeUs = NowUs() + delayUs + qint64(faults.delayMs) * 1000;
        for (int copy = 0; copy < faults.copies; ++copy) {
            letters.insert({timeUs, {&socket, to, answer.left(faults.answerBytes)}});
        }
    }
}

void CInterfaceRack::SendDue(qint64 nowUs) {
    // The extra millisecond lets news that was posted just after nowUs was read leave in the same
    // turn. Letters with the same time leave in the order in which they were posted.
    while (!letters.empty() && letters.begin()->first <= nowUs + 1000) {
        const Letter &letter = letters.begin()->second;
        // Faults are looked at again on departure, so a cable that died meanwhile also loses the
        // letters that were waiting.
        if (!letter.from->faults.isDead && !IsLost(letter.from->faults)) {
            Send(letter.from->descriptor, letter.data, letter.to.address, letter.to.port);
        }
        letters.erase(letters.begin());
    }
}
