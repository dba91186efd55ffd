/*
 * Turns the pegs of a gradient effect into frames: one still picture, or a strip of colours that
 * moves. With a usable grid and a direction from 1 to 8, a cell finds its colour by row and
 * column. Otherwise a still gradient spreads over the cells by number, and a moving one has a
 * frame for each peg, with one colour in all cells. The moving kinds also write the effect's
 * frameTimes, in multiples of 40 ms that TopUp fills up to its length.
 */
#include <algorithm>

#include "tarvik/effects/frames/color_sequences.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"

namespace {

constexpr int kSliceMs = 40;

/// Beyond the outer pegs their colour goes on.
Rgbw GetColorAt(const std::vector<CGradientEffect::Peg> &pegs, double position) {
    if (pegs.empty()) {
        return {};
    }
    // The search below reads pegs[i + 1], so a single peg is answered here.
    if (pegs.size() == 1) {
        return pegs.front().color;
    }
    size_t i = 0;
    // Ends at the last pair at the latest, so pegs[i + 1] exists. With pegs at 0, 0.5 and 1,
    // position 0.75 moves i to 1 and gives a share of 0.5.
    while (position > pegs[i + 1].position && i + 2 < pegs.size()) {
        ++i;
    }
    const double width = pegs[i + 1].position - pegs[i].position;
    // Two pegs at the same place leave no width to divide by; the later one's colour counts.
    const float share = width > 0 ? float((position - pegs[i].position) / width) : 1;
    return BlendFrameColors(pegs[i].color, pegs[i + 1].color, qBound(0.0f, share, 1.0f));
}

struct Grid {
    int rows, columns;
    int Sum() const { return rows + columns; }
};

/// Where the cell lies along the direction, 0 to below 1.
double GetStillPosition(int direction, int row, int column, const Grid &grid) {
    switch (direction) {
        case 1:
            return double(grid.columns - 1 - column) / grid.columns;
        case 2:
            // The largest row + column is Sum() - 2, so the diagonals stay below 1 too.
            return double(grid.Sum() - 2 - row - column) / grid.Sum();
        case 3:
            return double(grid.rows - 1 - row) / grid.rows;
        case 4:
            return double(column + grid.rows - 1 - row) / grid.Sum();
        case 5:
            return double(column) / grid.columns;
        case 6:
            return double(row + column) / grid.Sum();
        case 7:
            return double(row) / grid.rows;
        default:
            return double(row + grid.columns - 1 - column) / grid.Sum();
    }
}

/// How many colours run over the matrix, which is also the number of frames.
int GetStripLength(int direction, const Grid &grid) {
    if (direction == 1 || direction == 5) {
        return grid.columns;
    }
    return direction == 3 || direction == 7 ? grid.rows : std::max(grid.rows, grid.columns);
}

/// Which colour of the strip a cell shows.
int GetStripIndex(int direction, int frame, int row, int column, const Grid &grid) {
    const int length = GetStripLength(direction, grid);
    // The diagonals are squeezed to the length of the strip: with 4 rows and 8 columns it is 8,
    // and row 3, column 7 gives 10 * 8 / 12, about 6.7.
    const double falling = double(row + column) * length / grid.Sum();
    const double rising = double(row + grid.columns - 1 - column) * length / grid.Sum();
    switch (direction) {
        case 1:
            return (column + 1 + frame) % length;
        case 2:
            return int(frame + falling) % length;
        case 3:
            return (row + 1 + frame) % length;
        case 4:
            return int(frame + rising) % length;
        case 5:
            // The frame is below length, so adding length keeps the left side of % from going
            // negative, which would give a negative index.
            return (column - frame + length) % length;
        case 6:
            return int(length - 1 - frame + falling) % length;
        case 7:
            return (row - frame + length) % length;
        default:
            return int(length - 1 - frame + rising) % length;
    }
}

/// Deals out what the frames lack to the length, a slice to each in turn.
void TopUp(QVector<int> &frameTimes, qint64 missing) {
    if (frameTimes.isEmpty()) {
        return;
    }
    // Rounded up to whole slices: 100 ms lacking are 3 slices, which two frames get as 80 and 40
    // ms.
    const qint64 slices = std::max<qint64>((missing + kSliceMs - 1) / kSliceMs, 0);
    const int count = frameTimes.size();
    for (int i = 0; i < count; ++i) {
        frameTimes[i] += int((slices / count + (i < slices % count ? 1 : 0)) * kSliceMs);
    }
}

}  // namespace

void CEffectRuntime::GenerateGradient() {
    auto &gradient = static_cast<CGradientEffect &>(*effect);
    const auto &pegs = gradient.pegs;
    const Grid grid{rows, columns};
    const int direction = gradient.direction, length = std::max(gradient.length, 0);
    const bool isOnGrid = rows > 0 && columns > 0 && direction >= 1 && direction <= 8;
    // Cells beyond the grid are left out, so that i / columns stays below rows.
    const int cells = isOnGrid ? std::min(cellCount, rows * columns) : cellCount;
    CColorFrames frames;

    if (gradient.gradientType == 0) {
        frames.Allocate(1, cells, false);
        for (int i = 0; i < cells; ++i) {
            frames[0][i] = GetColorAt(
                pegs, isOnGrid ? GetStillPosition(direction, i / columns, i % columns, grid) : double(i) / cellCount);
        }
        TakeFrames(frames);
        return;
    }

    // The colours run over the matrix, or all cells change from peg to peg.
    std::vector<Rgbw> strip;
    if (isOnGrid) {
        const int count = GetStripLength(direction, grid);
        for (int i = 0; i < count; ++i) {
            strip.push_back(GetColorAt(pegs, float(i) / float(count)));
        }
        // With 1000 ms and 8 frames, 125 becomes 120, and TopUp gives the missing 40 to the first
        // frame.
        const int time = length / count / kSliceMs * kSliceMs;
        gradient.frameTimes.fill(time, count);
        TopUp(gradient.frameTimes, length - qint64(time) * count);
    } else {
        qint64 sum = 0;
        gradient.frameTimes.clear();
        for (size_t i = 0; i < pegs.size(); ++i) {
            strip.push_back(pegs[i].color);
            // A peg's frame lasts as long as its distance from the peg before. The first has none
            // and gets one slice, which sum leaves out: pegs at 0, 0.5 and 1 with 1000 ms give 40,
            // 480 and 480, and TopUp adds 40 to the first.
            const double share = i > 0 ? qBound(0.0, pegs[i].position - pegs[i - 1].position, 1.0) : 0;
            const int time = int(share * length) / kSliceMs * kSliceMs;
            gradient.frameTimes.append(i > 0 ? time : kSliceMs);
            sum += time;
        }
        TopUp(gradient.frameTimes, length - sum);
    }
    if (!frames.Allocate(qint64(strip.size()), cells, false)) {
        return;
    }
    for (int frame = 0; frame < frames.Count(); ++frame) {
        for (int i = 0; i < cells; ++i) {
            frames[frame][i] =
                strip[size_t(isOnGrid ? GetStripIndex(direction, frame, i / columns, i % columns, grid) : frame)];
        }
    }
    TakeFrames(frames);
}
