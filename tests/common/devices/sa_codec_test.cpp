#include "common/devices/standalone/sa_codec.h"

#include <gtest/gtest.h>

namespace {

SaModel MakeModel(int featureLevel, int typeCode = 13, int channelStepRow = 2) {
    CDeviceRecord record(kUsbDevice);
    record.featureLevel = featureLevel;
    record.typeCode = typeCode;
    record.saConfig.memoryModel = channelStepRow;
    record.standAlone = true;
    return SaModel(record);
}

QByteArray Hex(const char *text) {
    return QByteArray::fromHex(text);
}

}  // namespace

TEST(SaCodec, PacksDates) {
    const struct {
        QDate date;
        int baseYear;
        quint16 packed;
    } cases[] = {
        {{2025, 3, 30}, 2010, 0xF21D},  {{2025, 12, 31}, 2010, 0xFB1E}, {{2026, 1, 1}, 2010, 0xFFFF},
        {{2009, 12, 31}, 2010, 0xFFFF}, {{2026, 1, 1}, 2020, 0x6000},   {{}, 2010, 0xFFFF},
    };
    for (const auto &test : cases) {
        EXPECT_EQ(PackDate(test.date, test.baseYear), test.packed);
        QDate date;
        EXPECT_EQ(UnpackDate(test.packed, test.baseYear, date), test.packed != 0xFFFF);
        EXPECT_EQ(date, test.packed == 0xFFFF ? QDate() : test.date);
    }
    QDate date(2000, 1, 1);
    for (const quint16 invalid : {0x0000, 0x1C00, 0x111E}) {  // no year, month 13, 31 February
        EXPECT_FALSE(UnpackDate(invalid, 2010, date));
    }
    EXPECT_EQ(date, QDate(2000, 1, 1));
}

TEST(SaCodec, EncodesAndDecodesOptions) {
    SaOptions options;
    options.channels = {20, 100};
    options.sceneCount = 0x123;
    options.startScenes = {0x0A01, 0x0B02, 0x0C03, 4, 5};
    options.portConfig = 2;
    options.merge = options.ltp = true;
    options.slaveNumber = 0x55;
    options.displayOff = 0x62;
    options.option41 = 0x63;
    options.deviceIndex = 1;
    options.deviceCount = 2;
    options.msActive = 1;
    const struct {
        int featureLevel;
        bool slave;
        const char *block;
    } cases[] = {
        {1, false, "392301 8A55"},
        {2, true, "392300 9A5562"},
        {2, false, "392301 8A5562"},
        {5, true, "3923 9255 010203"},
        {7, false, "0014 0064 0123 8A 55 62 0A01"},
        {8, true, "0014 0064 0123 9A 55 62 0000 0000 0000 0000 0000"},
        {13, false, "0014 0064 0123 8A 55 62 0A01 0B02 0C03 0004 0005 63 01 02 00 01"},
        {15, false, "0014 0064 23 01 8A 55"},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.featureLevel);
        const SaModel model = MakeModel(test.featureLevel);
        SaOptions sent = options;
        sent.slave = test.slave;
        const QByteArray block = EncodeSaOptions(model, sent);
        EXPECT_EQ(block, Hex(test.block));
        const bool hasCodes = test.featureLevel < 7;
        EXPECT_EQ(sent.channels, hasCodes ? (std::array<int, 2>{24, 112}) : options.channels);

        SaOptions read;
        ASSERT_TRUE(DecodeSaOptions(model, block + "more", read));
        EXPECT_EQ(EncodeSaOptions(model, read), block);
        EXPECT_EQ(read.channels, sent.channels);
        EXPECT_FALSE(DecodeSaOptions(model, block.left(block.size() - 1), read));
    }

    SaOptions large;
    large.channels = {512, 0};
    EXPECT_EQ(EncodeSaOptions(MakeModel(2), large).left(1), Hex("F0"));
    EXPECT_EQ(large.channels[0], 256);
}

