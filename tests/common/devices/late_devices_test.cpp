#include "common/devices/late_devices.h"

#include <gtest/gtest.h>
#include <QSignalSpy>
#include <QTest>

#include "common/devices/firmware/firmware_updater.h"
#include "tests/common/devices/fake_usb_bus.h"

namespace {

constexpr int kLookMs = 200;

/// One of several on a computer, with the interfaces that its user has chosen.
struct Program {
    explicit Program(CFakeUsbBus &bus, int reopenMs = 50)
        : devices(Options(reopenMs), TestDeviceKeys(), bus, nullptr),
          late(devices, {address, card, chosen, configs, inUse}) {
        late.lookMs = kLookMs;
    }

    /// As its wizard does.
    void Start() {
        DeviceSearchPlan plan;
        plan.network = false;
        plan.isWanted = [this](const QString &serial) { return serial != switchedOff; };
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        EXPECT_TRUE(finished.wait(20000));
        devices.AssignUniverses(8);
        late.Start(8, {true, false});
    }

    void Write(int row, quint8 level) const {
        const std::vector<quint8> levels(512, level);
        devices.OpenList()[row]->mailbox.WriteDmxUniverse(0, levels.data());
    }

    /// The serial numbers of its rows, as far as they play.
    QStringList Playing() const {
        QStringList serials;
        for (const DeviceRef &record : devices.OpenList()) {
            serials += record->IsOpen() ? record->serialText : "-";
        }
        return serials;
    }

    static DeviceManagerOptions Options(int reopenMs) {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = reopenMs;
        return options;
    }

    QString address;
    LinkCard card;
    QString switchedOff;
    std::vector<NamedSwitch> chosen, inUse;
    std::vector<DeviceConfig> configs;
    CDeviceManager devices;
    CLateDevices late;
};

struct LateDevices : testing::Test {
    CFakeUsbBus::Socket &Plug(const char *serial) { return bus.Plug(std::make_shared<CFakeInterface>(serial)); }

    CFakeUsbBus bus;
};

void WaitForLooks() {
    QTest::qWait(8 * kLookMs);
}

}  // namespace

TEST_F(LateDevices, ALooseCableLeavesOneRowWithItsUniverses) {
    Plug("X16A01B00001");
    CFakeUsbBus::Socket &loose = Plug("X16A01B00002");
    Program desk(bus, 2000);  // the looks come first
    desk.Start();
    const QList<DeviceRef> rows = desk.devices.OpenList();
    ASSERT_EQ(rows.size(), 2);
    rows[1]->ports[0].universe = 5;

    loose.plugged = false;
    EXPECT_TRUE(QTest::qWaitFor([&] {
        desk.Write(1, 7);
        return !rows[1]->IsOpen();
    }));
    bus.Swap(0, 1);  // another socket of the computer
    loose.plugged = true;
    WaitForLooks();
    EXPECT_EQ(desk.devices.OpenList(), rows);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        desk.Write(1, 7);
        return loose.device->LastLevels(0) == QByteArray(512, 7);
    }));
    EXPECT_EQ(rows[1]->ports[0].universe, 5);

    // It comes first in the list, and is shown as it plays.
    QList<int> shown;
    QObject::connect(&desk.devices, &CDeviceManager::listChanged, [&] {
        const auto &ports = desk.devices.OpenList()[0]->ports;
        shown = {ports[0].universe, ports[1].universe};
    });
    Plug("X16A01A00003");
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing() == QStringList({"A00003", "B00001", "B00002"}); }));
    EXPECT_EQ(shown, (QList<int>{2, 4})) << "those that nobody plays";
}

TEST_F(LateDevices, WhatWasThereIsLeftToWhoHadIt) {
    CFakeUsbBus::Socket &own = Plug("X16A01B00001"), &off = Plug("X16A01B00002"), &unknown = Plug("too short");
    Plug("X16A01B00003");  // the desk's as well, and the mapper has never had it
    auto desk = std::make_unique<Program>(bus);
    desk->switchedOff = "B00002";
    desk->chosen = {{"B00002", false}};
    desk->Start();
    const QStringList both{"B00001", "B00003"};
    EXPECT_EQ(desk->Playing(), both);

    Program mapper(bus);
    mapper.switchedOff = "B00002";
    mapper.inUse = {{"B00001", false}};  // it had it once
    mapper.late.lookMs = 1000;           // longer than the desk needs to find its own
    mapper.Start();
    QTest::qWait(2500);
    const int openings = off.openings + unknown.openings;

    // A loose cable at the desk's interface, and a desk that is started again.
    own.plugged = false;
    EXPECT_TRUE(QTest::qWaitFor([&] {
        desk->Write(0, 7);
        return desk->Playing() == QStringList({"-", "B00003"});
    }));
    own.plugged = true;
    QTest::qWait(3000);
    EXPECT_EQ(desk->Playing(), both);
    EXPECT_EQ(mapper.Playing(), QStringList());
    desk.reset();
    EXPECT_TRUE(QTest::qWaitFor([&] { return mapper.Playing() == QStringList("B00001"); })) << "it misses that";
    QTest::qWait(3000);
    EXPECT_EQ(mapper.Playing(), QStringList("B00001"));
    EXPECT_LE(off.openings + unknown.openings, openings + 2) << "once each, while the desk missed its own";
}

