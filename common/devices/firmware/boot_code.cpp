#include "common/devices/firmware/boot_code.h"

#include <QElapsedTimer>

namespace {

constexpr quint8 kAck = 0xCC;
constexpr quint8 kRepeat = 0x33;
constexpr int kReadMs = 1000;
constexpr int kPatienceMs = 5000;  // also when the interface goes on sending bytes that mean nothing
constexpr int kUsbPollMs = 40;
constexpr int kUsbGetAck = 0x86;
constexpr int kUsbAckDone = 0x88;
constexpr int kInternetTries = 10;

int SumOf(const QByteArray &data) {
    int sum = 0;
    for (const char byte : data) {
        sum += quint8(byte);
    }
    return sum;
}

}  // namespace

CBootCode::CBootCode(CDeviceLink &deviceLink, const FirmwareTarget &deviceTarget, const FirmwareOptions &options,
                     std::function<void(const QString &text)> tellText)
    : link(deviceLink),
      target(deviceTarget),
      overInternet(options.overInternet),
      sleep(options.sleep ? options.sleep : [&deviceLink](int ms) { return deviceLink.Sleep(ms); }),
      tell(std::move(tellText)) {}

int CBootCode::FrameDelayMs() const {
    return overInternet ? 200 : 100;
}

bool CBootCode::HasShortFrames() const {
    return target.kind == kWirelessDevice ||
           (target.kind == kFtdiDevice && target.typeCode != 4 && target.typeCode != 6);
}

QByteArray CBootCode::MakeFrame(const QByteArray &data) const {
    const int sum = SumOf(data);
    QByteArray frame;
    if (HasShortFrames()) {
        frame += char(data.size() + 2);
        frame += char(sum);
    } else {
        const int length = data.size() + 4;
        for (const int byte : {length >> 8, length, sum >> 8, sum}) {
            frame += char(byte);
        }
    }
    return frame + data;
}

bool CBootCode::Flush() {
    if (link.Flush()) {
        return true;
    }
    tell(QStringLiteral("Failed to Flush Buffers"));
    return false;
}

bool CBootCode::SendFrame(const QByteArray &data, bool awaitAck, int tries) {
    const QByteArray frame = MakeFrame(data);
    for (int left = tries - 1; link.WriteRaw(frame); left--) {
        const Ack ack = awaitAck ? AwaitAck() : Acknowledged;
        if (ack != TimedOut || left <= 0 || link.IsAborted()) {
            return ack == Acknowledged;
        }
        tell(QStringLiteral("TimeOut Error - Retrying"));
        const bool isNetwork = CDeviceRecord::IsNetworkKind(target.kind);
        if (isNetwork ? !sleep(FrameDelayMs()) : !Flush()) {
            return false;
        }
    }
    return false;
}

CBootCode::Ack CBootCode::AwaitAck() {
    if (target.kind == kUsbDevice) {
        return AwaitUsbAck();
    }
    const int length = target.kind == kFtdiDevice && HasShortFrames() ? 2 : 1;
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < kPatienceMs) {
        const std::optional<QByteArray> answer = link.ReadRaw(length, kReadMs);
        if (!answer) {
            return TimedOut;
        }
        if (const quint8 ack = quint8(answer->at(length - 1))) {
            return ack == kAck ? Acknowledged : Refused;
        }
    }
    return TimedOut;
}

CBootCode::Ack CBootCode::AwaitUsbAck() {
    for (int ms = 0; ms < kPatienceMs; ms += kUsbPollMs) {
        if (link.Transport().ControlByte(kUsbGetAck) == kAck) {
            link.Transport().ControlByte(kUsbAckDone);
            return Acknowledged;
        }
        if (!sleep(kUsbPollMs)) {
            break;
        }
    }
    return TimedOut;
}

bool CBootCode::SendChunk(const QByteArray &chunk) {
    QByteArray data(1, char(kChunk));
    if (target.kind == kWirelessDevice) {
        data += char(toggle);
    }
    toggle = !toggle;
    return SendFrame(data + chunk, true, overInternet ? kInternetTries : kTries);
}

std::optional<quint8> CBootCode::ReadByte() {
    const std::optional<QByteArray> bytes = link.ReadRaw(1, kReadMs);
    return bytes ? std::optional(quint8(bytes->at(0))) : std::nullopt;
}

// Length of the whole reply, sum, data. The interface repeats a reply that arrived damaged.
std::optional<quint8> CBootCode::ReadStatus() {
    constexpr int kHead = 2;
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < kPatienceMs) {
        const std::optional<quint8> length = ReadByte();
        if (!length) {
            return std::nullopt;
        }
        if (*length == 0) {
            continue;
        }
        const std::optional<quint8> sum = ReadByte();
        const std::optional<QByteArray> data =
            sum && *length > kHead ? link.ReadRaw(*length - kHead, kReadMs) : std::nullopt;
        if (!data) {
            return std::nullopt;
        }
        const bool isRight = quint8(SumOf(*data)) == *sum;
        if ((!isRight || HasShortFrames()) && !link.WriteRaw(QByteArray(1, char(isRight ? kAck : kRepeat)))) {
            return std::nullopt;
        }
        if (isRight) {
            return quint8(data->at(0));
        }
    }
    return std::nullopt;
}

bool CBootCode::IsReady() {
    return SendFrame(QByteArray(1, char(kStatus))) && ReadStatus() == kReady;
}

std::optional<quint8> CBootCode::AskType() {
    const bool isWired = target.kind == kWiredDevice;
    if (!SendFrame(QByteArray(1, char(kAskType)), !isWired, 1)) {
        return std::nullopt;
    }
    std::optional<quint8> type = ReadByte();
    if (isWired && type == kAck) {
        type = ReadByte();
    }
    return type;
}
