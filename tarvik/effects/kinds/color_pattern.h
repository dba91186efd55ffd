#pragma once

#include <QtCore/QVector>

#include "common/base/color_math.h"
#include "tarvik/model/forward.h"

/// What patterns of colours on a row of fixtures and on a matrix have in common.
struct ColorPattern {
    int pattern = 0;   // which one, by the numbers of the effect
    int number = 0;    // colours that it uses
    int wished = 0;    // the same where the pattern leaves it to the user; 0 while it is no other number. Not in files
    int size = 0;      // cells that one colour covers
    int fadeSize = 0;  // cells over which neighbouring colours blend
    int step = 1;      // advance for each frame
    bool reverse = false, hasFade = false, comeBack = false;
    QVector<Rgbw> colors;

    /// What an editor starts with.
    void SetDefaults();
    /// `name` is the attribute of the pattern's number.
    void Read(CEffectsFile &file, const char *name);
    void Write(CEffectsFile &file, const char *name) const;
};
