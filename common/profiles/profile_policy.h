#pragma once

/// What the lighting desk and the pixel mapper see differently in the profiles that they share. Files carry the same
/// content for both; these values decide names, defaults and how channels are grouped.
struct ProfilePolicy {
    /// The version that the program writes into profile files.
    const char *fileVersion;
    /// Channel types from 1 to this one are known; all others are treated as undefined.
    int lastChannelType;
    /// The name of channel type 31.
    const char *whiteName;
    /// New iris and zoom presets, and iris channels, get their range from the high to the low value.
    bool descendingRanges;
    /// New white, hot white, UV and colour dimmer channels get the colours of such lamps.
    bool lampColors;
    /// White, hot white and UV channels form cells of their own where no red, green and blue cell can take them.
    bool ownWhiteCells;
};

/// The policy of the lighting desk.
inline constexpr ProfilePolicy kDeskProfiles{"2.0", 38, "White / Amber", false, false, false};
/// The policy of the pixel mapper.
inline constexpr ProfilePolicy kMapperProfiles{"2.1", 40, "White", true, true, true};
