/*
 * Builds and reads sACN data packets by fixed byte offsets, with numbers in big-endian order. The
 * constructor writes what stays the same, then SetFrame and SetLevels fill in the rest before each
 * sending. Bytes that none of them writes stay zero, among them the start code.
 */
#include "grelmo/engine/sacn_packet.h"

#include <QtCore/QtEndian>
#include <algorithm>
#include <cstring>

#include "common/base/universe.h"
#include "common/dmx/universe_bank.h"

namespace {

// Where the fields begin.
enum Offset {
    kPreambleSize = 0,
    kIdentifier = 4,
    kRootLength = 16,
    kRootVector = 18,
    kSourceId = 22,
    kFramingLength = 38,
    kFramingVector = 40,
    kSourceName = 44,
    kPriority = 108,
    kSequence = 111,
    kOptions = 112,
    kUniverse = 113,
    kDmpLength = 115,
    kDmpVector = 117,
    kAddressType = 118,
    kAddressIncrement = 121,
    kValueCount = 123,
    kStartCode = 125,
    kLevels = 126,
};

constexpr char kAcnIdentifier[12] = "ASC-E1.17";
constexpr char kOwnName[] = "Ostrel sACN driver.";
constexpr quint16 kPreambleBytes = 16;
constexpr quint16 kLengthFlags = 0x7000;
constexpr quint32 kRootData = 4, kFramingData = 2;
constexpr quint8 kDmpSetProperty = 2, kRangeOfBytes = 0xA1;
constexpr quint8 kPreviewOption = 0x80;
constexpr quint32 kFirstGroup = 0xEFFF0000;  // 239.255.0.0

}  // namespace

// Universe 255 is 256 on the wire, which carries into the third byte: its group ends in 1.0.
QHostAddress SacnGroup(int universe) {
    return QHostAddress(kFirstGroup + quint32(universe + 1));
}

CSacnPacket::CSacnPacket(const QUuid &source) {
    qToBigEndian(kPreambleBytes, &bytes[kPreambleSize]);
    std::memcpy(&bytes[kIdentifier], kAcnIdentifier, sizeof(kAcnIdentifier));
    for (const Offset layer : {kRootLength, kFramingLength, kDmpLength}) {
        // Each length counts from its own field to the packet's end, below the flags in the top
        // four bits: 638 - 16 = 622 gives 0x726E for the root layer.
        qToBigEndian(quint16(kLengthFlags + kSize - layer), &bytes[layer]);
    }
    qToBigEndian(kRootData, &bytes[kRootVector]);
    const QByteArray id = source.toRfc4122();
    std::copy(id.begin(), id.end(), &bytes[kSourceId]);
    qToBigEndian(kFramingData, &bytes[kFramingVector]);
    std::memcpy(&bytes[kSourceName], kOwnName, sizeof(kOwnName));
    bytes[kDmpVector] = kDmpSetProperty;
    bytes[kAddressType] = kRangeOfBytes;
    qToBigEndian(quint16(1), &bytes[kAddressIncrement]);
    qToBigEndian(quint16(1 + kUniverseChannels), &bytes[kValueCount]);  // with the start code
}

void CSacnPacket::SetFrame(quint8 sequence, int priority, bool preview) {
    bytes[kSequence] = sequence;
    // Clamped before the cast, which would turn 300 into 44.
    bytes[kPriority] = quint8(std::clamp(priority, 0, kSacnHighestPriority));
    bytes[kOptions] = preview ? kPreviewOption : 0;
}

void CSacnPacket::SetLevels(int universe, const quint8 *levels) {
    qToBigEndian(quint16(universe + 1), &bytes[kUniverse]);
    std::memcpy(&bytes[kLevels], levels, kUniverseChannels);
}

std::optional<SacnLevels> ParseSacnPacket(const QByteArray &datagram) {
    const auto *bytes = reinterpret_cast<const quint8 *>(datagram.constData());
    // The size comes first: it keeps the reads below inside the datagram and leaves at least one
    // level. The name is compared with its closing zero, so a longer name that begins alike still
    // passes.
    if (datagram.size() <= kLevels || std::memcmp(bytes + kIdentifier, kAcnIdentifier, sizeof(kAcnIdentifier)) != 0 ||
        qFromBigEndian<quint32>(bytes + kRootVector) != kRootData ||
        qFromBigEndian<quint32>(bytes + kFramingVector) != kFramingData || bytes[kDmpVector] != kDmpSetProperty ||
        bytes[kStartCode] != 0 || std::memcmp(bytes + kSourceName, kOwnName, sizeof(kOwnName)) == 0) {
        return std::nullopt;
    }
    const int universe = qFromBigEndian<quint16>(bytes + kUniverse) - 1;
    // The sender's count includes the start code and may exceed what has arrived: a count of 513
    // in a datagram of 226 bytes gives 100 levels.
    const int count =
        std::min({qFromBigEndian<quint16>(bytes + kValueCount) - 1, datagram.size() - kLevels, kUniverseChannels});
    if (universe < 0 || universe >= kSacnUniverses || count < 1) {
        return std::nullopt;
    }
    return SacnLevels{universe, bytes + kLevels, count};
}
