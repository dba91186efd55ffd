/*
 * Sorts the channels of a curve effect into ranges of neighbours with the same type, as far as one
 * profile has them. SetProfile() rebuilds the ranges and names and must run again when the
 * effect's channels change. Entries and group flags are references into the effect itself, so a
 * caller that writes to them edits the effect.
 */
#include "tarvik/windows/effects/editors/channels/curve_channel_list.h"

#include "common/profiles/channel_types.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

/// -1 for a type whose channels aren't edited together.
int GroupOf(int channelType) {
    // The position is the group's number: Red, Cyan and Hue give 0, Saturation gives 1.
    static const QVector<int> groups[kCurveGroups] = {
        {ChannelType::Red, ChannelType::Cyan, ChannelType::Hue},
        {ChannelType::Green, ChannelType::Magenta, ChannelType::Saturation},
        {ChannelType::Blue, ChannelType::Yellow, ChannelType::Value},
        {ChannelType::White},
        {ChannelType::Pan},
        {ChannelType::Tilt}};
    for (int group = 0; group < kCurveGroups; ++group) {
        if (groups[group].contains(channelType)) {
            return group;
        }
    }
    return -1;
}

}  // namespace

void CCurveChannelList::SetProfile(const CFixtureProfileData *profile) {
    ranges.clear();
    names.clear();
    for (int i = 0; profile && i < int(effect.channels.size()); ++i) {
        const CurveEntry &entry = Entry(i);
        const CProfileChannel *channel = profile->GetChannelOfType(entry.channelType, entry.channelNumber);
        // A missing channel gets an empty name, which keeps the names in step with the effect's
        // channel numbers.
        names += channel ? channel->name : QString();
        if (!channel) {
            continue;
        }
        // A range with first 2 and count 3 covers 2 to 4, so only channel 5 can continue it. A
        // channel that the profile lacks leaves a gap and ends the range.
        const bool continuesRange = !ranges.isEmpty() && ranges.last().first + ranges.last().count == i &&
                                    Entry(i - 1).channelType == entry.channelType;
        if (!continuesRange) {
            ranges.append({i, 1});
            continue;
        }
        Range &range = ranges.last();
        ++range.count;
        // Reached from the second channel on; a lone channel gets no group here.
        range.group = GroupOf(entry.channelType);
        if (range.group >= 0) {
            bool &ticked = GroupTicked(range.group);
            // At the second channel the tick starts afresh from the first one's state. Active,
            // active, inactive gives true, then false.
            ticked = (range.count == 2 ? Entry(range.first).active : ticked) && entry.active;
        }
    }
}

CurveEntry &CCurveChannelList::Entry(int channel) {
    return effect.channels[size_t(channel)];
}

bool &CCurveChannelList::GroupTicked(int group) {
    return effect.groupSwitches[size_t(group)];
}

bool &CCurveChannelList::GroupFolded(int group) {
    return effect.groupStates[size_t(group)];
}
