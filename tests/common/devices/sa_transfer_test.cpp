#include "common/devices/standalone/sa_transfer.h"

#include <gtest/gtest.h>
#include <QBuffer>

#include "tests/common/devices/fake_transport.h"

namespace {

class SaTransfer : public testing::Test {
protected:
    SaTransfer() {
        record->answersChecked = true;
        record->standAlone = record->hasCard = true;
        SetType(13, 8);
    }

    void SetType(int typeCode, int featureLevel) {
        record->typeCode = typeCode;
        record->featureLevel = featureLevel;
    }

    SaModel Model() const { return SaModel(*record); }

    /// The commands that arrived, with the port byte where there is one: "c020 e010.1"
    QString Commands(quint8 group = 0x50) const {
        QStringList commands;
        for (const CFakeInterface::Request &request : device.Requests(group)) {
            commands += QString::number(request.command, 16);
            if (request.port > 0) {
                commands.last() += QStringLiteral(".%1").arg(request.port);
            }
        }
        return commands.join(QLatin1Char(' '));
    }

    QByteArray Payload(quint8 command) const {
        const auto requests = device.Requests(0x50, command);
        return requests.isEmpty() ? QByteArray("none") : requests.last().payload;
    }

    CFakeInterface device{"X16A01B00001"};
    DeviceRef record = std::make_shared<CDeviceRecord>(kUsbDevice);
    CDeviceLink link{record, std::make_unique<CFakeTransport>(device), TestDeviceKeys()};
};

SaMemoryJob MakeJob() {
    SaMemoryJob job;
    job.show.areas[0] = {0, 1023};
    job.show.outputs[0].kinds[9] = 0x82;
    job.show.outputs[0].coarse[1] = 0x102;
    job.show.outputs[0].fine[1] = 0x103;
    SaScene scene;
    scene.number = 0x102;
    scene.area = 3;
    job.show.scenes = {scene};
    job.steps = {{{1, 2, {QByteArray("abc"), {}}}, {3, 70000, {QByteArray("de"), QByteArray("f")}}}};
    return job;
}

}  // namespace

TEST_F(SaTransfer, EachTypeGetsItsTables) {
    SaMemoryJob config = MakeJob();
    config.steps.clear();
    const struct {
        int typeCode, featureLevel;
        std::array<quint8, 4> version;
        const char *commands;
    } cases[] = {
        {5, 2, {4, 2, 0, 0}, "10 20 30 40.1 80"},
        {11, 5, {1, 1, 3, 0}, "10 20 32.1 40.1 80"},
        {16, 14, {2, 1, 0, 3}, "10 20 32.1 42.1 44.1 80"},
        {17, 15, {2, 1, 2, 0}, "10 20 32.1 42.1 44.1 32.2 42.2 44.2 f0 80"},
        {12, 7, {2, 2, 1, 0}, "10 20 32.1 42.1 44.1 32.2 42.2 44.2 d0 e0 f0 80"},
        {15, 13, {2, 5, 4, 0}, "10 20 22 32.1 42.1 44.1 32.2 42.2 44.2 d0 e0 f0 80"},
    };
    record->portCount = 2;
    QString all;
    for (const auto &test : cases) {
        SetType(test.typeCode, test.featureLevel);
        record->version = test.version;
        EXPECT_EQ(WriteSaMemory(link, Model(), config), SaResult::Done);
        all += (all.isEmpty() ? QString() : QStringLiteral(" ")) + QLatin1String(test.commands);
        ASSERT_EQ(Commands(), all) << test.typeCode;
    }
    EXPECT_EQ(Payload(0x22).toHex(), "000003ff" + QByteArray(32, '0'));
    EXPECT_EQ(Payload(0x30).toHex(), "0002" + QByteArray(124, '0'));
    EXPECT_EQ(Payload(0x40).left(8).toHex(), "0000000001020103");
    EXPECT_EQ(device.Requests(0x50, 0x32)[0].payload.at(9), 2);  // type 11 knows no marks
    EXPECT_EQ(device.Requests(0x50, 0x32).last().payload.size(), 512);
}

