#pragma once

#include <QByteArray>
#include <QHostAddress>
#include <QString>
#include <array>
#include <optional>

#include "common/network/artnet_node.h"

constexpr quint16 kArtNetPort = 6454;
constexpr int kArtNetShortName = 18, kArtNetLongName = 64;

/// What the program announces of itself: its sub-net and how many universes it takes in.
struct ArtNetInputInfo {
    int subnet = 0, ports = 4;
};

/// A name as it stands in a poll reply: at most `size` - 1 bytes of UTF-8, cut between characters, then zeros.
class ArtNetName {
public:
    explicit ArtNetName(int size) : field(size, '\0') {}
    void Set(const QString &text);
    const QByteArray &Field() const { return field; }
    QString Text() const { return Read(field); }
    /// UTF-8 when the bytes are valid, else Latin-1, up to the first zero.
    static QString Read(const QByteArray &field);

private:
    QByteArray field;
};

/// The datagram that carries the levels of one universe. Made once; a frame only changes what differs.
class ArtDmxPacket {
public:
    ArtDmxPacket();
    void Fill(quint8 sequence, int physical, int portAddress, const quint8 *levels);
    const char *Data() const { return reinterpret_cast<const char *>(bytes.data()); }
    int Size() const { return int(bytes.size()); }

private:
    std::array<quint8, 530> bytes = {};
};

/// Marks the end of a frame, for receivers that show all universes at once.
class ArtSyncPacket {
public:
    ArtSyncPacket();
    void SetCounter(quint8 counter) { bytes[12] = counter; }
    const char *Data() const { return reinterpret_cast<const char *>(bytes.data()); }
    int Size() const { return int(bytes.size()); }

private:
    std::array<quint8, 13> bytes = {};
};

enum class ArtNetKind { None, Poll, PollReply, Dmx };
ArtNetKind ArtNetKindOf(const QByteArray &datagram);

QByteArray ArtPoll();
QByteArray ArtPollReply(const QString &localAddress, const QString &hardwareAddress, const ArtNetInputInfo &input,
                        const ArtNetName &shortName, const ArtNetName &longName);

/// Empty for a reply that announces no port.
std::optional<CArtNetNode> ReadArtPollReply(const QByteArray &datagram, const QHostAddress &from, int universeCount);

struct ArtDmxLevels {
    quint8 sequence = 0;
    int portAddress = 0;
    const quint8 *levels = nullptr;  ///< inside the datagram
    int count = 0;                   ///< never more than arrived, at most 512
};
std::optional<ArtDmxLevels> ReadArtDmx(const QByteArray &datagram);
