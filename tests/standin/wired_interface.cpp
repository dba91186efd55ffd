/*
 * Answers a desk's datagrams as a network interface would, and queues what it tells unasked until
 * News hands it over. Take leads a datagram past a row of early exits (deaf after a restart, boot
 * code, a returned "RESET", a repeated command, a packet that doesn't open, a broadcast) and gives
 * the rest to the handler of its group. A handler returns whether an answer is due; Take then
 * seals that answer and keeps it for a repeat. The caller supplies the time in microseconds, and
 * Restart and StartBootCode set the state that later calls meet.
 */
#include "tests/standin/wired_interface.h"

#include <cstring>

namespace {

constexpr qint64 kInputPeriodUs = 25000;
constexpr quint8 kRefusal = 0xFF;  // in place of the class of an answer

}  // namespace

// The model is kept by reference, so it has to outlive this object.
CWiredInterface::CWiredInterface(const InterfaceModel &model, const QString &address, int serial)
    : settings(model, address, serial), memory(model.clockBase), model(model) {}

std::vector<QByteArray> CWiredInterface::Take(const QByteArray &datagram, const QString &sender, bool toAll,
                                              qint64 timeUs) {
    // Counted before the exits below, so datagrams that are lost during a restart count as well.
    asked += !toAll;
    calls += toAll;
    if (timeUs < deafUntilUs) {
        return {};
    }
    if (boot) {
        return TakeInBootCode(datagram, toAll, timeUs);
    }
    if (datagram == "RESET") {
        resetEchoes++;
        return {};
    }
    // A desk that missed the answer sends the same packet again.
    if (datagram == lastCommand) {
        repeats++;
        // The stored bytes go out once more and the command isn't carried out a second time.
        return lastAnswers;
    }
    Wire::Packet request;
    const QString fault = Wire::Open(datagram, Wire::kNetworkKey, request, model.isWireless);
    if (!fault.isEmpty()) {
        complaints << fault;
        return {};
    }
    Wire::Packet answer = Wire::AnswerTo(request);
    if (toAll) {
        // Only the search goes to all; it carries the address of who searches.
        const bool isSearch = request.Class() == Wire::Read && request.Group() == Wire::Configuration &&
                              request.Command() == 0x91 && request.payload == sender.toLatin1();
        if (!isSearch) {
            complaints << "broadcast that is no search";
            return {};
        }
        // Not stored as the last command, so a search doesn't displace a command that the desk may
        // still repeat.
        return {Wire::Seal(answer, Wire::kNetworkKey)};
    }
    bool isAnswered = false;
    switch (request.Group()) {
        case Wire::Levels:
        case Wire::LevelsWithButtons:
            isAnswered = TakeLevels(request, answer.payload, timeUs);
            break;
        case Wire::Configuration:
            isAnswered = TakeSettings(request, answer, timeUs);
            break;
        case Wire::Firmware:
            isAnswered = TakeFirmware(request, answer.payload, timeUs);
            break;
        case Wire::ShowMemory:
        case Wire::Card:
            if (request.Group() == Wire::Card && !model.hasCardSlot) {
                complaints << "request for a card that it has no slot for";
                return {};
            }
            isAnswered = memory.Take(request, timeUs / 1000, answer.payload, complaints);
            // A refusal is still sent, marked in byte 13 of its head.
            if (isAnswered && memory.hasRefused) {
                answer.head[13] = kRefusal;
            }
            break;
        case Wire::InputStream:
            isAnswered = TakeStream(request);
            break;
        default:
            complaints << QString("unknown group 0x%1").arg(request.Group(), 0, 16);
    }
    // A request without an answer isn't remembered: when equal levels arrive twice, both are
    // carried out and both land in `frames`.
    if (!isAnswered) {
        return {};
    }
    const bool isEcho = echoesLength && request.Class() == Wire::Write && answer.payload.isEmpty();
    if (isEcho) {
        answer.payload = request.payload;
    }
    // For an echo the packet is sealed with the request's payload and then cut down to head and
    // sum, so the payload itself isn't sent.
    const QByteArray whole = Wire::Seal(answer, Wire::kNetworkKey);
    lastCommand = datagram;
    lastAnswers = {isEcho ? whole.left(Wire::kHeadBytes + Wire::kSumBytes) : whole};
    return lastAnswers;
}

bool CWiredInterface::TakeLevels(const Wire::Packet &request, QByteArray &answer, qint64 timeUs) {
    // Ports count from 1 in the packet and from 0 here; a 0 becomes -1 and is refused.
    const int port = request.Port() - 1;
    if (port < 0 || port >= model.ports) {
        complaints << QString("levels for port %1").arg(port);
        return false;
    }
    if (request.Class() == Wire::Read) {
        answer = inputs[size_t(port)];
        return true;
    }
    if (request.payload.size() != settings.LevelCount()) {
        complaints << QString("%1 levels in place of %2").arg(request.payload.size()).arg(settings.LevelCount());
        return false;
    }
    outputs[size_t(port)] = request.payload;
    if (keepsFrames) {
        frames.push_back({timeUs, port, request.payload});
    }
    // Filled in for both groups, but for plain levels the false below makes Take drop it.
    answer = QByteArray(reinterpret_cast<const char *>(buttons.data()), int(buttons.size()));
    return request.Group() == Wire::LevelsWithButtons;
}

