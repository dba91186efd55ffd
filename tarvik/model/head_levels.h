#pragma once

#include <algorithm>
#include <optional>

#include "common/base/color_math.h"
#include "common/profiles/profile_tables.h"
#include "tarvik/model/forward.h"

// How a colour or position is spread over the channels of one head. Whoever writes levels says what becomes of each.

/// A coarse pan or tilt value within the range that the channel's preset gives it.
inline quint8 ScaleToPreset(quint8 value, const CProfilePreset *preset) {
    if (!preset)
        return value;
    return quint8(preset->dmxStart + value * (preset->dmxEnd - preset->dmxStart) / 255);
}

/// What a slider's level becomes through the channel's own preset like this one; nothing when it has none. Null leaves
/// the level as it is.
inline std::optional<quint8> LevelThroughPreset(const CProfileChannel &channel, const CProfilePreset *preset,
                                                quint8 level) {
    if (!preset)
        return level;
    for (const auto &own : channel.presets)
        if (own->Equals(*preset))
            return ScaleToPreset(level, own.get());
    return std::nullopt;
}

/// The level of a cell's dimmer for a brightness from 0 to 255: the part of it that the dimmer's preset covers.
inline quint8 DimmerCellLevel(int brightness, const CProfilePreset *preset) {
    if (!preset || preset->dmxStart == preset->dmxEnd)
        return 255;
    return quint8(std::clamp((brightness - preset->dmxStart) * 255 / (preset->dmxEnd - preset->dmxStart), 0, 255));
}

/// From red, green and blue to the three components of a profile.
inline void ConvertToModel(ColorModel model, quint8 &red, quint8 &green, quint8 &blue) {
    if (model == ColorModel::Cmy)
        InvertRgb(red, green, blue);
    else if (model == ColorModel::Hsv)
        RgbToHsv(red, green, blue);
}

/// Calls set(const CProfileChannel &, quint8 level) for each channel of a colour head.
template <class Set>
void SpreadColor(const ProfileTables &tables, const ColorHead &head, const HeadColor &color, Set set) {
    const auto setSlot = [&](const ChannelSlot &slot, quint8 level, quint8 fine) {
        if (slot.channel)
            set(*slot.channel, level);
        if (slot.fine && tables.heads16Bit)
            set(*slot.fine, fine);
    };
    setSlot(head.color[0], color.c1, color.c1Fine);
    setSlot(head.color[1], color.c2, color.c2Fine);
    setSlot(head.color[2], color.c3, color.c3Fine);
    if (tables.headsHaveWhite)
        setSlot(head.white, color.white, color.whiteFine);
}

/// Calls set(const CProfileChannel &, quint8 level) for each pan and tilt channel of a head that `uses` accepts, and
/// for its fine half.
template <class Uses, class Set>
void SpreadPanTilt(const ProfileTables &tables, const PanTiltPair &pair, const PanTilt &position, Uses uses, Set set) {
    const auto setAll = [&](const std::vector<PanTiltChannel> &channels, quint8 coarse, quint8 fine) {
        for (const PanTiltChannel &slot : channels) {
            if (!slot.channel || !uses(*slot.channel))
                continue;
            set(*slot.channel, ScaleToPreset(coarse, slot.preset));
            if (slot.fine && tables.pairs16Bit)
                set(*slot.fine, fine);
        }
    };
    setAll(pair.pans, position.pan, position.panFine);
    setAll(pair.tilts, position.tilt, position.tiltFine);
}
