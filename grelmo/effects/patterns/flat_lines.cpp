// Flat patterns of lines and cells.
#include "grelmo/effects/patterns/flat_painters.h"

namespace {

/// The colours of the board in each quarter of its period: of its two kinds of fields, and of what slides in.
constexpr int kBoardColors[4][3] = {{0, 1, 2}, {2, 1, 3}, {2, 3, 0}, {0, 3, 1}};

/// Which of these three a pixel shows. The index has a bit for each "no": 4 in an even row of fields, 2 in the sliding
/// stripe, 1 in an even column.
constexpr int kSlidingFirst[8] = {0, 1, 2, 1, 1, 2, 1, 0};
// For the odd quarters: fields of the first kind stay, and the stripe recolours the second. An
// even stripe does so in even rows (index 1 gives 2), an odd one in odd rows (index 6).
constexpr int kSlidingSecondVertical[8] = {0, 2, 0, 1, 1, 0, 2, 0};
// The same with the stripes exchanged: now index 3 gives 2 and index 1 stays 1.
constexpr int kSlidingSecondHorizontal[8] = {0, 1, 0, 2, 2, 0, 1, 0};

}  // namespace

void PaintGradient(const FlatStep &step) {
    // With 3 colours, position 250 is halfway from colour 2 to colour 0, so the loop closes
    // without a jump.
    const int from = step.position / kGradientSteps % step.count;
    step.frame.Fill(MixPixels(float(step.position % kGradientSteps) / kGradientSteps,
                              step.colors[size_t((from + 1) % step.count)], step.colors[size_t(from)]));
}

void PaintWave(const FlatStep &step) {
    // Where in a band the mixing with the next colour begins: size 10 and fadeSize 2 give 0.6, so
    // at 0.8 the colours are mixed half and half. With fadeSize 0 it is 1, which `within` never
    // reaches, and the division below is not run.
    const float edgeStart = 1 - float(step.fadeSize) / float(std::max(step.size / 2, 1));
    const bool fades = step.fade && step.size > 1;
    PaintAcross(step, [&](int line) {
        const int distance = step.Phase(!step.sens) + line;
        const int band = distance / step.size % step.count;
        const float within = float(distance % step.size) / float(step.size);
        if (!fades || within < edgeStart) {
            return step.colors[size_t(band)];
        }
        return MixPixels((within - edgeStart) / (1 - edgeStart), step.colors[size_t((band + 1) % step.count)],
                         step.colors[size_t(band)]);
    });
}

void PaintLines(const FlatStep &step) {
    const int pitch = step.size + step.space;
    const bool fades = step.fade && step.size > 1 && step.fadeSize != 1;
    PaintAcross(step, [&](int line) {
        const int distance = step.Phase(!step.sens) + line;
        const int within = distance % pitch;
        if (within >= step.size) {
            return step.Background();
        }
        // Lines skip colour 0: with 4 colours they take 1, 2, 3, 1 and so on. The max keeps the
        // divisor above 0 when there is only one.
        const QRgb color = step.colors[size_t(distance / pitch % std::max(step.count - 1, 1) + 1)];
        // Both edges fade: with size 10 and fadeSize 3, pixel 0 is pure background, pixels 1 and 9
        // have a third of the colour, and 3 to 7 all of it.
        const int fromEdge = std::min(within, step.size - within);
        if (!fades || fromEdge >= step.fadeSize) {
            return color;
        }
        return MixPixels(float(fromEdge) / float(step.fadeSize), color, step.Background());
    });
}

void PaintGrid(const FlatStep &step) {
    const int pitch = step.size + step.space;
    const int phase = step.Phase(!step.sens);
    step.frame.Paint([=](int x, int y) {
        // Here `space` is the breadth of the lines and `size` that of the fields. One phase shifts
        // both axes, so the grid moves diagonally.
        const bool onLine = (phase + y) % pitch < step.space || (phase + x) % pitch < step.space;
        return step.colors[onLine ? 0 : 1];
    });
}

void PaintCheckerboard(const FlatStep &step) {
    const auto isOdd = [size = step.size](int place) { return place / size % 2; };
    if (step.fade) {
        // With fading nothing slides: each position is a whole quarter, and only its first two
        // colours are used.
        const int *inks = kBoardColors[step.position % 4];
        step.frame.Paint([&](int x, int y) { return step.colors[size_t(inks[isOdd(x) ^ isOdd(y)])]; });
        return;
    }
    // A quarter lasts `size` positions: with size 8, position 20 is in quarter 2.
    const int quarter = step.position / step.size % 4;
    const int *second = step.vertical ? kSlidingSecondVertical : kSlidingSecondHorizontal;
    const int *choices = quarter % 2 ? second : kSlidingFirst;
    const int phase = step.Phase(!step.sens);
    step.frame.Paint([&](int x, int y) {
        const int place = 4 * isOdd(y) + 2 * isOdd(phase + (step.vertical ? y : x)) + isOdd(x);
        return step.colors[size_t(kBoardColors[quarter][choices[place]])];
    });
}

void PaintTubes(const FlatStep &step) {
    step.frame.Fill(step.Background());
    // Upright tubes stand side by side: their places lie across the vertical.
    const int places = LengthAcross(step.frame, step.vertical);
    for (int tube = 0; tube < std::max(1, places / (2 * step.size)); ++tube) {
        FillAlong(step, 0, LengthAlong(step.frame, step.vertical), step.state.random.UpTo(places - 1), step.size + 1,
                  step.colors[size_t(step.state.ink)]);
        // The ink stays in the state, so the next picture goes on with the following colour.
        step.state.ink = step.NextInk(step.state.ink);
    }
}

void PaintCurtain(const FlatStep &step) {
    step.frame.Fill(step.Background());
    const int length = LengthAlong(step.frame, step.vertical);
    // Rounded up, so that a partial band at the edge counts: 30 pixels with space 4 make 8.
    const int bands = (LengthAcross(step.frame, step.vertical) + step.space - 1) / step.space;
    int ink = 0;
    // Every picture is painted anew from step 0, so it depends on the position and settings alone,
    // and the work grows with the position.
    for (int done = 0; done < step.position; ++done) {
        const int within = done % step.size;
        if (within == 0) {
            ink = step.NextInk(ink);
        }
        const QRgb color = MixPixels(float(within) / float(step.size), step.colors[size_t(step.NextInk(ink))],
                                     step.colors[size_t(ink)]);
        const int along = step.sens ? length - 1 - done % length : done % length;
        // With length 32 and space 4, step 70 lies 6 along in band 2, which starts at 8 across.
        // With `sens` the 6 becomes 25.
        FillAlong(step, along, 1, done / length % bands * step.space, step.space, color);
    }
}

void PaintDivisions(const FlatStep &step) {
    const int cell = step.state.cellSize;
    if (cell == 0) {
        step.frame.Fill(step.Background());
    } else {
        step.frame.Paint(
            [&, count = step.count](int x, int y) { return step.colors[size_t((x / cell + y / cell) % count)]; });
    }
    // Each call leaves the cell size for the next one: after the background a 64 pixel wide frame
    // gets 64, 32 and so on down to 1, then 64 again. Odd sizes round up, so 5 is followed by 3.
    step.state.cellSize = cell > 1 ? (cell + 1) / 2 : std::max(step.frame.width, step.frame.height);
}
