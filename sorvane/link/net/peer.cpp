#include "sorvane/link/net/peer.h"

#include <limits>

namespace sorvane {
namespace {

struct SerialRange {
    int first, last;
    PeerType type;
};

constexpr SerialRange kPrograms[] = {
    {0, 0, PeerType::UnnamedProgram},
    {10001, 10001, PeerType::SmallPellum},
    {10002, 10002, PeerType::SmallTarvik},
    {10003, 10003, PeerType::Pellum},
    {10004, 10004, PeerType::Tarvik},
    {10005, 10005, PeerType::Tavron},
    {100001, 200000, PeerType::Pellum},
    {200001, 300000, PeerType::Tarvik},
    {300001, std::numeric_limits<int>::max(), PeerType::Tavron},
};

/// Null for a device.
const SerialRange *FindProgram(const QString &serial) {
    const int number = serial.mid(!serial.isEmpty() && serial[0].isLetter() ? 1 : 0).toInt();
    for (const SerialRange &range : kPrograms) {
        if (number >= range.first && number <= range.last) {
            return &range;
        }
    }
    return nullptr;
}

}  // namespace

PeerType Peer::Type() const {
    const SerialRange *program = FindProgram(serial);
    return program ? program->type : PeerType::Device;
}

bool Peer::SharesSerial() const {
    const SerialRange *program = FindProgram(serial);
    return program && program->first == program->last;
}

bool Peer::IsSameAs(const Peer &other) const {
    // The relay knows another address of the same program, and only those whose serials are their own.
    return serial == other.serial && (IsDevice() || address == other.address || isLocal != other.isLocal);
}

}  // namespace sorvane
