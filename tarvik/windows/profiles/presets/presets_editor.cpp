/*
 * Edits a private copy of a channel's presets, sorted by their DMX start and kept within 0 to 255.
 * Add, InsertCopy and Move all go through Insert, which finds a range with TakeRange, takes over
 * traits of the neighbours and renumbers. SetStart and SetEnd resize one preset, push others aside
 * and leave the width in lastWidth for the next insertion. The profile is held by reference and
 * must outlive the editor.
 */
#include "tarvik/windows/profiles/presets/presets_editor.h"

#include "common/profiles/editing/mode_editor.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "tarvik/windows/presets/lists/half_color_ctrls.h"

namespace {

constexpr int kTop = 255;

/// With these a fixture gives light.
constexpr int kDefaultTypes[] = {PresetType::Dimmer, PresetType::Iris,        PresetType::Zoom,
                                 PresetType::LampOn, PresetType::ShutterOpen, PresetType::Focus};

void SetRange(CProfilePreset &preset, int start, int end) {
    // The start is stored first because it is the lower bound of the end: 10 to 5 becomes 10 to
    // 10, and 250 to 270 becomes 250 to 255.
    preset.dmxStart = quint8(std::clamp(start, 0, kTop));
    preset.dmxEnd = quint8(std::clamp(end, int(preset.dmxStart), kTop));
    preset.SetDefaultValue();
}

bool CanSpare(const CProfilePreset *preset) {
    return preset && preset->dmxStart < preset->dmxEnd;
}

void TakeLook(CProfilePreset &preset, const PresetEntry &entry, int beamOpening) {
    preset.type = entry.type;
    preset.picture = entry.path;
    preset.effectType = entry.variant;
    // A HalfColor takes all of the entry's colours, a Color takes one (true counts as 1) and other
    // types take none.
    const size_t colors = entry.type == PresetType::HalfColor ? entry.colors.size() : entry.type == PresetType::Color;
    std::copy_n(entry.colors.begin(), colors, preset.colors.begin());
    preset.SetDefaultParams(beamOpening, kDeskProfiles);
}

void TakeNeighbourColors(CProfilePreset &preset, const CProfilePreset *below, const CProfilePreset *above) {
    if (preset.type != PresetType::HalfColor || preset.effectType != CHalfColorAutoCtrl::kVariant) {
        return;
    }
    size_t half = 0;
    for (const CProfilePreset *neighbour : {below, above}) {
        if (neighbour && neighbour->type == PresetType::Color) {
            preset.colors[half] = neighbour->colors[0];
        }
        // Counts even without a neighbour, so the one above always goes to the second half.
        ++half;
    }
}

}  // namespace

CPresetsEditor::CPresetsEditor(const CProfile &owner, const CProfileChannel &original) : profile(owner) {
    channel.CopyFields(original);
    for (const auto &preset : original.presets) {  // a file may list them in any order
        // Goes in before the first preset with a higher start, so equal starts keep their order:
        // 100, 0, 50 becomes 0, 50, 100.
        const auto above = std::find_if(channel.presets.begin(), channel.presets.end(),
                                        [&preset](const auto &other) { return other->dmxStart > preset->dmxStart; });
        channel.presets.Insert(int(above - channel.presets.begin()), std::make_unique<CProfilePreset>(*preset));
    }
    channel.NumberPresets();
}

// --- New presets

bool CPresetsEditor::Add(int position, const PresetEntry &entry) {
    CProfilePreset preset;
    preset.name = entry.name;
    TakeLook(preset, entry, profile.beamOpening);
    // Only a channel without a default gets one this way, and only from the types listed above.
    preset.isDefault =
        !channel.FindDefaultPreset() && std::count(std::begin(kDefaultTypes), std::end(kDefaultTypes), entry.type) > 0;
    ChooseTarget(preset);
    return Insert(position, preset);
}

void CPresetsEditor::ChooseTarget(CProfilePreset &preset) const {
    const int targetType = GetTargetOfPresetType(preset.type);
    if (targetType == ChannelType::Undefined && preset.type != PresetType::Speed) {
        return;
    }
    // The channel's own target wins if its type fits, and for Speed whatever its type; otherwise
    // the mode is searched.
    if (channel.target && (preset.type == PresetType::Speed || channel.target->type == targetType)) {
        preset.targetIndex = channel.targetIndex;
    } else if (targetType != ChannelType::Undefined) {
        preset.targetIndex = FindChannelOfType(*profile.Mode(), targetType);
    }
    if (channel.target && channel.IsParameterPreset(preset)) {  // else its range has another unit
        preset.paramMin = channel.paramMin;
        preset.paramMax = channel.paramMax;
    }
}

bool CPresetsEditor::InsertCopy(int position, const CProfilePreset &original) {
    CProfilePreset copy = original;
    copy.isDefault = false;
    return Insert(position, copy);
}

bool CPresetsEditor::Move(int index, int position) {
    std::unique_ptr<CProfilePreset> preset = channel.presets.Take(index);
    // Insert gets a copy, so the taken preset can go back unchanged on failure. On success the
    // preset is a new object with a new range, and pointers to the old one are dead.
    if (Insert(position, *preset)) {
        return true;
    }
    channel.presets.Insert(index, std::move(preset));
    return false;
}

