/*
 * Plays small projects through the output thread over loopback sockets and compares what arrives
 * with the packets a receiver should see, in Art-Net and sACN; the last test sends sACN the other
 * way. In each frame the project ticks and then hands its levels and settings over to the thread.
 * The first test starts the thread and waits until the receivers show the wanted picture. The
 * others run each pass themselves, so the number of packets is known.
 */
#include "grelmo/engine/dmx_thread.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QNetworkDatagram>
#include <QNetworkInterface>
#include <QTemporaryDir>
#include <QTest>
#include <QUdpSocket>
#include <map>

#include "common/network/artnet_manager.h"
#include "grelmo/engine/sacn_manager.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/grelmo/support/test_project.h"

namespace {

constexpr int kLongWaitMs = 60'000;

/// The packet of the standard, field by field.
QByteArray E131(const QUuid &source, const QByteArray &name, int universe, int sequence, const QByteArray &levels,
                const char *priority = "64", const char *options = "00") {
    const auto hex = [](int value, int digits) { return QByteArray::number(value, 16).rightJustified(digits, '0'); };
    const int count = levels.size();
    // The three lengths count from their own field to the end of the packet of 126 + count bytes,
    // and so start at 16, 38 and 115. With 512 levels the first is 638 - 16 = 622, or 726e with
    // the flags. The last count is one higher than the levels because of the start code before
    // them. fromHex skips the spaces.
    return QByteArray::fromHex("0010 0000 4153432d45312e3137000000" + hex(0x7000 + 110 + count, 4) + "00000004" +
                               source.toRfc4122().toHex() + hex(0x7000 + 88 + count, 4) + "00000002" +
                               name.leftJustified(64, 0).toHex() + priority + "0000" + hex(sequence, 2) + options +
                               hex(universe, 4) + hex(0x7000 + 11 + count, 4) + "02 a1 0000 0001" + hex(1 + count, 4) +
                               "00" + levels.toHex());
}

QNetworkInterface Loopback() {
    const QList<QNetworkInterface> all = QNetworkInterface::allInterfaces();
    return *std::find_if(all.begin(), all.end(),
                         [](const auto &one) { return one.flags() & QNetworkInterface::IsLoopBack; });
}

/// Another maker's box on the network.
class CReceiver : public QUdpSocket {
public:
    CReceiver(const QHostAddress &address, quint16 port) {
        EXPECT_TRUE(bind(address, port, ShareAddress | ReuseAddressHint));
        setSocketOption(ReceiveBufferSizeSocketOption, 1 << 22);
    }

    /// What has come from the program under test.
    QList<QByteArray> Take() {
        QList<QByteArray> packets;
        while (hasPendingDatagrams()) {
            const QNetworkDatagram datagram = receiveDatagram();
            // Other programs may send to the same ports, so packets from elsewhere are dropped.
            if (datagram.senderAddress() == QHostAddress(LoopbackAddress())) {
                packets << datagram.data();
            }
        }
        return packets;
    }
    QList<QByteArray> WaitFor(int count) {
        QList<QByteArray> packets;
        // Packets add up over the polls, and more than the count may come back, so comparing the
        // whole list also finds surplus ones.
        EXPECT_TRUE(QTest::qWaitFor([&] { return (packets += Take()).size() >= count; }, kLongWaitMs));
        return packets;
    }
};

struct Sink : DmxInputSink {
    void UniverseChanged(int universe) override { changed.push_back(universe); }
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}

    std::vector<int> changed;
};

class Output : public testing::Test, public CTestProject {
protected:
    Output() {
        QDir::setCurrent(folder.path());
        settings.sacn = true;
        settings.sacnOut.multicast = false;
        settings.sacnOut.unicastAddress = far.toString();
        EXPECT_TRUE(artNet.Open(LoopbackAddress()) && sacn.Start(0, LoopbackAddress(), false, false));
        thread.SetArtNetManager(&artNet);
        thread.SetSacnManager(&sacn);
        thread.SetArtNetOutput(true);
        thread.SetSacnOutput(true);
        thread.SetUniverses(kUniverses);
    }
    // Leaves the folder before the members go, so that it is no longer the current one when it is
    // deleted.
    ~Output() override { QDir::setCurrent(before); }

    void Tick() {
        project.Tick(25);
        thread.HandOver(project.universes, settings);
    }
    void TickAndPass() {
        Tick();
        // Runs the pass in the test's own thread, so it must not be mixed with a started one.
        thread.Pass(25);
    }

