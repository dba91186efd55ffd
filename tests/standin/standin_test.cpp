#include <gtest/gtest.h>

#include <QHostAddress>
#include <QUdpSocket>

#include "tests/common/support/loopback.h"
#include "tests/standin/interface_rack.h"

namespace {

const QString kDesk = "127.0.0.1";

QByteArray Hex(const char *text) {
    return QByteArray::fromHex(text);
}

/// Sends a datagram to the interface alone and returns all that it answers.
QByteArray Ask(CWiredInterface &interface, const QByteArray &request, qint64 timeUs = 0) {
    // Several answers run together into one; an empty result means that nothing came back.
    QByteArray answers;
    for (const QByteArray &answer : interface.Take(request, kDesk, false, timeUs)) {
        answers += answer;
    }
    return answers;
}

}  // namespace

// Enciphered with the openssl program and summed by hand, in the order in which a desk might send them.
TEST(StandIn, AnswersPacketsWorkedOutByHand) {
    // Each packet has 8 fixed bytes, the payload's length with its low byte first, 16 enciphered
    // bytes, the payload and 3 closing bytes that hold the sum. "1100" is thus 17 bytes of
    // payload, and a packet without any has 29 bytes.
    const struct {
        const char *what, *request, *answer;
    } exchanges[] = {
        {"hello", "55aa55110055aaff0000c2f2ccd1adc7dd47080b9b19b7c131ab000c67",
         "55aa55110055aaff00001e20317745075a5f5a34e5d2af0444b400093e"},
        {"firmware version", "55aa55110055aaff0000d36f0d3cd2f0b03b3c8388d8d7496feb000c34",
         "55aa55110055aaff0400524d7d080942025f2bc9b7365ce95327020504000008e2"},
        {"serial text", "55aa55110055aaff00005c82a44d23366c6fd3fb24ad8033bc68000adc",
         "55aa55110055aaff1000a02b6fe662a99c6d87527ed01d5a092c304bd6b273f455b48dea18757e10f44f0012c2"},
        {"use of the ports", "55aa55110055aaff0000b3e741405cc0a1018fbff33a584ea0a7000ba4",
         "55aa55110055aaff00009c4215f15ebc4466057ac4fe8ceab76e000be7"},
        {"open the memory", "55aa55110055aaff0000809173f74141575f96704e8c5f166c45000a1c",
         "55aa55110055aaff0000c5b3e0d472c9f52d5565753382d2f5da000d71"},
        {"write 17 bytes",
         "55aa55110055aaff110024c77cea92489711f6193c52adb3226651993eae684fb8c5c03eb9eb6cb14b8e1100137f",
         "55aa55110055aaff000065a1e4b80fa97b8ed253ecdb71ea5d07000c71"},
        {"read them back", "55aa55110055aaff0000cc6cd281e842f09c594b85b40008cb21000b75",
         "55aa55110055aaff1100e2133deb00baa371b8e728ee9ba1444c51993eae684fb8c5c03eb9eb6cb14b8e11001493"},
        {"input on", "55aa55110055aaff0100ed57ccaefb75d22371f52b4fad366d2901000be1",
         "55aa55110055aaff0000fabefd9d2c174537fe1596316a942541000ab2"},
    };
    // One interface takes all the exchanges: the memory must be open before the 17 bytes are
    // written, and they must be written before they can be read back.
    CWiredInterface interface(FindInterfaceModel("OLSA E PRO"), "127.0.0.2", 1);
    for (const auto &exchange : exchanges) {
        EXPECT_EQ(Ask(interface, Hex(exchange.request)), Hex(exchange.answer)) << exchange.what;
    }
    EXPECT_TRUE(interface.complaints.isEmpty()) << interface.complaints.join(", ").toStdString();
    EXPECT_TRUE(interface.hasDesk);
    EXPECT_TRUE(interface.isStreaming);
}

TEST(StandIn, ShowsLevelsAndTellsButtons) {
    CWiredInterface interface(FindInterfaceModel("OLSA E PRO"), "127.0.0.2", 1);
    // The three numbers come back as the payload 010203, first as news and later in the answer to
    // a frame.
    interface.SetButtons(1, 2, 3);
    EXPECT_EQ(interface.News(0),
              std::vector<QByteArray>{Hex("55aa55110055aaff0300805fe90b4326ab5426ce3af0913659ff010203000ae4")});

    const QByteArray ones(512, 1), twos(512, 2);
    // The closing bytes are the plain sum of all bytes before them: 3307 for the head and 512 for
    // the ones make 3819, or 0x0EEB. This frame goes to outputs[1] and gets no answer; the next
    // goes to outputs[0] and is answered with the buttons.
    EXPECT_EQ(Ask(interface, Hex("55aa55110055aaff00029ecbf0eb19447a2173f9ed32bd96fd6f") + ones + Hex("000eeb"), 7),
              "");
    EXPECT_EQ(Ask(interface, Hex("55aa55110055aaff0002df12cbeefe919ccc0f5fb4e401825c0b") + twos + Hex("000ff6"), 9),
              Hex("55aa55110055aaff03003d8aeaa9f03232cb1ffb7606c5060395010203000ade"));
    EXPECT_EQ(interface.outputs[1], ones);
    EXPECT_EQ(interface.outputs[0], twos);
    ASSERT_EQ(interface.frames.size(), 2u);
    // Frames keep the time that was passed to Ask, here 7 and 9.
    EXPECT_EQ(interface.frames[1].timeUs, 9);
    EXPECT_TRUE(interface.complaints.isEmpty()) << interface.complaints.join(", ").toStdString();

    // One level differs from what was summed.
    EXPECT_EQ(Ask(interface, Hex("55aa55110055aaff00029ecbf0eb19447a2173f9ed32bd96fd6f") + twos + Hex("000eeb")), "");
    // With twos the sum would have been 0x10EB. The frame is dropped whole: no answer, and the
    // output keeps its ones.
    EXPECT_EQ(interface.outputs[1], ones);
    EXPECT_EQ(interface.complaints, QStringList{"wrong sum"});
}

