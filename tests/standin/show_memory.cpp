#include "tests/standin/show_memory.h"

#include <QtEndian>
#include <algorithm>

namespace {

enum Command {
    Open = 0x10,
    Options = 0x20,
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

constexpr Rule kWrites[] = {
    {Open, 0, 0, false},    {Options, 5, 120, true},      {0x22, 20, 20, true},   {0x30, 64, 64, true},
    {0x32, 512, 512, true}, {0x40, 512, 512, true},       {0x42, 512, 512, true}, {0x44, 512, 512, true},
    {0x50, 11, 50, true},   {0x60, 12, 23, true},         {0x70, 5, 516, true},   {Close, 0, 0, true},
    {SetTime, 5, 6, false}, {0xA2, 65, 97, false},        {Erase, 0, 0, true},    {0xD0, 32, 32, true},
    {0xE0, 6, 8, true},     {DeviceBytes, 17, 17, false}, {0xF2, 3, 3, true},     {0xF4, 2, 2, true},
};

bool Keeps(int command) {
    return command != Open && command != Close && command != Erase && command != SetTime;
}

}  // namespace

bool CShowMemory::Take(const Wire::Packet &request, qint64 nowMs, QByteArray &answer, QStringList &complaints) {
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
    if (rule->onlyWhileOpen && !isOpen) {
        complaints << QString("memory: command 0x%1 while closed").arg(command, 0, 16);
    }
    if (Keeps(command)) {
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
    return true;
}

bool CShowMemory::Read(int command, qint64 nowMs, QByteArray &answer) const {
    switch (command) {
        case Options | 1:
            answer = Block(Options).leftJustified(24, 0, true);
            return true;
        case SetTime | 1: {
            const QDateTime now = Clock(nowMs);
            const QDate date = now.date();
            const QTime time = now.time();
            for (const int value :
                 {date.year() - clockBase, date.month(), date.day(), time.hour(), time.minute(), time.second()}) {
                answer += char(value);
            }
            return true;
        }
        case Size:
            answer.resize(4);
            qToBigEndian(memoryBytes, answer.data());
            return true;
        case DeviceBytes | 1:
            answer = Block(DeviceBytes).leftJustified(17, 0, true);
            return true;
        default:
            return false;
    }
}

void CShowMemory::SetClock(const QByteArray &bytes, qint64 nowMs, QStringList &complaints) {
    const auto at = [&bytes](int i) { return int(quint8(bytes[i])); };
    const QDateTime wanted =
        bytes.size() != 6 ? QDateTime()
                          : QDateTime(QDate(clockBase + at(0), at(1), at(2)), QTime(at(3), at(4), at(5)), Qt::UTC);
    if (!wanted.isValid()) {
        complaints << "memory: no such time " + bytes.toHex();
        return;
    }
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
    if (command == CardPiece) {
        card += request.payload;
    }
    isCardOpen = command != CloseCard;
    return command == OpenCard || command == CloseCard || (command == CardPiece && request.payload.size() <= 512);
}
