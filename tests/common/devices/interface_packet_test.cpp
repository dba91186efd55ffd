#include <gtest/gtest.h>

#include "common/devices/link/device_keys.h"
#include "common/devices/link/interface_packet.h"

namespace {

QByteArray Seal(const PacketHead &head, quint8 sequence, const QByteArray &payload, int slot, bool cipher) {
    QByteArray packet;
    const Aes128 key(TestDeviceKeys().key[slot]);
    SealPacket(head, sequence, payload.constData(), payload.size(), key, cipher, packet);
    return packet;
}

QByteArray Counting(int length) {
    QByteArray bytes;
    for (int i = 0; i < length; ++i) {
        bytes += char(i);
    }
    return bytes;
}

const PacketHead kAnswerHead = MakeHead(kReadRequest + 1, kGroupConfig + 1, 0);

QByteArray AnswerPacket(int length, quint8 sequence) {
    return Seal(kAnswerHead, sequence, Counting(length), 0, true);
}

}  // namespace

TEST(Aes128, CiphersTheBlockOfTheStandard) {
    const Aes128 aes(reinterpret_cast<const quint8 *>(Counting(16).constData()));
    QByteArray text = QByteArray::fromHex("00112233445566778899aabbccddeeff") + "tail";
    aes.Encrypt(text.data(), text.size());
    EXPECT_EQ(text, QByteArray::fromHex("69c4e0d86a7b0430d8cdb78070b4c55a") + "tail");
    aes.Decrypt(text.data(), text.size());
    EXPECT_EQ(text, QByteArray::fromHex("00112233445566778899aabbccddeeff") + "tail");
}

// The expected bytes were worked out with another program.
TEST(InterfacePacket, LooksAsInterfacesExpect) {
    EXPECT_EQ(Seal(MakeHead(kWriteRequest, kGroupConfig, 0x80), 1, {}, 0, true).toHex(),
              "55aa55110055aaff00001b380c480cb4955e27d1851fd13f4dbe000974");
    // The last four bytes of the payload fill no block, so they stay plain.
    EXPECT_EQ(Seal(MakeHead(kWriteRequest, kGroupStandAlone, 0x21), 255, Counting(20), 1, true).toHex(),
              "55aa55110055aaff1400b61227b251c824f80c1f9f63d29afd38db7ce67af13de57a95d922e5325abf1310111213001478");

    const QByteArray levels(512, char(255));
    const QByteArray dmx = Seal(MakeHead(kWriteRequest, kGroupDmx, 0, 2), 7, levels, 0, false);
    EXPECT_EQ(dmx.left(26).toHex(), "55aa55110055aaff0002c88147fbc43109af805b9bd0204209c0");
    EXPECT_EQ(dmx.mid(26, 512), levels);
    EXPECT_EQ(dmx.mid(538).toHex(), "02090e");
}

TEST(AnswerAssembler, FindsWholePacketsInAnyStream) {
    const QByteArray first = AnswerPacket(20, 1), second = AnswerPacket(0, 2);
    QByteArray broken = first;
    broken[30] = char(broken[30] ^ 1);
    QByteArray wrongMagic = first;
    wrongMagic[5] = 0;
    QByteArray oversized = first;
    oversized[9] = 0x7F;

    const struct {
        const char *name;
        QByteArray stream;
        QByteArray sequences;
    } cases[] = {
        {"back to back", first + second, "\x01\x02"},
        {"noise before", "\x07\x55" + first, "\x01"},
        {"wrong sum", broken + second, "\x02"},
        {"wrong second magic word", wrongMagic + second, "\x02"},
        {"more than an answer may hold", oversized + second, "\x02"},
        {"end missing, next packet inside", first.left(35) + second + second + second, "\x02\x02\x02"},
    };
    const Aes128 key(TestDeviceKeys().key[0]);
    for (const auto &test : cases) {
        for (const int step : {1, 7, 1000}) {
            SCOPED_TRACE(std::string(test.name) + ", in steps of " + std::to_string(step));
            AnswerAssembler assembler;
            DeviceAnswer answer;
            QByteArray sequences;
            for (int at = 0; at < test.stream.size(); at += step) {
                const QByteArray piece = test.stream.mid(at, step);
                assembler.Feed(piece.constData(), piece.size());
                while (assembler.Next(key, answer)) {
                    sequences += char(answer.sequence);
                }
            }
            EXPECT_EQ(sequences, test.sequences);
        }
    }
    AnswerAssembler assembler;
    assembler.Feed(first.constData(), first.size());
    DeviceAnswer answer;
    ASSERT_TRUE(assembler.Next(key, answer));
    EXPECT_EQ(answer.payload, Counting(20));
    EXPECT_EQ(answer.head.group, kGroupConfig + 1);
}

TEST(DatagramPacket, GivesNoByteThatDidNotArrive) {
    const Aes128 key(TestDeviceKeys().key[0]);
    const QByteArray whole = AnswerPacket(40, 9);
    DeviceAnswer answer;
    ASSERT_TRUE(ReadDatagramPacket(whole, key, answer));
    EXPECT_EQ(answer.payload, Counting(40));
    ASSERT_TRUE(ReadDatagramPacket(whole.left(26 + 16), key, answer));
    EXPECT_EQ(answer.sequence, 9);
    EXPECT_EQ(answer.payload, Counting(16));
    ASSERT_TRUE(ReadDatagramPacket(whole.left(12), key, answer));
    EXPECT_EQ(answer.payload, QByteArray());

    QByteArray broken = whole;
    broken[50] = char(broken[50] ^ 1);
    EXPECT_FALSE(ReadDatagramPacket(broken, key, answer));
    for (int length = 0; length < 11; ++length) {
        EXPECT_FALSE(ReadDatagramPacket(whole.left(length), key, answer)) << length;
    }
    EXPECT_FALSE(ReadDatagramPacket(QByteArray(600, 'x'), key, answer));
}
