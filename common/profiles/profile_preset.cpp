/*
 * Compares presets by the fields that matter for their type, and derives the parameters and level
 * of a new one. SetDefaultValue needs the type and DMX range first.
 */
#include "common/profiles/profile_preset.h"

#include <algorithm>

bool CProfilePreset::Equals(const CProfilePreset &other) const {
    if (type != other.type) {
        return false;
    }
    switch (type) {
        case PresetType::Undefined:
            return name == other.name;
        case PresetType::Color:
            return colors[0] == other.colors[0];
        case PresetType::HalfColor: {
            // effectType counts the colours here; the clamp to 0 to 4 keeps the comparison inside
            // both arrays.
            const int count = std::clamp(effectType, 0, static_cast<int>(colors.size()));
            return std::equal(colors.begin(), colors.begin() + count, other.colors.begin());
        }
        case PresetType::Gobo:
            return picture == other.picture && name == other.name;
        case PresetType::Prism:
            return effectType == other.effectType && name == other.name;
        default:
            return effectType == other.effectType;
    }
}

void CProfilePreset::SetDefaultParams(int beamOpening, const ProfilePolicy &policy) {
    const PresetParameters parameters = DefaultPresetParameters(type, beamOpening, policy);
    paramMin = parameters.minimum;
    // Without a maximum for the type, paramMax keeps its value.
    if (parameters.hasMaximum) {
        paramMax = parameters.maximum;
    }
}

void CProfilePreset::SetDefaultValue() {
    const bool atEnd = type == PresetType::Dimmer || type == PresetType::Iris || type == PresetType::Zoom;
    // The sum is an int, so it cannot wrap: 128 to 255 gives 191.
    dmxDefault = atEnd ? dmxEnd : static_cast<quint8>((dmxStart + dmxEnd) / 2);
}
