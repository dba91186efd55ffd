/*
 * Runs a real CDeviceManager against fake interfaces, on a fake USB bus or behind real UDP sockets
 * on loopback. A test usually plugs in fakes, searches, takes records from OpenList and writes
 * through their mailboxes, then looks at what the fake received. Much of this happens after the
 * call has returned, so the tests wait with qWaitFor, which also runs the event loop that delivers
 * signals and answers. OpenList is sorted by serial while sockets keeps the order of plugging, so
 * equal indexes mean the same interface only where a test plugs in ascending order.
 */
#include <gtest/gtest.h>
#include <QElapsedTimer>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include "common/devices/device_manager.h"
#include "common/devices/firmware/firmware_updater.h"
#include "tests/common/devices/fake_udp_interface.h"
#include "tests/common/devices/fake_usb_bus.h"

namespace {

// Looks for closed interfaces again after 50 ms, so that one that returns is back well within the
// five seconds that qWaitFor allows by default.
DeviceManagerOptions QuickOptions() {
    DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
    options.reopenMs = 50;
    return options;
}

class DeviceManager : public testing::Test {
protected:
    // Leaves the test two handles: the returned device shows what the interface received and sets
    // its answers, while the entry in sockets stands for its cable, with delays, failures and
    // unplugging.
    std::shared_ptr<CFakeInterface> Plug(const char *serial) {
        auto device = std::make_shared<CFakeInterface>(serial);
        sockets.push_back(&bus.Plug(device));
        return device;
    }

    // True when the search ended in time and opened something new. The spy is set up before the
    // start and its count is read first, because wait() would miss a signal that came during
    // StartSearch.
    bool Search(const DeviceSearchPlan &plan = {}) {
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        return (finished.count() > 0 || finished.wait(20000)) && finished[0][0].toBool();
    }

    /// Opens the interface and finds it through the address, as loopback has no broadcast.
    DeviceRef Find(CFakeUdpInterface &interface) {
        EXPECT_TRUE(devices.OpenNetworkSocket(QStringLiteral("127.0.0.1"), 0, interface.Port()));
        DeviceSearchPlan plan;
        plan.addresses = QStringList(QStringLiteral("127.0.0.1"));
        EXPECT_TRUE(Search(plan));
        // Gives a null record when nothing was found, so callers must check it before use.
        return devices.OpenList().value(0);
    }

    // Hands over a full universe of 512 equal levels. The interface may take fewer, and the frame
    // goes out later, so tests must wait for it at the fake.
    static void Write(const DeviceRef &record, int port, quint8 level) {
        const std::vector<quint8> levels(512, level);
        record->mailbox.WriteDmxUniverse(port, levels.data());
    }

    // Stands before the manager that refers to it: members are destroyed in reverse order, so the
    // bus is still there while the manager closes its interfaces.
    CFakeUsbBus bus;
    std::vector<CFakeUsbBus::Socket *> sockets;
    CDeviceManager devices{QuickOptions(), TestDeviceKeys(), bus, nullptr};
};

}  // namespace

TEST_F(DeviceManager, FindsOrdersAndNumbersInterfaces) {
    Plug("X16A01B00001");
    Plug("X16A01A00009");
    Plug("X16A01A00002");
    Plug("too short");
    QVector<DeviceFinding> findings;
    QObject::connect(&devices, &CDeviceManager::deviceFound, &devices,
                     [&](const DeviceRef &, int, DeviceFinding finding) { findings += finding; });
    ASSERT_TRUE(Search());
    // The serial "too short" can't be read, so that interface is reported but doesn't get into the
    // list.
    EXPECT_EQ(findings, (QVector<DeviceFinding>{DeviceFinding::Opened, DeviceFinding::Opened, DeviceFinding::Opened,
                                                DeviceFinding::Unknown}));
    QStringList order;
    for (const DeviceRef &record : devices.OpenList()) {
        order += record->serialText;
    }
    EXPECT_EQ(order, (QStringList{"A00002", "A00009", "B00001"}));
    EXPECT_EQ(devices.GetNbUniverses(), 6);

    devices.AssignUniverses(4);
    QVector<int> universes;
    for (const DeviceRef &record : devices.OpenList()) {
        universes << record->ports[0].universe << record->ports[1].universe;
    }
    // Three interfaces with two ports need six universes. With four, the third interface starts
    // again at 0 and 1.
    EXPECT_EQ(universes, (QVector<int>{0, 1, 2, 3, 0, 1}));
}