TEST(StandIn, TakesNewFirmware) {
    CWiredInterface interface(FindInterfaceModel("OLSA E PRO"), "127.0.0.2", 1);
    const QByteArray search = Hex("55aa55110055aaff09008dbd57c607248a7f45aebf42d43c9eb33132372e302e302e31000d11");
    EXPECT_EQ(interface.Take(search, kDesk, true, 0).front(),
              Hex("55aa55110055aaff00001da1c6407d2db1cea64802693be54d48000a5e"));
    Ask(interface, Hex("55aa55110055aaff1000e0d96a202206c84e113fbed9189b064db05159c3643927e54547e8a14721d1eb0011e0"));
    ASSERT_TRUE(interface.IsInBootCode());
    EXPECT_TRUE(interface.Take(search, kDesk, true, 1000).empty()) << "while it restarts";

    // In microseconds, so one second: late enough for the restart to be over, while 1000 above is
    // still within it.
    constexpr qint64 kLaterUs = 1000000;
    EXPECT_EQ(interface.Take(search, kDesk, true, kLaterUs).front(), "BOOTLOADER");
    const QByteArray first(512, 1), last(4, 2);
    EXPECT_EQ(Ask(interface, Hex("0005002626"), kLaterUs), Hex("0a")) << "which interface it is";
    // Packets to the boot code start with their whole length and a sum over what follows the sum,
    // two bytes each, high byte first. This one ends in 0x204, which is 516: the 512 and 4 bytes
    // sent below.
    EXPECT_EQ(Ask(interface, Hex("000d0031210802000000000204"), kLaterUs), Hex("cc"));
    EXPECT_EQ(Ask(interface, Hex("0205022524") + first, kLaterUs), Hex("33")) << "with a wrong sum";
    // The command 0x24 and 512 ones add up to 0x0224, so the 0x0225 before was one too many. The
    // refused block must not be stored, or Firmware would hold it twice at the end.
    EXPECT_EQ(Ask(interface, Hex("0205022424") + first, kLaterUs), Hex("cc"));
    EXPECT_EQ(Ask(interface, Hex("0009002c24") + last, kLaterUs), Hex("cc"));
    EXPECT_EQ(Ask(interface, Hex("0005002525"), kLaterUs), "");
    EXPECT_FALSE(interface.IsInBootCode());
    EXPECT_EQ(interface.Firmware(), first + last);
}

TEST(StandIn, HasBadCables) {
    const QString deskAddress = LoopbackAddress();
    CInterfaceRack rack(deskAddress);
    rack.Add(LoopbackAddress(2));
    rack.Add(LoopbackAddress(3));
    QUdpSocket desk;
    // The port is fixed, so the test fails here while another program holds it on this address.
    ASSERT_TRUE(desk.bind(QHostAddress(deskAddress), Wire::kDeskPort));
    const QByteArray hello = Hex("55aa55110055aaff0000c2f2ccd1adc7dd47080b9b19b7c131ab000c67");
    /// The sizes of what comes back within a while.
    const auto ask = [&](const CableFaults &faults) {
        rack.SetFaults(0, faults);
        desk.writeDatagram(hello, QHostAddress(LoopbackAddress(2)), Wire::kInterfacePort);
        QVector<int> sizes;
        // Gathers until 60 ms pass without a datagram, so each call takes at least that long.
        while (desk.waitForReadyRead(60)) {
            while (desk.hasPendingDatagrams()) {
                sizes << int(desk.pendingDatagramSize());
                // Throws the datagram away; left in place, it would stay pending and keep the
                // inner loop going.
                desk.readDatagram(nullptr, 0);
            }
        }
        return sizes;
    };
    CableFaults dead, deaf, dumb, doubled, cut, late;
    dead.isDead = true;
    deaf.loseRequests = 1;
    dumb.copies = 0;
    doubled.copies = 2;
    cut.answerBytes = 12;
    // Must be longer than the 60 ms that ask waits, so that the answer misses its own call.
    late.delayMs = 100;
    EXPECT_EQ(ask({}), QVector<int>{29});
    EXPECT_EQ(ask(dead), QVector<int>());
    EXPECT_EQ(ask(deaf), QVector<int>());
    EXPECT_EQ(ask(dumb), QVector<int>());
    EXPECT_EQ(ask(doubled), (QVector<int>{29, 29}));
    EXPECT_EQ(ask(cut), QVector<int>{12});
    EXPECT_EQ(ask(late), QVector<int>());
    // Has to follow the late case directly: one of the two answers is the one held back there.
    EXPECT_EQ(ask({}), (QVector<int>{29, 29})) << "the late answer, too";
    // Comes from an address that no interface of the rack has; the desk gets its 5 bytes all the
    // same.
    CInterfaceRack::SendForeign("hello", LoopbackAddress(9), deskAddress);
    ASSERT_TRUE(desk.waitForReadyRead(1000));
    EXPECT_EQ(desk.pendingDatagramSize(), 5);
}
