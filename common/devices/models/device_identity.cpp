#include "common/devices/models/device_identity.h"

namespace {

constexpr quint8 kReadVersion = 0x41;
constexpr quint8 kReadModelName = 0x71;
constexpr quint8 kReadPortConfig = 0x11;
constexpr quint8 kWritePortConfig = 0x10;
constexpr quint8 kReadDescription = 0x31;
constexpr quint8 kReadDescription2 = 0x21;
constexpr quint8 kReadSerial = 0x41;

constexpr int kNameLength = 16;
constexpr int kDescriptionLength = 256;
constexpr int kSerialLength = 12;

QString CurrentModelName(const QString &name) {
    static constexpr const char *kRenamed[][2] = {{"VN 512 TRIG", "VNSA TRIG"},
                                                  {"VN 512 SA", "VNSA 512"},
                                                  {"VN 1024 SA", "VNSA 1024"},
                                                  {"VNSA-WIFI", "VNSA WIFI"}};
    for (const auto &pair : kRenamed) {
        if (name == QLatin1String(pair[0])) {
            return QLatin1String(pair[1]);
        }
    }
    return name;
}

std::optional<QString> ReadText(CDeviceLink &link, quint8 block, int length, int timeoutMs = kAnswerTimeoutMs) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupConfig, block, length, timeoutMs);
    if (!answer) {
        return std::nullopt;
    }
    return link.Keys().DecodeText(answer->payload.left(length));
}

bool HasFields(CDeviceLink &link, quint8 block, int separators) {
    const std::optional<QString> text = ReadText(link, block, kDescriptionLength);
    return text && text->count(QLatin1Char('-')) >= separators;
}

}  // namespace

std::optional<QString> ReadSerial(CDeviceLink &link, int timeoutMs) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupConfig, kReadSerial, kNameLength, timeoutMs);
    return answer ? SerialIn(*answer, link.Keys()) : std::nullopt;
}

DeviceRequest SerialRequest() {
    return {MakeHead(kReadRequest, kGroupConfig, kReadSerial)};
}

std::optional<QString> SerialIn(const DeviceAnswer &answer, const DeviceKeys &keys) {
    const QString serial = keys.DecodeText(answer.payload.left(kNameLength));
    return serial.size() == kSerialLength ? std::optional(serial) : std::nullopt;
}

std::optional<std::array<quint8, 4>> ReadDeviceInfo(CDeviceLink &link) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupVersion, kReadVersion, 4);
    if (!answer) {
        return std::nullopt;
    }
    const QByteArray &bytes = answer->payload;
    return std::array<quint8, 4>{quint8(bytes[0]), quint8(bytes[1]), quint8(bytes[2]), quint8(bytes[3])};
}

namespace {

bool ReadPortConfig(CDeviceLink &link, const DeviceManagerOptions &options, DeviceFacts &facts) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupConfig, kReadPortConfig);
    if (!answer) {
        return false;
    }
    facts.portCode = answer->head.par[1];
    facts.channelCode = answer->head.par[2];
    facts.optionCode = answer->head.par[3];
    if (facts.portCode != 0 || !options.writeDefaultDmxConfig) {
        return true;
    }

    const DefaultDmxConfig *config = DefaultConfigOf(facts.modelName);
    if (!config) {
        return true;
    }
    PacketHead head = MakeHead(kWriteRequest, kGroupConfig, kWritePortConfig);
    head.par[1] = facts.portCode = config->portCode;
    head.par[2] = facts.channelCode = config->channelCode;
    head.par[3] = facts.optionCode = config->optionCode;
    link.SendCommand(head);
    return true;
}

}  // namespace

QString VersionText(const std::array<quint8, 4> &version) {
    return QStringLiteral("%1.%2.%3.%4").arg(version[0]).arg(version[1]).arg(version[2]).arg(version[3]);
}

std::optional<DeviceFacts> ReadDeviceFacts(CDeviceLink &link, const DeviceManagerOptions &options, int openMode) {
    DeviceFacts facts;
    const std::optional<QString> name = ReadText(link, kReadModelName, kNameLength);
    if (!name) {
        return std::nullopt;
    }
    facts.modelName = options.family == kDeskDevices ? CurrentModelName(*name) : *name;
    if (options.wireless && link.Record().IsNetwork() && facts.modelName == QLatin1String("VNSA WIFI")) {
        link.Record().kind = kWirelessDevice;
    }

    const std::optional<std::array<quint8, 4>> version = ReadDeviceInfo(link);
    if (!version || !ReadPortConfig(link, options, facts)) {
        return std::nullopt;
    }
    facts.version = *version;
    if (options.readDescriptions) {
        if (openMode != kOpenWithoutDescription && !HasFields(link, kReadDescription, 5)) {
            return std::nullopt;
        }
        if (!HasFields(link, kReadDescription2, 3)) {
            return std::nullopt;
        }
    }

    const std::optional<QString> serial = ReadSerial(link);
    if (!serial) {
        return std::nullopt;
    }
    facts.serial = *serial;
    return facts;
}

namespace {

int SerialNumber(QString digits) {
    if (digits[0].isLetter()) {
        digits.remove(0, 1);
    }
    return digits.toInt();  // 0 when it isn't a number
}

}  // namespace

bool IdentifyModel(CDeviceRecord &record, const DeviceFacts &facts, const DeviceManagerOptions &options) {
    if (facts.serial.size() != kSerialLength) {
        return false;
    }
    record.fullSerial = facts.serial;
    record.year = facts.serial.mid(1, 2).toInt() + 2000;
    record.serialPrefix = facts.serial.mid(6, 1);
    record.serialNumber = SerialNumber(facts.serial.mid(7));
    record.serialText = SerialText(facts.serial);
    record.modelName = facts.modelName;
    record.displayName = record.modelName + QLatin1Char(' ') + record.serialText;
    record.version = facts.version;
    record.versionText = VersionText(facts.version);
    record.portCode = facts.portCode;
    record.optionCode = facts.optionCode;
    record.dmxLength = 2 * facts.channelCode + 2;

    record.typeCode = TypeCodeOf(record.version, record.kind, options.family);
    if (record.typeCode == 0 || !SetPortsOfModel(record, options.family, options.maxPorts)) {
        return false;
    }
    ApplyPortConfig(record);
    SetCapabilities(record);
    if (options.family == kMapperDevices && record.portCount > 1 && !record.mergeOnly) {
        record.saConfig.ioMode = 1;
    }
    return true;
}
