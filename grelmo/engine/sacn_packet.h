#pragma once

#include <QtCore/QByteArray>
#include <QtCore/QUuid>
#include <QtNetwork/QHostAddress>
#include <array>
#include <optional>

// The data packet of ANSI E1.31. On the wire universes count from 1; here, as in the whole program, from 0.

constexpr quint16 kSacnPort = 5568;
constexpr int kSacnUniverses = 63999;
constexpr int kSacnDefaultPriority = 100, kSacnHighestPriority = 200;

/// The multicast group of a universe.
QHostAddress SacnGroup(int universe);

/// A packet of 512 levels. It is prepared once; sending changes only a few bytes and the levels.
class CSacnPacket {
public:
    static constexpr int kSize = 638;

    /// `source` tells receivers this installation from others.
    explicit CSacnPacket(const QUuid &source);

    void SetFrame(quint8 sequence, int priority, bool preview);
    void SetLevels(int universe, const quint8 *levels);
    const char *Data() const { return reinterpret_cast<const char *>(bytes.data()); }

private:
    std::array<quint8, kSize> bytes{};
};

/// It points into the datagram.
struct SacnLevels {
    int universe;
    const quint8 *levels;
    int count;  // 1 to 512
};

/// Nothing for what isn't a data packet with dimmer levels, and for what this program has sent.
std::optional<SacnLevels> ParseSacnPacket(const QByteArray &datagram);
