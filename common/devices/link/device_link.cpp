#include "common/devices/link/device_link.h"

#include <algorithm>

#include "common/base/universe.h"

namespace {

constexpr int kMaxFailures = 10;
constexpr int kRequestPatienceMs = 100;  // then a request for input may be made again
constexpr int kMaxMessages = 64;         // in one go, so that a flood of them doesn't hold up the levels
constexpr int kMaxText = 10;
constexpr int kLateMs = 1500;   // on a good network it has failed
constexpr int kReturnMs = 700;  // no interface starts faster
constexpr int kHurryMs = 500;   // with little time, a lost request is sent again so soon
constexpr quint8 kDiscover = 0x91;
constexpr char kResetNotice[] = "RESET";

}  // namespace

/// Who waits for an interface also takes the wake-ups that were meant for the thread's other work. The thread gets one
/// back, so that it looks for work again before it sleeps.
class CWakeUpKeeper {
public:
    explicit CWakeUpKeeper(CWakeUp &wakeUp) : wakeUp(wakeUp) {}
    ~CWakeUpKeeper() { wakeUp.Notify(); }

private:
    CWakeUp &wakeUp;
};

namespace {

bool IsPushed(quint8 group) {
    return group == kPushedInput || group == kPushedButtons || group == kPushedText;
}

/// Whoever looks for an interface calls all of them, and those in use answer too.
bool IsAnswerToCall(const DeviceAnswer &answer) {
    return IsAnswerTo(answer, MakeHead(kReadRequest, kGroupConfig, kDiscover), answer.sequence);
}

}  // namespace

CDeviceLink::CDeviceLink(DeviceRef deviceRecord, std::unique_ptr<InterfaceTransport> interfaceTransport,
                         const DeviceKeys &deviceKeys)
    : record(std::move(deviceRecord)), transport(std::move(interfaceTransport)), keys(deviceKeys) {
    packet.reserve(kMaxRequestPayload + kPacketFrameSize);
    transport->sleep = [this](int ms) { return Sleep(ms); };
}

CDeviceLink::~CDeviceLink() = default;

const Aes128 &CDeviceLink::Cipher() {
    const int slot = std::clamp<int>(record->keySlot, 0, 3);
    if (slot != cipherSlot) {
        cipher = std::make_unique<Aes128>(keys.key[slot]);
    }
    cipherSlot = slot;
    return *cipher;
}

void CDeviceLink::Abort() {
    aborted = true;
    record->mailbox.wakeUp.Notify();
}

bool CDeviceLink::Sleep(int ms) {
    const CWakeUpKeeper keeper(record->mailbox.wakeUp);
    QElapsedTimer clock;
    clock.start();
    while (!aborted && clock.elapsed() < ms) {
        record->mailbox.wakeUp.Wait(std::chrono::milliseconds(ms - clock.elapsed()));
    }
    return !aborted;
}

// Sending

void CDeviceLink::Seal(const PacketHead &head, const char *payload, int length, bool cipherPayload) {
    sequence++;
    SealPacket(head, sequence, payload, length, Cipher(), cipherPayload || transport->GetRules().cipherAll, packet);
}

bool CDeviceLink::Write(bool waitReady) {
    if (aborted || !transport->IsOpen()) {
        return false;
    }
    if (transport->Write(packet, waitReady)) {
        failures = 0;
        return true;
    }
    // A datagram that can't be sent says nothing about the interface: the next one gets through when the network is
    // back.
    if (!transport->GetRules().datagrams && ++failures >= kMaxFailures) {
        GiveUp(false);
    }
    return false;
}

void CDeviceLink::GiveUp(bool isSilent) {
    if (transport->GetRules().datagrams && record->TakesLevels()) {
        record->silent = true;
        return;
    }
    // An interface on the network that runs its boot code says so; on USB silence is the only sign of it.
    if (!transport->GetRules().datagrams) {
        record->lost = isSilent;
    }
    Close();
}

bool CDeviceLink::Send(const DeviceRequest &request) {
    Seal(request.head, request.payload.constData(), request.payload.size(), request.cipherPayload);
    return Write(true);
}

