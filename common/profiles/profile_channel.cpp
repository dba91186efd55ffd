/*
 * Gives channels their default ranges and presets, looks presets up by level, type or default
 * mark, and compares channels of different profiles. The lookups return the first match in list
 * order, and the channel keeps owning it. The comparison reads multiBeam and typeIndex, so both
 * channels need UpdateMultiBeam and the numbering by ProfileTables first.
 */
#include "common/profiles/profile_channel.h"

#include <algorithm>

#include "common/profiles/profile_policy.h"

namespace {

std::unique_ptr<CProfilePreset> MakePreset(int type, int start, int end) {
    auto preset = std::make_unique<CProfilePreset>();
    preset->type = type;
    preset->name = GetPresetTypeName(type);
    preset->picture = GetPresetTypeIcon(type, 0);
    preset->dmxStart = static_cast<quint8>(start);
    preset->dmxEnd = static_cast<quint8>(end);
    // Reads the type and both ends of the range, so it has to come after them.
    preset->SetDefaultValue();
    return preset;
}

}  // namespace

void CProfileChannel::SetDefaultParameters(const ProfilePolicy &policy) {
    const ParameterRange range = DefaultParameterRange(type, policy);
    paramMin = range.minimum;
    paramMax = range.maximum;
    if (!policy.lampColors || !HasColorRange()) {
        // The range is set by now; the colours keep what they had.
        return;
    }
    colorMin = Qt::black;
    colorMax = type == ChannelType::White      ? QColor(52, 152, 220)
               : type == ChannelType::HotWhite ? QColor(220, 170, 88)
               : type == ChannelType::Uv       ? QColor(200, 190, 230)
                                               : QColor(Qt::white);
}

bool CProfileChannel::UpdateMultiBeam(int beamCount) {
    // An empty list means all beams, so it counts as several only when the profile has more than
    // one.
    multiBeam = beams.size() > 1 || (beams.empty() && beamCount > 1);
    return multiBeam;
}

bool CProfileChannel::IsSameChannel(const CProfileChannel &other, bool matchOrdinal, int beamCount) const {
    if (type != other.type || multiBeam != other.multiBeam) {
        return false;
    }
    // With matchOrdinal, the second channel of a type matches only another second one, unless this
    // channel drives one beam or beamCount is 1.
    return typeIndex == other.typeIndex || !matchOrdinal || beams.size() == 1 || beamCount == 1;
}

CProfilePreset *CProfileChannel::FindPresetByValue(int value) const {
    for (const auto &preset : presets) {
        // Both ends belong to the range; where ranges overlap, the earlier preset wins.
        if (preset->dmxStart <= value && value <= preset->dmxEnd) {
            return preset.get();
        }
    }
    return nullptr;
}

CProfilePreset *CProfileChannel::FindDefaultPreset() const {
    for (const auto &preset : presets) {
        if (preset->isDefault) {
            return preset.get();
        }
    }
    return nullptr;
}

CProfilePreset *CProfileChannel::FindPresetOfType(int presetType) const {
    for (const auto &preset : presets) {
        if (preset->type == presetType) {
            return preset.get();
        }
    }
    return nullptr;
}

CProfilePreset *CProfileChannel::AddDimmerPreset(int start, int end, bool isDefault) {
    std::unique_ptr<CProfilePreset> preset = MakePreset(PresetType::Dimmer, start, end);
    preset->isDefault = isDefault;
    preset->SetDefaultParams(CProfilePreset::kBeamOpening, kDeskProfiles);  // dimmers are the same for all
    return presets.Append(std::move(preset));
}

CProfilePreset *CProfileChannel::AddPresetInFreeRange(int presetType) {
    if (presets.IsEmpty()) {
        return nullptr;
    }
    // Expects the presets in DMX order. Gaps of one level are passed over and the first larger one
    // decides, even if a later one is wider: presets 0-99 and 120-255 leave 100 to 119, and 119 -
    // 100 = 19 is enough.
    int start = 0;
    int end = presets.At(0)->dmxStart - 1;
    if (end < 1) {
        int next = 1;
        while (next < presets.Count() && presets.At(next)->dmxStart <= presets.At(next - 1)->dmxEnd + 2) {
            ++next;
        }
        if (next == presets.Count()) {
            return nullptr;
        }
        start = presets.At(next - 1)->dmxEnd + 1;
        end = presets.At(next)->dmxStart - 1;
    }
    if (end - start <= 9) {
        return nullptr;
    }
    CProfilePreset *added = presets.Insert(0, MakePreset(presetType, start, end));
    NumberPresets();
    return added;
}

void CProfileChannel::NumberPresets() {
    int position = 0;
    for (const auto &preset : presets) {
        preset->index = position++;
    }
}

QHash<const CProfileChannel *, int> GetChannelPositions(const CProfileChannelList &mode) {
    QHash<const CProfileChannel *, int> positions;
    positions.reserve(mode.Count());
    for (const auto &channel : mode) {
        // The size before the insertion is the position: 0, 1, 2 and so on.
        positions.insert(channel.get(), positions.size());
    }
    return positions;
}
