#pragma once

#include "grelmo/effects/patterns/flat_patterns.h"

// The painters behind PaintFlatPattern. None is called with an empty frame.

// Around the centre
void PaintCircles(const FlatStep &step);
void PaintFlatRhombus(const FlatStep &step);
void PaintHeadlight(const FlatStep &step);
void PaintBorderLines(const FlatStep &step);
void PaintEllipse(const FlatStep &step);

// In lines and cells
void PaintGradient(const FlatStep &step);
void PaintWave(const FlatStep &step);
void PaintLines(const FlatStep &step);
void PaintGrid(const FlatStep &step);
void PaintCheckerboard(const FlatStep &step);
void PaintTubes(const FlatStep &step);
void PaintCurtain(const FlatStep &step);
void PaintDivisions(const FlatStep &step);

// Things that travel
void PaintFountain(const FlatStep &step);
void PaintBubbles(const FlatStep &step);
void PaintStack(const FlatStep &step);

// Along the patch order
void PaintRainbow(const FlatStep &step);
void PaintPatchWave(const FlatStep &step);
void PaintHalfWave(const FlatStep &step);
void PaintRandom(const FlatStep &step);

constexpr int kGradientSteps = 100;  ///< from one colour to the next

/// Pixels in the direction in which a pattern runs, and across it.
inline int LengthAlong(const Pixels &frame, bool vertical) {
    return vertical ? frame.height : frame.width;
}
inline int LengthAcross(const Pixels &frame, bool vertical) {
    return LengthAlong(frame, !vertical);
}

/// Gives each column, or each row when vertical, the one colour colorAt(its index).
template <class ColorAt>
void PaintAcross(const FlatStep &step, const ColorAt &colorAt) {
    const Pixels &frame = step.frame;
    for (int x = 0; x < frame.width && !step.vertical; ++x) {
        frame.data[x] = colorAt(x);
    }
    for (int y = 0; y < frame.height; ++y) {
        if (step.vertical) {
            std::fill_n(frame.Row(y), frame.width, colorAt(y));
        } else if (y > 0) {
            std::copy_n(frame.data, frame.width, frame.Row(y));
        }
    }
}

/// Fills a rectangle that is given along and across the direction of the pattern.
inline void FillAlong(const FlatStep &step, int along, int length, int across, int breadth, QRgb color) {
    if (step.vertical) {
        step.frame.Fill(across, along, breadth, length, color);
    } else {
        step.frame.Fill(along, across, length, breadth, color);
    }
}
