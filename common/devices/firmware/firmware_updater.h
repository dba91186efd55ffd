#pragma once

#include <QMetaType>
#include <functional>
#include <mutex>

#include "common/devices/firmware/boot_code.h"
#include "common/devices/models/device_catalogue.h"

class CDeviceManager;

struct FirmwareProgress {
    enum Picture { NoPicture, UnplugCable, PlugCable };
    QString text;
    Picture picture = NoPicture;  ///< what the user has to do now
};

struct FirmwareResult {
    bool isDone = false;
    QString error;
    bool canRepeat = false;  ///< the interface waits in its boot code, and takes the update when it is started again

    /// The error and what to do about it.
    QString Message() const;
};

/// Puts the firmware that comes with the program into an interface, on the interface's thread. Progress and end are
/// told on the thread of the manager, unless the context is gone by then. The interface sends no DMX meanwhile.
void StartFirmwareUpdate(CDeviceManager &devices, const DeviceRef &record, const FirmwareOptions &options,
                         const QObject *context, const std::function<void(const FirmwareProgress &)> &progress,
                         const std::function<void(const FirmwareResult &)> &done);

/// Asks an interface that runs its boot code what it is, and notes it in the record. Tells whether it knew.
void StartTypeQuery(CDeviceManager &devices, const DeviceRef &record, const QObject *context,
                    const std::function<void(bool)> &done);

/// What an interface may answer when it is asked for its type.
struct BootType {
    quint8 answer;
    int typeCode;
    std::array<quint8, 4> version;  ///< one that has the same firmware file; all 0 for any
    int families = kDeskDevices | kMapperDevices;
};
/// Null for a type that none of the families has.
const BootType *FindBootType(quint8 answer, int families = kDeskDevices | kMapperDevices);

/// The update itself. Everything here waits as long as it takes.
class CFirmwareUpdater {
public:
    /// The lock is held while USB interfaces are closed and opened.
    CFirmwareUpdater(CDeviceLink &link, const FirmwareTarget &target, const FirmwareOptions &options,
                     std::function<void(const FirmwareProgress &)> progress, std::mutex &openLock);

    FirmwareResult Run();

private:
    void Tell(const QString &text);
    bool Fail(const QString &error);
    bool EnterBootCode();
    bool EnterUsbBootCode();
    bool StartBootCode();
    bool Replug();
    bool WaitUsbCount(int count, FirmwareProgress::Picture picture, const QString &text);
    bool OpenUsbBootCode();
    bool StartDownload(quint32 address, int size);
    bool Upload(const QByteArray &firmware, int chunkSize);
    bool Restart();

    CDeviceLink &link;
    const FirmwareTarget target;
    const FirmwareOptions options;
    const std::function<void(const FirmwareProgress &)> progress;
    std::mutex &openLock;
    CBootCode bootCode;

    FirmwareProgress::Picture picture = FirmwareProgress::NoPicture;
    int usbVariant;
    bool inBootCode;
    QString error;
};
