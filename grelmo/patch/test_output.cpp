/*
 * Writes test levels straight into the store's output and puts the saved snapshot back at the end.
 * The levels go through Fill, which does nothing once End has run, so a late call can't alter what
 * was restored. End restores only once, though the destructor calls it too.
 */
#include "grelmo/patch/test_output.h"

#include <algorithm>
#include <utility>

namespace {

constexpr quint8 kFull = 255;

}  // namespace

CTestOutput::CTestOutput(CUniverseStore &store) : universes(store) {
    universes.SaveOutputSnapshot();
}

void CTestOutput::End() {
    if (!std::exchange(hasEnded, true)) {
        universes.RestoreOutputSnapshot();
    }
}

void CTestOutput::Fill(int channel, int count, quint8 level) {
    if (hasEnded || channel < 0 || channel >= kAllChannels) {
        return;
    }
    std::fill_n(universes.output.begin() + channel, std::min(count, kAllChannels - channel), level);
    if (level > 0) {
        universes.SendForAWhile(channel / kUniverseChannels);
    }
}

void CTestOutput::Light(int channel, int count) {
    Darken();
    Fill(litChannel = channel, litCount = count, kFull);
}

void CTestOutput::Darken() {
    // Also reaches channels that were lit below the patch's first universe.
    Fill(litChannel, std::exchange(litCount, 0), 0);
    Fill(firstUniverse * kUniverseChannels, kAllChannels, 0);
}

void CTestOutput::ToggleUniverse(int universe) {
    const bool on = highlighted.erase(universe) == 0;
    if (on) {
        highlighted.insert(universe);
    }
    Fill(universe * kUniverseChannels, kUniverseChannels, on ? kFull : 0);
}

void CTestOutput::ClearUniverses() {
    // ToggleUniverse erases the universe from the set, which ends the loop but would invalidate a
    // running iterator.
    while (!highlighted.empty()) {
        ToggleUniverse(*highlighted.begin());
    }
}
