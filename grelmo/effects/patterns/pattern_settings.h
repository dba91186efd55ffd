#pragma once

#include "grelmo/effects/effect_colors.h"

/// What the user chooses of a flat or a spatial pattern. Which of it counts depends on the type.
struct PatternSettings {
    static constexpr int kLargestSize = 2000;  ///< the longest side of a matrix

    int type = 0;        ///< a FlatPattern or a SpacePattern; files may hold other numbers, which draw nothing
    int colorCount = 8;  ///< of a fountain: its drops
    int size = 2;        ///< pixels of a band, ring, block or bubble
    int space = 2;       ///< pixels between them
    int fadeSize = 1;    ///< pixels of a soft edge
    bool fade = true;
    bool sens = false;  ///< true runs left or up, false right or down
    EffectColors colors = DefaultEffectColors();

    /// Brings the numbers into the ranges that the patterns can draw.
    void Limit(bool isFountain);

    void Load(CProjectXml &file);
    /// Without the colours, which follow the attributes of the kind.
    void SaveAttributes(CProjectXml &file) const;
};
