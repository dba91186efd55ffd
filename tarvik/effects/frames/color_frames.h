#pragma once

#include <QtCore/QtGlobal>
#include <vector>

#include "common/base/color_math.h"

/// The frames of a generated effect: each holds one colour for each cell. Used by the colour and the matrix generator.
class CColorFrames {
public:
    static constexpr int kMaxFrames = 4096;

    /// Black frames, twice as many when the sequence shall come back. Too many: one black frame, the overflow flag,
    /// false.
    bool Allocate(qint64 frames, int cells, bool comeBack);
    void Resize(int frames, int cells);  // black ones, however many
    void Mirror(int first);              // from this frame on they are the first ones, backwards
    void Mirror() { Mirror((count + 1) / 2); }
    void Fill(int frame, Rgbw color);
    void Release();  // gives the memory back; the overflow flag stays

    int Count() const { return count; }
    int Cells() const { return cells; }
    bool HasOverflow() const { return overflow; }
    Rgbw *operator[](int frame) { return colors.data() + size_t(frame) * size_t(cells); }
    const Rgbw *operator[](int frame) const { return colors.data() + size_t(frame) * size_t(cells); }

private:
    std::vector<Rgbw> colors;
    int count = 0, cells = 0;
    bool overflow = false;
};