// Exchanges

std::optional<DeviceAnswer> CDeviceLink::Exchange(const DeviceRequest &request) {
    if (record->silent) {
        return std::nullopt;  // while it is waited for, no levels leave
    }
    const CWakeUpKeeper keeper(record->mailbox.wakeUp);
    ReceiveMessages();  // what still comes for an earlier request is no answer to this one
    isAsking = false;
    Seal(request.head, request.payload.constData(), request.payload.size(), request.cipherPayload);
    const PacketHead previousRequest = std::exchange(lastRequest, request.head);
    const quint8 previousSequence = std::exchange(lastRequestSequence, sequence);

    const InterfaceTransport::Rules rules = transport->GetRules();
    const int resendMs = request.resendMs > 0 ? request.resendMs : rules.resendMs;
    // Commands that take long are not to be done twice.
    const bool resendOnce = request.resendMs == 0 && rules.resendOnce;
    const int maxSends = resendMs == 0 ? 1 : !resendOnce ? INT_MAX : request.timeoutMs == kAnswerTimeoutMs ? 2 : 1;

    QElapsedTimer clock;
    clock.start();
    bool heard = false;
    int sends = 0;
    for (qint64 now = 0; now < request.timeoutMs; now = clock.elapsed()) {
        if (sends < maxSends && now >= qint64(sends) * resendMs) {
            if (!Write(true)) {
                return std::nullopt;
            }
            sends++;
        }

        DeviceAnswer answer;
        while (clock.elapsed() < request.timeoutMs && Receive(answer)) {
            heard = true;
            Heard();
            if (!answer.isWhole && request.head.cls == kReadRequest) {
                continue;  // enough to acknowledge a command, but here something is missing: it is asked again
            }
            if (IsPushed(answer.head.group)) {
                OnMessage(answer);
            } else if (IsAnswerTo(answer, request.head, sequence)) {
                return answer;
            } else if (IsAnswerTo(answer, previousRequest, previousSequence) || IsAnswerToCall(answer)) {
                continue;
            } else if (!record->answersChecked || request.takesAnyAnswer) {
                return answer;
            } else if (answer.head.cls != 0 && answer.sequence == sequence) {
                return std::nullopt;  // it refuses
            }
        }
        if (aborted || !transport->IsOpen()) {
            return std::nullopt;
        }

        qint64 wait = request.timeoutMs - clock.elapsed();
        if (sends < maxSends) {
            wait = std::min(wait, qint64(sends) * resendMs - clock.elapsed());
        }
        if (rules.pollMs > 0) {
            wait = std::min<qint64>(wait, rules.pollMs);
        }
        if (wait > 0) {
            record->mailbox.wakeUp.Wait(std::chrono::milliseconds(wait));
        }
    }
    if (!heard) {
        GiveUp(true);
    }
    return std::nullopt;
}

bool CDeviceLink::SendCommand(const PacketHead &head, const QByteArray &payload, int timeoutMs) {
    return SendCommand({head, payload, timeoutMs});
}

bool CDeviceLink::SendCommand(const DeviceRequest &request) {
    if (!Exchange(request)) {
        return false;
    }
    Sleep(kPauseMs);
    return true;
}

bool CDeviceLink::SendCommand(quint8 group, quint8 command, const QByteArray &payload) {
    return SendCommand(MakeHead(kWriteRequest, group, command), payload);
}

std::optional<DeviceAnswer> CDeviceLink::ReadBlock(quint8 group, quint8 command, int neededPayload, int timeoutMs) {
    DeviceRequest request = {MakeHead(kReadRequest, group, command)};
    request.timeoutMs = timeoutMs;
    request.resendMs = timeoutMs < kAnswerTimeoutMs ? kHurryMs : 0;
    std::optional<DeviceAnswer> answer = Exchange(request);
    if (!answer) {
        return std::nullopt;
    }
    Sleep(kPauseMs);
    return answer->payload.size() >= neededPayload ? answer : std::nullopt;
}

// Levels and what interfaces send by themselves

