/*
 * Checks how a device's facts become a record: the firmware version, the kind and the program's
 * options choose the type, and model name and port code then give ports and features. Identify
 * bundles the facts for IdentifyModel, which fills the caller's record or refuses it. The tables
 * hold neighbouring versions, so that a shifted limit shows. TypeCodeOf and CompareFirmwareVersion
 * are also tried alone, without a model.
 */
#include <gtest/gtest.h>

#include "common/devices/models/device_identity.h"

namespace {

using Version = std::array<quint8, 4>;

// Gives the caller's own record back, or null when the model is refused. The serial is the same
// for each call, and channel code 255 is used unless a test says otherwise.
CDeviceRecord *Identify(CDeviceRecord &record, const char *model, const Version &version, quint8 portCode,
                        const DeviceManagerOptions &options = DeviceManagerOptions::ForDesk(),
                        quint8 channelCode = 255) {
    DeviceFacts facts;
    facts.modelName = QLatin1String(model);
    facts.version = version;
    facts.portCode = portCode;
    facts.channelCode = channelCode;
    facts.serial = QStringLiteral("X16A01B12345");
    return IdentifyModel(record, facts, options) ? &record : nullptr;
}

}  // namespace

TEST(DeviceCatalogue, TypeFollowsFirmwareLine) {
    // The deciding number differs from line to line: 1.0 and 1.1 part at the second, 2.1.1 and
    // 2.1.2 at the third. The kind counts too, as 1.1 is type 10 over FTDI but 11 without wires.
    // Code 0 means that the program doesn't support the device: version 14 exists for the mapper
    // alone, and the FTDI rows for the desk alone.
    const struct {
        Version version;
        DeviceKind kind;
        int desk, mapper;
    } cases[] = {
        {{1, 0, 0, 6}, kFtdiDevice, 1, 0},   {{1, 1, 0, 0}, kFtdiDevice, 10, 0},
        {{2, 1, 1, 9}, kUsbDevice, 16, 16},  {{2, 1, 2, 0}, kUsbDevice, 17, 17},
        {{2, 4, 0, 0}, kUsbDevice, 13, 13},  {{3, 9, 0, 0}, kFtdiDevice, 3, 0},
        {{4, 2, 1, 3}, kUsbDevice, 5, 5},    {{14, 0, 0, 0}, kUsbDevice, 0, 19},
        {{9, 0, 0, 0}, kUsbDevice, 0, 0},    {{1, 1, 2, 0}, kWirelessDevice, 11, 11},
        {{15, 0, 1, 1}, kWiredDevice, 9, 9}, {{9, 9, 9, 9}, kWiredDevice, 15, 15},
    };
    for (const auto &test : cases) {
        EXPECT_EQ(TypeCodeOf(test.version, test.kind, kDeskDevices), test.desk) << int(test.version[0]);
        EXPECT_EQ(TypeCodeOf(test.version, test.kind, kMapperDevices), test.mapper) << int(test.version[0]);
    }
}

TEST(DeviceCatalogue, ModelAndPortCodeGivePorts) {
    const auto desk = DeviceManagerOptions::ForDesk(), mapper = DeviceManagerOptions::ForMapper();
    // The same model and port code can give different ports: "KELDA-E 2048" with code 33 has one
    // port over FTDI, two over USB for the desk and four for the mapper.
    const struct {
        const char *model;
        DeviceKind kind;
        Version version;
        quint8 portCode;
        const DeviceManagerOptions &options;
        int ports, modeA, modeB;
        bool mergeOnly;
    } cases[] = {
        {"Marvo 512", kFtdiDevice, {3, 0, 0, 0}, 33, desk, 1, kPortOutput, kPortOff, false},
        {"Marvo 512", kUsbDevice, {2, 4, 0, 0}, 33, desk, 2, kPortOutput, kPortOutput, true},
        {"KELDA-E 2048", kFtdiDevice, {4, 0, 0, 0}, 33, desk, 1, kPortOutput, kPortOff, false},
        {"KELDA-E 2048", kUsbDevice, {2, 5, 0, 0}, 33, desk, 2, kPortOutput, kPortOutput, false},
        {"KELDA-E 2048", kUsbDevice, {2, 5, 0, 0}, 33, mapper, 4, kPortOutput, kPortOutput, false},
        {"OLSA 1024", kUsbDevice, {2, 4, 0, 0}, 35, desk, 2, kPortOutput, kPortInput, false},
        {"OLSA 1024", kUsbDevice, {2, 4, 0, 0}, 34, desk, 2, kPortInput, kPortOutput, false},
        {"OLSA 1024", kUsbDevice, {2, 4, 0, 0}, 0, desk, 2, kPortOff, kPortOff, false},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(std::string(test.model) + ", " + std::to_string(test.portCode));
        CDeviceRecord record(test.kind);
        ASSERT_TRUE(Identify(record, test.model, test.version, test.portCode, test.options));
        EXPECT_EQ(record.portCount, test.ports);
        EXPECT_EQ(record.ports[0].mode, test.modeA);
        EXPECT_EQ(record.ports[1].mode, test.modeB);
        EXPECT_EQ(record.mergeOnly, test.mergeOnly);
    }
    // The record is identified twice on purpose: the second port code must switch off ports that
    // the first had made outputs.
    CDeviceRecord large(kWiredDevice);
    ASSERT_TRUE(Identify(large, "KELDA-E 2048", {2, 5, 3, 0}, 34, mapper));
    EXPECT_EQ(large.ports[3].mode, kPortOutput);
    ASSERT_TRUE(Identify(large, "KELDA-E 2048", {2, 5, 3, 0}, 16, mapper));
    EXPECT_EQ(large.ports[0].mode, kPortOutput);
    EXPECT_EQ(large.ports[2].mode, kPortOff);
    EXPECT_EQ(large.ports[3].mode, kPortOff);

    // The options decide which models are known, and names must match in case as well: "marvo 512"
    // isn't "Marvo 512".
    CDeviceRecord stranger(kUsbDevice);
    EXPECT_FALSE(Identify(stranger, "VN 32", {2, 4, 0, 0}, 33, desk));
    EXPECT_TRUE(Identify(stranger, "VN 32", {2, 4, 0, 0}, 33, mapper));
    EXPECT_FALSE(Identify(stranger, "marvo 512", {2, 4, 0, 0}, 33, mapper));
}

