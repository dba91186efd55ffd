/*
 * Lays the live commands of the desk over the levels of one universe, in place. FindShown first
 * adds up how much of each channel the playing scenes show; ApplyLiveLight then walks the universe
 * from fixture to fixture and hands each one in use to a CFixtureLight. Black out and beam on
 * replace levels through Switch and leave colour and dimmer out. Otherwise Color writes first and
 * Dim scales what it finds, so the live colour is dimmed as well.
 */
#include "tarvik/document/live_light.h"

#include <algorithm>
#include <cmath>

#include "tarvik/document/show.h"
#include "tarvik/model/fixtures/channel_light.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/model/pages/page_scene.h"
#include "tarvik/model/scenes/scene.h"

namespace {

constexpr int kNeutralDimmer = 50;
constexpr int kFound = 1;  // the least share: that of a scene which shows only the light that it found

/// How much of the desk's colour and dimmer a scene takes, 0 to 255. Its own switches are stronger.
int ShareOf(const CPageScene &entry) {
    const CScene &scene = *entry.scene;
    if (scene.blackOut || scene.beamOn) {
        return 0;
    }
    // A scene's dimmer below 50 weakens its share, one above 50 doesn't raise it: seen 0.5 at
    // dimmer 25 gives 0.25, and 63.75 is rounded up to 64. Rounding up keeps a faint scene from
    // falling to 0, which would read as not playing.
    const float share = entry.seen * float(std::min(scene.dimmer, kNeutralDimmer)) / kNeutralDimmer;
    return std::max(int(std::ceil(255 * share)), entry.fadesIn ? kFound : 0);
}

/// How much of each channel the scenes show, fades considered: 0 where none plays. One that fades out and one that
/// fades in add up to a whole.
Levels FindShown(const ShowContent &content, int universe, bool switches) {
    Levels shown{};
    for (const CPageScene *entry : content.playingEntries) {
        const Levels *active = entry->scene->active.Row(universe);
        // For black out and beam on of the desk, the scene's own switches and dimmer don't count:
        // only its fade does.
        const quint8 share = quint8(switches ? std::ceil(255 * entry->seen) : ShareOf(*entry));
        for (size_t i = 0; active && i < shown.size(); ++i) {
            // The cap is needed since shares are rounded up: two scenes at half a fade give 128 +
            // 128 = 256, which would wrap to 0 in a byte.
            shown[i] = quint8(std::min(255, shown[i] + ((*active)[i] ? share : 0)));
        }
    }
    return shown;
}

/// The light of one fixture. `levels` and `shown` begin at its first channel.
class CFixtureLight {
public:
    // `count` ends with the universe, so it may be less than the channels of the profile. Every
    // index has to be checked against it before `levels` or `shown` is touched.
    CFixtureLight(const CFixtureProfileData &profile, quint8 *levels, const quint8 *shown, int count)
        : profile(profile), tables(profile.tables), levels(levels), shown(shown), count(count) {}

    template <class LevelOf>
    void Switch(LevelOf levelOf) {
        for (int i = 0; i < count; ++i) {
            const CProfileChannel *channel = profile.GetChannel(i);
            // No value from `levelOf` means that the channel keeps its level.
            if (const auto level = channel ? levelOf(*channel) : std::nullopt) {
                levels[i] = *level;
            }
        }
    }
    void Color(const Rgbw &color);
    void Dim(int dimmer);

private:
    int Shown(const ChannelSlot &slot) const {
        return slot.channel && slot.channel->index < count ? shown[slot.channel->index] : 0;
    }
    /// A colour is one value: its head takes part as a whole.
    int Shown(const ColorHead &head) const {
        return std::max({Shown(head.color[0]), Shown(head.color[1]), Shown(head.color[2]), Shown(head.white)});
    }
    void Put(const CProfileChannel *channel, int level) {
        if (channel && channel->index < count) {
            levels[channel->index] = quint8(level);
        }
    }
    quint8 Level(const CProfileChannel *channel) const {
        return channel && channel->index < count ? levels[channel->index] : quint8(0);
    }