    const QString before = QDir::currentPath();
    QTemporaryDir folder;
    const QHostAddress far{LoopbackAddress(2)};
    const QUuid source = QUuid::createUuid();
    const QByteArray ownName = "Ostrel sACN driver.";
    NoBus bus;
    CDeviceManager devices{DeviceManagerOptions::ForMapper(), TestDeviceKeys(), bus, nullptr};
    CArtNetManager artNet{kUniverses, [] { return ArtNetInputInfo(); }};
    CsACNManager sacn{source};
    Sink sink;
    DmxSettings settings;
    // Declared after the devices, managers and sink it works with, so that it is destroyed before
    // them.
    CDmxThread thread{devices, sink};
};

}  // namespace

TEST_F(Output, AProjectFilePlaysToAllUniversesOfArtNetAndSacn) {
    // A row of pixels is a universe. The upper ones are red, and row 200 gets a colour of its own.
    AddMatrix({170, 255}, 0);
    PlayOn(project.choices.WholeSelection(), AddScene("Blue", Qt::blue));
    PlayOn(AddSelection({{0, 0, 170, 100}}), AddScene("Red", Qt::red));
    PlayOn(AddSelection({{0, 200, 170, 1}}), AddScene("Own", QColor(1, 2, 3)));
    QStringList &nodes = project.content.artNetNodes.emplace();
    // 15 nodes of 17 ports give the 255 universes, numbered 17 * subnet + port from 0 to 254.
    for (int subnet = 0; subnet < 15; ++subnet) {
        CArtNetNode node(subnet, far, "Node", QString("Node %1").arg(subnet), true);
        node.ports.resize(17);
        for (int port = 0; port < 17; ++port) {
            node.ports[port].address = node.ports[port].universe = 17 * subnet + port;
        }
        nodes << node.ToText();
    }
    ASSERT_TRUE(project.files.SaveNow("Wall.ol4").ok);
    project.Reset(true, false);

    ASSERT_TRUE(project.files.Open("Wall.ol4").ok);
    for (const QString &text : *project.content.artNetNodes) {
        artNet.AddNode(CArtNetNode(text));
    }
    CReceiver artNetBox(far, 6454), sacnBox(far, 5568);
    std::map<int, QByteArray> artNetLevels, sacnLevels;
    const auto playUntilAllShow = [&](const std::function<QByteArray(int)> &pixelOf) {
        std::map<int, QByteArray> wanted;
        for (int universe = 0; universe < 255; ++universe) {
            // 170 pixels of 3 channels fill 510, so the last two channels of each universe stay 0.
            wanted[universe] = pixelOf(universe).repeated(170) + QByteArray(2, 0);
        }
        const auto word = [](char high, char low) { return quint8(high) * 256 + quint8(low); };
        return QTest::qWaitFor(
            [&] {
                Tick();
                // The newest packet of a universe replaces the older one, so frames that were sent
                // before the picture was complete do no harm.
                for (const QByteArray &packet : artNetBox.Take()) {
                    artNetLevels[word(packet[15], packet[14])] = packet.mid(18);
                }
                for (const QByteArray &packet : sacnBox.Take()) {
                    // sACN counts universes from 1, with the high byte first; the levels follow
                    // the start code at 125.
                    sacnLevels[word(packet[113], packet[114]) - 1] = packet.mid(126);
                }
                return artNetLevels == wanted && sacnLevels == wanted;
            },
            kLongWaitMs);
    };
    thread.start();
    EXPECT_TRUE(playUntilAllShow([](int universe) {
        return QByteArray::fromHex(universe < 100 ? "ff0000" : universe == 200 ? "010203" : "0000ff");
    }));
    project.playback.QueueReleaseAll();
    EXPECT_TRUE(playUntilAllShow([](int) { return QByteArray(3, 0); }));
}

TEST_F(Output, SacnIsTheStandardByteByByte) {
    AddMatrix({1, 1}, 0);
    // Takes the last three channels of the last universe. Only this universe and the first are in
    // use, so each frame must bring exactly two packets.
    AddMatrix({1, 1}, 254 * 512 + 509);
    project.playback.PlayScene(AddScene("", QColor(1, 2, 3)));
    const QByteArray first = QByteArray("\1\2\3").leftJustified(512, 0),
                     last = QByteArray("\1\2\3").rightJustified(512, 0);

    CReceiver box(far, 5568);
    // 258 frames take the sequence number past 255 and back to 0 and 1, so the multicast packet
    // below carries 2.
    for (int frame = 0; frame < 258; ++frame) {
        TickAndPass();
        ASSERT_EQ(box.WaitFor(2), (QList<QByteArray>{E131(source, ownName, 1, frame % 256, first),
                                                     E131(source, ownName, 255, frame % 256, last)}));
    }

    CReceiver group(QHostAddress::AnyIPv4, 5568);
    ASSERT_TRUE(group.joinMulticastGroup(QHostAddress("239.255.0.255"), Loopback()));
    settings.sacnOut = {25, 200, true, true, {}};
    TickAndPass();
    QList<QByteArray> packets;
    // Earlier frames may still be under way, so the wanted packet only has to be among those
    // received. Its priority c8 is the 200 of the settings.
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return (packets += group.Take()).contains(E131(source, ownName, 255, 2, last, "c8", "80")); },
        kLongWaitMs));
}

