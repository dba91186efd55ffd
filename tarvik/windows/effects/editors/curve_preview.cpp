/*
 * Plays the levels of a curve effect into the edit layer of the scene and can put back what was
 * there before. Take resolves the computed curves to addresses, Write then puts the player's
 * present level on each of them, and Release withdraws one channel and restores its opening
 * levels. Find does the address lookup for both Take and Release.
 */
#include "tarvik/windows/effects/editors/curve_preview.h"

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

CCurvePreview::CCurvePreview() : opening(GetShow()->layers.sceneEditLevels) {}

void CCurvePreview::Find(const CCurveEffect &effect, int channel, std::vector<Driven> &found) {
    const ShowContent &content = GetShow()->Content();
    const CCurveEffect::Channel &curve = effect.channels[size_t(channel)];
    for (const CCurveEffect::Output &output : curve.outputs) {
        const CFixture *fixture = output.fixture;
        const CProfileChannel *own =
            fixture ? fixture->profile->GetChannelOfType(curve.channelType, curve.channelNumber) : nullptr;
        // Left out are fixtures that are gone, lack this channel in their profile, have no
        // selected cell or don't use the channel.
        if (!own || !fixture->selectedCells.contains(true) || !fixture->UsesChannel(*own)) {
            continue;
        }
        const auto addressOf = [&](const CProfileChannel *part) {
            const int address = part ? fixture->Address() + part->index : -1;
            return content.IsChannel(fixture->Universe(), address) ? address : -1;
        };
        if (addressOf(own) >= 0) {
            // A fine address needs a curve with fine levels and a coarse channel that has a
            // partner; otherwise it is -1 and only the coarse byte is written.
            found.push_back({channel, size_t(fixture->Universe()), addressOf(own),
                             addressOf(curve.fine && own->msb ? own->pair : nullptr), output.coarse, output.fine});
        }
    }
}

void CCurvePreview::Take(const CCurveEffect &effect, const CCurveEffect &computed) {
    driven.clear();
    for (size_t i = 0; i < std::min(effect.channels.size(), computed.channels.size()); ++i) {
        // The user may have switched a channel off since the copy was made, so it has to be active
        // in both.
        if (effect.channels[i].active && computed.channels[i].active) {
            Find(computed, int(i), driven);
        }
    }
}

void CCurvePreview::Release(const CCurveEffect &effect, int channel) {
    // Goes first, or the next Write would overwrite the restored levels.
    EraseIf(driven, [channel](const Driven &one) { return one.channel == channel; });
    std::vector<Driven> released;
    Find(effect, channel, released);
    CLevelLayers &layers = GetShow()->layers;
    for (const Driven &one : released) {
        for (const int address : {one.address, one.fineAddress}) {
            if (address >= 0) {
                const quint8 level = opening[one.universe][size_t(address)];
                layers.sceneEditLevels[one.universe][size_t(address)] = level;
                layers.sceneEditMarks[one.universe][size_t(address)] = level != 0;
            }
        }
    }
}

void CCurvePreview::Write() const {
    Layer &levels = GetShow()->layers.sceneEditLevels;
    for (const Driven &one : driven) {
        const int level = player.Level(one.coarse, one.fine);
        // The level is split into two bytes: 0x1234 puts 0x12 on the coarse address and 0x34 on
        // the fine one.
        levels[one.universe][size_t(one.address)] = quint8(level >> 8);
        if (one.fineAddress >= 0) {
            levels[one.universe][size_t(one.fineAddress)] = quint8(level);
        }
    }
}
