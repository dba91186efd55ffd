#include "tests/common/support/flood.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QThread>
#include <cstring>

#include "tests/standin/interface_wire.h"

namespace {

constexpr int kUsualCount = 500, kBatch = 50, kStalledMs = 60000;
constexpr int kRoomyBytes = 192 * 1024;  // with a batch on top, this fits what a system gives to those who ask for more

/// With its head and its kind.
QByteArray Message(int typ, const QByteArray &content = {}) {
    return "{\"typ\":" + QByteArray::number(typ) + (content.isEmpty() ? "" : ",\"content\":" + content) + "}";
}

const QByteArray kScene = R"({"n":"Noon","id":1,"a":0,"l":0,"s":true,"dim":50,"speed":50})";
const QByteArray kColor = R"({"color":{"r":1,"g":2,"b":3,"w":4},"rgbw":true,"s":true,"a":0})";
const QByteArray kCommand =
    R"({"bo":false,"next":false,"prev":false,"white":false,"hold":false,"dim":50,"speed":50,"a":0})";

/// What both sides say.
QByteArrayList SharedMessages() {
    return {Message(1),
            Message(8, kScene),
            Message(9, kScene),
            Message(10, kColor),
            Message(11, kCommand),
            Message(12, R"({"chan":1,"univ":0,"level":9,"s":true})"),
            Message(13, R"({"universe":0,"channels":[{"c":1,"l":2,"s":true},{"c":511,"l":255,"s":false}]})"),
            Message(23, R"({"play":true,"pause":false,"stop":false,"go":false,"prev":false,"next":false})")};
}

QByteArray ButtonLists() {
    const QByteArray first = R"({"n":"One","id":1,"a":0,"l":0,"s":false})";
    const QByteArray second = R"({"n":"Two","id":2,"a":0,"l":0,"s":false})";
    return "\"scn\":" + Message(8, "[" + first + "," + second + "]") + ",\"trg\":" + Message(9, "[" + first + "]");
}

QByteArray Levels(CMutator &mutator) {
    return QByteArray(512, char(mutator.Below(256)));
}

}  // namespace

QByteArray CFlood::ServerState() {
    return Message(7,
                   "{" + ButtonLists() + ",\"clr\":" + Message(10, kColor) + ",\"cmd\":" + Message(11, kCommand) + "}");
}

QByteArray CFlood::ArtNet(CMutator &mutator) {
    const QByteArray id("Art-Net", 8);
    QByteArray reply = (id + QByteArray::fromHex("0021 0a000001 3619")).leftJustified(239, '\0');
    reply.replace(26, 4, "Node").replace(172, 6, QByteArray::fromHex("0004 80808080"));
    const QByteArray dmx = id + QByteArray::fromHex("0050 000e 0000 0000 0200") + Levels(mutator);
    const QByteArray samples[] = {id + QByteArray::fromHex("0020 000e 0600"), reply, dmx, dmx};
    return mutator.Bytes(mutator.OneOf(samples));
}

QByteArray CFlood::Sacn(CMutator &mutator) {
    const QByteArray root = QByteArray::fromHex("0010 0000 4153432d45312e3137000000 726e 00000004") + QByteArray(16, 7);
    const QByteArray framing = QByteArray::fromHex("7258 00000002") + QByteArray(64, 'n');
    const QByteArray numbers = QByteArray::fromHex("64 0000 00 00 0001 720b 02 a1 0000 0001 0201 00");
    const QByteArray rest = numbers + Levels(mutator);
    return mutator.Below(2) ? mutator.Bytes(root + framing + rest) : root + framing + mutator.Bytes(rest);
}

/// Mostly damaged before it is sealed, or nothing would pass the sum.
QByteArray CFlood::OfInterface(CMutator &mutator) {
    constexpr int kGroups[] = {0x11, 0x13, 0x14, 0x31, 0x41, 0x51, 0x61, 0x71}, kSizes[] = {0, 3, 16, 512};
    constexpr int kSequenceAt = 10;
    QByteArray clear(Wire::kHeadBytes - kSequenceAt, '\0');
    clear[0] = char(mutator.Below(256));
    clear[2] = char(mutator.Below(5));
    clear[3] = char((mutator.Below(2) ? Wire::Read : Wire::Write) + 1);
    clear[4] = char(mutator.OneOf(kGroups));
    const int headBytes = clear.size();
    clear = mutator.Bytes(clear + Levels(mutator).left(mutator.OneOf(kSizes))).leftJustified(headBytes, '\0');
    Wire::Packet packet;
    std::copy_n(clear.cbegin(), headBytes, packet.head.begin() + kSequenceAt);
    packet.payload = clear.mid(headBytes);
    const QByteArray sealed = Wire::Seal(packet, Wire::kNetworkKey);
    return mutator.Below(4) ? sealed : mutator.Bytes(sealed);
}

QByteArray CFlood::OfRemoteControl(CMutator &mutator) {
    static const QByteArrayList samples = SharedMessages() << Message(6, "{}") << Message(14, "{}") << Message(20, "{}")
                                                           << Message(25, "{}");
    return mutator.Json(mutator.OneOf(samples));
}

