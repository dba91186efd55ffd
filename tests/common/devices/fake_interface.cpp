/*
 * Plays the device's side of the packet protocol in memory. Take checks one packet, deciphers it,
 * records it as a request or as the levels of a port, and seals an answer with the same key. The
 * records are shared between threads under the lock, while the settings that shape the answers are
 * read without it.
 */
#include "tests/common/devices/fake_interface.h"

#include "common/devices/link/aes128.h"

namespace {

const QByteArray kMagic = QByteArray::fromHex("55aa55110055aaff");

// The place of the command within the deciphered header depends on the group.
int CommandAt(quint8 group) {
    return group == 0x30 ? 15 : group == 0x40 ? 19 : 20;
}

// Adds up the bytes as unsigned and keeps the low 24 bits, highest byte first: a sum of 0x123
// becomes 00 01 23.
QByteArray Sum(const QByteArray &bytes) {
    quint32 sum = 0;
    for (const char byte : bytes) {
        sum += quint8(byte);
    }
    return QByteArray() + char(sum >> 16) + char(sum >> 8) + char(sum);
}

}  // namespace

QVector<QByteArray> CFakeInterface::Take(const QByteArray &packet) {
    const int length = packet.size() - 29;
    // The 29 bytes besides the payload are 26 of header and 3 of sum, so a packet of 32 bytes must
    // state a length of 3. The length is tested for being negative before bytes 8 and 9 are read.
    if (!packet.startsWith(kMagic) || length < 0 || length != quint8(packet[8]) + 256 * quint8(packet[9]) ||
        Sum(packet.left(packet.size() - 3)) != packet.right(3)) {
        return {};
    }
    const Aes128 key(TestDeviceKeys().key[keySlot]);
    Request request;
    request.header = packet.left(26);
    key.Decrypt(request.header.data() + 10, 16);
    request.sequence = quint8(request.header[10]);
    request.port = quint8(request.header[12]);
    request.cls = quint8(request.header[13]);
    request.group = quint8(request.header[14]);
    request.command = quint8(request.header[CommandAt(request.group)]);
    request.payload = packet.mid(26, length);
    const bool isLevels = request.cls == 0x20 && (request.group == 0x10 || request.group == 0x12);
    const bool isCardData = request.group == 0x70 && request.command == 0x83;
    if (!isLevels && !isCardData) {
        key.Decrypt(request.payload.data(), length);
    }
    {
        const std::lock_guard<std::mutex> guard(lock);
        if (isLevels) {
            // Ports count from 1 and the places from 0, so port 1 goes to 0 and port 5 wraps to 0
            // again.
            levels[(request.port - 1) & 3] = request.payload;
            frames++;
        } else {
            requests += request;
        }
    }
    // Comes after the recording, so a test can still see what a silent interface received.
    if (silent || (isLevels && request.group == 0x10)) {
        return {};
    }
    QByteArray parameters = request.header.mid(15, 11);
    // The parameters begin at header byte 15, so index 5 is byte 20, where this group has its
    // command. The refusal is thus an answer with command 0.
    if (request.group == 0x50 && request.command == refused) {
        parameters[5] = 0;
    }
    // portConfig must have three bytes, or the parameters after it shift.
    if (request.group == 0x30 && request.command == 0x11) {
        parameters.replace(1, 3, portConfig);
    }
    return {
        Seal(request.sequence, request.port, request.cls + 1, request.group + 1, parameters, AnswerPayload(request))};
}

QByteArray CFakeInterface::AnswerPayload(const Request &request) const {
    if (request.cls != 0x10) {
        return request.group == 0x12 ? QByteArray("\x01\x02\x03") : QByteArray();
    }
    if (request.group == 0x40) {
        return version;
    }
    // These come before the built-in answers below, but can't replace the version, which has
    // already been returned.
    if (answers.contains({request.group, request.command})) {
        return answers[{request.group, request.command}];
    }
    switch (request.command) {
        case 0x71:
            return model.leftJustified(16, '\0');
        case 0x31:
            return QByteArray("a-b-c-d-e-f").leftJustified(256, '\0');
        case 0x21:
            return QByteArray("a-b-c-d").leftJustified(256, '\0');
        case 0x41:
            return serial.leftJustified(16, '\0');
        case 0xC1:
            return QByteArray("Stage").leftJustified(64, '\0');
        default:
            return {};
    }
}

QByteArray CFakeInterface::Seal(quint8 sequence, quint8 port, quint8 cls, quint8 group, const QByteArray &parameters,
                                const QByteArray &payload) const {
    const Aes128 key(TestDeviceKeys().key[keySlot]);
    QByteArray packet = kMagic + char(payload.size()) + char(payload.size() >> 8);
    packet += QByteArray() + char(sequence) + '\0' + char(port) + char(cls) + char(group);
    packet += parameters.leftJustified(11, '\0') + payload;
    // Ciphering comes before the sum, because Take checks the sum over the ciphered bytes.
    key.Encrypt(packet.data() + 10, 16);
    key.Encrypt(packet.data() + 26, payload.size());
    return packet + Sum(packet);
}

QByteArray CFakeInterface::Push(quint8 group, const QByteArray &payload, quint8 port) const {
    return Seal(0, port, 0x11, group, {}, payload);
}

QVector<CFakeInterface::Request> CFakeInterface::Requests(quint8 group) const {
    const std::lock_guard<std::mutex> guard(lock);
    QVector<Request> found;
    for (const Request &request : requests) {
        if (request.group == group) {
            found += request;
        }
    }
    return found;
}

// Takes no lock itself: the other overload does, and locking this mutex twice on one thread isn't
// allowed.
QVector<CFakeInterface::Request> CFakeInterface::Requests(quint8 group, quint8 command) const {
    QVector<Request> found;
    for (const Request &request : Requests(group)) {
        if (request.command == command) {
            found += request;
        }
    }
    return found;
}

// The port counts from 0 here, to 3 at most, unlike in a request.
QByteArray CFakeInterface::LastLevels(int port) const {
    const std::lock_guard<std::mutex> guard(lock);
    return levels[port];
}