TEST(SaCodec, EncodesSceneHeaders) {
    SaScene scene;
    scene.number = 0x102;
    scene.fadeIn = 0x304;
    scene.loops = 0x506;
    scene.nextScene = 0x708;
    scene.endMode = 2;
    scene.stepCount = 0x90A;
    scene.repeats = scene.months[0] = scene.weekdays[0] = scene.weekdays[6] = true;
    scene.area = 4;
    scene.trigger.contactType = 3;
    scene.trigger.restart = scene.trigger.noRelease = true;
    scene.name = QString(40, QLatin1Char('x'));
    const QByteArray name = QByteArray(31, 'x') + '\0';
    const QByteArray shortForm = Hex("02 0304 06 08 02 090A 8001 41");
    const QByteArray longForm = Hex("0102 0304 0506 0708 02 090A 8001 41 03 01 04 01");
    const QByteArray expected[] = {
        shortForm,
        shortForm,
        shortForm,
        shortForm,
        shortForm + Hex("04") + name,
        shortForm + Hex("0301"),
        shortForm + Hex("03010401"),
        shortForm + Hex("03010401"),
        longForm,
        longForm,
        shortForm + Hex("03010401") + name,
        longForm + name,
        longForm + name,
        shortForm + Hex("0301"),
        shortForm + Hex("030101"),
    };
    for (int level = 1; level <= 15; ++level) {
        EXPECT_EQ(EncodeSaSceneHeader(level, scene), expected[level - 1]) << level;
    }
    EXPECT_EQ(SaSceneName(QString(30, QLatin1Char('x')) + QStringLiteral("\u00DCber")),
              QByteArray(30, 'x') + Hex("0000"))
        << "no half letters";
}

TEST(SaCodec, EncodesTriggers) {
    SaTrigger trigger;
    trigger.button = 2;
    trigger.contact = 18;
    trigger.dmxInput = 0x0A64;
    trigger.remote = 7;
    trigger.startDate = QDate(2024, 3, 5);
    trigger.startTime = QTime(14, 30);
    trigger.dayStart = 0;
    trigger.dayStop = 4;
    trigger.startLight = 0x123;
    trigger.startSensitivity = 5;
    trigger.stopLight = 0x456;
    trigger.stopSensitivity = 7;
    const struct {
        int featureLevel;
        bool hasLightSensor;
        const char *block;
    } cases[] = {
        {1, true, "22 0A64 07 E204 0E1E 0000 00FF"},
        {2, false, "22 0A64 07 E204 0E1E 0000 00FF 00 04"},
        {15, true, "22 0A64 07 E204 0E1E 0000 00FF 00 04 0123 05 0456 07"},
        {9, false, "12 02 0A64 07 E204 0E1E 0000 00FF 00 04"},
        {12, false, "12 02 0A64 07 4204 0E1E 0000 00FF 00 04"},
        {13, true, "12 02 0A64 07 180305 0E1E 000000 00FF 01 05 0123 05 0456 07"},
    };
    for (const auto &test : cases) {
        SaModel model = MakeModel(test.featureLevel);
        model.hasLightSensor = test.hasLightSensor;
        EXPECT_EQ(EncodeSaTrigger(model, trigger).toHex(), Hex(test.block).toHex()) << test.featureLevel;
    }
    EXPECT_EQ(EncodeSaTrigger(MakeModel(13), {}).toHex(), Hex("00 00 0000 00 000000 00FF 000000 00FF 00 00").toHex());
    SaModel onlyContacts = MakeModel(2);
    onlyContacts.onlyContacts = true;
    EXPECT_EQ(EncodeSaTrigger(onlyContacts, trigger).left(1), Hex("12"));
}

TEST(SaCodec, LeavesOutWhatAnInterfaceCantDo) {
    SaTrigger trigger;
    trigger.button = 11;
    trigger.contact = 16;
    trigger.contactType = 2;
    trigger.remote = 3;
    trigger.startLight = 4;
    const struct {
        int typeCode;
        bool hasAll;
        int button, contact, contactType, remote, startLight;
    } cases[] = {{13, true, 11, 16, 2, 3, 4}, {10, true, 0, 0, 0, 3, 4}, {13, false, 11, 0, 0, 0, 0}};
    for (const auto &test : cases) {
        CDeviceRecord record(kUsbDevice);
        record.typeCode = test.typeCode;
        record.hasContacts = record.hasContactTypes = record.hasRemote = record.hasLightSensor = test.hasAll;
        SaTrigger limited = trigger;
        LimitSaTrigger(record, limited);
        EXPECT_EQ(limited.button, test.button);
        EXPECT_EQ(limited.contact, test.contact);
        EXPECT_EQ(limited.contactType, test.contactType);
        EXPECT_EQ(limited.remote, test.remote);
        EXPECT_EQ(limited.startLight, test.startLight);
    }
}

