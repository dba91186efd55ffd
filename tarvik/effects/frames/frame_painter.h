#pragma once

#include "tarvik/effects/frames/color_frames.h"

/// What colour sequences and matrix animations draw with: the effect's numbers within sensible limits, whatever a file
/// holds. Colour 0 is the background.
class CFramePainter {
public:
    template <class Effect>
    CFramePainter(const Effect &effect, int cells, bool comesBack, CColorFrames &frames)
        : frames(frames),
          cells(cells),
          comesBack(comesBack),
          number(Limit(effect.number)),
          size(Limit(effect.size)),
          step(Limit(effect.step)),
          fadeSize(Limit(effect.fadeSize)),
          colors(effect.colors.begin(), effect.colors.end()) {
        if (colors.empty()) {
            colors.resize(1);
        }
    }

    CColorFrames &frames;
    const int cells;
    const bool comesBack;
    int number, size, step, fadeSize;  // at least 1

    /// Too many frames leave a single black one; then the result is false and there is nothing to draw.
    bool Allocate(qint64 count) { return frames.Allocate(count, cells, comesBack); }

    /// A short list of colours repeats itself; black without any.
    Rgbw Color(int index) const {
        return colors[size_t(index) < colors.size() ? size_t(index) : size_t(index) % colors.size()];
    }
    /// The colour after this one, without the background.
    int Next(int index) const { return qMax((index + 1) % number, 1); }

    /// The place of frame `frame` of `count`.
    Rgbw *Frame(int frame, int count, bool reversed) { return frames[reversed ? count - 1 - frame : frame]; }
    /// The same, filled with colour 0.
    Rgbw *Background(int frame, int count, bool reversed);

protected:
    /// Above every number that an editor offers, and small enough for products.
    static int Limit(int value) { return qBound(1, value, 10000); }

private:
    std::vector<Rgbw> colors;
};
