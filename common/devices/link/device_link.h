#pragma once

#include <QElapsedTimer>
#include <atomic>
#include <memory>
#include <optional>

#include "common/devices/device_record.h"
#include "common/devices/link/device_keys.h"
#include "common/devices/link/interface_packet.h"
#include "common/devices/transport/interface_transport.h"

inline constexpr int kAnswerTimeoutMs = 5000;
inline constexpr int kPauseMs = 40;  ///< an interface needs this after a command
inline constexpr quint8 kGoodbyeCommand = 0x82;
inline constexpr int kGoodbyeTimeoutMs = 500;

struct DeviceRequest {
    PacketHead head;
    QByteArray payload = {};
    int timeoutMs = kAnswerTimeoutMs;
    bool cipherPayload = true;
    int resendMs = 0;             ///< 0: as usual for the way that the packets take
    bool takesAnyAnswer = false;  ///< the answer isn't matched with the request
};

inline DeviceRequest HelloRequest() {
    return {MakeHead(kWriteRequest, kGroupConfig, 0x80)};
}

/// The conversation with one interface. It belongs to the thread that serves the interface, where waiting harms nobody
/// else; every wait ends when Abort is called.
class CDeviceLink {
public:
    CDeviceLink(DeviceRef record, std::unique_ptr<InterfaceTransport> transport, const DeviceKeys &keys);
    ~CDeviceLink();

    CDeviceRecord &Record() { return *record; }
    const DeviceKeys &Keys() const { return keys; }
    InterfaceTransport &Transport() { return *transport; }
    /// Of those by USB: where it was opened last, and whether its cable has been in since.
    const QString &Place() const { return place; }
    bool IsStillThere();

    /// Commands and questions. An interface that doesn't answer counts as lost, and the link is closed.
    std::optional<DeviceAnswer> Exchange(const DeviceRequest &request);
    bool SendCommand(quint8 group, quint8 command, const QByteArray &payload = {});
    bool SendCommand(const PacketHead &head, const QByteArray &payload = {}, int timeoutMs = kAnswerTimeoutMs);
    bool SendCommand(const DeviceRequest &request);
    /// Fails also when fewer payload bytes come than needed.
    std::optional<DeviceAnswer> ReadBlock(quint8 group, quint8 command, int neededPayload = 0,
                                          int timeoutMs = kAnswerTimeoutMs);
    /// Sends without awaiting anything.
    bool Send(const DeviceRequest &request);

    /// Levels. Input, buttons and texts go to the record's mailbox whenever they arrive.
    bool SendLevels(const CDeviceMailbox::Output &output);
    void RequestInput(int port);
    /// One request at a time, as not all interfaces say which one they answer.
    bool CanRequestInput() const;
    void ReceiveMessages();
    /// Asks without waiting, so that levels go on. A next request takes the place of this one.
    void Ask(const DeviceRequest &request);
    /// Once, when ReceiveMessages has got it: the answer to what was asked so.
    std::optional<DeviceAnswer> TakeAnswer() { return std::exchange(askedAnswer, std::nullopt); }
    /// Whether an answer to one of these is due.
    bool IsAwaitingMessage() const { return silentSince.isValid(); }
    /// Once, when the interface has answered after a silence: it may have been without power, and has forgotten its
    /// desk and what its ports do.
    bool TakeReturn() { return std::exchange(hasReturned, false); }

    /// Plain bytes, for the boot code of an interface. Exactly length bytes, or nothing.
    bool WriteRaw(const QByteArray &data);
    std::optional<QByteArray> ReadRaw(int length, int timeoutMs);

    /// Forgets all that is on its way.
    bool Flush();

    /// Opens the nth interface and says hello to it.
    bool Open(int nth, int helloTimeoutMs = kAnswerTimeoutMs);
    /// Says hello to one that was opened without a word. Closes it when it doesn't answer.
    bool Greet(int helloTimeoutMs);
    /// Opens the same interface again, or the nth one, without a word, for its boot code.
    bool Reconnect();
    bool Reconnect(int nth);
    void SayGoodbye();
    void Close();
    /// The interface restarts: it is opened again when it is back, here or at the address that it was given.
    void ExpectRestart(const QHostAddress &newAddress = {});
    /// It answers nowhere. Levels go on to where it was, as they are there first when it returns.
    void StaySilent();
    /// The interface becomes another one: its record leaves the lists.
    void Leave();
    bool IsLeaving() const { return leaving; }

    /// Any thread. All waits end, all exchanges fail from now on.
    void Abort();
    bool IsAborted() const { return aborted; }
    /// False when the link was aborted meanwhile.
    bool Sleep(int ms);

private:
    void Seal(const PacketHead &head, const char *payload, int length, bool cipherPayload);
    bool Write(bool waitReady);
    void GiveUp(bool isSilent);
    bool Receive(DeviceAnswer &answer);
    void OnMessage(const DeviceAnswer &answer);
    void OnNotice(const QByteArray &datagram);
    void AwaitMessage(int port, bool buttons);
    void Heard();
    const Aes128 &Cipher();

    const DeviceRef record;
    const std::unique_ptr<InterfaceTransport> transport;
    const DeviceKeys &keys;
    std::unique_ptr<Aes128> cipher;
    int cipherSlot = -1;

    QByteArray packet;  ///< the one being sent
    quint8 sequence = 0;
    PacketHead lastRequest;  ///< of the exchange before, whose answer may still come
    quint8 lastRequestSequence = 0;
    int failures = 0;  ///< sends in a row
    int position = 0;
    QString place;

    AnswerAssembler assembler;
    QByteArray rawBytes;
    std::array<char, 4096> readBuffer;  ///< more than any interface has ready at once

    /// A request for input or buttons that isn't waited for.
    int awaitedPort = -1;
    bool awaitsButtons = false;
    QElapsedTimer awaitedSince;
    QElapsedTimer silentSince;  ///< the first request without any answer
    bool hasReturned = false;
    bool isAsking = false;  ///< for what Ask has sent last
    std::optional<DeviceAnswer> askedAnswer;

    std::atomic<bool> aborted = false;
    std::atomic<bool> leaving = false;
};
