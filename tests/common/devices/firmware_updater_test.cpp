#include "common/devices/firmware/firmware_updater.h"

#include <gtest/gtest.h>
#include <QFile>
#include <QTemporaryDir>
#include <QThread>
#include <future>

namespace {

/// An interface and the cable it hangs on. It knows the packet that opens its boot code, and the frames of that.
struct BootDevice {
    int kind = kUsbDevice;
    bool shortFrames = false;
    bool asksForPower = true;  ///< unplugged when it was closed, plugged again a moment later
    int typeAnswer = -1;       ///< doesn't know the question
    int ignoredFrames = 0;     ///< as if they were lost
    int chunksUntilSilent = INT_MAX;
    std::atomic<bool> isTaken = false;  ///< by somebody else

    bool inBootCode = false;
    QVector<QByteArray> frames;  ///< their data
    QByteArray answers;
    quint8 ack = 0;
    int countCalls = 0;
    bool wasClosed = false;

    QByteArray Stored() const {
        QByteArray stored;
        for (const QByteArray &frame : frames) {
            if (frame[0] == '$') {
                stored += frame.mid(kind == kWirelessDevice ? 2 : 1);
            }
        }
        return stored;
    }

    void Take(const QByteArray &bytes) {
        if (bytes.startsWith(QByteArray::fromHex("55aa5511"))) {
            inBootCode = inBootCode || bytes.size() == 45;
            if (kind == kWirelessDevice) {
                answers += '\x40';
            }
            return;
        }
        if (bytes == "\xCC") {  // for a status reply
            return;
        }
        if (bytes == "\x33") {
            answers += QByteArray::fromHex("04414001");
            return;
        }
        ASSERT_TRUE(inBootCode);
        const int head = shortFrames ? 2 : 4;
        const QByteArray data = bytes.mid(head);
        int sum = 0;
        for (const char byte : data) {
            sum += quint8(byte);
        }
        if (shortFrames) {
            ASSERT_EQ(quint8(bytes[0]), bytes.size());
            ASSERT_EQ(quint8(bytes[1]), quint8(sum));
        } else {
            ASSERT_EQ(quint8(bytes[0]) << 8 | quint8(bytes[1]), bytes.size());
            ASSERT_EQ(quint8(bytes[2]) << 8 | quint8(bytes[3]), sum & 0xFFFF);
        }
        if (ignoredFrames > 0 && ignoredFrames--) {
            return;
        }
        if (data[0] == '$' && chunksUntilSilent-- <= 0) {
            return;
        }
        frames += data;
        if (data[0] == '&' && typeAnswer < 0) {
            return;
        }
        Answer(0xCC);
        if (data[0] == '&') {
            answers += char(typeAnswer);
        }
        if (data[0] == '#') {
            answers += QByteArray::fromHex("0004994001");  // damaged
        }
    }

    void Answer(int byte) {
        ack = quint8(byte);
        if (kind == kFtdiDevice && shortFrames) {
            answers += '\0';
        }
        if (kind != kUsbDevice) {
            answers += char(byte);
        }
    }
};

class CBootTransport : public InterfaceTransport {
public:
    explicit CBootTransport(BootDevice &device) : device(device) {}

    int Count() override {
        if (!device.wasClosed || !device.asksForPower) {
            return 3;
        }
        return ++device.countCalls == 1 ? 2 : 3;
    }
    bool Open(int nth) override { return isOpen = !device.isTaken && (nth == 1 || device.kind != kUsbDevice); }
    void Close() override {
        isOpen = false;
        device.wasClosed = true;
    }
    bool IsOpen() const override { return isOpen; }
    bool Write(const QByteArray &packet, bool) override {
        device.Take(packet);
        return true;
    }
    int Read(char *to, int room) override {
        const int length = qMin(CDeviceRecord::IsNetworkKind(device.kind) ? 1 : room, device.answers.size());
        std::copy_n(device.answers.constData(), length, to);
        device.answers.remove(0, length);
        return length;
    }
    bool Flush() override { return true; }
    Rules GetRules() const override {
        Rules rules;
        rules.datagrams = CDeviceRecord::IsNetworkKind(device.kind);
        rules.pollMs = 1;
        return rules;
    }
    int UsbVariant() const override { return 1; }
    int ControlByte(int request) override { return request == 0x86 ? std::exchange(device.ack, 0) : 0; }

private:
    BootDevice &device;
    bool isOpen = true;
};

class FirmwareUpdater : public testing::Test {
protected:
    FirmwareUpdater() {
        for (int i = 0; i < 2500; ++i) {
            firmware += char(i % 253);
        }
        options.folder = folder.path();
        options.sleep = [this](int ms) {
            sleptMs += ms;
            return true;
        };
    }