bool CWiredInterface::TakeSettings(const Wire::Packet &request, Wire::Packet &answer, qint64 timeUs) {
    // Comes before the settings see the request, so nothing is kept; true, because the refusal has
    // to be sent.
    if (refusesSettings && request.Class() == Wire::Write) {
        answer.head[13] = kRefusal;
        return true;
    }
    // Only what the settings have accepted may change the state below.
    if (!settings.Take(request, answer, complaints)) {
        return false;
    }
    if (request.Class() == Wire::Write) {
        switch (request.Command()) {
            case 0x80:
                hasDesk = true;
                break;
            case 0x82:
                hasDesk = isStreaming = false;
                break;
            case 0xD0:
                if (model.isWireless) {
                    Restart(timeUs);  // as an access point
                }
                break;
            case 0xA0:  // takes its new address
            case 0xD2:
                // The answer to this request still goes out, since deafness only concerns later
                // datagrams.
                Restart(timeUs);
                break;
            default:
                break;
        }
    }
    return true;
}

bool CWiredInterface::TakeFirmware(const Wire::Packet &request, QByteArray &answer, qint64 timeUs) {
    if (request.Class() == Wire::Read && request.Command() == 0x41) {
        answer = QByteArray(reinterpret_cast<const char *>(model.version.data()), int(model.version.size()));
        return true;
    }
    // The length is compared before the bytes, so memcmp doesn't read past a short payload.
    const bool isUnlocked =
        request.Command() == 0x10 && request.payload.size() == int(Wire::kBootUnlock.size()) &&
        memcmp(request.payload.constData(), Wire::kBootUnlock.data(), Wire::kBootUnlock.size()) == 0;
    if (isUnlocked) {
        StartBootCode(timeUs);
    } else {
        complaints << "wrong words for the boot code";
    }
    return false;
}

bool CWiredInterface::TakeStream(const Wire::Packet &request) {
    // Without the cast a byte from 0x80 on could count as negative and pass for a switch.
    if (request.payload.size() != 1 || quint8(request.payload[0]) > 1 || request.Command() != 0) {
        complaints << "input neither switched on nor off";
        return false;
    }
    isStreaming = request.payload[0] == 1;
    return true;
}

void CWiredInterface::StartBootCode(qint64 timeUs) {
    Restart(timeUs);
    boot = std::make_unique<CBootLoader>(model.bootType);
}

// With `restartMs` at 50, a restart at 1000000 leaves it deaf until 1050000, and a datagram at
// that very moment is heard. Waiting news is lost; levels, buttons and a running boot loader stay.
void CWiredInterface::Restart(qint64 timeUs) {
    deafUntilUs = timeUs + qint64(restartMs) * 1000;
    hasDesk = isStreaming = false;
    settings.portMode = -1;
    news.clear();
    lastCommand.clear();
}

std::vector<QByteArray> CWiredInterface::TakeInBootCode(const QByteArray &datagram, bool toAll, qint64 timeUs) {
    if (toAll) {
        return {"BOOTLOADER"};
    }
    if (datagram.startsWith("\x55\xAA")) {
        return {};  // levels from a desk that doesn't know yet
    }
    const QByteArray answer = boot->Take(datagram, complaints);
    // The image has to be fetched before the loader is destroyed. The answer to the last block is
    // already in hand and is returned despite the restart.
    if (boot->HasFirmware()) {
        firmware = boot->Image();
        boot.reset();
        Restart(timeUs);
    }
    return answer.isEmpty() ? std::vector<QByteArray>() : std::vector<QByteArray>{answer};
}

// Kept as well as told, since later answers to levels with buttons carry the same three bytes.
void CWiredInterface::SetButtons(quint8 first, quint8 second, quint8 third) {
    buttons = {first, second, third};
    Tell(0x13, 0, QByteArray(reinterpret_cast<const char *>(buttons.data()), int(buttons.size())));
}

void CWiredInterface::SendText(const QByteArray &text) {
    Tell(0x14, 0, text);
}

void CWiredInterface::Tell(quint8 group, int port, const QByteArray &payload) {
    Wire::Packet packet;
    // Counts in one byte: the first message has 1, and 255 is followed by 0.
    packet.head[10] = ++newsSequence;
    packet.head[12] = quint8(port);
    packet.head[13] = 0x11;
    packet.head[14] = group;
    packet.payload = payload;
    news.push_back(Wire::Seal(packet, Wire::kNetworkKey));
}

std::vector<QByteArray> CWiredInterface::News(qint64 timeUs) {
    if (isStreaming && timeUs >= nextInputUs) {
        // Counted from this call, not from when it was due, so a late caller gets one round of
        // inputs and no backlog.
        nextInputUs = timeUs + kInputPeriodUs;
        for (int port = 0; port < model.ports; ++port) {
            if (settings.IsInput(port) && !inputs[size_t(port)].isEmpty()) {
                Tell(0x11, port + 1, inputs[size_t(port)]);
            }
        }
    }
    return std::exchange(news, {});
}
