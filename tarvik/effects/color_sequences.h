#pragma once

#include "tarvik/effects/trichro_effect.h"

class CColorFrames;

/// What the sequences draw with: the effect's numbers within sensible limits, whatever a file holds. Colour 0 is the
/// background.
class CColorSequence {
public:
    CColorSequence(const CTrichroEffect &effect, int cells, bool comesBack, CColorFrames &frames);

    const CTrichroEffect &effect;
    CColorFrames &frames;
    const int cells;
    const bool comesBack;
    int number, size, step, fadeSize;  // at least 1

    /// Too many frames leave a single black one; then the result is false and there is nothing to draw.
    bool Allocate(qint64 count);
    Rgbw Color(int index) const;  // a short list of colours repeats itself; black without any
    int Next(int index) const;    // the colour after this one, without the background
    /// The place of frame `frame` of `count`.
    Rgbw *Frame(int frame, int count, bool reversed);
    Rgbw *Background(int frame, int count, bool reversed);  // the same, filled with colour 0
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
