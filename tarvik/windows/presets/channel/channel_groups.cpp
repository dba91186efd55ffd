/*
 * Sorts the channels in the `others` tables of the given profiles into groups, one for each
 * control. A single profile gives merged groups where several cells have a channel of one kind,
 * and single groups for the rest; several profiles give merged groups alone. Both paths first
 * collect candidates, then Merge splits them by kind and works out the presets they share. Groups
 * hold plain pointers to channels and presets that belong to the profiles, so a group must not
 * outlive them.
 */
#include "tarvik/windows/presets/channel/channel_groups.h"

#include <algorithm>

#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

using Channels = QVector<const CProfileChannel *>;
using Presets = QVector<const CProfilePreset *>;

// The type alone is not enough: a multiBeam channel does not join channels of its type that are
// not multiBeam.
bool IsSameKind(const CProfileChannel &one, const CProfileChannel &other) {
    return one.type == other.type && one.multiBeam == other.multiBeam;
}

ChannelGroup GetSingle(const CFixtureProfileData *profile, const CProfileChannel &channel) {
    ChannelGroup group{profile, {&channel}, GetPresets(channel)};
    // Code that gets a single group may follow `pair` without a test when this is set.
    group.has16Bit = channel.msb && channel.pair;
    return group;
}

// Each list is compared only with later ones, and a preset found there is taken out of them, so it
// comes up once. With A B, B C and A B C, the first list gives A and B; the second is left with C,
// which the third shares. The result is A B C.
Presets GetCommonPresets(const Channels &channels) {
    QVector<Presets> remaining;
    for (const CProfileChannel *channel : channels) {
        remaining.append(GetPresets(*channel));
    }
    Presets common;
    for (auto own = remaining.begin(); own != remaining.end(); ++own) {
        for (const CProfilePreset *preset : qAsConst(*own)) {
            const auto isEqual = [preset](const CProfilePreset *other) { return other->Equals(*preset); };
            bool isShared = false;
            for (auto others = own + 1; others != remaining.end(); ++others) {
                const auto taken = std::remove_if(others->begin(), others->end(), isEqual);
                // No stop at the first match: each later list has to lose its equal, or the preset
                // would come up again.
                isShared |= taken != others->end();
                others->erase(taken, others->end());
            }
            if (isShared) {
                common.append(preset);
            }
        }
    }
    return common;
}

/// A group for each kind of channel, in the order in which they first come.
QVector<ChannelGroup> Merge(const CFixtureProfileData *profile, Channels channels, bool matchesOrdinal) {
    QVector<ChannelGroup> groups;
    while (!channels.isEmpty()) {
        // Refers to the channel itself, not to its place in the vector, so it survives the
        // partition and the erasing.
        const CProfileChannel &first = *channels.first();
        // Stable, so that the kinds and the channels within a group keep the order in which they
        // came.
        const auto end = std::stable_partition(channels.begin(), channels.end(),
                                               [&first](const auto *channel) { return IsSameKind(*channel, first); });
        const Channels alike(channels.begin(), end);
        channels.erase(channels.begin(), end);
        const bool has16Bit = std::any_of(alike.begin(), alike.end(), [](const auto *channel) { return channel->msb; });
        groups.append(alike.size() == 1
                          ? GetSingle(profile, first)
                          : ChannelGroup{profile, alike, GetCommonPresets(alike), true, matchesOrdinal, has16Bit});
    }
    return groups;
}

QVector<ChannelGroup> GetGroupsOfProfile(const CFixtureProfileData &profile) {
    const int beams = profile.GetBeamCount();
    Channels merged;
    QVector<ChannelGroup> singles;
    bool matchesOrdinal = false;
    for (const ChannelSlot &slot : profile.tables.others) {
        const CProfileChannel &channel = *slot.channel;
        if (beams > 1 && channel.common && HasPresetButtons(channel.type) && !channel.beams.empty()) {
            merged.append(&channel);
            // One such channel sets the flag for all merged groups of the profile, not just for
            // its own kind.
            matchesOrdinal |= channel.IsSingleBeamChannel(beams);
        } else {
            singles.append(GetSingle(&profile, channel));
        }
    }
    return Merge(&profile, merged, matchesOrdinal) + singles;
}

// Compares kinds only, not the typeIndex, so a kind can pass here and still end up with a single
// suitable channel in Merge.
bool HaveAll(const QVector<CFixtureProfileData *> &profiles, const CProfileChannel &like) {
    return std::all_of(profiles.begin(), profiles.end(), [&like](const CFixtureProfileData *profile) {
        const std::vector<ChannelSlot> &others = profile->tables.others;
        return std::any_of(others.begin(), others.end(),
                           [&like](const ChannelSlot &slot) { return IsSameKind(*slot.channel, like); });
    });
}

QVector<ChannelGroup> GetCommonGroups(const QVector<CFixtureProfileData *> &profiles) {
    Channels merged;
    bool matchesOrdinal = false;
    for (const CFixtureProfileData *profile : profiles) {
        const std::vector<ChannelSlot> &others = profile->tables.others;
        // From the back: the first channel of a group, which stands for it in the control, is then
        // the last suitable one in its profile's table.
        for (auto slot = others.rbegin(); slot != others.rend(); ++slot) {
            const CProfileChannel &channel = *slot->channel;
            const bool isOfOneCell = !channel.multiBeam && channel.IsSingleBeamChannel(profile->GetBeamCount());
            if (HasPresetButtons(channel.type) && (channel.typeIndex == 0 || isOfOneCell) &&
                HaveAll(profiles, channel)) {
                merged.append(&channel);
                matchesOrdinal |= channel.typeIndex != 0;
            }
        }
    }
    // A single control would write to its place in the fixtures of every profile.
    QVector<ChannelGroup> groups = Merge(nullptr, merged, matchesOrdinal);
    groups.erase(std::remove_if(groups.begin(), groups.end(), [](const auto &group) { return !group.isMerged; }),
                 groups.end());
    return groups;
}

}  // namespace

QVector<const CProfilePreset *> GetPresets(const CProfileChannel &channel) {
    Presets presets;
    for (const auto &preset : channel.presets) {
        presets.append(preset.get());
    }
    return presets;
}

QVector<ChannelGroup> GetChannelGroups(const QVector<CFixtureProfileData *> &profiles) {
    // An empty selection takes the second path and gets no groups.
    return profiles.size() == 1 ? GetGroupsOfProfile(*profiles.first()) : GetCommonGroups(profiles);
}