/// They are listed by their serial numbers.
TEST_F(DeviceManager, ANewInterfaceTakesThePlaceOfAMissingOne) {
    // The states differ in what the manager can know: whether an interface is open, has gone
    // silent, was taken by another program, or hasn't even told its serial.
    enum State { Plays, Fails, FailsOnNetwork, PlaysForOthers, FailsAfterOthers, Silent };
    using Ports = std::vector<int>;
    // A universe of -1 means that the port has none yet.
    const Ports anew = {-1, -1};
    struct Interface {
        State state;
        Ports before, after;
    };
    // A new interface takes over the universes of a failed one, and ports left over get free ones.
    // In "by a greater one", universe 4 is taken over, 0 and 1 are played, so the second port gets
    // 2. In "others play the same", 1 is still played by another, so the new one gets 0 and then
    // 3. With eight universes, 8 no longer exists and 0 comes instead. When others play all but 7,
    // the new one gets 7 and then 1, as 0 is already played twice.
    const struct {
        const char *what;
        std::vector<Interface> interfaces;
    } cases[] = {
        {"one is replaced", {{Fails, {0, 1}, {0, 1}}, {Plays, {2, 3}, {2, 3}}, {Plays, anew, {0, 1}}}},
        {"on the network", {{FailsOnNetwork, {0, 1}, {0, 1}}, {Plays, anew, {0, 1}}}},
        {"by one that is listed first", {{Plays, anew, {0, 1}}, {Fails, {0, 1}, {0, 1}}}},
        {"two at once",
         {{Fails, {2, 3}, {2, 3}}, {Fails, {0, 1}, {0, 1}}, {Plays, anew, {2, 3}}, {Plays, anew, {0, 1}}}},
        {"on other universes", {{Fails, {4, 5}, {4, 5}}, {Plays, anew, {4, 5}}}},
        {"crossed", {{Fails, {5, 4}, {5, 4}}, {Plays, anew, {5, 4}}}},
        {"by a greater one", {{Fails, {4}, {4}}, {Plays, {0, 1}, {0, 1}}, {Plays, anew, {4, 2}}}},
        {"others play the same", {{Fails, {0, 1}, {0, 1}}, {Plays, {1, 2}, {1, 2}}, {Plays, anew, {0, 3}}}},
        {"the program has fewer universes now", {{Fails, {7, 8}, {7, 8}}, {Plays, anew, {7, 0}}}},
        {"silent at the start", {{Silent, {-1}, {4}}, {Plays, anew, {0, 1}}, {Plays, anew, {2, 3}}}},
        {"it answers", {{Silent, {4}, {4}}, {Plays, {0, 1}, {0, 1}}, {Plays, anew, {4, 2}}}},
        {"another program plays one", {{PlaysForOthers, {0, 1}, {0, 1}}, {Plays, anew, {2, 3}}}},
        {"it is new here, too", {{Silent, {-1}, {4}}, {PlaysForOthers, anew, {2, 3}}, {Plays, anew, {0, 1}}}},
        {"it was ours since, and fails", {{FailsAfterOthers, {0, 1}, {0, 1}}, {Plays, anew, {0, 1}}}},
        {"all are in use",
         {{Plays, {0, 1}, {0, 1}},
          {Plays, {2, 3}, {2, 3}},
          {Plays, {4, 5}, {4, 5}},
          {Plays, {6, 0}, {6, 0}},
          {Plays, anew, {7, 1}}}},
    };
    for (const auto &test : cases) {
        // A manager for each row, so that no interface of an earlier row holds a universe.
        CDeviceManager manager(QuickOptions(), TestDeviceKeys(), bus, nullptr);
        QList<DeviceRef> records;
        for (const Interface &interface : test.interfaces) {
            const State state = interface.state;
            // Fails is a USB device with a negative state. Over the network an interface that
            // fails keeps state 0 and is marked silent instead, so both ways of failing are
            // covered.
            const auto record = std::make_shared<CDeviceRecord>(state == Fails ? kUsbDevice : kWiredDevice);
            record->state = state == Plays || state == FailsOnNetwork || state == FailsAfterOthers ? 0 : -1;
            record->silent = state == FailsOnNetwork || state == FailsAfterOthers;
            record->wasTaken = state == PlaysForOthers || state == FailsAfterOthers;
            // An interface that hasn't answered since the start has no serial, which tells it from
            // one that was known and failed.
            record->fullSerial = state == Silent ? QString() : QStringLiteral("X16A01B00001");
            // The manager lists by serial number, so the position in the row becomes the place in
            // the list, and a row can put the new interface first.
            record->serialNumber = records.size();
            record->portCount = int(interface.before.size());
            for (size_t i = 0; i < interface.before.size(); ++i) {
                record->ports[i].universe = interface.before[i];
            }
            manager.InsertOpenDevice(record);
            records += record;
        }
        manager.AssignUniverses(8);
        for (int i = 0; i < records.size(); ++i) {
            const Ports &expected = test.interfaces[size_t(i)].after;
            for (size_t port = 0; port < expected.size(); ++port) {
                EXPECT_EQ(records[i]->ports[port].universe, expected[port])
                    << test.what << ": interface " << i << ", port " << port;
            }
        }
    }
}