/// The user goes on in the wizard at that moment.
TEST_F(LateDevices, OneThatIsFoundAsTheSearchIsCancelledPlays) {
    const CFakeUsbBus::Socket &own = Plug("X16A01B00001");
    Program desk(bus);
    DeviceSearchPlan plan;
    plan.network = false;
    desk.devices.StartSearch(plan);
    QTest::qSleep(2000);  // busy, while the search ends
    ASSERT_TRUE(own.open);
    desk.devices.CancelSearch();
    desk.late.Start(8, {true, false});
    WaitForLooks();
    EXPECT_EQ(desk.Playing(), QStringList("B00001"));
}

/// Both programs start with the computer, and each looks into the other's interfaces for a moment.
TEST_F(LateDevices, OneThatAnotherProgramOnlyLookedIntoIsFoundAllTheSame) {
    CFakeUsbBus::Socket &own = Plug("X16A01B00001"), &other = Plug("X16A01B00002");
    own.open = other.open = true;
    Program desk(bus);
    desk.inUse = {{"B00001", false}};
    desk.Start();
    own.open = other.open = false;
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing() == QStringList("B00001"); }));
    WaitForLooks();
    EXPECT_EQ(desk.Playing(), QStringList("B00001"));
}

/// As after a firmware update that was broken off.
TEST_F(LateDevices, ThoseThatWereSilentAtTheStartPlayAsSoonAsTheyAnswer) {
    CFakeUsbBus::Socket &own = Plug("X16A01B00001"), &other = Plug("X16A01B00002");
    own.device->silent = other.device->silent = true;
    Program desk(bus);
    desk.inUse = {{"B00001", false}, {"B00002", false}};
    desk.Start();
    EXPECT_EQ(desk.Playing(), QStringList({"-", "-"}));
    own.device->silent = false;
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing() == QStringList({"-", "B00001"}); }, 20000));
    WaitForLooks();
    EXPECT_EQ(desk.Playing(), QStringList({"-", "B00001"})) << "one row each";

    other.plugged = false;
    WaitForLooks();
    other.device->silent = false;
    other.plugged = true;
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing() == QStringList({"B00001", "B00002"}); }, 20000));
}

/// Nothing is stored for it, so its row is all that knows its universes.
TEST_F(LateDevices, OneWithoutANumberKeepsItsRowWhileItsCableIsOut) {
    CFakeUsbBus::Socket &loose = Plug("X16A01B00000");
    Program desk(bus);
    desk.Start();
    const DeviceRef row = desk.devices.OpenList().value(0);
    ASSERT_TRUE(row);
    row->ports[0].universe = 5;
    loose.plugged = false;
    EXPECT_TRUE(QTest::qWaitFor([&] {
        desk.Write(0, 7);
        return !row->IsOpen();
    }));
    Plug("X16A01B00002");
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing().contains("B00002"); }));
    WaitForLooks();
    loose.plugged = true;
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Playing() == QStringList({"B00000", "B00002"}); }));
    EXPECT_EQ(desk.devices.OpenList()[0], row);
    EXPECT_EQ(row->ports[0].universe, 5);
}

TEST_F(LateDevices, ASilentOneIsAskedForItsTypeAlsoWhenAnotherProgramJustLooksAtIt) {
    CFakeUsbBus::Socket &own = Plug("X16A01B00001");
    own.device->silent = true;
    Program mapper(bus);
    mapper.Start();
    mapper.late.Stop();
    own.open = true;
    const int openings = own.openings;
    StartTypeQuery(mapper.devices, mapper.devices.OpenList().value(0), &mapper.devices, [](bool) {});
    QTest::qWait(500);
    own.open = false;
    EXPECT_TRUE(QTest::qWaitFor([&] { return own.openings > openings; }));
}