TEST_F(SaTransfer, ScenesFollowWithAllTheirSteps) {
    QStringList told;
    const auto progress = [&](int scene, int step) { told += QStringLiteral("%1/%2").arg(scene).arg(step); };
    ASSERT_EQ(WriteSaMemory(link, Model(), MakeJob(), progress), SaResult::Done);
    EXPECT_EQ(told, (QStringList{"0/0", "0/1"}));
    EXPECT_TRUE(Commands().startsWith("10 c0 20 "));
    EXPECT_TRUE(Commands().endsWith("f0 50 60 70.1 70.1 70.2 80"));
    const auto steps = device.Requests(0x50, 0x70);
    EXPECT_EQ(steps[0].payload, QByteArray::fromHex("00010002") + "abc");
    EXPECT_EQ(steps[2].payload, QByteArray::fromHex("0003fbf4") + "f");
    EXPECT_EQ(steps[2].header.mid(15, 11).toHex(), "0001020000700200010300");
    EXPECT_EQ(device.Requests(0x50, 0x50)[0].payload.mid(6, 2).toHex(), "0002");
}

TEST_F(SaTransfer, ARefusedCommandEndsTheWriting) {
    const struct {
        int refused;
        SaResult result;
        const char *lastCommands;
    } cases[] = {
        {0x10, SaResult::NotOpened, "10"}, {0xC0, SaResult::Failed, "c0 80"}, {0x60, SaResult::Failed, "60 80"}};
    for (const auto &test : cases) {
        device.refused = test.refused;
        EXPECT_EQ(WriteSaMemory(link, Model(), MakeJob()), test.result);
        EXPECT_TRUE(Commands().endsWith(test.lastCommands)) << test.refused;
        EXPECT_EQ(ResetSaMemory(link), test.refused == 0x60 ? SaResult::Done : test.result);
    }
}

TEST_F(SaTransfer, OptionsAndClockTravelBothWays) {
    SetType(13, 13);
    SaOptions options;
    options.channels = {512, 24};
    ASSERT_TRUE(WriteSaOptions(link, Model(), options, {}));
    EXPECT_EQ(Payload(0x20).size(), 24 + 96);
    device.answers[{0x50, 0x21}] = Payload(0x20);
    const std::optional<SaOptions> read = ReadSaOptions(link, Model(), {});
    ASSERT_TRUE(read);
    EXPECT_EQ(read->channels, options.channels);
    device.answers[{0x50, 0x21}] = Payload(0x20).left(10);
    EXPECT_FALSE(ReadSaOptions(link, Model(), {}));

    ASSERT_TRUE(WriteSaDateTime(link, Model(), {QDate(2031, 3, 5), QTime(14, 30, 5)}));
    EXPECT_EQ(Payload(0xA0).toHex(), "1f03050e1e05");
    device.answers[{0x50, 0xA1}] = Payload(0xA0);
    EXPECT_EQ(ReadSaDateTime(link, Model())->date, QDate(2031, 3, 5));
    ASSERT_TRUE(WriteSaSummerDates(link, Model(), true, {}));
    EXPECT_EQ(Payload(0xA2).size(), 97);
    EXPECT_EQ(Payload(0xA2).at(0), 1);
    device.answers[{0x50, 0xB0}] = QByteArray::fromHex("00108000");
    EXPECT_EQ(ReadSaInfo(link), 0x108000u);

    // What can't be told isn't sent at all.
    SetType(12, 7);
    const QString before = Commands();
    EXPECT_FALSE(WriteSaDateTime(link, Model(), {QDate(2031, 3, 5), QTime(14, 30)}));
    SetType(17, 14);
    EXPECT_FALSE(WriteSaButtonModes(link, Model(), {}));
    record->standAlone = false;
    EXPECT_FALSE(WriteSaDateTime(link, Model(), {QDate(2024, 3, 5), QTime(14, 30)}));
    EXPECT_FALSE(ReadSaDateTime(link, Model()));
    EXPECT_EQ(Commands(), before);

    // Without a clock the dates are blank.
    SetType(5, 2);
    ASSERT_TRUE(WriteSaOptions(link, Model(), options, {}));
    EXPECT_EQ(Payload(0x20).mid(6), QByteArray(64, '\0'));
}

TEST_F(SaTransfer, TheCardGetsTheWholeImage) {
    QBuffer image;
    image.setData(QByteArray(512, 'a') + QByteArray(512, 'b') + "end");
    image.open(QIODevice::ReadOnly);
    EXPECT_EQ(WriteSdShow(link, Model(), image), SaResult::NotOpened);

    device.answers[{0x70, 0x84}] = QByteArray(1, 1);
    int packets = 0;
    EXPECT_EQ(WriteSdShow(link, Model(), image, [&](int packet) { packets = packet; }), SaResult::Done);
    EXPECT_EQ(packets, 3);
    QByteArray sent;
    for (const CFakeInterface::Request &request : device.Requests(0x70, 0x83)) {
        sent += request.payload;
    }
    EXPECT_EQ(sent, image.data());
    EXPECT_EQ(Commands(0x70), "84 84 81 83 83 83 82");
}
