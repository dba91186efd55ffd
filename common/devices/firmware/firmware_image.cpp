#include "common/devices/firmware/firmware_image.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <algorithm>

namespace {

using Version = std::array<quint8, 4>;

constexpr int kAnyType = -1;
constexpr int kWiredSinceType = 15;
constexpr Version kWiredSince = {2, 5, 1, 0};
constexpr int kLastSerialWithoutInternet = 466;
constexpr qint64 kMaxFileSize = 4 << 20;  // more than any interface holds

enum Kinds {
    kFtdi = 1 << kFtdiDevice,
    kUsb = 1 << kUsbDevice,
    kWireless = 1 << kWirelessDevice,
    kWired = 1 << kWiredDevice
};

struct ImageRow {
    int kinds;
    int typeCode;
    Version since;  // the last row that the version has reached holds
    FirmwareImage image;
};

constexpr ImageRow kImages[] = {
    {kFtdi, 1, {}, {"OL01.aeb", 0x2800, 16}},
    {kFtdi, 2, {}, {"OL01-SA.aeb", 0x2800, 16}},
    {kFtdi, 3, {}, {"OL01-SA-2014.aeb", 0x2800, 16}},
    {kFtdi, 4, {}, {"OL01C103VB.aeb", 0x08004000, 1024}},
    {kFtdi, 6, {}, {"OL01D103VB.aeb", 0x08004000, 1024}},
    {kFtdi, 10, {}, {"OL02.aeb", 0x2800, 16}},
    {kWireless, kAnyType, {}, {"OL02-W.aeb", 0x2C00, 16}},
    {kUsb, 5, {}, {"OL01C103RB.aeb", 0x08006C00, 1024}},
    {kUsb, 5, {4, 2, 2, 0}, {"OL01C103RC.aeb", 0x08006C00, 1024}},
    {kUsb, 7, {}, {"OL01D103RB.aeb", 0x08006C00, 1024}},
    {kUsb, 7, {4, 3, 2, 0}, {"OL01D103RC.aeb", 0x08006C00, 1024}},
    {kUsb, 8, {}, {"OL01E103C8.aeb", 0x08005700, 1024}},
    {kUsb | kWired, 9, {}, {"OL01F407VG.aeb", 0x08020000, 512}},
    {kUsb, 12, {}, {"OL03A103VC.aeb", 0x08006C00, 1024}},
    {kUsb, 13, {}, {"OL03A103VE.aeb", 0x08006C00, 1024}},
    {kUsb, 14, {}, {"OL03B103VE.aeb", 0x08006C00, 1024}},
    {kUsb | kWired, 15, {}, {"OL03C407VG.aeb", 0x08020000, 512}},
    {kUsb | kWired, 15, {2, 5, 3, 0}, {"OL03C407VG2.aeb", 0x08020000, 512}},
    {kUsb, 16, {}, {"OL03D103RC.aeb", 0x08006C00, 1024}},
    {kUsb, 17, {}, {"OL03D103RC2.aeb", 0x08006C00, 1024}},
    {kUsb, 18, {}, {"OL04A205RC.aeb", 0x08010000, 512}},
    {kUsb | kWired, 19, {}, {"OL03E407VG.aeb", 0x08020000, 512}},
};

}  // namespace

FirmwareTarget::FirmwareTarget(const CDeviceRecord &record)
    : kind(record.kind),
      typeCode(record.typeCode),
      version(record.version),
      serialNumber(record.serialNumber),
      isIdentified(!record.fullSerial.isEmpty()),
      inBootCode(record.lost) {}

const FirmwareImage *FindFirmwareImage(const FirmwareTarget &target, bool overInternet, QString &error) {
    if (target.kind == kWiredDevice && target.typeCode == kWiredSinceType && !target.inBootCode) {
        if (target.version < kWiredSince) {
            error = QStringLiteral("Cannot update firmware via Ethernet (TCP/IP), you must use a USB port for update.");
            return nullptr;
        }
        if (overInternet && target.serialNumber <= kLastSerialWithoutInternet) {
            error = QStringLiteral("Cannot update firmware via Internet on this interface.");
            return nullptr;
        }
    }
    const FirmwareImage *found = nullptr;
    for (const ImageRow &row : kImages) {
        if ((row.kinds & 1 << target.kind) && (row.typeCode == kAnyType || row.typeCode == target.typeCode) &&
            target.version >= row.since) {
            found = &row.image;
        }
    }
    if (!found) {
        error = QStringLiteral("Unknown type of device");
    }
    return found;
}

std::optional<QByteArray> LoadFirmware(const FirmwareImage &image, const FirmwareOptions &options, QString &error) {
    const QString name = QLatin1String(image.fileName);
    if (!options.file.isEmpty() && !options.file.endsWith(name)) {
        error = QStringLiteral("Invalid file name.");
        return std::nullopt;
    }
    const QString folder = options.folder.isEmpty() ? QCoreApplication::applicationDirPath() : options.folder;
    QFile file(options.file.isEmpty() ? QDir(folder).filePath(name) : options.file);
    if (!file.open(QIODevice::ReadOnly)) {
        error = QStringLiteral("Failed to open binary file");
        return std::nullopt;
    }
    const QByteArray firmware = file.read(kMaxFileSize + 1);
    const bool isBlank = std::all_of(firmware.begin(), firmware.end(), [&](char byte) { return byte == firmware[0]; });
    if (isBlank || firmware.size() != file.size() || firmware.size() > kMaxFileSize) {
        error = QStringLiteral("The firmware file is damaged.");
        return std::nullopt;
    }
    return firmware;
}
