/*
 * Replaces the direct link between a computer's port and the bridge with a thread that copies
 * frames. The constructor takes the port off the bridge and puts a tap there instead; Run then
 * moves frames between the two. Each direction has its own CWay and so its own count of datagrams.
 * The destructor stops the thread before it closes the ends and reconnects the port.
 */
#include "tests/harness/lossy_cable.h"

#include <fcntl.h>
#include <linux/if_ether.h>
#include <linux/if_packet.h>
#include <linux/if_tun.h>
#include <net/if.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <arpa/inet.h>
#include <array>
#include <cstring>
#include <stdexcept>

#include "tests/harness/network.h"

namespace {

constexpr int kLostOf = 5;
// The Ethernet header takes 14 bytes, and the protocol is byte 9 of the IPv4 header: byte 23 of
// the frame.
constexpr size_t kIpHeader = 14, kProtocol = kIpHeader + 9;
constexpr quint8 kUdp = 17;

/// Carries frames one way.
class CWay {
public:
    CWay(int from, int to) : from(from), to(to) {}

    void Carry() {
        std::array<quint8, 65536> frame;
        sockaddr_ll sender = {};
        socklen_t length = sizeof(sender);
        ssize_t size =
            recvfrom(from, frame.data(), frame.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr *>(&sender), &length);
        // The tap is no socket, so it is read as a file. `sender` then stays zeroed and passes the
        // check for outgoing frames.
        if (size < 0 && errno == ENOTSOCK) {
            size = read(from, frame.data(), frame.size());
        }
        // A packet socket also sees frames leaving through the port; carrying those would send
        // them back where they came from.
        if (size <= ssize_t(kProtocol) || sender.sll_pkttype == PACKET_OUTGOING) {
            return;
        }
        // Bytes 8 and 0 mark IPv4. Anything but UDP, such as ARP or TCP, passes unharmed and
        // uncounted.
        const bool isDatagram = frame[12] == 8 && frame[13] == 0 && frame[kProtocol] == kUdp;
        if (isDatagram) {
            if (++datagrams % kLostOf == 0) {
                return;
            }
            // Computers leave the checksum to their network card, which isn't there. 0 stands for none.
            const size_t checksum = kIpHeader + 4 * (frame[kIpHeader] & 15) + 6;
            // Later fragments carry no UDP header, so zeroing there would damage their data. With
            // an IP header of 20 bytes the checksum lies at 14 + 20 + 6 = 40.
            const bool isFirstFragment = ((frame[kIpHeader + 6] & 31) | frame[kIpHeader + 7]) == 0;
            if (isFirstFragment && ssize_t(checksum) + 2 <= size) {
                frame[checksum] = frame[checksum + 1] = 0;
            }
        }
        if (write(to, frame.data(), size_t(size)) < 0) {
            return;  // the other end is down
        }
    }

private:
    const int from, to;
    int datagrams = 0;
};

}  // namespace

CLossyCable::CLossyCable(const QString &address) : port("port" + address.section('.', 3)) {
    const QString tap = "bad" + address.section('.', 3);
    ifreq request = {};
    strncpy(request.ifr_name, qPrintable(tap), IFNAMSIZ - 1);
    // Without IFF_NO_PI each frame would have a prefix, and the offsets in Carry would be wrong
    // for the tap.
    request.ifr_flags = IFF_TAP | IFF_NO_PI;
    network = open("/dev/net/tun", O_RDWR | O_NONBLOCK | O_CLOEXEC);
    sockaddr_ll end = {};
    end.sll_family = AF_PACKET;
    end.sll_protocol = htons(ETH_P_ALL);
    end.sll_ifindex = int(if_nametoindex(qPrintable(port)));
    computer = socket(AF_PACKET, SOCK_RAW | SOCK_CLOEXEC, htons(ETH_P_ALL));
    if (ioctl(network, TUNSETIFF, &request) != 0 ||
        bind(computer, reinterpret_cast<sockaddr *>(&end), sizeof(end)) != 0) {
        throw std::runtime_error("No bad cable: " + std::string(strerror(errno)));
    }
    TestNetwork::Configure(QStringLiteral("link set %1 nomaster\n"
                                          "link set %1 promisc on\n"
                                          "link set %2 up\n"
                                          "link set %2 master lan\n")
                               .arg(port, tap));
    thread = std::thread([this] { Run(); });
}

CLossyCable::~CLossyCable() {
    isEnding = true;
    thread.join();
    close(network);
    close(computer);
    TestNetwork::Configure(QStringLiteral("link set %1 master lan\n").arg(port));
}

void CLossyCable::Run() {
    CWay out(computer, network), in(network, computer);
    while (!isEnding) {
        std::array<pollfd, 2> ends{{{computer, POLLIN, 0}, {network, POLLIN, 0}}};
        // The timeout lets the thread notice `isEnding` on a silent cable.
        poll(ends.data(), ends.size(), 50);
        if (ends[0].revents & POLLIN) {
            out.Carry();
        }
        if (ends[1].revents & POLLIN) {
            in.Carry();
        }
    }
}
