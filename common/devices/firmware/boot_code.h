#pragma once

#include <functional>

#include "common/devices/firmware/firmware_image.h"
#include "common/devices/link/device_link.h"

/// The conversation with the boot code of an interface, which stores a new firmware. It has frames of its own: length,
/// sum and a command with its data. Runs on the interface's thread.
class CBootCode {
public:
    enum Command : quint8 {
        kDownload = 0x21,
        kStatus = 0x23,
        kChunk = 0x24,
        kReset = 0x25,
        kAskType = 0x26,
        kStart = 0x27,
    };
    static constexpr quint8 kReady = 0x40;
    static constexpr int kTries = 4;

    CBootCode(CDeviceLink &link, const FirmwareTarget &target, const FirmwareOptions &options,
              std::function<void(const QString &text)> tell);

    bool Sleep(int ms) { return sleep(ms); }
    int FrameDelayMs() const;

    /// False when the interface refuses the frame or doesn't acknowledge any of so many tries.
    bool SendFrame(const QByteArray &data, bool awaitAck = true, int tries = kTries);
    bool SendChunk(const QByteArray &chunk);
    /// Asks an FTDI interface whether it is ready for more.
    bool IsReady();
    /// The number of the interface's type, if it says one.
    std::optional<quint8> AskType();
    bool Flush();

private:
    enum Ack { Acknowledged, Refused, TimedOut };

    bool HasShortFrames() const;
    QByteArray MakeFrame(const QByteArray &data) const;
    Ack AwaitAck();
    Ack AwaitUsbAck();
    std::optional<quint8> ReadByte();
    std::optional<quint8> ReadStatus();

    CDeviceLink &link;
    const FirmwareTarget target;
    const bool overInternet;
    const std::function<bool(int ms)> sleep;
    const std::function<void(const QString &text)> tell;
    bool toggle = true;  ///< tells a wireless interface a repeated chunk from the next one
};