bool CDeviceLink::SendLevels(const CDeviceMailbox::Output &output) {
    std::array<char, kUniverseChannels> payload = {};
    const int length = std::clamp<int>(record->dmxLength, 0, int(payload.size()));
    std::copy_n(output.levels.begin(), std::clamp<int>(record->channelCount, 0, length), payload.begin());

    const quint8 group = output.askButtons ? kGroupDmxButtons : kGroupDmx;
    Seal(MakeHead(kWriteRequest, group, 0, quint8(output.port + 1)), payload.data(), length, false);
    if (!Write(false)) {
        return false;
    }
    if (output.askButtons) {
        AwaitMessage(output.port, true);
    }
    return true;
}

void CDeviceLink::RequestInput(int port) {
    Seal(MakeHead(kReadRequest, kGroupDmx, 0, quint8(port + 1)), nullptr, 0, false);
    if (Write(false)) {
        AwaitMessage(port, false);
    }
}

bool CDeviceLink::CanRequestInput() const {
    return awaitedPort < 0 || awaitedSince.elapsed() >= kRequestPatienceMs;
}

void CDeviceLink::AwaitMessage(int port, bool buttons) {
    awaitedPort = port;
    awaitsButtons = buttons;
    awaitedSince.start();
    if (!silentSince.isValid()) {
        silentSince.start();
    }
}

void CDeviceLink::ReceiveMessages() {
    DeviceAnswer answer;
    for (int i = 0; i < kMaxMessages && transport->IsOpen() && Receive(answer); ++i) {
        Heard();
        // Some don't say what they answer. While input is due, it is that.
        const bool isNothingElse = !record->answersChecked && awaitedPort < 0;
        if (isAsking && (isNothingElse || IsAnswerTo(answer, lastRequest, lastRequestSequence))) {
            isAsking = false;
            askedAnswer = answer;
        }
        OnMessage(answer);
    }
    record->isLate = silentSince.isValid() && silentSince.elapsed() >= kLateMs;
    if (silentSince.isValid() && silentSince.elapsed() >= kAnswerTimeoutMs) {
        GiveUp(true);
    }
}

void CDeviceLink::Heard() {
    hasReturned = hasReturned || record->silent || (silentSince.isValid() && silentSince.elapsed() >= kReturnMs);
    silentSince.invalidate();
    record->isLate = false;
}

void CDeviceLink::Ask(const DeviceRequest &request) {
    lastRequest = request.head;
    Seal(request.head, request.payload.constData(), request.payload.size(), request.cipherPayload);
    lastRequestSequence = sequence;
    isAsking = true;
    Write(false);  // a computer without a network hears nothing either
    if (!silentSince.isValid()) {
        silentSince.start();
    }
}

bool CDeviceLink::Receive(DeviceAnswer &answer) {
    if (!transport->IsOpen()) {
        return false;
    }
    const bool datagrams = transport->GetRules().datagrams;
    while (!aborted) {
        if (!datagrams && assembler.Next(Cipher(), answer)) {
            return true;
        }
        const int length = transport->Read(readBuffer.data(), int(readBuffer.size()));
        if (length < 0) {
            GiveUp(false);
        }
        if (length <= 0) {
            return false;
        }
        if (!datagrams) {
            assembler.Feed(readBuffer.data(), length);
            continue;
        }
        const QByteArray datagram = QByteArray::fromRawData(readBuffer.data(), length);
        if (ReadDatagramPacket(datagram, Cipher(), answer)) {
            return true;
        }
        OnNotice(datagram);
        if (!transport->IsOpen()) {
            return false;
        }
    }
    return false;
}

void CDeviceLink::OnNotice(const QByteArray &datagram) {
    if (!datagram.startsWith(kResetNotice)) {
        return;
    }
    transport->Write(kResetNotice, false);
    ExpectRestart();
}

