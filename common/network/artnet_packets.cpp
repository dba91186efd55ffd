/*
 * Writes and reads Art-Net datagrams at fixed byte positions, without sending or receiving them
 * itself. For a received datagram ArtNetKindOf comes first: its answer tells whether
 * ReadArtPollReply or ReadArtDmx fits, and these two check just the length, not the head. ArtPoll
 * and ArtPollReply build a new array for each call, while ArtDmxPacket and ArtSyncPacket keep one
 * buffer that is changed in place. Op code and UDP port go low byte first, the level and port
 * counts high byte first.
 */
#include "common/network/artnet_packets.h"

#include <QTextCodec>
#include <algorithm>
#include <cstring>

#include "common/base/text_encoding.h"
#include "common/base/universe.h"

namespace {

constexpr char kId[] = "Art-Net";  // its closing zero belongs to it
constexpr quint16 kOpPoll = 0x2000, kOpPollReply = 0x2100, kOpDmx = 0x5000;
constexpr quint8 kProtocolVersion = 14;
constexpr quint8 kPortTakesLevels = 0x80;
constexpr int kMaxPorts = 16;

// Where the fields of a poll reply are.
enum ReplyField {
    Ip = 10,
    UdpPort = 14,
    Version = 16,
    NetSwitch = 18,
    SubSwitch = 19,
    Status = 23,
    ShortName = 26,
    LongName = 44,
    PortCount = 172,
    PortTypes = 174,
    SwitchIn = 186,
    SwitchOut = 190,
    Mac = 201,
    ReplySize = 238
};

// Where the fields of a datagram with levels are.
enum DmxField { Sequence = 12, Physical, SubUni, Net, Length, Levels = 18 };

// Fills ten bytes: the eight of kId, then the op code, so that 0x5000 becomes 0x00 and 0x50.
void WriteHead(char *to, quint16 opCode) {
    std::memcpy(to, kId, sizeof(kId));
    to[8] = char(opCode & 0xFF);
    to[9] = char(opCode >> 8);
}

/// Puts the numbers of "1.2.3.4" or "0a:1b:..." into the field, and leaves it zero when their count is another.
void WriteNumbers(char *to, const QString &text, char separator, int count, int base) {
    // An empty text splits into one part, so nothing is written and the field must be zero
    // beforehand. A part that is no number in this base becomes 0.
    const QStringList parts = text.split(separator);
    for (int i = 0; i < count && parts.size() == count; ++i) {
        to[i] = char(parts[i].toUInt(nullptr, base));
    }
}

int Byte(const QByteArray &datagram, int index) {
    // char may be signed: without the cast 0xD0 would come out as -48.
    return quint8(datagram[index]);
}

}  // namespace

void ArtNetName::Set(const QString &text) {
    // The field keeps its length whatever the text, which ArtPollReply relies on when it copies 18
    // and 64 bytes.
    field = CutUtf8(text, field.size() - 1).leftJustified(field.size(), '\0');
}

QString ArtNetName::Read(const QByteArray &field) {
    // Without a zero indexOf gives -1, which mid takes as the whole field.
    const QByteArray bytes = field.mid(0, field.indexOf('\0'));
    QTextCodec::ConverterState state(QTextCodec::IgnoreHeader);
    const QString text = QTextCodec::codecForName("UTF-8")->toUnicode(bytes.constData(), bytes.size(), &state);
    return state.invalidChars == 0 ? text : QString::fromLatin1(bytes);
}

ArtDmxPacket::ArtDmxPacket() {
    WriteHead(reinterpret_cast<char *>(bytes.data()), kOpDmx);
    bytes[11] = kProtocolVersion;
    // 512 levels are 2 * 256 + 0, so the low byte can keep its zero.
    bytes[Length] = kUniverseChannels / 256;
}

void ArtDmxPacket::Fill(quint8 sequence, int physical, int portAddress, const quint8 *levels) {
    bytes[Sequence] = sequence;
    bytes[Physical] = quint8(physical);
    bytes[SubUni] = quint8(portAddress);
    bytes[Net] = quint8(portAddress >> 8);
    std::memcpy(bytes.data() + Levels, levels, kUniverseChannels);
}

ArtSyncPacket::ArtSyncPacket() : bytes{0x4D, 0x61, 0x64, 0x72, 0x69, 0x78, 0x4E, 0x00, 0x01, 0x51, 0x00, 0x0E, 0x00} {}

