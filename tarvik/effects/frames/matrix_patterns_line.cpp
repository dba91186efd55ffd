#include <algorithm>

#include "tarvik/effects/frames/matrix_painter.h"

// Patterns that move on by `step` cells a frame until they look as in the first one.

namespace {

/// The line of `length` places repeats itself without end; getColor knows the colour of each place from 0 on.
template <class GetColor>
void DrawMovingLine(CMatrixPainter &s, int cellsOnLine, qint64 length, GetColor getColor) {
    const int count = s.Start(length / s.step);
    std::vector<Rgbw> line(size_t(std::max(cellsOnLine, 0)));
    for (int k = 0; k < count; ++k) {
        for (size_t i = 0; i < line.size(); ++i) {
            line[i] = getColor(k * s.step + int(i));
        }
        s.DrawLine(s.Frame(k, count, !s.effect.reverse), line);
    }
}

}  // namespace

void DrawMatrixRainbow(CMatrixPainter &s) {
    DrawMovingLine(s, s.UseLanes(1, false), qint64(s.number) * s.size, [&s](int place) { return s.ColorAt(place); });
}

/// Bands that fade into the next one at their end.
void DrawMatrixWave(CMatrixPainter &s) {
    const bool fades = s.effect.hasFade && s.size > 1;
    const double fadeStart = fades ? 1 - double(std::max(s.effect.fadeSize, 0)) / (s.size / 2) : 1;
    DrawMovingLine(s, s.UseBands(s.effect.vertical), qint64(s.number) * s.size, [&](int place) {
        const int band = place / s.size;
        const double part = double(place % s.size) / s.size;
        const Rgbw color = s.Color(band % s.number);
        if (!fades || part < fadeStart) {
            return color;
        }
        return BlendColors(float((part - fadeStart) / (1 - fadeStart)), s.Color((band + 1) % s.number), color);
    });
}

/// Lines on the background, with soft edges when they fade.
void DrawLines(CMatrixPainter &s) {
    s.number = std::max(s.number, 2);
    const int colors = s.number - 1, period = s.size + s.space;
    const int soft = s.effect.hasFade && s.size > 1 && s.effect.fadeSize > 1 ? s.fadeSize : 0;
    DrawMovingLine(s, s.UseBands(s.effect.vertical), qint64(period) * colors, [&](int place) {
        const int inLine = place % period;
        if (inLine >= s.size) {
            return s.Color(0);
        }
        const Rgbw color = s.Color(place / period % colors + 1);
        const int toEdge = inLine * 2 < s.size ? inLine : s.size - inLine;
        return soft > 0 && toEdge <= soft ? BlendColors(float(toEdge) / float(soft), color, s.Color(0)) : color;
    });
}

/// Blocks that move along the diagonal.
void DrawGrid(CMatrixPainter &s) {
    const int period = s.size + s.space;
    const int count = s.Start(period / s.step + (s.comesBack ? 1 : 0));
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Background(k, count, !s.effect.reverse);
        const auto isBlock = [&](int place) { return (k * s.step + place) % period >= s.space; };
        for (int cell = 0; cell < s.cells; ++cell) {
            if (isBlock(cell / s.columns) && isBlock(cell % s.columns)) {
                frame[cell] = s.Color(1);
            }
        }
    }
}

namespace {

/// The board in four pairs of colours, one a frame.
void DrawCheckerSwap(CMatrixPainter &s) {
    constexpr int kColors[4][2] = {{0, 1}, {2, 1}, {2, 3}, {0, 3}};
    const int count = s.Start(4);
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Frame(k, count, !s.effect.reverse);
        for (int cell = 0; cell < s.cells; ++cell) {
            const bool isFirst = (cell % s.columns / s.size + cell / s.columns / s.size) % 2 == 0;
            frame[cell] = s.Color(kColors[k][isFirst ? 0 : 1]);
        }
    }
}

/// The same pairs, but each new colour sweeps over the squares of the old one.
void DrawCheckerWipe(CMatrixPainter &s) {
    struct Phase {
        int first, second;  // colours of the two kinds of squares
        bool changesFirst;
        int next;
    };
    constexpr Phase kPhases[4] = {{0, 1, true, 2}, {2, 1, false, 3}, {2, 3, true, 0}, {0, 3, false, 1}};
    const int count = s.Start(std::max(4 * s.size / s.step, 1), 1);
    const int period = 2 * s.size;
    for (int k = 0; k < count; ++k) {
        const Phase &phase = kPhases[k < count / 4 ? 0 : k < count / 2 ? 1 : k < 3 * count / 4 ? 2 : 3];
        Rgbw *frame = s.Frame(k, count, !s.effect.reverse);
        for (int cell = 0; cell < s.cells; ++cell) {
            const int x = cell % s.columns, y = cell / s.columns;
            const int along = s.effect.vertical ? y : x;
            const bool isFirst = (x / s.size + y / s.size) % 2 == 0;
            const bool isSwept = ((along + k * s.step) % period < s.size) != (along % period < s.size);
            // By the time that the second kind changes the sweep covers all, and it retreats from the new colour.
            const bool isNew = isFirst == phase.changesFirst && (phase.changesFirst ? isSwept : !isSwept);
            frame[cell] = s.Color(isNew ? phase.next : isFirst ? phase.first : phase.second);
        }
    }
}

}  // namespace

void DrawCheckerboard(CMatrixPainter &s) {
    if (s.effect.hasFade) {
        DrawCheckerSwap(s);
    } else {
        DrawCheckerWipe(s);
    }
}

/// One block, then blocks of half the size, down to single cells.
void DrawDivisions(CMatrixPainter &s) {
    std::vector<int> sizes{std::max(s.rows, s.columns)};
    while (sizes.back() > 1) {
        sizes.push_back((sizes.back() + 1) / 2);
    }
    const int count = s.Start(qint64(sizes.size()));
    for (int k = 0; k < count; ++k) {
        const int size = sizes[size_t(k)];
        Rgbw *frame = s.frames[k];
        for (int cell = 0; cell < s.cells; ++cell) {
            frame[cell] = s.Color((cell % s.columns / size + cell / s.columns / size) % s.number);
        }
    }
}
