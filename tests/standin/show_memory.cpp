/*
 * Plays the memory, clock and card of an interface. Take sends requests for the card to TakeCard
 * and reads to Read, and checks the remaining writes against kWrites before it stores or carries
 * them out. Stored payloads lie in blocks under command, port, scene and step, where Block, Read
 * and Describe find them. Time comes in as nowMs with each call, so the clock moves only as the
 * caller says. Breaches of the rules are added to complaints.
 */
#include "tests/standin/show_memory.h"

#include <QtEndian>
#include <algorithm>

#include "tests/standin/interface_model.h"
#include "tests/standin/show_image.h"

namespace {

enum Command {
    Open = 0x10,
    Options = 0x20,
    SceneHead = 0x50,
    Trigger = 0x60,
    Step = 0x70,
    Close = 0x80,
    SetTime = 0xA0,
    Size = 0xB0,
    Erase = 0xC0,
    DeviceBytes = 0xF0,
    OpenCard = 0x81,
    CloseCard = 0x82,
    CardPiece = 0x83,
    HasCard = 0x84,
};

struct Rule {
    int command;
    int shortest, longest;  // bytes of payload
    bool onlyWhileOpen;
};

// A write without a row here is left unanswered, as is one whose payload is outside the limits,
// which are themselves allowed. Size has no row because it is only read.
constexpr Rule kWrites[] = {
    {Open, 0, 0, false},       {Options, 5, 120, true},      {0x22, 20, 20, true},   {0x30, 64, 64, true},
    {0x32, 512, 512, true},    {0x40, 512, 512, true},       {0x42, 512, 512, true}, {0x44, 512, 512, true},
    {SceneHead, 11, 50, true}, {Trigger, 12, 23, true},      {Step, 5, 516, true},   {Close, 0, 0, true},
    {SetTime, 5, 6, false},    {0xA2, 65, 97, false},        {Erase, 0, 0, true},    {0xD0, 32, 32, true},
    {0xE0, 6, 8, true},        {DeviceBytes, 17, 17, false}, {0xF2, 3, 3, true},     {0xF4, 2, 2, true},
};

constexpr char kBlank = char(0xFF);  // what was never written

// Tells which payloads are stored. The four left out act on the state instead.
bool Keeps(int command) {
    return command != Open && command != Close && command != Erase && command != SetTime;
}

}  // namespace

bool CShowMemory::Take(const Wire::Packet &request, qint64 nowMs, QByteArray &answer, QStringList &complaints) {
    hasRefused = false;
    if (request.Group() == Wire::Card) {
        return TakeCard(request, answer, complaints);
    }
    const int command = request.Command();
    if (request.Class() == Wire::Read) {
        return Read(command, nowMs, answer);
    }
    const auto *rule =
        std::find_if(std::begin(kWrites), std::end(kWrites), [=](const Rule &row) { return row.command == command; });
    const int bytes = request.payload.size();
    if (rule == std::end(kWrites) || bytes < rule->shortest || bytes > rule->longest) {
        complaints << QString("memory: command 0x%1 with %2 bytes").arg(command, 0, 16).arg(bytes);
        return false;
    }
    // Only a complaint: the write is still carried out and answered.
    if (rule->onlyWhileOpen && !isOpen) {
        complaints << QString("memory: command 0x%1 while closed").arg(command, 0, 16);
    }
    // Adds up the steps since the last Open; a step written twice counts twice. With the default
    // memoryBytes of 2097152, 4064 steps of 516 bytes make 2097024 and fit, and the next one is
    // refused.
    stepBytes = command == Open ? 0 : stepBytes + quint32(command == Step ? bytes : 0);
    hasRefused = command == Step && stepBytes > memoryBytes;
    if (Keeps(command) && !hasRefused) {
        blocks[{command, request.Port(), request.Word(16), request.Word(22)}] = request.payload;
    }
    if (command == Open || command == Close) {
        isOpen = command == Open;
    }
    if (command == Erase) {
        blocks.clear();
        erasures++;
    }
    if (command == SetTime) {
        SetClock(request.payload, nowMs, complaints);
    }
    // True for a refused step, too: it was understood, and hasRefused tells the caller the rest.
    return true;
}

bool CShowMemory::Read(int command, qint64 nowMs, QByteArray &answer) const {
    switch (command) {
        // A read has the number of its write with the lowest bit set. The answer has a fixed
        // length: what was written is cut or filled up with kBlank.
        case Options | 1:
            answer = Block(Options).leftJustified(24, kBlank, true);
            return true;
        case SetTime | 1:
            answer = ClockBytes(nowMs);
            // Without a clockBase there is no clock, and the request stays unanswered.
            return clockBase != 0;
        case Size:
            answer.resize(4);
            qToBigEndian(memoryBytes, answer.data());
            return true;
        case DeviceBytes | 1:
            answer = Block(DeviceBytes).leftJustified(17, kBlank, true);
            return true;
        default:
            return false;
    }
}

