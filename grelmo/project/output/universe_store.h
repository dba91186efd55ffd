#pragma once

#include <QtCore/QtGlobal>
#include <array>

#include "common/base/universe.h"

constexpr int kUniverses = 255;
/// An absolute channel is universe * 512 + channel, both from 0, and lies below this.
constexpr int kAllChannels = kUniverses * kUniverseChannels;

/// The levels of all universes, by absolute channel.
using LevelBank = std::array<quint8, kAllChannels>;
using UsedUniverses = std::array<bool, kUniverses>;

constexpr bool IsChannel(int universe, int channel) {
    return universe >= 0 && universe < kUniverses && channel >= 0 && channel < kUniverseChannels;
}

/// The levels that go out with the next frame. Each tick begins with all at 0; then static levels and steps write
/// here, then the pixel patch. GUI thread only: the DMX thread gets a copy, and keeps the input itself.
class CUniverseStore {
public:
    // Channels that don't exist read as 0 and take nothing.
    quint8 GetLevel(int universe, int channel) const {
        return IsChannel(universe, channel) ? output[size_t(universe * kUniverseChannels + channel)] : 0;
    }
    void SetLevel(int universe, int channel, quint8 level) {
        if (IsChannel(universe, channel)) {
            output[size_t(universe * kUniverseChannels + channel)] = level;
        }
    }
    void ClearDmxLevels() { output.fill(0); }

    /// For an editor that tries levels out and puts the old ones back.
    void SaveOutputSnapshot() { snapshot = output; }
    void RestoreOutputSnapshot() { output = snapshot; }

    /// Also where nothing is patched, until the show has played on for a moment. Receivers hold the last frame that
    /// they got, so a universe that was lit has to go out dark before it falls silent.
    void SendForAWhile(int universe) {
        passing[size_t(universe)] = true;
        passingMs = kPassingMs;
    }
    void AdvanceTime(int elapsedMs) {
        if (passingMs > 0 && (passingMs -= elapsedMs) <= 0) {
            passing.fill(false);
        }
    }
    bool IsSent(size_t universe) const { return used[universe] || passing[universe]; }

    LevelBank output{};
    UsedUniverses used{};  // something is patched there

private:
    static constexpr int kPassingMs = 2000;

    LevelBank snapshot{};
    UsedUniverses passing{};
    int passingMs = 0;
};