    void Prepare(int kind, int typeCode, const char *fileName) {
        device.kind = kind;
        device.shortFrames = kind == kWirelessDevice || (kind == kFtdiDevice && typeCode != 4);
        record = std::make_shared<CDeviceRecord>(DeviceKind(kind));
        record->typeCode = typeCode;
        record->version = {2, 5, 3, 0};
        record->fullSerial = QStringLiteral("X16A01B00001");
        link = std::make_unique<CDeviceLink>(record, std::make_unique<CBootTransport>(device), TestDeviceKeys());
        Store(fileName, firmware);
    }

    void Store(const char *fileName, const QByteArray &content) {
        QFile file(folder.filePath(QLatin1String(fileName)));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
    }

    FirmwareResult Update() {
        const auto progress = [this](const FirmwareProgress &told) { texts += told.text; };
        return CFirmwareUpdater(*link, FirmwareTarget(*record), options, progress, lock).Run();
    }

    QByteArray Commands() const {
        QByteArray commands;
        for (const QByteArray &frame : device.frames) {
            commands += frame[0];
        }
        return commands;
    }

    QTemporaryDir folder;
    QByteArray firmware;
    FirmwareOptions options;
    std::mutex lock;
    BootDevice device;
    DeviceRef record;
    std::unique_ptr<CDeviceLink> link;
    QStringList texts;
    int sleptMs = 0;
};

}  // namespace

TEST_F(FirmwareUpdater, AUsbInterfaceGetsItsFirmwareAfterItWasReplugged) {
    Prepare(kUsbDevice, 13, "OL03A103VE.aeb");
    device.typeAnswer = 1;
    const FirmwareResult result = Update();
    EXPECT_TRUE(result.isDone) << qPrintable(result.error);
    ASSERT_EQ(Commands(), "&!$$$%");
    EXPECT_EQ(device.frames[1].toHex(), "2108006c00000009c4");
    EXPECT_EQ(device.frames[4].size(), 453);
    EXPECT_EQ(device.Stored(), firmware);
    EXPECT_EQ(texts, (QStringList{"Initializing Interface", "Unplug USB cable ( 60 s )", "Replug USB cable ( 60 s )",
                                  "Initializing Interface", "Erasing Flash...", "Uploading... (Remaining Bytes: 2500)",
                                  "Uploading... (Remaining Bytes: 1476)", "Uploading... (Remaining Bytes: 452)",
                                  "Uploading... (Remaining Bytes: 0)", "Successfully downloaded to device"}));
    EXPECT_FALSE(record->lost);
    EXPECT_FALSE(record->IsOpen());
}

TEST_F(FirmwareUpdater, AnUpdateThatBreaksOffCanBeRepeated) {
    Prepare(kUsbDevice, 13, "OL03A103VE.aeb");
    device.typeAnswer = 1;
    device.chunksUntilSilent = 1;
    const FirmwareResult broken = Update();
    EXPECT_FALSE(broken.isDone);
    EXPECT_EQ(broken.error, "Failed to download device");
    EXPECT_TRUE(broken.canRepeat);
    EXPECT_TRUE(record->lost);
    EXPECT_FALSE(record->IsOpen());

    device.frames.clear();
    device.chunksUntilSilent = INT_MAX;
    EXPECT_TRUE(Update().isDone);
    EXPECT_EQ(device.Stored(), firmware);
}

TEST_F(FirmwareUpdater, AnInterfaceOfAnotherTypeIsNotErased) {
    Prepare(kUsbDevice, 13, "OL03A103VE.aeb");
    device.typeAnswer = 2;
    EXPECT_FALSE(Update().isDone);
    EXPECT_EQ(Commands(), "&");
}

TEST_F(FirmwareUpdater, WithoutReplugItTimesOut) {
    Prepare(kUsbDevice, 13, "OL03A103VE.aeb");
    device.asksForPower = false;
    const FirmwareResult result = Update();
    EXPECT_EQ(result.error, "Time out...");
    EXPECT_TRUE(result.canRepeat);
    EXPECT_EQ(texts.last(), "Unplug USB cable ( 1 s )");
    EXPECT_TRUE(device.frames.isEmpty());
}

TEST_F(FirmwareUpdater, FtdiInterfacesAreAskedAfterEveryChunk) {
    firmware.truncate(32);
    Prepare(kFtdiDevice, 3, "OL01-SA-2014.aeb");
    EXPECT_TRUE(Update().isDone);
    ASSERT_EQ(Commands(), "!#$#$#%");
    EXPECT_EQ(device.frames[2].size(), 17);
    EXPECT_EQ(device.Stored(), firmware);
}

/// Silent interfaces are tried again and again, as they may answer by now.
TEST_F(FirmwareUpdater, AnFtdiInterfaceThatASearchIsJustTryingGetsItsFirmwareAfterIt) {
    Prepare(kFtdiDevice, 3, "OL01-SA-2014.aeb");
    link->Close();
    record->lost = device.inBootCode = device.isTaken = true;
    std::promise<void> hasBegun;
    std::thread search([&] {
        const std::lock_guard<std::mutex> guard(lock);
        hasBegun.set_value();
        QThread::msleep(200);
        device.isTaken = false;
    });
    hasBegun.get_future().wait();
    EXPECT_TRUE(Update().isDone);
    search.join();
    EXPECT_EQ(device.Stored(), firmware);
}