TEST_F(DeviceManager, ASecondSearchLeavesOpenInterfacesAlone) {
    Plug("X16A01B00001");
    ASSERT_TRUE(Search());
    Plug("X16A01B00002");
    ASSERT_TRUE(Search());
    EXPECT_EQ(devices.OpenList().size(), 2);
    // Both interfaces are open already, so a third search finds nothing new and says so.
    EXPECT_FALSE(Search());
}

TEST_F(DeviceManager, LevelsArriveAsTheInterfaceTakesThem) {
    const auto device = Plug("X16A01B00001");
    device->portConfig = QByteArray("\x21\x7F\x03", 3);
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    Write(record, 1, 9);
    // Port 1 takes 256 levels with this configuration, so the 512 that were written arrive cut.
    EXPECT_TRUE(QTest::qWaitFor([&] { return device->LastLevels(1) == QByteArray(256, 9); }));
    record->channelCount = 100;
    Write(record, 0, 7);
    // The frame keeps its length of 256: 100 levels are sent and the other 156 are zero, so no old
    // level stays on the channels behind the count.
    EXPECT_TRUE(QTest::qWaitFor([&] { return device->LastLevels(0) == QByteArray(100, 7) + QByteArray(156, 0); }));
}

TEST_F(DeviceManager, ASlowOrDeadInterfaceDelaysNoOther) {
    Plug("X16A01B00001");
    Plug("X16A01B00002");
    const auto good = Plug("X16A01B00003");
    ASSERT_TRUE(Search());
    const QList<DeviceRef> records = devices.OpenList();
    // The first interface needs 300 ms for a write and the second is gone; the third must not
    // notice either.
    sockets[0]->writeDelayMs = 300;
    sockets[1]->plugged = false;

    for (int level = 1; level <= 40; ++level) {
        QElapsedTimer clock;
        clock.start();
        for (const DeviceRef &record : records) {
            Write(record, 0, quint8(level));
        }
        // Writing to all three must return at once, far sooner than the 300 ms of the slow one.
        EXPECT_LT(clock.elapsed(), 20);
        while (good->FrameCount() < level && clock.elapsed() < 100) {
            // Sleeps without running the event loop, so the frames must go out without any help
            // from this thread.
            QThread::usleep(200);
        }
        ASSERT_EQ(good->LastLevels(0), QByteArray(512, char(level))) << "after " << clock.elapsed() << " ms";
    }
}

