/*
 * Keeps the positions of pan/tilt heads as numbers that don't depend on how a fixture is hung or
 * which DMX range its profile uses. StorePosition takes the levels that are being output, undoes
 * the inversion, then the scaling into the range, and packs coarse and fine into one number, which
 * Split takes apart again.
 */
#include "tarvik/document/position_preset.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

/// The position that ScaleToPreset turns into this level, or into the nearest one of the range.
int PositionInRange(int level, const CProfilePreset *range) {
    // An empty or reversed range can't be divided by, so the level stays as it is.
    if (!range || range->dmxEnd <= range->dmxStart) {
        return level;
    }
    const int steps = range->dmxEnd - range->dmxStart;
    // Rounds up. In a range from 10 to 110, level 60 becomes (50 * 255 + 99) / 100 = 128; scaled
    // back in whole numbers, 128 * 100 / 255 is 50 again, while 127 would give 49.
    return (std::clamp(level - range->dmxStart, 0, steps) * 255 + steps - 1) / steps;
}

}  // namespace

PanTilt CPositionPreset::Position::Split() const {
    // The casts keep the low byte: a pan of 0x1234 gives 0x12 as coarse and 0x34 as fine.
    return {quint8(pan >> 8), quint8(tilt >> 8), quint8(pan), quint8(tilt)};
}

const CPositionPreset::Entry *CPositionPreset::Find(const CFixture *fixture) const {
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [fixture](const Entry &entry) { return entry.fixture == fixture; });
    return found == entries.end() ? nullptr : &*found;
}

void CPositionPreset::StorePosition(CFixture &fixture) {
    if (!fixture.profile || fixture.profile->tables.pairs.empty()) {
        return;
    }
    const PanTiltPair &head = fixture.profile->tables.pairs.front();
    const auto read = [&fixture](const std::vector<PanTiltChannel> &channels, bool isInverted) {
        const auto level = [&fixture](const CProfileChannel *channel) {
            const int address = channel ? fixture.Address() + channel->index : -1;
            const ShowContent &content = GetShow()->Content();
            return content.IsChannel(fixture.Universe(), address)
                       ? GetShow()->layers.outputLevels[size_t(fixture.Universe())][size_t(address)]
                       : quint8(0);
        };
        if (channels.empty()) {
            return 0;
        }
        const CProfileChannel *fine = fixture.profile->tables.pairs16Bit ? channels.front().fine : nullptr;
        // The output is scaled and inverted again when the position is called up.
        const int inversion = isInverted ? 0xFF : 0;
        const int coarse = PositionInRange(level(channels.front().channel) ^ inversion, channels.front().preset);
        // Only the coarse level is scaled to the range. Without a fine channel the low byte stays
        // 0, even when inverted.
        return coarse * 256 + (fine ? level(fine) ^ inversion : 0);
    };
    const Position position{read(head.pans, fixture.invertPan), read(head.tilts, fixture.invertTilt)};
    if (const Entry *known = Find(&fixture)) {
        // Find returns a pointer to const, so its distance from the start serves as the index.
        // Overwriting in place keeps each fixture to one entry.
        entries[size_t(known - entries.data())].position = position;
    } else {
        entries.push_back({&fixture, position});
    }
}

void CPositionPreset::RemoveFixtures(const QSet<const CFixture *> &leaving) {
    EraseIf(entries, [&leaving](const Entry &entry) { return leaving.contains(entry.fixture); });
}
