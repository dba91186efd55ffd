#include "common/devices/firmware/firmware_updater.h"

#include <QtEndian>
#include <algorithm>

#include "common/devices/device_manager.h"

namespace {

constexpr quint8 kEnterBootCode = 0x10;
constexpr int kShortWaitMs = 2000;
constexpr int kRestartMs = 12000;
constexpr int kEraseMs = 5000;
constexpr int kCableSeconds = 60;
constexpr int kCablePollMs = 500;
constexpr int kOpenAttempts = 5;
constexpr int kOpenPauseMs = 1000;

constexpr BootType kBootTypes[] = {
    {1, 13, {}},
    {2, 14, {}},
    {3, 5, {4, 2, 1, 3}},
    {4, 7, {4, 3, 1, 1}},
    {5, 16, {}},
    {6, 8, {}},
    {7, 17, {}},
    {9, 15, {2, 5, 2, 3}},
    {10, 15, {2, 5, 3, 0}},
    {11, 5, {4, 2, 2, 0}},
    {12, 7, {4, 3, 2, 0}},
    {13, 18, {}},
    {14, 19, {}, kMapperDevices},
    {15, 9, {}},
};

}  // namespace

const BootType *FindBootType(quint8 answer, int families) {
    const auto found = std::find_if(std::begin(kBootTypes), std::end(kBootTypes), [&](const BootType &type) {
        return type.answer == answer && (type.families & families);
    });
    return found == std::end(kBootTypes) ? nullptr : found;
}

namespace {

// These start the part of their boot code that takes a firmware on request only.
bool HasTwoStages(int typeCode) {
    return typeCode == 9 || typeCode == 15 || typeCode == 19;
}

}  // namespace

QString FirmwareResult::Message() const {
    if (!canRepeat) {
        return error;
    }
    return error + QStringLiteral("\nThe interface keeps waiting for its firmware: start the update again.");
}

CFirmwareUpdater::CFirmwareUpdater(CDeviceLink &deviceLink, const FirmwareTarget &deviceTarget,
                                   const FirmwareOptions &firmwareOptions,
                                   std::function<void(const FirmwareProgress &)> tellProgress, std::mutex &usbLock)
    : link(deviceLink),
      target(deviceTarget),
      options(firmwareOptions),
      progress(std::move(tellProgress)),
      openLock(usbLock),
      bootCode(link, target, options, [this](const QString &text) { Tell(text); }),
      usbVariant(HasTwoStages(target.typeCode) || target.typeCode == 18 ? 2 : link.Transport().UsbVariant()),
      inBootCode(target.inBootCode) {}

void CFirmwareUpdater::Tell(const QString &text) {
    if (progress) {
        progress({text, picture});
    }
}

bool CFirmwareUpdater::Fail(const QString &reason) {
    if (error.isEmpty()) {
        error = reason;
    }
    return false;
}

FirmwareResult CFirmwareUpdater::Run() {
    FirmwareResult result;
    const FirmwareImage *image = FindFirmwareImage(target, options.overInternet, result.error);
    const std::optional<QByteArray> firmware = image ? LoadFirmware(*image, options, result.error) : std::nullopt;
    if (!firmware) {
        return result;
    }

    Tell(QStringLiteral("Initializing Interface"));
    result.isDone = EnterBootCode() && StartDownload(image->address, firmware->size()) &&
                    Upload(*firmware, image->chunkSize) && Restart();
    if (result.isDone) {
        if (target.isIdentified) {
            link.ExpectRestart();
        } else {
            link.Leave();
        }
        return result;
    }
    Fail(QStringLiteral("Failed to download device"));
    result.error = error;
    result.canRepeat = inBootCode;
    if (inBootCode) {
        link.Close();
        link.Record().lost = true;
    }
    return result;
}

// Into the boot code

