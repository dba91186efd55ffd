#include "common/devices/link/interface_packet.h"

#include <QtEndian>
#include <algorithm>
#include <cstring>

namespace {

constexpr char kMagic[8] = {0x55, char(0xAA), 0x55, 0x11, 0x00, 0x55, char(0xAA), char(0xFF)};
constexpr int kLengthAt = 8;
constexpr int kBlockAt = 10;  // sequence number, reserved byte, head

quint32 SumOf(const char *bytes, int length) {
    quint32 sum = 0;
    for (int i = 0; i < length; ++i) {
        sum += quint8(bytes[i]);
    }
    return sum & 0xFFFFFF;
}

}  // namespace

int CommandIndex(quint8 group) {
    switch (group) {
        case kGroupConfig:
            return 0;
        case kGroupVersion:
            return 4;
        case kGroupStandAlone:
        case kGroupInputStream:
        case kGroupCard:
            return 5;
        default:
            return -1;
    }
}

PacketHead MakeHead(quint8 cls, quint8 group, quint8 command, quint8 port) {
    PacketHead head;
    head.port = port;
    head.cls = cls;
    head.group = group;
    if (const int index = CommandIndex(group); index >= 0) {
        head.par[index] = command;
    }
    return head;
}

void SealPacket(const PacketHead &head, quint8 sequence, const char *payload, int length, const Aes128 &key,
                bool cipherPayload, QByteArray &packet) {
    length = std::clamp(length, 0, kMaxRequestPayload);
    packet.resize(length + kPacketFrameSize);
    char *bytes = packet.data();
    std::memcpy(bytes, kMagic, sizeof kMagic);
    qToLittleEndian(quint16(length), bytes + kLengthAt);
    bytes[kBlockAt] = char(sequence);
    bytes[11] = 0;
    bytes[12] = char(head.port);
    bytes[13] = char(head.cls);
    bytes[14] = char(head.group);
    std::memcpy(bytes + 15, head.par, sizeof head.par);
    if (length > 0) {
        std::memcpy(bytes + kPacketHeaderSize, payload, size_t(length));
    }

    key.Encrypt(bytes + kBlockAt, Aes128::kBlock);
    if (cipherPayload) {
        key.Encrypt(bytes + kPacketHeaderSize, length);
    }

    // The sum covers the bytes as they travel.
    const quint32 sum = SumOf(bytes, kPacketHeaderSize + length);
    char *end = bytes + kPacketHeaderSize + length;
    end[0] = char(sum >> 16);
    end[1] = char(sum >> 8);
    end[2] = char(sum);
}

bool IsAnswerTo(const DeviceAnswer &answer, const PacketHead &request, quint8 sequence) {
    const int command = CommandIndex(request.group);
    return answer.sequence == sequence && answer.head.cls == request.cls + 1 &&
           answer.head.group == request.group + 1 && (command < 0 || answer.head.par[command] == request.par[command]);
}

namespace {

bool IsSumRight(const char *packet, int payloadLength) {
    const char *end = packet + kPacketHeaderSize + payloadLength;
    const quint32 sum = quint32(quint8(end[0])) << 16 | quint32(quint8(end[1])) << 8 | quint8(end[2]);
    return sum == SumOf(packet, kPacketHeaderSize + payloadLength);
}

void Decode(const char *packet, int payloadLength, const Aes128 &key, DeviceAnswer &answer) {
    char block[Aes128::kBlock];
    std::memcpy(block, packet + kBlockAt, sizeof block);
    key.Decrypt(block, sizeof block);
    answer.sequence = quint8(block[0]);
    answer.head.port = quint8(block[2]);
    answer.head.cls = quint8(block[3]);
    answer.head.group = quint8(block[4]);
    std::memcpy(answer.head.par, block + 5, sizeof answer.head.par);
    answer.payload = QByteArray(packet + kPacketHeaderSize, payloadLength);
    key.Decrypt(answer.payload.data(), payloadLength);
}

int FindMagic(const QByteArray &bytes) {
    return bytes.indexOf(QByteArray::fromRawData(kMagic, sizeof kMagic));
}

}  // namespace

bool AnswerAssembler::Next(const Aes128 &key, DeviceAnswer &answer) {
    while (true) {
        const int start = FindMagic(buffer);
        if (start < 0) {
            buffer = buffer.right(int(sizeof kMagic) - 1);  // may be the beginning of one
            return false;
        }
        buffer.remove(0, start);
        if (buffer.size() < kBlockAt) {
            return false;
        }
        const int length = qFromLittleEndian<quint16>(buffer.constData() + kLengthAt);
        if (length > kMaxAnswerPayload) {
            buffer.remove(0, 1);
            continue;
        }
        if (buffer.size() < length + kPacketFrameSize) {
            return false;
        }
        if (!IsSumRight(buffer.constData(), length)) {
            // Perhaps only its end is missing, and the next packet has begun inside of it.
            buffer.remove(0, 1);
            continue;
        }
        Decode(buffer.constData(), length, key, answer);
        buffer.remove(0, length + kPacketFrameSize);
        return true;
    }
}

namespace {

struct DatagramView {
    const char *packet = nullptr;  // null when there is none
    int size = 0;
    int payloadLength = 0;  // as the packet says
    bool IsWhole() const { return size >= payloadLength + kPacketFrameSize; }
};

DatagramView FindDatagramPacket(const QByteArray &datagram) {
    const int start = FindMagic(datagram);
    if (start < 0 || datagram.size() - start <= kBlockAt) {
        return {};
    }
    DatagramView view;
    view.packet = datagram.constData() + start;
    view.size = std::min(datagram.size() - start, kMaxAnswerSize);
    view.payloadLength = qFromLittleEndian<quint16>(view.packet + kLengthAt);
    if (view.IsWhole() && !IsSumRight(view.packet, view.payloadLength)) {
        return {};
    }
    return view;
}

}  // namespace

bool IsDevicePacket(const QByteArray &datagram) {
    return FindDatagramPacket(datagram).packet != nullptr;
}

bool ReadDatagramPacket(const QByteArray &datagram, const Aes128 &key, DeviceAnswer &answer) {
    const DatagramView view = FindDatagramPacket(datagram);
    if (!view.packet) {
        return false;
    }
    answer = DeviceAnswer();
    answer.isWhole = view.IsWhole();
    if (view.size >= kPacketHeaderSize) {
        Decode(view.packet, std::min(view.size - kPacketHeaderSize, view.payloadLength), key, answer);
    }
    return true;
}
