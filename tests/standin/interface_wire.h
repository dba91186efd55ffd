#pragma once

#include <QByteArray>
#include <QString>
#include <array>

/// What desk and interface say to each other, seen from the interface. Written apart from the desk's own code and
/// sharing none of it, so that a fault in either shows.
namespace Wire {

constexpr quint16 kInterfacePort = 8011;
constexpr quint16 kDeskPort = 8012;
constexpr int kHeadBytes = 26;
constexpr int kSumBytes = 3;

enum Class : quint8 { Read = 0x10, Write = 0x20 };
enum Group : quint8 {
    Levels = 0x10,
    LevelsWithButtons = 0x12,
    Configuration = 0x30,
    Firmware = 0x40,
    ShowMemory = 0x50,
    InputStream = 0x60,
    Card = 0x70,
};

using Key = std::array<quint8, 16>;
/// The test keys: slot 1 is for interfaces on the network.
constexpr Key kNetworkKey = {0x20, 0x21, 0x22, 0x23, 0x24, 0x25, 0x26, 0x27,
                             0x28, 0x29, 0x2A, 0x2B, 0x2C, 0x2D, 0x2E, 0x2F};
constexpr Key kBootUnlock = {0x50, 0x51, 0x52, 0x53, 0x54, 0x55, 0x56, 0x57,
                             0x58, 0x59, 0x5A, 0x5B, 0x5C, 0x5D, 0x5E, 0x5F};

/// In place, so many blocks of 16 bytes.
void Cipher(char *bytes, int blocks, const Key &key, bool encipher);

/// A packet in the clear. Bytes are addressed as they stand on the wire.
struct Packet {
    std::array<quint8, kHeadBytes> head{};
    QByteArray payload;

    quint8 Sequence() const { return head[10]; }
    quint8 Port() const { return head[12]; }
    quint8 Class() const { return head[13]; }
    quint8 Group() const { return head[14]; }
    /// Its place depends on the group.
    quint8 Command() const;
    quint16 Word(int at) const { return quint16(head[size_t(at)] << 8 | head[size_t(at) + 1]); }
};

/// Returns an empty text and fills the packet, or says what is wrong with the datagram. Through the air, even levels
/// travel enciphered.
QString Open(const QByteArray &datagram, const Key &key, Packet &packet, bool isAllEnciphered = false);
/// Ready to be sent: length filled in, enciphered, summed.
QByteArray Seal(const Packet &packet, const Key &key);
/// The answer that a request expects: same sequence, port and parameters, class and group one higher.
Packet AnswerTo(const Packet &request, const QByteArray &payload = {});

}  // namespace Wire