QByteArray CFlood::OfServer(CMutator &mutator) {
    static const QByteArrayList samples =
        SharedMessages()
        << ServerState() << Message(18, "{" + ButtonLists() + "}") << Message(21, "[" + kColor + "]")
        << Message(22, "[" + kCommand + "]") << Message(38, R"({"name":"Foyer"})")
        << Message(15, R"({"serial":"12","name":"Foyer","msstate":true,"signal":false})")
        << Message(32, R"({"hour":14,"minute":43,"second":25,"year":2022,"month":5,"day":23})")
        << Message(33, R"({"shortname":"A","longname":"B","ip":"10.0.0.77","mask":"255.0.0.0","subnet":2,"universe":4,
                           "universe2":5,"universe3":6,"universe4":7,"config":3,"dhcp":false})");
    const QByteArray text = mutator.Json(mutator.OneOf(samples));
    const QByteArray pieces[] = {text, text.left(text.size() / 2), text.mid(text.size() / 2)};
    return mutator.Below(8) ? text : mutator.OneOf(pieces) + "!#(";
}

CFlood::CFlood(CProgramUnderTest &program) : program(program), outside(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
    program.OnItsComputer([this] {
        table = open("/proc/thread-self/net/udp", O_RDONLY | O_CLOEXEC);
        inside = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    });
}

CFlood::~CFlood() {
    for (const int descriptor : {table, inside, outside}) {
        close(descriptor);
    }
}

void CFlood::Add(quint16 port, const Make &make, const Send &send) {
    targets.push_back({port, make, send});
}

void CFlood::Add(quint16 port, const Make &make) {
    Add(port, make, [this, port](const QByteArray &datagram) { SendFrom(outside, INADDR_ANY, port, datagram); });
}

void CFlood::AddRemoteControls(quint16 port) {
    constexpr int kRemotes = 200;
    Add(port, OfRemoteControl, [this, port, sent = 0](const QByteArray &datagram) mutable {
        const quint32 from = INADDR_LOOPBACK + 1 + quint32(sent / kBatch % kRemotes);
        SendFrom(inside, from, port, datagram);
        if (++sent % kBatch == 0) {
            SendFrom(inside, from, port, Message(3));
        }
    });
}

void CFlood::SendFrom(int descriptor, quint32 from, quint16 port, const QByteArray &datagram) const {
    sockaddr_in to{AF_INET, htons(port), {inet_addr(qPrintable(program.Address()))}, {}};
    iovec data{const_cast<char *>(datagram.constData()), size_t(datagram.size())};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(in_pktinfo))] = {};
    msghdr message{&to, sizeof(to), &data, 1, control, sizeof(control), 0};
    cmsghdr *head = CMSG_FIRSTHDR(&message);
    head->cmsg_len = CMSG_LEN(sizeof(in_pktinfo));
    head->cmsg_level = IPPROTO_IP;
    head->cmsg_type = IP_PKTINFO;
    const in_pktinfo source{0, {htonl(from)}, {}};
    std::memcpy(CMSG_DATA(head), &source, sizeof(source));
    EXPECT_EQ(sendmsg(descriptor, &message, 0), datagram.size()) << strerror(errno);
}

std::map<quint16, CFlood::Socket> CFlood::Sockets() const {
    constexpr int kAddress = 1, kQueues = 4, kInode = 9, kDrops = 12;  // columns
    QByteArray text(16 * 1024, '\0');
    text.resize(int(pread(table, text.data(), size_t(text.size()), 0)));
    struct stat own = {};
    fstat(inside, &own);
    std::map<quint16, Socket> sockets;
    for (const QByteArray &line : text.split('\n').mid(1)) {
        const QByteArrayList columns = line.simplified().split(' ');
        if (columns.size() > kDrops && columns[kInode].toULongLong() != own.st_ino) {
            Socket &socket = sockets[columns[kAddress].right(4).toUShort(nullptr, 16)];
            socket.waitingBytes += columns[kQueues].right(8).toInt(nullptr, 16);
            socket.dropped += columns[kDrops].toInt();
        }
    }
    return sockets;
}

void CFlood::Run() {
    const MutantRun run(kUsualCount);
    CMutator mutator(run.seed);
    QDeadlineTimer stalled(kStalledMs);
    for (const Target &target : targets) {
        while (Sockets().count(target.port) == 0) {
            ASSERT_FALSE(stalled.hasExpired()) << "port " << target.port << " isn't opened";
            QThread::msleep(20);
        }
    }
    EXPECT_EQ(Sockets().size(), targets.size()) << "an open port gets nothing";

    for (bool isDone = false; !isDone && !testing::Test::HasFailure();) {
        const std::map<quint16, Socket> sockets = Sockets();
        isDone = true;
        bool hasSent = false;
        for (Target &target : targets) {
            const auto socket = sockets.find(target.port);
            if (socket == sockets.end()) {  // it may be opened anew
                isDone = false;
                continue;
            }
            EXPECT_EQ(socket->second.dropped, 0) << "at port " << target.port;
            const bool hasMore = target.sent < run.count && !run.end.hasExpired();
            isDone = isDone && !hasMore && socket->second.waitingBytes == 0;
            for (int i = 0; i < kBatch && hasMore && socket->second.waitingBytes < kRoomyBytes; ++i) {
                target.send(target.make(mutator));
                target.sent++;
                hasSent = true;
                stalled.setRemainingTime(kStalledMs);
            }
        }
        EXPECT_TRUE(program.Runs() && !stalled.hasExpired()) << "it reads no more:\n" << program.Output().toStdString();
        if (!hasSent) {  // on a busy machine each pause is long, so there is none before all buffers are full
            QThread::usleep(500);
        }
    }
    for (const Target &target : targets) {
        printf("%d mutants to port %d\n", target.sent, target.port);
    }
}