    const CFixtureProfileData &profile;
    const ProfileTables &tables;
    quint8 *levels;
    const quint8 *shown;
    const int count;
};

/// The colour comes at once where a dimmer brings the light; else it fades with the scenes.
void CFixtureLight::Color(const Rgbw &color) {
    quint8 components[3] = {color.red, color.green, color.blue};
    ConvertToModel(tables.colorModel, components[0], components[1], components[2]);
    const bool atOnce = HasDimmer(tables, [this](int index) { return index < count && shown[index]; });
    for (const ColorHead &head : tables.heads) {
        if (!Shown(head)) {
            continue;
        }
        // At kFound a scene is only starting to fade in: it claims the head but shows no colour
        // yet, so the share counts as 0. A component of 200 at share 128 becomes 200 * 128 / 255 =
        // 100.
        const int share = atOnce ? 255 : Shown(head) == kFound ? 0 : Shown(head);
        for (const auto half : kHalves) {
            for (size_t i = 0; i < 3; ++i) {
                Put(head.color[i].*half, components[i] * share / 255);
            }
            if (tables.headsHaveWhite && tables.colorModel == ColorModel::Rgb) {
                Put(head.white.*half, color.white * share / 255);
            }
        }
    }
}

void CFixtureLight::Dim(int dimmer) {
    const auto dim = [&](const CProfileChannel *channel) {
        quint8 level = Level(channel);
        DimLevel(level, dimmer);
        Put(channel, level);
    };
    for (const DimmerChannel &row : tables.dimmers) {
        // Dimmer channels are scaled whether or not a scene shows them, the heads below only where
        // one does.
        Put(row.channel, DimmedCellLevel(Level(row.channel), dimmer, *row.preset));
        dim(row.channel->pair);
    }
    for (const ColorHead &head : tables.heads) {
        if (!Shown(head)) {
            continue;
        }
        for (const auto half : kHalves) {
            quint8 components[3] = {Level(head.color[0].*half), Level(head.color[1].*half), Level(head.color[2].*half)};
            // The three components go through together, since how to dim them depends on the
            // colour model.
            DimHead(tables.colorModel, components[0], components[1], components[2], dimmer);
            for (size_t i = 0; i < 3; ++i) {
                Put(head.color[i].*half, components[i]);
            }
            if (tables.headsHaveWhite) {
                dim(head.white.*half);
            }
        }
    }
}

}  // namespace

void ApplyLiveLight(const CShow &show, int universe, Levels &levels) {
    const CLiveCommands &live = show.live;
    const bool switches = live.blackOut || live.beamOn;
    if (!switches && !live.liveColorOn && live.dimmer == kNeutralDimmer) {
        return;
    }
    const ShowContent &content = show.Content();
    const Levels shown = FindShown(content, universe, switches);
    for (int first = 0, end; first < kUniverseChannels; first = end) {
        const CFixture *fixture = content.addressFixtures[size_t(universe)][size_t(first)];
        // The lower bound keeps the loop moving, the upper one keeps the fixture inside the
        // universe: with 512 channels, a fixture of 20 at address 500 ends at 512 and gets a count
        // of 12.
        end = fixture ? std::clamp(fixture->Address() + fixture->ChannelCount(), first + 1, kUniverseChannels)
                      : first + 1;
        const auto plays = [first, end](const Levels &of) {
            return std::any_of(of.begin() + first, of.begin() + end, [](quint8 level) { return level != 0; });
        };
        // Both tests are needed: a scene may hold its channels at 0, where the live colour still
        // has to come, and levels may stand where no scene has a share.
        if (!plays(shown) && !plays(levels)) {
            continue;
        }
        if (!fixture || !fixture->profile) {
            levels[size_t(first)] = live.blackOut ? quint8(0) : levels[size_t(first)];
            continue;
        }
        const size_t start = size_t(fixture->Address());
        CFixtureLight light(*fixture->profile, &levels[start], &shown[start], end - int(start));
        if (live.blackOut) {
            light.Switch(DarkLevel);
        } else if (live.beamOn) {
            light.Switch(OpenLevel);
        } else {
            if (live.liveColorOn) {
                light.Color(live.liveColor);
            }
            if (live.dimmer != kNeutralDimmer) {
                light.Dim(live.dimmer);
            }
        }
    }
}
