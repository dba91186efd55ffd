#pragma once

#include <array>
#include <vector>

#include "common/profiles/profile_channel.h"

struct ProfilePolicy;

/// A channel and the fine half of its 16-bit pair, null for an 8-bit channel. Both are null where a head has no such
/// channel.
struct ChannelSlot {
    CProfileChannel *channel = nullptr;
    CProfileChannel *fine = nullptr;
};

enum class ColorModel { Rgb, Cmy, Hsv };

/// One colour head or cell.
struct ColorHead {
    /// Red, green and blue; or cyan, magenta and yellow; or hue, saturation and value.
    std::array<ChannelSlot, 3> color;
    ChannelSlot white;
    ChannelSlot hotWhite;
    ChannelSlot uv;
};

/// A pan or tilt channel, and the preset that limits its range; null for the whole range.
struct PanTiltChannel : ChannelSlot {
    CProfilePreset *preset = nullptr;
};

/// Pan and tilt channels that move together: usually one of each.
struct PanTiltPair {
    std::vector<PanTiltChannel> pans;
    std::vector<PanTiltChannel> tilts;
};

struct DimmerChannel {
    CProfileChannel *channel = nullptr;
    CProfilePreset *preset = nullptr;
};

/// The channels of one mode grouped by what they do, so that nobody searches the mode while a show plays. Everything
/// points into the mode and is valid until its channels, their types, pairs or beams change.
///
/// A channel is shared when it drives several beams at once, such as one pan for all cells. Where a mode has only
/// shared heads, pairs or dimmers, they stand in the plain lists; the shared lists are used beside them only.
struct ProfileTables {
    ColorModel colorModel = ColorModel::Rgb;
    std::vector<ColorHead> heads;
    std::vector<ColorHead> sharedHeads;
    /// Every head has its channel of the kind.
    bool headsHaveWhite = false;
    bool headsHaveHotWhite = false;
    bool headsHaveUv = false;
    /// The heads (the pan and tilt channels) all have fine halves.
    bool heads16Bit = false;
    bool pairs16Bit = false;

    std::vector<PanTiltPair> pairs;
    std::vector<PanTiltPair> sharedPairs;

    /// All channels that are part of no head and no pair, dimmers included.
    std::vector<ChannelSlot> others;
    std::vector<DimmerChannel> dimmers;
    std::vector<DimmerChannel> sharedDimmers;
    std::vector<CProfileChannel *> colorDimmers;
    /// How many of the others have each type.
    std::array<int, ChannelType::Count> typeCount{};

    /// Groups the channels of a mode whose links are resolved. On the way it numbers the channels, drops their beams
    /// outside 0 to beamCount - 1, and adds the pan, tilt and dimmer presets that are missing.
    static ProfileTables Build(CProfileChannelList &mode, int beamCount, const ProfilePolicy &policy);

    /// The n-th channel of a type, counted from 0 and shared ones first; null when there are fewer. A colour type means
    /// the component at its place whatever the colour model: the type for red also finds cyan and hue.
    CProfileChannel *GetChannelOfType(int type, int n) const;
    /// The n-th head, shared ones first; null when there are fewer.
    const ColorHead *GetHead(int n) const;
};

/// True when a mode has at least two channels of the type, fine halves not counted, that have preset buttons.
bool HasSeveralOfType(const CProfileChannelList &mode, int type);
