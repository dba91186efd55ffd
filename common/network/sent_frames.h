#pragma once

#include <atomic>
#include <vector>

#include "common/network/artnet_packets.h"

/// Remembers the levels that left, as the computer hands them back to whoever listens to all. Art-Net doesn't name the
/// sender, and other programs on this computer may share its address and port. The thread that sends and the one that
/// receives may use it at once.
class CSentFrames {
public:
    explicit CSentFrames(int universeCount);

    void Sent(int portAddress, quint8 sequence, const quint8 *levels);
    /// True once for each time that they were sent, so that somebody else's frame with the same levels counts.
    bool HaveComeBack(const ArtDmxLevels &received);

private:
    std::atomic<quint32> &SumAt(int portAddress, quint8 sequence);

    std::vector<std::atomic<quint32>> sums;  ///< 0 for nothing on its way
};
