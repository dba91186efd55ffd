/*
 * Holds the curve entries of an effect, one for each channel that can follow a curve, and reads
 * and writes them with the project. BuildFromProfile flattens the tables of a profile into one
 * list of slots and makes entries from it. An entry refers to its channel by type and by number
 * within that type, not by address, so the same entries can be applied to fixtures with different
 * profiles.
 */
#include "grelmo/effects/steps/curve_effect.h"

#include "common/profiles/profile_tables.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/output/universe_store.h"

namespace {

constexpr int kIcon = 142;

// Goes component by component, not head by head: two heads give red 1, red 2, green 1, green 2 and
// so on, which keeps like channels together.
void ListColors(const std::vector<ColorHead> &heads, std::vector<ChannelSlot> &list) {
    for (size_t component = 0; component < 3; ++component) {
        for (const ColorHead &head : heads) {
            list.push_back(head.color[component]);
        }
    }
    for (const auto lamp : {&ColorHead::white, &ColorHead::hotWhite, &ColorHead::uv}) {
        for (const ColorHead &head : heads) {
            list.push_back(head.*lamp);
        }
    }
}

void ListMovements(const std::vector<PanTiltPair> &pairs, std::vector<ChannelSlot> &list) {
    for (const auto axis : {&PanTiltPair::pans, &PanTiltPair::tilts}) {
        for (const PanTiltPair &pair : pairs) {
            list.insert(list.end(), (pair.*axis).begin(), (pair.*axis).end());
        }
    }
}

}  // namespace

EffectIcon CCurveEffect::Icon() const {
    return {QStringLiteral("Icons_32x32.png"), kIcon};
}

bool CCurveEffect::HasActiveEntry() const {
    return std::any_of(entries.begin(), entries.end(), [](const CurveEntry &entry) { return entry.active; });
}

void CCurveEffect::BuildFromProfile(const ProfileTables &profile) {
    std::vector<ChannelSlot> channels;
    if (withColors) {
        ListColors(profile.sharedHeads, channels);
        ListColors(profile.heads, channels);
    }
    ListMovements(profile.sharedPairs, channels);
    ListMovements(profile.pairs, channels);
    channels.insert(channels.end(), profile.others.begin(), profile.others.end());

    entries.clear();
    // Old indices would point at entries that are gone, so the selection goes back to the first.
    selectedEntries = {0};
    QHash<int, int> countOfType;
    for (const ChannelSlot &slot : channels) {
        // Skipped slots must not reach the counter below, or the numbers would have holes.
        if (!slot.channel || (slot.channel->IsDimmer() && !withDimmers)) {
            continue;
        }
        CurveEntry entry;
        entry.channelType = slot.channel->type;
        // Counts from 0 within a type: the second channel of a type gets 1. CEffectRuntime finds
        // the channel again by this pair of type and number.
        entry.channelNumber = quint8(countOfType[entry.channelType]++);
        entry.fine = slot.fine != nullptr;
        entries.append(entry);
    }
}

void CCurveEffect::Load(CProjectXml &file) {
    CPresetEffect::Load(file);
    file.ReadInt("VNEIntensity", intensity);
    file.ForEachIn("VNEParams", "VNECurveParam", [&] {
        // Elements beyond the channels of a universe are ignored, which bounds the list whatever
        // the project holds.
        if (entries.size() < kUniverseChannels) {
            entries.append(CurveEntry());
            entries.last().Read(file, nullptr);
        }
    });
}

void CCurveEffect::Save(CProjectXml &file) const {
    CPresetEffect::Save(file);
    file.WriteInt("VNEIntensity", intensity);
    file.WriteEffectList("VNEParams", "VNECurveParam", entries.size(),
                         [&](int index) { entries[index].Write(file, false); });
}
