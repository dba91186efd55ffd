/*
 * Edits the channels of a mode: adds, copies, imports, moves and removes them, changes their type
 * or width, and deals out beams. Channels refer to each other by pointer, with target for the one
 * they act on and pair for the other half of a 16-bit channel, so edits of the list or of a type
 * finish with RelinkChannels. Channels taken out of the mode move to the removed list instead of
 * being destroyed at once. The tables at the top tell which types form a group, which act on a
 * wheel or prism, and which a beam has once.
 */
#include "common/profiles/editing/mode_editor.h"

#include <map>

#include "common/profiles/profile.h"

namespace {

using namespace ChannelType;

// The first type stands for the whole group when one is added. White stands for RGBW, so asking
// for it gives four channels, not a single white one.
const ChannelGroupType kGroups[] = {
    {Pan, "Pan / Tilt", "XY.png", {Pan, Tilt}},        {Red, "RGB", "RGB.png", {Red, Green, Blue}},
    {Cyan, "CMY", "CMY.png", {Cyan, Magenta, Yellow}}, {White, "RGBW", "RGBW.png", {Red, Green, Blue, White}},
    {Hue, "HSV", "HSV.png", {Hue, Saturation, Value}},
};

/// A wheel or prism, and what acts on it.
struct Family {
    int target;
    std::vector<int> channelTypes, presetTypes;
};
// Channel types and preset types are numbered separately, hence the two lists. No type stands in
// two families, so their order doesn't matter.
const Family kFamilies[] = {
    {ColorWheel, {ColorWheelRotation}, {PresetType::ColorWheelRotation}},
    {GoboWheel,
     {GoboRotation, GoboIndex, GoboShake, GoboWheelRotation},
     {PresetType::GoboRotation, PresetType::GoboIndex, PresetType::GoboShake, PresetType::GoboWheelRotation}},
    {Prism, {PrismRotation, PrismIndex}, {PresetType::PrismRotation, PresetType::PrismIndex}},
};

/// A beam has at most one channel of each row.
const std::vector<int> kOncePerBeam[] = {{Dimmer, ColorDimmer}, {Shutter}, {Pan, RollerX}, {Red, Cyan, Hue}};

bool Contains(const std::vector<int> &types, int type) {
    return std::find(types.begin(), types.end(), type) != types.end();
}

// The caller chooses by member pointer which of the two lists is searched. Undefined means that
// the type acts on nothing.
int FindTarget(std::vector<int> Family::*members, int type) {
    for (const Family &family : kFamilies) {
        if (Contains(family.*members, type)) {
            return family.target;
        }
    }
    return Undefined;
}

}  // namespace

const ChannelGroupType *FindChannelGroup(int type) {
    for (const ChannelGroupType &group : kGroups) {
        if (group.type == type) {
            return &group;
        }
    }
    return nullptr;
}

std::vector<int> GetMemberTypes(int type) {
    const ChannelGroupType *group = FindChannelGroup(type);
    // A type that doesn't lead a group, such as Green, gives just itself.
    return group ? group->members : std::vector{type};
}

bool IsRgbType(int type) {
    // Relies on red, green and blue being neighbours in the enum.
    return type >= Red && type <= Blue;
}

int GetTargetOfChannelType(int channelType) {
    return FindTarget(&Family::channelTypes, channelType);
}

int GetTargetOfPresetType(int presetType) {
    return FindTarget(&Family::presetTypes, presetType);
}

int FindChannelOfType(const CProfileChannelList &mode, int type) {
    for (int index = 0; index < mode.Count(); ++index) {
        // The fine half has the same type as its coarse one, so it is passed over.
        if (mode.At(index)->type == type && !mode.At(index)->lsb) {
            return index;
        }
    }
    return -1;
}

// --- New channels

std::unique_ptr<CProfileChannel> CModeEditor::NewChannel(int type) const {
    auto channel = std::make_unique<CProfileChannel>();
    channel->type = type;
    channel->name = GetChannelTypeName(type, policy);
    channel->SetDefaultParameters(policy);
    if (type == Dimmer) {
        channel->AddDimmerPreset(0, 255, true);
    }
    return channel;
}

