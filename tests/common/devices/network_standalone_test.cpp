#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>

#include "common/devices/firmware/firmware_updater.h"
#include "common/devices/standalone/sa_transfer.h"
#include "tests/common/devices/network_interfaces.h"

namespace {

using NetworkStandAlone = NetworkInterfaces;

SaMemoryJob MakeJob() {
    SaMemoryJob job;
    job.show.options.channels = {512, 24};
    job.show.options.summerTime = true;
    job.show.contactFunctions = {1, 2, 3};
    for (int number = 1; number <= 2; ++number) {
        SaScene scene;
        scene.number = number;
        job.show.scenes.push_back(scene);
        job.steps.push_back({{1, 2, {QByteArray(512, char(number)), QByteArray(24, 9)}}});
    }
    return job;
}

}  // namespace

TEST_F(NetworkStandAlone, ShowsArriveOverBadCables) {
    CableFaults good, deaf, dumb, doubled;
    deaf.loseRequests = 1;
    dumb.times = 1;
    dumb.copies = 0;
    doubled.copies = 2;
    const CableFaults troubles[] = {good, deaf, dumb, doubled};
    Add(4);
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 4);
    const QByteArray image = QByteArray(512, 'a') + QByteArray(512, 'b') + "end";
    int finished = 0;
    for (int i = 0; i < 4; ++i) {
        rack.With(i, [](CWiredInterface &interface) { interface.eraseMs = 2500; });  // longer than others may take
        const auto disturb = [this, i, &troubles] { rack.SetFaults(i, troubles[i]); };
        const auto talk = [=, model = SaModel(*found[i])](CDeviceLink &link) {
            QStringList wrong;
            if (WriteSaMemory(link, model, MakeJob(), [&](int, int) { disturb(); }) != SaResult::Done) {
                wrong += "memory";
            }
            const std::optional<SaOptions> options = ReadSaOptions(link, model, {});
            if (!options || options->channels != std::array<int, 2>{512, 24} || !options->summerTime) {
                wrong += "options";
            }
            if (!WriteSaDateTime(link, model, {QDate(2031, 12, 31), QTime(23, 59, 50)}) ||
                ReadSaDateTime(link, model)->date.year() < 2031) {
                wrong += "clock";
            }
            if (!WriteSaSummerDates(link, model, true, {}) || ReadSaInfo(link) != 0x00200000u) {
                wrong += "dates or size";
            }
            QBuffer file;
            file.setData(image);
            file.open(QIODevice::ReadOnly);
            disturb();
            if (WriteSdShow(link, model, file, [&](int) { disturb(); }) != SaResult::Done) {
                wrong += "card";
            }
            return wrong;
        };
        devices.Ask(found[i], talk, &devices, [&, i](const QStringList &wrong) {
            EXPECT_TRUE(wrong.isEmpty()) << "cable " << i << ": " << wrong.join(", ").toStdString();
            finished++;
        });
    }
    ASSERT_TRUE(QTest::qWaitFor([&] { return finished == 4; }, 60000));
    for (int i = 0; i < 4; ++i) {
        rack.With(i, [&](CWiredInterface &interface) {
            const CShowMemory &memory = interface.memory;
            EXPECT_EQ(memory.Block(0x70, 1, 2), QByteArray::fromHex("00010002") + QByteArray(512, 2));
            EXPECT_EQ(memory.Block(0x70, 2, 1), QByteArray::fromHex("00010002") + QByteArray(24, 9));
            EXPECT_EQ(memory.Block(0xF0).left(4).toHex(), "01020300");
            EXPECT_EQ(memory.card, image);
            EXPECT_EQ(memory.erasures, 1);
        });
    }
    ExpectNoComplaints();
}

TEST_F(NetworkStandAlone, NewFirmwareArrivesAndCanBeRepeated) {
    Add(1);
    QTemporaryDir folder;
    QByteArray firmware;
    for (int i = 0; i < 2500; ++i) {
        firmware += char(i % 253);
    }
    QFile file(folder.filePath("OL03C407VG2.aeb"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(firmware) == firmware.size() && file.flush());
    FirmwareOptions options;
    options.folder = folder.path();
    options.sleep = [](int) {
        QThread::msleep(100);  // it starts faster than a real one
        return true;
    };
    const auto update = [&](const DeviceRef &record, int dieAt) {
        std::optional<FirmwareResult> result;
        StartFirmwareUpdate(
            devices, record, options, &devices,
            [&](const FirmwareProgress &progress) {
                CableFaults dead;
                dead.isDead = true;
                if (dieAt >= 0 && progress.text.contains(QString::number(dieAt))) {
                    rack.SetFaults(0, dead);
                }
                // Somebody looks for interfaces meanwhile: another program, and this one.
                CInterfaceRack::SendForeign("BOOTLOADER", AddressOf(0), deskAddress);
                devices.StartSearch({});
            },
            [&](const FirmwareResult &told) { result = told; });
        const int calls = rack.With(0, [](CWiredInterface &interface) { return interface.calls; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return result.has_value(); }, 30000));
        EXPECT_LE(rack.With(0, [](CWiredInterface &interface) { return interface.calls; }), calls + 1)
            << "one may have been on its way";
        devices.CancelSearch();
        return result.value_or(FirmwareResult());
    };
    const auto stored = [this] {
        return rack.With(0, [](CWiredInterface &interface) { return interface.Firmware(); });
    };

    const DeviceRef record = Search().value(0);
    ASSERT_TRUE(record);
    const FirmwareResult broken = update(record, 1476);
    EXPECT_FALSE(broken.isDone);
    EXPECT_TRUE(broken.canRepeat);
    EXPECT_EQ(stored(), "");

    CableFaults deaf;
    deaf.loseRequests = 1;
    rack.SetFaults(0, deaf);
    const FirmwareResult repeated = update(record, -1);
    EXPECT_TRUE(repeated.isDone) << repeated.error.toStdString();
    EXPECT_EQ(stored(), firmware);
    EXPECT_TRUE(QTest::qWaitFor([&] { return record->IsOpen(); }, 10000)) << "it comes back by itself";

    // One that was left in its boot code says what it is, and leaves the list when it can be searched again.
    devices.ClearDeviceLists();
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return !rack.With(0, [](CWiredInterface &interface) { return interface.hasDesk; }); }));
    rack.With(0, [](CWiredInterface &interface) { interface.StartBootCode(0); });
    QTest::qWait(1100);  // what it has answered before counts for a second
    const DeviceRef unknown = Search().value(0);
    ASSERT_TRUE(unknown);
    EXPECT_TRUE(unknown->lost);
    std::optional<bool> isKnown;
    StartTypeQuery(devices, unknown, &devices, [&](bool known) { isKnown = known; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return isKnown.has_value(); }));
    EXPECT_EQ(unknown->typeCode, 15);
    EXPECT_TRUE(update(unknown, -1).isDone);
    EXPECT_TRUE(QTest::qWaitFor([&] { return devices.OpenList().isEmpty(); }));
    EXPECT_EQ(Search().size(), 1);
    ExpectNoComplaints();
}