QByteArray CShowMemory::ClockBytes(qint64 nowMs) const {
    const QDate date = Clock(nowMs).date();
    const QTime time = Clock(nowMs).time();
    const int year = date.year() - clockBase;
    const auto whole = {year, date.month(), date.day(), time.hour(), time.minute(), time.second()};
    // The short form packs year and month into one byte and counts month and day from 0. A Friday,
    // 25 December, five years after the base gives 0x5B, 24 and 16, then hour and minute.
    const auto packed = {year << 4 | (date.month() - 1), date.day() - 1, 1 << (date.dayOfWeek() - 1), time.hour(),
                         time.minute()};
    QByteArray bytes;
    for (const int value : clockBase == kShortClockBase ? packed : whole) {
        bytes += char(value);
    }
    return bytes;
}

void CShowMemory::SetClock(const QByteArray &bytes, qint64 nowMs, QStringList &complaints) {
    const auto at = [&bytes](int i) { return int(quint8(bytes[i])); };
    QDateTime wanted;
    if (clockBase == kShortClockBase && bytes.size() == 5) {
        // Byte 2, the weekday, isn't looked at, since the date already settles it.
        wanted = {QDate(clockBase + (at(0) >> 4), (at(0) & 15) + 1, at(1) + 1), QTime(at(3), at(4)), Qt::UTC};
    } else if (clockBase != kShortClockBase && clockBase != 0 && bytes.size() == 6) {
        wanted = {QDate(clockBase + at(0), at(1), at(2)), QTime(at(3), at(4), at(5)), Qt::UTC};
    }
    // Also reached when the length doesn't fit the kind of clock, as wanted then stays unset. The
    // old time goes on.
    if (!wanted.isValid()) {
        complaints << "memory: no such time " + bytes.toHex();
        return;
    }
    // These two belong together: Clock adds to the first what has passed since the second.
    clockSetTo = wanted;
    clockSetAtMs = nowMs;
}

bool CShowMemory::TakeCard(const Wire::Packet &request, QByteArray &answer, QStringList &complaints) {
    const int command = request.Command();
    if (request.Class() == Wire::Read) {
        answer = QByteArray(1, hasCard);
        return command == HasCard;
    }
    if (!hasCard || (command != OpenCard && !isCardOpen)) {
        complaints << QString("card: command 0x%1 without an open card").arg(command, 0, 16);
        return false;
    }
    if (command == OpenCard) {
        card.clear();
    }
    // Once a piece doesn't fit, the card stays cut until it is opened again. With cardBytes at
    // 1000, a second piece of 512 is refused, and so is a later one of 100 that would still fit.
    // Closing reports the refusal again.
    isCardCut = command != OpenCard && (isCardCut || card.size() + request.payload.size() > cardBytes);
    hasRefused = isCardCut;
    if (command == CardPiece && !isCardCut) {
        card += request.payload;
    }
    isCardOpen = command != CloseCard;
    return command == OpenCard || command == CloseCard || (command == CardPiece && request.payload.size() <= 512);
}

QStringList CShowMemory::Describe(qint64 nowMs) const {
    QStringList lines{"clock: " + Clock(nowMs).toString(Qt::ISODate), "options: " + Block(Options).left(24).toHex(' ')};
    // Ends at the first number without a head, so scenes behind a gap aren't shown.
    for (int scene = 1; !Block(SceneHead, 0, scene).isEmpty(); ++scene) {
        const QByteArray head = Block(SceneHead, 0, scene);
        // The name is the last 32 bytes of the head; a head of 32 bytes or less is shown without
        // one.
        const char *name = head.size() > 32 ? head.constData() + head.size() - 32 : "";
        lines << QString("scene %1 \"%2\", trigger ").arg(scene).arg(name) + Block(Trigger, 0, scene).toHex(' ');
        for (int step = 0; !Block(Step, 1, scene, step).isEmpty(); ++step) {
            lines << "   " + Block(Step, 1, scene, step).left(20).toHex(' ') + " ...";
        }
    }
    // A clock that counts from 2000 goes with the newer form of the card.
    const ShowImage image = ShowImage::Read(card, clockBase == 2000, qMax(clockBase, kShortClockBase));
    lines << QString("card: %1 bytes %2").arg(card.size()).arg(card.isEmpty() ? QString() : image.fault);
    for (const ShowImage::Scene &scene : image.scenes) {
        lines << QString("   \"%1\", %2 steps ").arg(scene.name).arg(scene.steps.size()) + scene.startTime.toString();
    }
    return lines;
}