TEST_F(Output, SacnKeepsItsOwnPeriodAndItsSwitches) {
    AddMatrix({1, 1}, 0);
    project.playback.PlayScene(AddScene("", Qt::white));
    CReceiver box(far, 5568);
    const auto pass = [&](int percent) {
        project.masterDimmer = percent;
        TickAndPass();
    };
    // Each of the two switches alone must keep sACN silent. If one did not, a packet with 1 or 2
    // percent would come first.
    settings.sacn = false;
    pass(1);
    settings.sacn = true;
    thread.SetSacnOutput(false);
    pass(2);
    thread.SetSacnOutput(true);
    settings.sacnOut.period = 50;
    for (const int percent : {10, 20, 30, 40}) {
        pass(percent);
    }
    const QList<QByteArray> packets = box.WaitFor(2);
    // With a period of 50 ms only every second pass of 25 ms sends, so 20 and 40 percent of 255
    // arrive: 51 and 102, or 33 and 66 in hex.
    EXPECT_EQ(packets.value(0).mid(126, 1) + packets.value(1).mid(126, 1), "\x33\x66");
}

TEST_F(Output, OnlyLevelsOfTheChosenUniverseComeIn) {
    settings.sacnIn = {true, false, 199, 7};
    ASSERT_TRUE(sacn.Start(199, LoopbackAddress(), true, false));
    TickAndPass();
    QUdpSocket console;
    ASSERT_TRUE(console.bind(far));
    const auto send = [&](const QByteArray &packet) {
        console.writeDatagram(packet, QHostAddress(LoopbackAddress()), 5568);
    };
    const auto input = [&] {
        QByteArray levels(512, 0);
        thread.Input().Get(7, reinterpret_cast<quint8 *>(levels.data()));
        return levels;
    };

    const QByteArray full = E131({}, "Desk", 200, 0, QByteArray(512, 'x'));
    // Each packet has one wrong byte and must be ignored as a whole. Had one been taken, its 512
    // times x would still show behind the few levels that the good packets below set.
    for (const int offset : {4, 21, 43, 114, 117, 125}) {  // identifier, vectors, universe, start code
        send(QByteArray(full).replace(offset, 1, "\x08"));
    }
    send(full.left(125));
    // A packet under the program's own name is its own output and must not come back in.
    send(E131({}, ownName, 200, 0, QByteArray(512, 'x')));
    send(E131({}, "Desk", 200, 0, "abcd"));
    send(E131({}, "Desk", 200, 1, "AB") + "xx");
    send(E131({}, "Desk", 200, 2, QByteArray(512, '1')).left(127));
    ASSERT_TRUE(QTest::qWaitFor([&] { return input().startsWith('1'); }, kLongWaitMs));
    // The short packets change only the levels they bring: abcd, then AB without the surplus xx,
    // then a single 1 from a packet cut off after its first level. As all come from one socket in
    // order, the 1 shows that the earlier ones have been dealt with.
    EXPECT_EQ(input(), QByteArray("1Bcd").leftJustified(512, 0));
    TickAndPass();
    TickAndPass();
    // Several changes before a pass are reported once, and a pass without a change reports
    // nothing.
    EXPECT_EQ(sink.changed, std::vector<int>{7});

    // An address that this machine doesn't have makes the start fail, and the input that ran
    // before is stopped as well.
    EXPECT_FALSE(sacn.Start(199, "203.0.113.9", true, true));
    EXPECT_FALSE(sacn.IsStarted());
    ASSERT_TRUE(sacn.Start(199, "127.0.0.1", true, true));
    console.setMulticastInterface(Loopback());
    console.writeDatagram(full, QHostAddress("239.255.0.200"), 5568);
    EXPECT_TRUE(QTest::qWaitFor([&] { return input() == QByteArray(512, 'x'); }, kLongWaitMs));
}
