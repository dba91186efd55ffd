/*
 * Keeps a checksum for each universe and sequence number that went out, and clears it when a full
 * frame with the same sum comes in.
 */
#include "common/network/sent_frames.h"

#include <QHash>
#include <algorithm>

#include "common/base/universe.h"

namespace {

constexpr int kSequences = 256;

quint32 SumOf(const quint8 *levels) {
    constexpr uint kSeed = 1;  // without one, the processor's fast way isn't taken
    // The lowest bit is set so that a sum is never 0, which marks an empty place.
    return qHashBits(levels, kUniverseChannels, kSeed) | 1;
}

}  // namespace

CSentFrames::CSentFrames(int universeCount) : sums(size_t(std::max(universeCount, 1)) * kSequences) {}

std::atomic<quint32> &CSentFrames::SumAt(int portAddress, quint8 sequence) {
    return sums[(size_t(portAddress) * kSequences + sequence) % sums.size()];
}

void CSentFrames::Sent(int portAddress, quint8 sequence, const quint8 *levels) {
    SumAt(portAddress, sequence) = SumOf(levels);
}

bool CSentFrames::HaveComeBack(const ArtDmxLevels &received) {
    if (received.count != kUniverseChannels) {
        return false;
    }
    quint32 sum = SumOf(received.levels);
    // Compares and clears in one step, so a sum that Sent stores in between isn't lost.
    return SumAt(received.portAddress, received.sequence).compare_exchange_strong(sum, 0);
}