void CDeviceLink::OnMessage(const DeviceAnswer &answer) {
    quint8 group = answer.head.group;
    int port = answer.head.port - 1;
    if (record->separatePorts) {
        // Such an interface only answers, and the older ones don't say what. A late answer to a command is no message.
        if (awaitedPort < 0 || CommandIndex(quint8(group - 1)) >= 0) {
            return;
        }
        group = awaitsButtons ? kPushedButtons : kPushedInput;
        port = awaitedPort;
    }
    awaitedPort = -1;

    const QByteArray &payload = answer.payload;
    if (group == kPushedInput) {
        record->mailbox.PutInput(port, payload.constData(), payload.size());
    } else if (group == kPushedButtons && payload.size() >= 3) {
        record->mailbox.PutButtons(reinterpret_cast<const quint8 *>(payload.constData()));
    } else if (group == kPushedText) {
        const QByteArray text = payload.left(kMaxText);
        const int end = text.indexOf('\0');
        record->mailbox.PutText(QString::fromLatin1(end < 0 ? text : text.left(end)));
    }
}

// Boot code

bool CDeviceLink::WriteRaw(const QByteArray &data) {
    return !aborted && transport->IsOpen() && transport->Write(data, true);
}

std::optional<QByteArray> CDeviceLink::ReadRaw(int length, int timeoutMs) {
    const CWakeUpKeeper keeper(record->mailbox.wakeUp);
    const InterfaceTransport::Rules rules = transport->GetRules();
    QElapsedTimer clock;
    clock.start();
    while (!aborted) {
        const int count = transport->Read(readBuffer.data(), int(readBuffer.size()));
        if (count < 0) {
            return std::nullopt;
        }
        if (rules.datagrams && count > 0) {
            return count < length ? std::nullopt : std::optional(QByteArray(readBuffer.data(), length));
        }
        rawBytes.append(readBuffer.data(), count);
        if (rawBytes.size() >= length) {
            const QByteArray bytes = rawBytes.left(length);
            rawBytes.remove(0, length);
            return bytes;
        }
        const qint64 rest = timeoutMs - clock.elapsed();
        if (rest <= 0) {
            return std::nullopt;
        }
        record->mailbox.wakeUp.Wait(std::chrono::milliseconds(rules.pollMs > 0 ? rules.pollMs : rest));
    }
    return std::nullopt;
}

bool CDeviceLink::Flush() {
    assembler.Reset();
    rawBytes.clear();
    awaitedPort = -1;
    silentSince.invalidate();
    record->mailbox.Clear();
    return transport->Flush();
}

// Opening and closing

bool CDeviceLink::Open(int nth, int helloTimeoutMs) {
    Close();
    position = nth;
    return Reconnect() && Greet(helloTimeoutMs);
}

bool CDeviceLink::Greet(int helloTimeoutMs) {
    DeviceRequest hello = HelloRequest();
    hello.timeoutMs = helloTimeoutMs;
    if (transport->GetRules().datagrams) {
        hello.resendMs = kHurryMs;
    }
    if (Exchange(hello)) {
        return true;
    }
    Close();
    return false;
}

bool CDeviceLink::Reconnect(int nth) {
    position = nth;
    return Reconnect();
}

bool CDeviceLink::Reconnect() {
    failures = 0;
    if (aborted || !transport->Open(position)) {
        return false;
    }
    place = transport->Place(position);
    return true;
}

bool CDeviceLink::IsStillThere() {
    for (int i = transport->Count() - 1; i >= 0; --i) {
        if (transport->Place(i) == place) {
            return true;
        }
    }
    return false;
}

void CDeviceLink::SayGoodbye() {
    if (!transport->IsOpen()) {
        return;
    }
    aborted = false;
    Exchange({MakeHead(kWriteRequest, kGroupConfig, kGoodbyeCommand), {}, kGoodbyeTimeoutMs});
}

void CDeviceLink::Close() {
    transport->Close();
    record->state = -1;
    record->silent = hasReturned = isAsking = false;
    askedAnswer.reset();
    assembler.Reset();
    rawBytes.clear();
    silentSince.invalidate();
    awaitedPort = -1;
}

void CDeviceLink::ExpectRestart(const QHostAddress &newAddress) {
    transport->ExpectAt(newAddress);
    Close();
    record->lost = false;
}

void CDeviceLink::StaySilent() {
    if (Reconnect(0)) {
        record->silent = true;
        record->state = 0;
    }
}

void CDeviceLink::Leave() {
    leaving = true;
    Close();
}
