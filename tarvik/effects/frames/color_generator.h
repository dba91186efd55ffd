#pragma once

#include "tarvik/effects/frames/color_frames.h"

class CTrichroEffect;

/// Computes the frames of a colour sequence.
class CColorGenerator {
public:
    CColorFrames frames;

    /// The number of frames; 0 for an unknown kind or without cells.
    int Generate(const CTrichroEffect &effect, int cells);
};
