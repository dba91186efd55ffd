#pragma once

#include <QByteArray>

#include "common/devices/link/aes128.h"

// The packets that programs and interfaces exchange, whatever carries them:
// two magic words, payload length, a ciphered header block, the payload, and a sum over all of it.

inline constexpr int kPacketHeaderSize = 26;
inline constexpr int kPacketFrameSize = 29;  ///< header and sum: a packet without payload
inline constexpr int kMaxRequestPayload = 2071;
inline constexpr int kMaxAnswerPayload = 571;
inline constexpr int kMaxAnswerSize = kMaxAnswerPayload + kPacketFrameSize;

enum PacketClass : quint8 { kReadRequest = 0x10, kWriteRequest = 0x20 };  ///< answers carry one more

enum PacketGroup : quint8 {  ///< answers carry one more
    kGroupDmx = 0x10,
    kGroupDmxButtons = 0x12,  ///< levels out, button state back
    kGroupConfig = 0x30,
    kGroupVersion = 0x40,
    kGroupStandAlone = 0x50,
    kGroupInputStream = 0x60,
    kGroupCard = 0x70,
};

enum PushedGroup : quint8 { kPushedInput = 0x11, kPushedButtons = 0x13, kPushedText = 0x14 };

// The ciphered header block, without the sequence number.
struct PacketHead {
    quint8 port = 0;  ///< 1 is port A; a page number for some stand-alone commands
    quint8 cls = 0;
    quint8 group = 0;
    quint8 par[11] = {};
};

/// Where in par a group keeps its command byte; -1 for groups without one.
int CommandIndex(quint8 group);
PacketHead MakeHead(quint8 cls, quint8 group, quint8 command = 0, quint8 port = 0);

/// Writes the finished packet. The buffer keeps its memory, so that sending frame after frame allocates nothing.
void SealPacket(const PacketHead &head, quint8 sequence, const char *payload, int length, const Aes128 &key,
                bool cipherPayload, QByteArray &packet);

struct DeviceAnswer {
    quint8 sequence = 0;
    PacketHead head;
    QByteArray payload;   ///< what really arrived: check its size before reading
    bool isWhole = true;  ///< false for a datagram that is shorter than it says
};

/// True when the answer belongs to that request.
bool IsAnswerTo(const DeviceAnswer &answer, const PacketHead &request, quint8 sequence);

/// Finds packets in a stream of bytes: skips noise, damaged and oversized packets.
class AnswerAssembler {
public:
    void Reset() { buffer.clear(); }
    void Feed(const char *data, int length) { buffer.append(data, length); }
    /// Takes the next whole packet out; false while more bytes are needed.
    bool Next(const Aes128 &key, DeviceAnswer &answer);

private:
    QByteArray buffer;
};

/// A datagram is a packet of its own. One that is shorter than it says is a bare acknowledgement: it has no sum to
/// check.
bool IsDevicePacket(const QByteArray &datagram);
bool ReadDatagramPacket(const QByteArray &datagram, const Aes128 &key, DeviceAnswer &answer);