ArtNetKind ArtNetKindOf(const QByteArray &datagram) {
    // Ten bytes reach up to the op code's high byte, which is enough to tell the three kinds
    // apart.
    if (datagram.size() < 10 || !datagram.startsWith(kId)) {
        return ArtNetKind::None;
    }
    switch (Byte(datagram, 9)) {
        case kOpPoll >> 8:
            return ArtNetKind::Poll;
        case kOpPollReply >> 8:
            return ArtNetKind::PollReply;
        case kOpDmx >> 8:
            return ArtNetKind::Dmx;
        default:
            return ArtNetKind::None;
    }
}

QByteArray ArtPoll() {
    constexpr char kTellOfChanges = 0x06;
    QByteArray poll(14, '\0');
    WriteHead(poll.data(), kOpPoll);
    poll[11] = char(kProtocolVersion);
    poll[12] = kTellOfChanges;
    return poll;
}

QByteArray ArtPollReply(const QString &localAddress, const QString &hardwareAddress, const ArtNetInputInfo &input,
                        const ArtNetName &shortName, const ArtNetName &longName) {
    // Starts as zeros, so what isn't set below goes out as 0 and WriteNumbers may leave an address
    // out.
    std::array<char, ReplySize> reply = {};
    char *bytes = reply.data();
    WriteHead(bytes, kOpPollReply);
    WriteNumbers(bytes + Ip, localAddress, '.', 4, 10);
    bytes[UdpPort] = char(kArtNetPort & 0xFF);
    bytes[UdpPort + 1] = char(kArtNetPort >> 8);
    bytes[Version] = 1;
    bytes[SubSwitch] = char(input.subnet);
    bytes[Status] = char(0xD0);
    std::memcpy(bytes + ShortName, shortName.Field().constData(), kArtNetShortName);
    std::memcpy(bytes + LongName, longName.Field().constData(), kArtNetLongName);
    bytes[PortCount] = char(input.ports >> 8);
    bytes[PortCount + 1] = char(input.ports);
    // There are places for four ports. With 6 the count says 6, but just the first four get a type
    // and a universe.
    for (int port = 0; port < std::min(input.ports, 4); ++port) {
        bytes[PortTypes + port] = char(kPortTakesLevels);
        bytes[SwitchIn + port] = char(port);
        bytes[SwitchOut + port] = char(port);
    }
    WriteNumbers(bytes + Mac, hardwareAddress, ':', 6, 16);
    return QByteArray(bytes, ReplySize);
}

std::optional<CArtNetNode> ReadArtPollReply(const QByteArray &datagram, const QHostAddress &from, int universeCount) {
    QString shortName = QStringLiteral("Short Name"), longName = QStringLiteral("Long Name");
    int net = 0, subnet = 0, portCount = 1;
    // PortTypes is the first byte after the port count, so from this length on all reads in the
    // block are inside. A shorter reply keeps the defaults and counts as a node with one port.
    if (datagram.size() >= PortTypes) {
        shortName = ArtNetName::Read(datagram.mid(ShortName, kArtNetShortName));
        longName = ArtNetName::Read(datagram.mid(LongName, kArtNetLongName));
        net = Byte(datagram, NetSwitch) & 0x7F;
        subnet = Byte(datagram, SubSwitch) & 0x0F;
        portCount = Byte(datagram, PortCount) * 256 + Byte(datagram, PortCount + 1);
    }
    if (portCount == 0) {
        return {};
    }
    CArtNetNode node(subnet, from, shortName, longName, false);
    for (int port = 0; port < std::min(portCount, kMaxPorts); ++port) {
        // A reply has room for the universes of four ports.
        const bool isTold = port < 4 && datagram.size() > SwitchOut + port;
        // A port without a place in the reply takes its own index, so index 5 gets universe 5.
        const int universe = isTold ? Byte(datagram, SwitchOut + port) & 0x0F : port;
        node.ports << CArtNetPort(net * 16 + subnet, universe, universeCount);
    }
    return node;
}

std::optional<ArtDmxLevels> ReadArtDmx(const QByteArray &datagram) {
    if (datagram.size() <= Levels) {
        return {};
    }
    ArtDmxLevels found;
    found.sequence = quint8(datagram[Sequence]);
    // Puts together what Fill splits: Net 0x01 and SubUni 0x23 give 0x0123, which is 291.
    found.portAddress = (Byte(datagram, Net) & 0x7F) * 256 + Byte(datagram, SubUni);
    // Nothing is copied, so the result must not be used after the datagram is gone or changed.
    found.levels = reinterpret_cast<const quint8 *>(datagram.constData()) + Levels;
    // A datagram of 20 bytes that announces 512 levels gives 2.
    found.count = std::min(
        {Byte(datagram, Length) * 256 + Byte(datagram, Length + 1), kUniverseChannels, datagram.size() - Levels});
    return found;
}