TEST(DeviceCatalogue, IdentityComesFromSerialText) {
    CDeviceRecord record(kUsbDevice);
    // From the serial X16A01B12345 come the year 2016, the prefix B and the number 12345. Channel
    // code 127 gives 256 channels, half a universe.
    ASSERT_TRUE(Identify(record, "OLSA 1024", {2, 4, 1, 3}, 33, DeviceManagerOptions::ForDesk(), 127));
    EXPECT_EQ(record.year, 2016);
    EXPECT_EQ(record.serialPrefix, QStringLiteral("B"));
    EXPECT_EQ(record.serialNumber, 12345);
    EXPECT_EQ(record.displayName, QStringLiteral("OLSA 1024 B12345"));
    EXPECT_EQ(record.versionText, QStringLiteral("2.4.1.3"));
    EXPECT_EQ(record.dmxLength, 256);
}

TEST(DeviceCatalogue, FeaturesGrowWithFirmware) {
    const struct {
        Version version;
        DeviceKind kind;
        int level;
        bool readBack, light, contactTypes;
    } cases[] = {
        {{2, 0, 1, 0}, kFtdiDevice, 1, false, false, false}, {{2, 0, 1, 1}, kFtdiDevice, 1, true, false, false},
        {{1, 1, 1, 9}, kFtdiDevice, 3, false, false, false}, {{1, 1, 5, 0}, kFtdiDevice, 4, true, false, false},
        {{2, 4, 0, 0}, kUsbDevice, 7, true, false, true},    {{2, 4, 0, 4}, kUsbDevice, 8, true, true, true},
        {{2, 4, 1, 0}, kUsbDevice, 9, true, true, true},     {{2, 4, 1, 2}, kUsbDevice, 10, true, true, true},
        {{2, 1, 0, 3}, kUsbDevice, 14, true, false, false},  {{2, 1, 0, 6}, kUsbDevice, 15, true, false, true},
        {{2, 5, 3, 0}, kUsbDevice, 12, true, true, true},    {{2, 5, 3, 1}, kUsbDevice, 13, true, true, true},
    };
    for (const auto &test : cases) {
        CDeviceRecord record(test.kind);
        ASSERT_TRUE(Identify(record, "OLSA 1024", test.version, 33));
        SCOPED_TRACE(record.versionText.toStdString());
        EXPECT_EQ(record.featureLevel, test.level);
        EXPECT_EQ(record.readBack, test.readBack);
        EXPECT_EQ(record.hasLightSensor, test.light);
        EXPECT_EQ(record.hasContactTypes, test.contactTypes);
    }
}

TEST(DeviceCatalogue, ComparesFirmwareWithTheProgramsOwn) {
    const struct {
        int typeCode;
        Version version;
        int result;
    } cases[] = {
        {5, {4, 2, 1, 3}, 0},  {5, {4, 2, 2, 0}, 0},  {5, {4, 2, 1, 4}, 2},  {5, {4, 2, 1, 2}, 1},
        {16, {2, 0, 0, 8}, 0}, {16, {2, 0, 0, 9}, 1}, {15, {2, 5, 0, 9}, 0}, {15, {2, 5, 3, 0}, 1},
        {15, {2, 5, 2, 4}, 2}, {15, {2, 6, 0, 0}, 2}, {8, {4, 9, 9, 9}, 1},  {8, {5, 1, 0, 0}, 2},
        {0, {1, 2, 3, 4}, 0},  {20, {1, 2, 3, 4}, 0}, {9, {15, 0, 0, 1}, 1},
    };
    for (const auto &test : cases) {
        CDeviceRecord record(kUsbDevice);
        record.typeCode = test.typeCode;
        record.version = test.version;
        EXPECT_EQ(CompareFirmwareVersion(record), test.result) << test.typeCode << ": " << int(test.version[3]);
    }
}
