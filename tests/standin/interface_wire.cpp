/*
 * Packs and unpacks the packets between desk and interface: a partly enciphered head, a payload
 * and a sum of three bytes. Open checks length and sum on the bytes as they arrived and deciphers
 * afterwards; Seal enciphers first and adds the sum last. A change of layout therefore has to be
 * made in both.
 */
#include "tests/standin/interface_wire.h"

#include <openssl/evp.h>

#include <cstring>

namespace Wire {

namespace {

constexpr int kBlockBytes = 16;
// The magic and the length lie here, so a packet can be measured without the key.
constexpr int kOpenBytes = 10;  // what goes before the enciphered part of the head
constexpr quint8 kMagic[8] = {0x55, 0xAA, 0x55, 0x11, 0x00, 0x55, 0xAA, 0xFF};

QByteArray SumOf(const QByteArray &bytes) {
    quint32 sum = 0;
    for (const char byte : bytes) {
        sum += quint8(byte);
    }
    // The low 24 bits, highest byte first: a sum of 300 becomes 00 01 2C.
    const char text[kSumBytes] = {char(sum >> 16), char(sum >> 8), char(sum)};
    return QByteArray(text, kSumBytes);
}

/// Levels and pieces of a card's show are too many to be enciphered.
bool HasOpenPayload(const Packet &packet) {
    return packet.Group() == Levels || packet.Group() == LevelsWithButtons ||
           (packet.Group() == Card && packet.Command() == 0x83);
}

}  // namespace

void Cipher(char *bytes, int blocks, const Key &key, bool encipher) {
    EVP_CIPHER_CTX *context = EVP_CIPHER_CTX_new();
    EVP_CipherInit_ex(context, EVP_aes_128_ecb(), nullptr, key.data(), nullptr, encipher);
    // Without padding the result is as long as the input and fits in place, and deciphering
    // doesn't hold back the last block for a final call.
    EVP_CIPHER_CTX_set_padding(context, 0);
    auto *data = reinterpret_cast<unsigned char *>(bytes);
    int written = 0;
    EVP_CipherUpdate(context, data, &written, data, blocks * kBlockBytes);
    EVP_CIPHER_CTX_free(context);
}

quint8 Packet::Command() const {
    // The group decides where the command stands; groups without one give 0.
    switch (Group() & 0xF0) {
        case Configuration:
            return head[15];
        case Firmware:
            return head[19];
        case ShowMemory:
        case InputStream:
        case Card:
            return head[20];
        default:
            return 0;
    }
}

QString Open(const QByteArray &datagram, const Key &key, Packet &packet, bool isAllEnciphered) {
    if (datagram.size() < kHeadBytes + kSumBytes || memcmp(datagram.constData(), kMagic, sizeof(kMagic)) != 0) {
        return "no packet";
    }
    // Low byte first: 10 02 means 528 bytes.
    const int length = quint8(datagram[8]) | quint8(datagram[9]) << 8;
    if (datagram.size() != kHeadBytes + length + kSumBytes) {
        return QString("%1 bytes with a length of %2").arg(datagram.size()).arg(length);
    }
    if (SumOf(datagram.chopped(kSumBytes)) != datagram.right(kSumBytes)) {
        return "wrong sum";
    }
    memcpy(packet.head.data(), datagram.constData(), kHeadBytes);
    Cipher(reinterpret_cast<char *>(packet.head.data()) + kOpenBytes, 1, key, false);
    packet.payload = datagram.mid(kHeadBytes, length);
    // The sum covers enciphered bytes and can't reveal a wrong key, so the deciphered head is
    // checked for values that it must have.
    if (packet.head[11] != 0 || (packet.Class() != Read && packet.Class() != Write)) {
        return "head in another key";
    }
    if (isAllEnciphered || !HasOpenPayload(packet)) {
        // Only whole blocks are enciphered: of 40 bytes the last 8 are taken as they are.
        Cipher(packet.payload.data(), length / kBlockBytes, key, false);
    }
    return {};
}

QByteArray Seal(const Packet &packet, const Key &key) {
    QByteArray bytes(reinterpret_cast<const char *>(packet.head.data()), kHeadBytes);
    memcpy(bytes.data(), kMagic, sizeof(kMagic));
    bytes[8] = char(packet.payload.size());
    bytes[9] = char(packet.payload.size() >> 8);
    bytes += packet.payload;
    Cipher(bytes.data() + kOpenBytes, 1, key, true);
    // Enciphers the payload of any group, so Open needs isAllEnciphered for those that
    // HasOpenPayload names.
    Cipher(bytes.data() + kHeadBytes, packet.payload.size() / kBlockBytes, key, true);
    return bytes + SumOf(bytes);
}

Packet AnswerTo(const Packet &request, const QByteArray &payload) {
    // The head goes back as it came, except that bytes 13 and 14 are each one higher.
    Packet answer = request;
    answer.head[13]++;
    answer.head[14]++;
    answer.payload = payload;
    return answer;
}

}  // namespace Wire