void CModeEditor::Add(int position, int type) {
    for (const int member : GetMemberTypes(type)) {
        mode.Insert(position, NewChannel(member));
        // Each member is linked as soon as it is in, and position moves on only afterwards. RGB
        // added at 4 takes 4, 5 and 6.
        LinkTargets(position++);
    }
    RelinkChannels(mode);
}

void CModeEditor::LinkTargets(int index) {
    CProfileChannel *added = mode.At(index);
    if (added->type == Speed) {
        LinkSpeed(index);
    } else if (const int target = GetTargetOfChannelType(added->type); target != Undefined) {
        // Without such a wheel or prism the index is -1, for which At has to give null, as
        // LinkSpeed expects too.
        added->target = mode.At(FindChannelOfType(mode, target));
    } else if (added->type != Undefined) {
        // The other way round: a new wheel or prism is given to the channels and presets that
        // still lack one. Undefined must not get here, since it is also the answer for types that
        // act on nothing, and all of those would be linked to it.
        for (const auto &channel : mode) {
            // Targets that are set stay, so a second gobo wheel takes nothing from the first.
            if (!channel->target && !channel->lsb && GetTargetOfChannelType(channel->type) == added->type) {
                channel->target = added;
            }
            for (const auto &preset : channel->presets) {
                if (!preset->target && GetTargetOfPresetType(preset->type) == added->type) {
                    preset->target = added;
                }
            }
        }
    }
}

/// It paces the channel before it, past other speeds; behind a group, the whole group, which goes by its first channel.
void CModeEditor::LinkSpeed(int index) {
    // With Pan, Speed and a new Speed at 2, position goes from 1 to 0, and the new one paces Pan
    // as well. At the very start there is nothing before it, and the target is null.
    int position = index - 1;
    while (mode.At(position) && mode.At(position)->type == Speed) {
        --position;
    }
    CProfileChannel *before = mode.At(position);
    mode.At(index)->target = before;
    if (!before || FindChannelGroup(before->type)) {
        return;
    }
    // Blue is in RGB and in RGBW; the first in the table wins, so Red is the leader to look for.
    const auto group = std::find_if(std::begin(kGroups), std::end(kGroups),
                                    [before](const auto &one) { return Contains(one.members, before->type); });
    // Takes the nearest leader before the speed: behind Red, Green and Blue at 0 to 2, the target
    // becomes 0. Without a leader it stays the channel just before.
    for (int i = index - 1; i >= 0 && group != std::end(kGroups); --i) {
        if (mode.At(i)->type == group->type && !mode.At(i)->lsb) {
            mode.At(index)->target = mode.At(i);
            return;
        }
    }
}

void CModeEditor::InsertCopy(int position, const CProfileChannel &original) {
    CProfileChannel *copy = mode.Insert(position, std::make_unique<CProfileChannel>(original));
    // The original's other half must not belong to the copy as well, so the copy is a channel of
    // its own, even when it was taken from a fine half.
    copy->msb = copy->lsb = false;
    copy->pair = nullptr;
    RelinkChannels(mode);
}

void CModeEditor::Import(CProfileChannelList &source, const QVector<bool> &chosen) {
    const int end = mode.Count();
    // Going backwards keeps the indices that are still to come valid. Each channel goes in at the
    // same place, before those taken earlier, so the order is kept: with 0 and 2 chosen and an end
    // of 5, they land at 5 and 6.
    for (int index = source.Count() - 1; index >= 0; --index) {
        // Channels beyond the end of the vector count as not chosen.
        if (chosen.value(index)) {
            mode.Insert(end, source.Take(index));
        }
    }
    RelinkChannels(mode);
}

// --- Those that are there

void CModeEditor::Move(int index, int position) {
    // The position counts with the channel still in its old place. To put 1 before 4, it is
    // inserted at 3, as taking it out moved the others up.
    mode.Insert(position > index ? position - 1 : position, mode.Take(index));
    RelinkChannels(mode);
}