bool CFirmwareUpdater::EnterBootCode() {
    if (!target.inBootCode) {
        const auto *unlock = reinterpret_cast<const char *>(link.Keys().bootUnlock);
        if (!link.Send({MakeHead(kWriteRequest, kGroupVersion, kEnterBootCode),
                        QByteArray(unlock, sizeof link.Keys().bootUnlock)})) {
            Tell(QStringLiteral("Failed to Put Interface into Boot Code"));
            return false;
        }
        inBootCode = true;
    }
    if (target.kind == kUsbDevice) {
        return EnterUsbBootCode();
    }
    if (!link.Transport().IsOpen()) {
        const std::lock_guard<std::mutex> guard(openLock);  // a search may just be trying it
        if (!link.Reconnect()) {
            return false;
        }
    }

    switch (target.kind) {
        case kFtdiDevice:
            return bootCode.Sleep(kShortWaitMs) && bootCode.Flush();
        case kWirelessDevice: {
            if (!bootCode.Sleep(kShortWaitMs)) {
                return false;
            }
            if (target.inBootCode) {
                return true;
            }
            const std::optional<QByteArray> status = link.ReadRaw(1, 1000);
            if (status && quint8(status->at(0)) == CBootCode::kReady) {
                return true;
            }
            Tell(status ? QStringLiteral("Bad Open Firmware Status") : QStringLiteral("Failed to Get Packet"));
            return false;
        }
        default:  // what it has said before is no answer to the next frame
            return (target.inBootCode ? StartBootCode() : bootCode.Sleep(kRestartMs)) && bootCode.Flush();
    }
}

bool CFirmwareUpdater::StartBootCode() {
    return bootCode.SendFrame(QByteArray(1, char(CBootCode::kStart)), false, 1) && bootCode.Sleep(kRestartMs);
}

bool CFirmwareUpdater::EnterUsbBootCode() {
    const std::lock_guard<std::mutex> guard(openLock);
    if (!target.inBootCode) {
        return bootCode.Sleep(usbVariant == 2 ? kRestartMs : kShortWaitMs) && Replug();
    }
    if (!OpenUsbBootCode()) {
        return false;
    }
    return !HasTwoStages(target.typeCode) || (StartBootCode() && Replug());
}

// The boot code answers only after the interface was without power.
bool CFirmwareUpdater::Replug() {
    const int count = link.Transport().Count();
    link.Exchange({MakeHead(kWriteRequest, kGroupConfig, kGoodbyeCommand), {}, kGoodbyeTimeoutMs});
    link.Close();
    if (!WaitUsbCount(count - 1, FirmwareProgress::UnplugCable, QStringLiteral("Unplug USB cable")) ||
        !WaitUsbCount(count, FirmwareProgress::PlugCable, QStringLiteral("Replug USB cable"))) {
        return Fail(QStringLiteral("Time out..."));
    }
    picture = FirmwareProgress::NoPicture;
    Tell(QStringLiteral("Initializing Interface"));
    constexpr int kSlowStartMs = 3000;
    return (target.typeCode != 18 || bootCode.Sleep(kSlowStartMs)) && OpenUsbBootCode();
}

bool CFirmwareUpdater::WaitUsbCount(int count, FirmwareProgress::Picture shown, const QString &text) {
    picture = shown;
    for (int ms = 0; ms < kCableSeconds * 1000; ms += kCablePollMs) {
        if (ms % 1000 == 0) {
            Tell(text + QStringLiteral(" ( %1 s )").arg(kCableSeconds - ms / 1000));
        }
        if (!bootCode.Sleep(kCablePollMs)) {
            return false;
        }
        if (link.Transport().Count() == count) {
            return true;
        }
    }
    return false;
}

// Another free interface must not get the firmware: of several, the one that says its type is taken; a single one may
// be silent, as not all boot codes know the question.
bool CFirmwareUpdater::OpenUsbBootCode() {
    for (int attempt = 0; attempt < kOpenAttempts; ++attempt) {
        int freeCount = 0, silent = -1;
        const int count = link.Transport().Count();
        for (int i = 0; i < count; ++i) {
            if (!link.Reconnect(i)) {
                continue;
            }
            freeCount++;
            const std::optional<quint8> answer = bootCode.Flush() ? bootCode.AskType() : std::nullopt;
            const BootType *type = answer ? FindBootType(*answer) : nullptr;
            if (type && type->typeCode == target.typeCode) {
                usbVariant = link.Transport().UsbVariant();
                return true;
            }
            if (!type) {
                silent = i;
            }
            link.Close();
        }
        if (freeCount == 1 && silent >= 0 && link.Reconnect(silent)) {
            usbVariant = link.Transport().UsbVariant();
            return bootCode.Flush();
        }
        if (freeCount > 0 || !bootCode.Sleep(kOpenPauseMs)) {
            break;
        }
    }
    return false;
}

// The firmware