TEST_F(FirmwareUpdater, WirelessInterfacesGetATogglingByte) {
    firmware.truncate(40);
    Prepare(kWirelessDevice, 11, "OL02-W.aeb");
    EXPECT_TRUE(Update().isDone);
    ASSERT_EQ(Commands(), "!$$$%");
    EXPECT_EQ(QByteArray() + device.frames[1][1] + device.frames[2][1] + device.frames[3][1], QByteArray("\1\0\1", 3));
    EXPECT_EQ(device.Stored(), firmware);
}

TEST_F(FirmwareUpdater, LostFramesAreRepeated) {
    Prepare(kWiredDevice, 15, "OL03C407VG2.aeb");
    device.ignoredFrames = 2;
    EXPECT_TRUE(Update().isDone);
    EXPECT_EQ(device.Stored(), firmware);
    EXPECT_EQ(texts.count("TimeOut Error - Retrying"), 2);

    device.ignoredFrames = 4;
    EXPECT_FALSE(Update().isDone);
}

TEST_F(FirmwareUpdater, NothingIsErasedForABadFile) {
    Prepare(kUsbDevice, 13, "OL03A103VE.aeb");
    const struct {
        QByteArray content;
        QString chosen;
        const char *error;
    } cases[] = {
        {"", "", "The firmware file is damaged."},
        {QByteArray(5000, '\0'), "", "The firmware file is damaged."},
        {firmware, folder.filePath("ol03a103ve.aeb"), "Invalid file name."},
        {firmware, "/nowhere/OL03A103VE.aeb", "Failed to open binary file"},
    };
    for (const auto &test : cases) {
        Store("OL03A103VE.aeb", test.content);
        options.file = test.chosen;
        const FirmwareResult result = Update();
        EXPECT_EQ(result.error, test.error);
        EXPECT_FALSE(result.canRepeat);
        EXPECT_FALSE(device.inBootCode);
    }
}

TEST(FirmwareImage, EachInterfaceGetsItsOwn) {
    const struct {
        int kind, typeCode;
        std::array<quint8, 4> version;
        bool inBootCode, overInternet;
        const char *found;
    } cases[] = {
        {kUsbDevice, 5, {4, 2, 1, 9}, false, false, "OL01C103RB.aeb"},
        {kUsbDevice, 5, {4, 2, 2, 0}, false, false, "OL01C103RC.aeb"},
        {kUsbDevice, 15, {2, 5, 2, 9}, false, false, "OL03C407VG.aeb"},
        {kUsbDevice, 19, {14, 0, 0, 0}, false, false, "OL03E407VG.aeb"},
        {kUsbDevice, 10, {1, 1, 0, 0}, false, false, "Unknown type of device"},
        {kFtdiDevice, 10, {1, 1, 0, 0}, false, false, "OL02.aeb"},
        {kWiredDevice, 13, {2, 4, 0, 0}, false, false, "Unknown type of device"},
        {kWiredDevice, 15, {2, 5, 1, 0}, false, false, "OL03C407VG.aeb"},
        {kWiredDevice, 15, {2, 4, 9, 9}, true, false, "OL03C407VG.aeb"},
        {kWiredDevice,
         15,
         {2, 4, 9, 9},
         false,
         false,
         "Cannot update firmware via Ethernet (TCP/IP), you must use a USB port for update."},
        {kWiredDevice, 15, {2, 5, 3, 0}, false, true, "Cannot update firmware via Internet on this interface."},
        {kWiredDevice, 15, {2, 5, 3, 0}, true, true, "OL03C407VG2.aeb"},
    };
    for (const auto &test : cases) {
        CDeviceRecord record{DeviceKind(test.kind)};
        record.typeCode = test.typeCode;
        record.version = test.version;
        record.lost = test.inBootCode;
        record.serialNumber = 466;
        QString text;
        if (const FirmwareImage *image = FindFirmwareImage(FirmwareTarget(record), test.overInternet, text)) {
            text = QLatin1String(image->fileName);
        }
        EXPECT_EQ(text, test.found) << test.typeCode;
    }
}

TEST(BootType, IsKnownToTheProgramsThatHaveIt) {
    const struct {
        quint8 answer;
        int desk, mapper;
    } cases[] = {{1, 13, 13}, {8, 0, 0}, {10, 15, 15}, {14, 0, 19}, {15, 9, 9}, {16, 0, 0}};
    for (const auto &test : cases) {
        const BootType *desk = FindBootType(test.answer, kDeskDevices);
        const BootType *mapper = FindBootType(test.answer, kMapperDevices);
        EXPECT_EQ(desk ? desk->typeCode : 0, test.desk) << int(test.answer);
        EXPECT_EQ(mapper ? mapper->typeCode : 0, test.mapper) << int(test.answer);
    }
}
