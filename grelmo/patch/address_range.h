#pragma once

#include <algorithm>

#include "grelmo/project/layout/wiring.h"
#include "grelmo/project/output/universe_store.h"

/// The most cells along one side of a patch.
constexpr int kLongestPatchSide = 2000;

/// The channels that a patch may use, in blocks of one fixture, or of one run through the stages.
struct AddressRange {
    int start = 0;                                // absolute
    int first = 0, last = kUniverseChannels - 1;  // in each universe
    int channels = 1;                             // of one block

    int PerUniverse() const { return (last - first + 1) / channels; }
    int MostPerUniverse() const { return (kUniverseChannels - first) / channels; }
    void SetPerUniverse(int blocks) { last = first + blocks * channels - 1; }
    /// As many as fit. A first address that leaves room for none becomes 0.
    void FillUniverses() {
        first = MostPerUniverse() > 0 ? first : 0;
        SetPerUniverse(std::max(1, MostPerUniverse()));
    }

    /// Never begins before the start.
    CAddressSequence Sequence(int from = 0) const { return {std::max(start, from), first, last, channels}; }
    bool IsUsable(int channel) const { return channel + channels <= kAllChannels; }
};