TEST_F(DeviceManager, AnUnpluggedInterfaceComesBackByItself) {
    Plug("X16A01B00001");
    const auto device = Plug("X16A01B00002");
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[1];
    record->ports[1].mode = kPortInput;
    devices.SetInputStream(record, true);
    QSignalSpy errors(&devices, &CDeviceManager::error);

    sockets[1]->plugged = false;
    // The loss shows when writes fail, so each turn writes again until the manager gives the
    // interface up.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        Write(record, 0, 1);
        return !record->IsOpen();
    }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return errors.count() == 1; }));
    // The flag is true when an interface is lost and false when it is back, as the second error
    // below shows.
    EXPECT_EQ(errors.value(0), (QVariantList{QVariant::fromValue(Connection::Usb), true}));

    // Another interface is free too, and comes first on the bus.
    const int streams = device->Requests(0x60).size();
    Plug("X16A01B00077");
    // The place on the bus is no longer the one from before, so the manager has to recognise its
    // interface by the serial.
    bus.Swap(0, 2);
    sockets[1]->plugged = true;
    EXPECT_TRUE(QTest::qWaitFor([&] { return record->IsOpen() && errors.count() == 2; }));
    EXPECT_EQ(errors.value(1), (QVariantList{QVariant::fromValue(Connection::Usb), false}));
    EXPECT_TRUE(QTest::qWaitFor([&] {
        Write(record, 0, 55);
        return device->LastLevels(0) == QByteArray(512, 55);
    }));
    EXPECT_EQ(record->ports[1].mode, kPortInput);
    EXPECT_EQ(device->Requests(0x30, 0x60).last().header.at(16), 0x41);
    // Exactly one more request than before the return: the input stream was started again without
    // another call of SetInputStream.
    EXPECT_EQ(device->Requests(0x60).size(), streams + 1);
    // The stranger was free and came first, but without a search it must stay closed.
    EXPECT_FALSE(sockets[2]->open);
}

TEST_F(DeviceManager, OnlyTenFailedWritesInARowCloseAnInterface) {
    const auto device = Plug("X16A01B00001");
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    for (int round = 0; round < 2; ++round) {
        // Nine failures, then a success, and all that twice. If the success didn't reset the
        // count, the second round would reach ten and close the interface.
        sockets[0]->writeFailures = 9;
        const int frames = device->FrameCount();
        EXPECT_TRUE(QTest::qWaitFor([&] {
            Write(record, 0, 1);
            return device->FrameCount() > frames;
        }));
        EXPECT_TRUE(record->IsOpen());
    }
}

TEST_F(DeviceManager, HandsResultsToThoseWhoStillWait) {
    const auto device = Plug("X16A01B00001");
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    std::optional<QString> name;
    bool toGone = false;
    {
        // The window is gone at the end of this block, before the event loop can hand over the
        // answer. The handler must then not run, as it could use what died with the window.
        QObject window;
        devices.Ask(
            record, [](CDeviceLink &link) { return ReadDeviceName(link); }, &window,
            [&](const auto &) { toGone = true; });
    }
    devices.Ask(
        record, [](CDeviceLink &link) { return ReadDeviceName(link); }, &devices,
        [&](const auto &answer) { name = answer; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return name.has_value(); }));
    EXPECT_EQ(*name, QStringLiteral("Stage"));
    EXPECT_FALSE(toGone);

    // A question to a closed interface still gets its answer, a plain false, but through the event
    // loop: callers may rely on the handler not running inside Ask.
    devices.CloseDevice(record);
    bool told = false;
    devices.Ask(
        record, [](CDeviceLink &) { return true; }, &devices, [&](bool done) { told = !done; });
    EXPECT_FALSE(told) << "never before the call returns";
    EXPECT_TRUE(QTest::qWaitFor([&] { return told; }));
    // Closing goes on after CloseDevice has returned: the interface still gets a last request
    // before its socket closes.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !device->Requests(0x30, 0x82).isEmpty() && !sockets[0]->open; }));
}