bool CFirmwareUpdater::StartDownload(quint32 address, int size) {
    Tell(QStringLiteral("Erasing Flash..."));
    QByteArray data(9, char(CBootCode::kDownload));
    qToBigEndian(address, data.data() + 1);
    qToBigEndian(quint32(size), data.data() + 5);
    const bool isQuiet = target.kind == kUsbDevice && usbVariant == 2;
    bool isStarted = bootCode.SendFrame(data, !isQuiet);
    if (isStarted && target.kind == kUsbDevice && !isQuiet) {
        isStarted = bootCode.Sleep(target.typeCode == 13 || target.typeCode == 14 ? kRestartMs : kEraseMs);
    }
    if (isStarted && target.kind == kWirelessDevice) {
        isStarted = bootCode.Sleep(kEraseMs);
    }
    if (isStarted && target.kind == kFtdiDevice) {
        const bool isSlow = target.typeCode == 4 || target.typeCode == 6;
        isStarted = bootCode.Sleep(isSlow ? kEraseMs : kShortWaitMs) && bootCode.IsReady();
    }
    if (!isStarted) {
        Tell(QStringLiteral("Failed to Send Download Command"));
    }
    return isStarted;
}

bool CFirmwareUpdater::Upload(const QByteArray &firmware, int chunkSize) {
    const QString text = QStringLiteral("Uploading... (Remaining Bytes: %1)");
    const bool hasPauses = target.kind == kUsbDevice || target.kind == kWiredDevice;
    for (int at = 0; at < firmware.size(); at += chunkSize) {
        if (hasPauses && !bootCode.Sleep(bootCode.FrameDelayMs())) {
            return false;
        }
        Tell(text.arg(firmware.size() - at));
        if (!bootCode.SendChunk(firmware.mid(at, chunkSize))) {
            return false;
        }
        if (target.kind == kFtdiDevice && !bootCode.IsReady()) {
            return false;
        }
    }
    Tell(text.arg(0));
    return bootCode.Sleep(kShortWaitMs);
}

bool CFirmwareUpdater::Restart() {
    if (!bootCode.SendFrame(QByteArray(1, char(CBootCode::kReset)), false)) {
        Tell(QStringLiteral("Failed to send Reset command"));
        return false;
    }
    Tell(QStringLiteral("Successfully downloaded to device"));
    bootCode.Sleep(kShortWaitMs);
    return true;
}

// For windows

void StartFirmwareUpdate(CDeviceManager &devices, const DeviceRef &record, const FirmwareOptions &options,
                         const QObject *context, const std::function<void(const FirmwareProgress &)> &progress,
                         const std::function<void(const FirmwareResult &)> &done) {
    const auto work = [target = FirmwareTarget(*record), options, &lock = devices.OpenLock(),
                       calls = devices.HoldCalls(), tell = devices.Relay<FirmwareProgress>(context, progress)](
                          CDeviceLink &link) { return CFirmwareUpdater(link, target, options, tell, lock).Run(); };
    devices.Ask(record, work, context, [done](FirmwareResult result) {
        if (!result.isDone && result.error.isEmpty()) {
            result.error = QStringLiteral("Failed to download device");
        }
        done(result);
    });
}

void StartTypeQuery(CDeviceManager &devices, const DeviceRef &record, const QObject *context,
                    const std::function<void(bool)> &done) {
    const auto work = [target = FirmwareTarget(*record),
                       &lock = devices.OpenLock()](CDeviceLink &link) -> std::optional<quint8> {
        const std::lock_guard<std::mutex> guard(lock);
        bool isOpen = link.Transport().IsOpen() || link.Reconnect();
        // Another program may just be looking whether it answers.
        for (int left = kOpenAttempts - 1; !isOpen && left > 0 && link.Sleep(kOpenPauseMs); --left) {
            isOpen = link.Reconnect();
        }
        if (!isOpen || !link.Flush()) {
            return std::nullopt;
        }
        const std::optional<quint8> answer = CBootCode(link, target, {}, [](const QString &) {}).AskType();
        link.Close();
        link.Record().lost = true;
        return answer;
    };
    devices.Ask(record, work, context,
                [record, done, family = devices.Options().family](const std::optional<quint8> &answer) {
                    const BootType *type = answer ? FindBootType(*answer, family) : nullptr;
                    if (type) {
                        record->typeCode = type->typeCode;
                        if (type->version[0] != 0) {
                            record->version = type->version;
                        }
                    }
                    done(type != nullptr);
                });
}