bool CPresetsEditor::Insert(int position, CProfilePreset preset) {
    CProfilePreset *below = channel.presets.At(position - 1), *above = channel.presets.At(position);
    // Comes first, as it is the step that can fail, and it leaves the neighbours alone when it
    // does.
    if (!TakeRange(preset, below, above)) {
        return false;
    }
    TakeNeighbourColors(preset, below, above);
    const bool turns = preset.type == PresetType::Gobo || preset.type == PresetType::Prism;
    // A gobo or prism takes up the movement of the one just below, unless that one stands still.
    if (turns && below && below->type == preset.type && below->function != CProfilePreset::Still) {
        preset.function = below->function;
    }
    channel.presets.Insert(position, std::make_unique<CProfilePreset>(preset));
    channel.NumberPresets();
    return true;
}

/// A gap, else the bottom of the preset above, else the top of the one below.
bool CPresetsEditor::TakeRange(CProfilePreset &preset, CProfilePreset *below, CProfilePreset *above) const {
    const bool halves = lastWidth < 0;
    const int firstFree = below ? below->dmxEnd + 1 : 0;
    const int lastFree = above ? above->dmxStart - 1 : kTop;
    if (firstFree <= lastFree) {
        // With a preset above, the whole gap is filled. At the open top, after 0 to 99, a last
        // width of 9 gives 100 to 109; before any width was made it gives 100 to 255.
        SetRange(preset, firstFree, above || halves ? lastFree : firstFree + lastWidth);
    } else if (CanSpare(above)) {
        const int start = above->dmxStart, end = above->dmxEnd;
        // For 100 to 199 a width of 9 splits at 110: the new preset gets 100 to 109, the other
        // keeps 110 to 199. The clamp leaves each at least one level.
        const int split = std::clamp(halves ? (start + end) / 2 : start + lastWidth + 1, start + 1, end);
        SetRange(preset, start, split - 1);
        SetRange(*above, split, end);
    } else if (CanSpare(below)) {
        const int start = below->dmxStart, end = below->dmxEnd;
        // Here the new preset is cut from the top: 200 to 255 with a width of 9 splits at 245 and
        // gives it 246 to 255.
        const int split = std::max(halves ? (start + end) / 2 : end - lastWidth - 1, start);
        SetRange(*below, start, split);
        SetRange(preset, split + 1, end);
    } else {
        return false;
    }
    return true;
}

// --- Those that are there

void CPresetsEditor::Restyle(int index, const PresetEntry &entry) {
    TakeLook(At(index), entry, CProfilePreset::kBeamOpening);
    TakeNeighbourColors(At(index), channel.presets.At(index - 1), channel.presets.At(index + 1));
}

void CPresetsEditor::Remove(int index) {
    // Leaves a gap in the levels, which a preset inserted there later can fill.
    channel.presets.Take(index);
    channel.NumberPresets();
}

void CPresetsEditor::SetDefaultPreset(int index, bool on) {
    for (const auto &preset : channel.presets) {
        // Turning one on clears the others, so just one is left; turning one off doesn't touch
        // them.
        preset->isDefault = preset->isDefault && !on;
    }
    At(index).isDefault = on;
}

void CPresetsEditor::SetStart(int index, int level) {
    CProfilePreset &preset = At(index);
    // Not below the index, since each preset underneath needs a level: the third can start no
    // lower than 2.
    SetRange(preset, std::max(std::min(level, int(preset.dmxEnd)), index), preset.dmxEnd);
    lastWidth = preset.dmxEnd - preset.dmxStart;
    // The user may let two neighbours share a level; those that are pushed don't.
    for (int i = index - 1; i >= 0 && At(i).dmxEnd + (i < index - 1) > At(i + 1).dmxStart; --i) {
        // The start follows when the end passes it. With 0 to 9, 10 to 19 and 20 to 29, moving the
        // last start to 5 gives 0 to 3, 4 to 4 and 5 to 29.
        const int end = At(i + 1).dmxStart - 1;
        SetRange(At(i), std::min(int(At(i).dmxStart), end), end);
    }
}

void CPresetsEditor::SetEnd(int index, int level) {
    CProfilePreset &preset = At(index);
    // Leaves one level for each preset above: the first of three can end no higher than 253.
    const int end = std::min(std::max(level, int(preset.dmxStart)), kTop - (Count() - 1 - index));
    SetRange(preset, std::min(int(preset.dmxStart), end), end);
    lastWidth = preset.dmxEnd - preset.dmxStart;
    for (int i = index + 1; i < Count() && At(i).dmxStart - (i > index + 1) < At(i - 1).dmxEnd; ++i) {
        // SetRange lifts the end if the new start passes it. With 0 to 9, 10 to 19 and 20 to 29,
        // moving the first end to 25 gives 0 to 25, 26 to 26 and 27 to 29.
        SetRange(At(i), At(i - 1).dmxEnd + 1, At(i).dmxEnd);
    }
}

void CPresetsEditor::SetDefaultLevel(int index, int level) {
    CProfilePreset &preset = At(index);
    preset.dmxDefault = quint8(std::min(std::max(level, int(preset.dmxStart)), int(preset.dmxEnd)));
}
