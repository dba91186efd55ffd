#pragma once

#include "tarvik/effects/frames/frame_painter.h"
#include "tarvik/effects/kinds/trichro_effect.h"

/// Draws the sequences of one effect.
class CColorSequence : public CFramePainter {
public:
    CColorSequence(const CTrichroEffect &effect, int cells, bool comesBack, CColorFrames &frames)
        : CFramePainter(effect, cells, comesBack, frames), effect(effect) {}

    const CTrichroEffect &effect;
};

/// From a at 0 to b at 1; fractions are dropped.
Rgbw BlendFrameColors(const Rgbw &a, const Rgbw &b, double share);

// Each allocates the frames, draws the first ones and returns how many it drew. The others stay black.

int DrawRainbow(CColorSequence &sequence);
int DrawWave(CColorSequence &sequence);
int DrawHalfWave(CColorSequence &sequence);
int DrawRandom(CColorSequence &sequence);
int DrawWagons(CColorSequence &sequence);
int DrawFourColors(CColorSequence &sequence);
int DrawInterleaved(CColorSequence &sequence);
int DrawHalvingBlocks(CColorSequence &sequence);
int DrawCentreFade(CColorSequence &sequence);
int DrawStack(CColorSequence &sequence);
int DrawConvergingBars(CColorSequence &sequence);
int DrawAlternatingBars(CColorSequence &sequence);