TEST(SaCodec, EncodesClocks) {
    const SaClock clock = {QDate(2024, 3, 5), QTime(14, 30, 5)};
    const struct {
        int featureLevel;
        const char *block;
    } cases[] = {{4, "E204 02 0E 1E"}, {10, "18 03 05 0E 1E 05"}, {11, "04 03 05 0E 1E 05"}};
    for (const auto &test : cases) {
        const QByteArray block = EncodeSaClock(test.featureLevel, clock);
        EXPECT_EQ(block, Hex(test.block)) << test.featureLevel;
        const SaClock read = DecodeSaClock(test.featureLevel, block);
        EXPECT_EQ(read.date, clock.date);
        EXPECT_EQ(read.time, test.featureLevel == 4 ? QTime(14, 30) : clock.time);
    }
    // The old interfaces know 16 years. Their clock must not be set to nonsense.
    EXPECT_TRUE(EncodeSaClock(4, {QDate(2026, 1, 1), QTime(0, 0)}).isEmpty());
    EXPECT_TRUE(EncodeSaClock(13, {QDate(), QTime(0, 0)}).isEmpty());
    EXPECT_FALSE(DecodeSaClock(4, Hex("0000 02 0E 1E")).date.isValid());
}

TEST(SaCodec, EncodesSummerDates) {
    const CSummerDates dates;
    const struct {
        int featureLevel, currentYear;
        const char *start, *end;
    } cases[] = {
        {4, 2030, "021B 091E", "F21D F919"},           // 28 March and 31 October 2010, 30 March and 26 October 2025
        {11, 2030, "021C 0918", "F218 F91B"},          // from 2020 on
        {13, 2050, "2C031B 2C0A1E", "3B031E 3B0A1A"},  // the last 16 years that are known
        {10, 2020, "14031D 14 0A19", "23 0319 23 0A1C"},
    };
    for (const auto &test : cases) {
        const QByteArray block = EncodeSummerDates(test.featureLevel, dates, test.currentYear);
        const int length = test.featureLevel == 10 || test.featureLevel == 13 ? 6 : 4;
        EXPECT_EQ(block.size(), 16 * length);
        EXPECT_EQ(block.left(length).toHex(), Hex(test.start).toHex()) << test.featureLevel;
        EXPECT_EQ(block.right(length).toHex(), Hex(test.end).toHex()) << test.featureLevel;
    }
}

TEST(SaCodec, TellsTheMemoryThatAShowTakes) {
    const struct {
        int typeCode, featureLevel, channels1, channels2;
        std::vector<int> steps;
        qint64 size;
    } cases[] = {
        {5, 2, 100, 0, {2, 1}, 120 + (208 + 16) + (104 + 16)},
        {5, 2, 100, 50, {2}, 174 + (316 + 16)},
        {9, 13, 512, 512, {3}, 3 * 1028 + 64},
        {15, 11, 512, 0, {3}, 10752 + 3 * 516 + 16},
        {16, 15, 512, 0, {}, 8704},
        {17, 15, 493, 0, {1, 2}, 8704 + 512 + 1024 + 0},
        {13, 10, 476, 0, {1, 2}, 512 + 1024},
        {14, 8, 100, 0, {1}, 10752 + 512},
        {18, 13, 100, 0, {5000}, 4096 * 104 + 64},
        {0, 0, 100, 0, {1}, 10752},
    };
    for (const auto &test : cases) {
        const SaModel model = MakeModel(test.featureLevel, test.typeCode);
        EXPECT_EQ(GetSaMemorySize(model, test.channels1, test.channels2, test.steps), test.size) << test.typeCode;
    }
}
