#include "grelmo/patch/strips/strip_addressing.h"

void CStripAddressing::AddressStrip(int index) {
    CStrip &strip = patch.strips[size_t(index)];
    if (IsAddressed(index)) {
        if (addressed.back() == index) {
            addressed.pop_back();
        }
        next = strip.channel;
        return;
    }
    strip.channel = patch.FitAt(next, strip.Count());
    next = perUniverse ? (strip.channel / kUniverseChannels + 1) * kUniverseChannels
                       : patch.FitAt(strip.channel + patch.ChannelsOf(strip.Count()), strip.Count());
    addressed.push_back(index);
    hasChanged = true;
}

void CStripAddressing::Finish() {
    // Also when all was taken back: the strip that was named may lie on another one's channels by now.
    if (!hasChanged) {
        return;
    }
    for (int strip = 0; strip < int(patch.strips.size()); ++strip) {
        if (!IsAddressed(strip)) {
            AddressStrip(strip);
        }
    }
    patch.AddUndoPoint();
}