TEST_F(DeviceManager, TakesWhatInterfacesSendByThemselves) {
    const auto device = Plug("X16A01B00001");
    ASSERT_TRUE(Search());
    CDeviceMailbox &mailbox = devices.OpenList()[0]->mailbox;
    // Everything is pushed at once. The last two messages are bad, one for port 200 and one with a
    // single byte for three buttons, and must be dropped without spoiling the others.
    sockets[0]->Push(device->Push(0x11, QByteArray(20, 5), 2) + device->Push(0x13, "\x04\x05\x06") +
                     device->Push(0x14, QByteArray("Hello\0xx", 8)) + device->Push(0x14, "123456789012") +
                     device->Push(0x11, QByteArray(20, 5), 200) + device->Push(0x13, "x"));
    mailbox.PollMessages();
    quint8 levels[512] = {};
    int length = 0;
    // Port 2 in the message is port 1 here, as ports count from 1 on the wire and from 0 in the
    // program. A length of 0 means that nothing has arrived yet.
    EXPECT_TRUE(QTest::qWaitFor([&] { return (length = mailbox.ReadDmxInput(1, levels)) > 0; }));
    EXPECT_EQ(length, 20);
    EXPECT_EQ(levels[19], 5);
    quint8 buttons[3] = {};
    EXPECT_TRUE(QTest::qWaitFor([&] { return mailbox.ReadButtons(buttons); }));
    EXPECT_EQ(buttons[2], 6);
    QString text;
    EXPECT_TRUE(QTest::qWaitFor([&] { return mailbox.ReadText(text); }));
    // The text ends at its zero byte, so the "xx" behind it is dropped.
    EXPECT_EQ(text, QStringLiteral("Hello"));
    // The two texts wait in a queue and are read in turn; the second is cut from twelve characters
    // to ten.
    EXPECT_TRUE(QTest::qWaitFor([&] { return mailbox.ReadText(text); }));
    EXPECT_EQ(text, QStringLiteral("1234567890"));
    // Reading took the three buttons away, and the short message must not have brought new ones.
    EXPECT_FALSE(mailbox.ReadButtons(buttons));
}

TEST_F(DeviceManager, AsksOlderInterfacesForTheirInput) {
    const auto device = Plug("X16A01B00001");
    // With this version the record gets separatePorts, and input comes when it is asked for.
    device->version = QByteArray("\x03\x00\x00\x02", 4);
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    ASSERT_TRUE(record->separatePorts);
    record->mailbox.RequestDmxInput(1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !device->Requests(0x10).isEmpty(); }));
    EXPECT_EQ(device->Requests(0x10)[0].port, 2);

    const std::vector<quint8> levels(512);
    // The true at the end is what brings the buttons: nothing else in this test asks for them.
    record->mailbox.WriteDmxUniverse(0, levels.data(), true);
    quint8 buttons[3] = {};
    EXPECT_TRUE(QTest::qWaitFor([&] { return record->mailbox.ReadButtons(buttons); }));
    EXPECT_EQ(buttons[0], 1);
}

TEST_F(DeviceManager, ServesInterfacesOnTheNetwork) {
    CFakeUdpInterface interface("X16A01B00001", "127.0.0.1");
    const DeviceRef record = Find(interface);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->typeCode, 15);
    Write(record, 0, 77);
    EXPECT_TRUE(QTest::qWaitFor([&] { return interface.device.LastLevels(0) == QByteArray(512, 77); }));

    // The interface tells that it restarts. The manager must send the word back and have the
    // interface open afterwards.
    interface.Send("RESET");
    EXPECT_TRUE(QTest::qWaitFor([&] { return interface.isResetEchoed; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return record->IsOpen(); }));
}