void CModeEditor::Remove(int index) {
    const CProfileChannel *channel = removed.Append(mode.Take(index));
    // A coarse half takes its fine half along, while a fine half goes alone. The index is looked
    // up only now, because the first Take has shifted the list.
    if (const int fine = channel->msb ? mode.IndexOf(channel->pair) : -1; fine >= 0) {
        removed.Append(mode.Take(fine));
    }
    RelinkChannels(mode);
}

void CModeEditor::SetType(int index, int type) {
    CProfileChannel *channel = mode.At(index);
    // Both halves must keep the same type. The pair is null for an 8-bit channel.
    for (CProfileChannel *half : {channel, channel->pair}) {
        if (half) {
            half->type = type;
            half->name = GetChannelTypeName(type, policy);
            half->SetDefaultParameters(policy);
            // Only a type with parameters acts on another channel, so the others lose their
            // target.
            half->target = half->HasParameters() ? half->target : nullptr;
        }
    }
    RelinkChannels(mode);
}

void CModeEditor::SetSixteenBit(int index, bool on) {
    CProfileChannel *coarse = mode.At(index);
    // A fine half can't be widened itself, and nothing is done when the width is already right.
    if (coarse->lsb || coarse->msb == on) {
        return;
    }
    if (!on) {
        // The fine half may have been moved away from its coarse one, so it is found by the pair
        // and not by index + 1.
        Remove(mode.IndexOf(coarse->pair));
        return;
    }
    CProfileChannel *fine = mode.Insert(index + 1, std::make_unique<CProfileChannel>());
    fine->type = coarse->type;
    fine->typeIndex = coarse->typeIndex;
    fine->name = QLatin1String("u ") + coarse->name;
    // The flags and both pointers belong together: Remove, SetType and AssignBeamsByType reach the
    // other half through them.
    fine->lsb = coarse->msb = true;
    fine->pair = coarse;
    coarse->pair = fine;
    RelinkChannels(mode);
}

void CModeEditor::SetRgbCells(int cells) {
    int position = mode.Count();
    // Going backwards, position ends at the first channel taken out. In Dimmer, Red, Green, Blue,
    // Shutter that is 1, so the new cells stand between dimmer and shutter. Where there were none,
    // they go to the end; 0 cells only removes.
    for (int index = mode.Count() - 1; index >= 0; --index) {
        if (IsRgbType(mode.At(index)->type)) {
            removed.Append(mode.Take(index));
            position = index;
        }
    }
    for (int cell = 0; cell < cells; ++cell) {
        for (const int type : {Red, Green, Blue}) {
            CProfileChannel *channel = mode.Insert(position++, NewChannel(type));
            // A single cell needs no beam number. With two, the first three channels get beam 0
            // and the next three beam 1.
            if (cells > 1) {
                channel->beams = {cell};
            }
        }
    }
    RelinkChannels(mode);
}

int CModeEditor::AssignBeamsByType() {
    std::map<int, std::vector<CProfileChannel *>> byType;
    for (const auto &channel : mode) {
        if (!channel->lsb) {
            byType[channel->type].push_back(channel.get());
        }
    }
    int beams = 1;
    for (const std::vector<int> &types : kOncePerBeam) {
        size_t count = 0;
        for (const int type : types) {
            // The types of a row add up: one Dimmer and three ColorDimmer make four beams, even
            // with only two shutters. Asking for a missing type adds an empty entry, which the
            // loop below passes over.
            count += byType[type].size();
        }
        beams = std::max(beams, int(count));
    }
    for (const auto &[type, channels] : byType) {
        int beam = 0;
        for (CProfileChannel *channel : channels) {
            // A type that occurs once is tied to no beam. Surplus channels share the last one:
            // with two beams, three gobo wheels get 0, 1 and 1.
            channel->beams = channels.size() == 1 ? std::vector<int>() : std::vector{std::min(beam++, beams - 1)};
            if (channel->pair) {
                channel->pair->beams = channel->beams;
            }
        }
    }
    return beams;
}
