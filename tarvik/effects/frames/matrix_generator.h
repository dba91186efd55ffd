#pragma once

#include <QtCore/QSize>

#include "tarvik/effects/frames/color_frames.h"

class CMatrixAnimEffect;
class CMatrixTextEffect;

enum class MatrixPattern {
    Circles,
    Rhombus,
    Fountain,
    Headlight,
    BorderLines,
    Rainbow,
    Wave,
    Lines,
    Ellipse,
    Bubbles,
    Grid,
    Checkerboard,
    Tubes,
    Stack1,
    Stack2,
    Curtain,
    Divisions
};
constexpr int kMatrixPatterns = 17;

/// Computes the frames of animations and texts on a matrix. Cell x + y * width is column x of row y.
class CMatrixGenerator {
public:
    CColorFrames frames;

    /// The number of frames; 0 for an unknown pattern.
    int GeneratePattern(const CMatrixAnimEffect &effect, const QSize &cells);
    int GenerateText(const CMatrixTextEffect &effect, const QSize &cells);
    /// Letters higher than the matrix are cut below. With this vertical offset it shows the capitals.
    static int OffsetOfCapitals(const CMatrixTextEffect &effect, int rows);
};