TEST_F(DeviceManager, FindsInterfacesThatAnswerTheCall) {
    // Loopback has no broadcast: the call comes to the desk's own address, and the answers from others.
    QUdpSocket ear;
    ASSERT_TRUE(ear.bind(QHostAddress(QStringLiteral("127.0.0.1")), 0));
    QUdpSocket good, booting;
    // All three sockets share one port and differ in address, because the manager tells interfaces
    // apart by the sender of their answers.
    ASSERT_TRUE(good.bind(QHostAddress(QStringLiteral("127.0.0.2")), ear.localPort()));
    ASSERT_TRUE(booting.bind(QHostAddress(QStringLiteral("127.0.0.3")), ear.localPort()));
    CFakeInterface device("X16A01B00001", 1);
    QByteArray call;
    const auto serve = [&](QUdpSocket &from, QUdpSocket &to) {
        while (from.hasPendingDatagrams()) {
            QByteArray datagram(int(from.pendingDatagramSize()), '\0');
            QHostAddress peer;
            quint16 port = 0;
            from.readDatagram(datagram.data(), datagram.size(), &peer, &port);
            for (const QByteArray &answer : device.Take(datagram)) {
                to.writeDatagram(answer, peer, port);
            }
            // True for the call alone, not for what is sent to the interface directly, so the
            // extra datagrams follow only a call.
            if (&from != &to) {
                booting.writeDatagram("BOOTLOADER", peer, port);
                // This comes from the desk's own address, like the echo of a broadcast, and must
                // not count as an interface: two are found, not three.
                ear.writeDatagram(device.Push(0x31, {}), peer, port);
                booting.writeDatagram("something else", peer, port);
            }
        }
    };
    QObject::connect(&ear, &QUdpSocket::readyRead, &ear, [&] { serve(ear, good); });
    QObject::connect(&good, &QUdpSocket::readyRead, &good, [&] { serve(good, good); });

    ASSERT_TRUE(devices.OpenNetworkSocket(QStringLiteral("127.0.0.1"), 0, ear.localPort()));
    ASSERT_TRUE(Search());
    const QList<DeviceRef> found = devices.OpenList();
    ASSERT_EQ(found.size(), 2);
    EXPECT_EQ(found[0]->address, QHostAddress(QStringLiteral("127.0.0.3")));
    // An interface in its boot code is listed but marked as lost, as it can't be used now.
    EXPECT_TRUE(found[0]->lost);
    EXPECT_EQ(found[1]->address, QHostAddress(QStringLiteral("127.0.0.2")));
    EXPECT_TRUE(found[1]->IsOpen());
    // The interface is told the address of the desk that uses it.
    EXPECT_EQ(device.Requests(0x30, 0x91)[0].payload, "127.0.0.1");
    QTest::qWait(200);
    EXPECT_FALSE(booting.hasPendingDatagrams()) << "boot code is left alone";
}

TEST_F(DeviceManager, ASilentInterfaceComesBackByItself) {
    const auto device = Plug("X16A01B00001");
    device->version = QByteArray("\x03\x00\x00\x02", 4);
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    device->silent = true;
    EXPECT_TRUE(QTest::qWaitFor(
        [&] {
            // The silence is noticed because requests stay without an answer, so each turn asks
            // again. That can take longer than the usual five seconds.
            record->mailbox.RequestDmxInput(0);
            return !record->IsOpen();
        },
        7000));
    EXPECT_TRUE(record->lost);
    device->silent = false;
    // No new search is needed: the manager keeps trying and opens the same record again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return record->IsOpen(); }));
    EXPECT_FALSE(record->lost);
}

TEST_F(DeviceManager, NoDatagramConfusesIt) {
    CFakeUdpInterface interface("X16A01B00001", "127.0.0.1");
    const DeviceRef record = Find(interface);
    ASSERT_TRUE(record);
    const QByteArray good = interface.device.Push(0x11, QByteArray(512, 3), 1);
    // A fixed seed gives the same datagrams on each run, so a failure can be repeated.
    srand(1);
    for (int i = 0; i < 2000; ++i) {
        // Cuts a good message to a random length, from nothing to the whole, and then changes up
        // to three of its bytes.
        QByteArray bad = good.left(rand() % (good.size() + 1));
        for (int flips = rand() % 4; flips > 0 && !bad.isEmpty(); flips--) {
            bad[rand() % bad.size()] = char(rand());
        }
        interface.Send(bad);
        if (i % 50 == 0) {
            // Lets the manager read now and then, or the socket's buffer could overflow and drop
            // most of the datagrams unseen.
            QTest::qWait(1);
        }
    }
    interface.Send(QByteArray(5000, 'U'));
    std::optional<QString> name;
    // The connection must still work in both directions: a question gets its answer here, and new
    // levels arrive below.
    devices.Ask(
        record, [](CDeviceLink &link) { return ReadDeviceName(link); }, &devices,
        [&](const auto &answer) { name = answer; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return name.has_value(); }));
    Write(record, 0, 78);
    EXPECT_TRUE(QTest::qWaitFor([&] { return interface.device.LastLevels(0) == QByteArray(512, 78); }));
}

TEST_F(DeviceManager, RefusesAddressesThatAreNone) {
    const auto device = Plug("X16A01B00001");
    ASSERT_TRUE(Search());
    const DeviceNetworkConfig good = {false, "10.0.0.255", "255.255.255.0", "10.0.0.1"};
    const struct {
        DeviceNetworkConfig config;
        bool sent;
    } cases[] = {
        {{false, "10.0.0.299", good.mask, good.gateway}, false},
        {{false, good.ip, "255.255.255", good.gateway}, false},
        {{false, good.ip, good.mask, ""}, false},
        {{true, "", "", ""}, true},
        {good, true},
    };
    for (const auto &test : cases) {
        const int before = device->Requests(0x30, 0xA0).size();
        std::optional<bool> result;
        devices.Ask(
            devices.OpenList()[0],
            [config = test.config](CDeviceLink &link) { return WriteNetworkConfig(link, config); }, &devices,
            [&](bool done) { result = done; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return result.has_value(); }));
        EXPECT_EQ(*result, test.sent);
        // Counts the requests at the interface too: a refused configuration must not be sent at
        // all, not just be reported as failed.
        EXPECT_EQ(device->Requests(0x30, 0xA0).size() - before, int(test.sent));
    }
    EXPECT_EQ(device->Requests(0x30, 0xA0).last().payload.toHex(), "000a0000ffffffff000a000001");
}

TEST_F(DeviceManager, AFirmwareUpdateTellsItsProgressAndEndsWithTheProgram) {
    Plug("X16A01B00001");
    const auto other = Plug("X16A01B00002");
    sockets[0]->variantAnswer = 584;  // these wait less
    ASSERT_TRUE(Search());
    const DeviceRef record = devices.OpenList()[0];
    QStringList texts, errors;
    const auto progress = [&](const FirmwareProgress &told) { texts += told.text; };
    // Adds an entry even when the error is empty, so the size of errors counts the updates that
    // have ended.
    const auto done = [&](const FirmwareResult &result) { errors += result.error; };
    QTemporaryDir folder;
    FirmwareOptions options;
    options.folder = folder.path();
    StartFirmwareUpdate(devices, record, options, &devices, progress, done);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !errors.isEmpty(); }));
    EXPECT_EQ(errors, QStringList("Failed to open binary file"));
    // Without a firmware file the update ends before it touches the interface, which stays in use.
    EXPECT_TRUE(record->IsOpen());

    QFile file(folder.filePath("OL03A103VE.aeb"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("firmware") == 8);
    file.close();
    StartFirmwareUpdate(devices, record, options, &devices, progress, done);
    // Compares the whole list, so the update that failed before must not have told any progress.
    EXPECT_TRUE(QTest::qWaitFor([&] { return texts == QStringList("Initializing Interface"); }));
    // While one interface is updated, the others go on playing.
    Write(devices.OpenList()[1], 0, 5);
    EXPECT_TRUE(QTest::qWaitFor([&] { return other->LastLevels(0) == QByteArray(512, 5); }));

    // The update waits for minutes until somebody moves the cable, but not when the program ends.
    EXPECT_TRUE(QTest::qWaitFor([&] { return texts.value(1).startsWith("Unplug"); }, 20000));
    QElapsedTimer clock;
    clock.start();
    // Closing the record stands for the end of the program: the waiting update has to notice it
    // and end within 1.5 seconds.
    devices.CloseDevice(record);
    EXPECT_TRUE(QTest::qWaitFor([&] { return errors.size() == 2; }));
    EXPECT_LT(clock.elapsed(), 1500);
}

TEST_F(DeviceManager, PreparesTheMemoryOfAnInterfaceThatIsntHere) {
    const DeviceRef record = devices.AddVirtualDevice(10, 12, QStringLiteral("KELDA-E 2048"));
    ASSERT_TRUE(record);
    EXPECT_TRUE(CDeviceManager::IsStandAloneDevice(record));
    EXPECT_FALSE(record->IsOpen());
    // The first universe lies portCount below 12, so that the ports fit: two ports would start at
    // 10, four at 8.
    EXPECT_EQ(record->ports[0].saUniverse, 12 - record->portCount);
    EXPECT_FALSE(devices.AddVirtualDevice(0, 4, QStringLiteral("OLSA 512")));
}
