// Flat patterns that run along the patch order of the pixels.
#include "grelmo/effects/patterns/flat_painters.h"

namespace {

int PatchedCount(const FlatStep &step) {
    return int(step.state.patchOrder.size());
}

// Drops an index outside the patch order and a point outside the frame, so painters may run past
// either end. As unsigned a negative coordinate becomes huge and fails the same comparison.
void SetPatched(const FlatStep &step, int index, QRgb color) {
    if (index < 0 || index >= PatchedCount(step)) {
        return;
    }
    const QPoint &point = step.state.patchOrder[size_t(index)];
    if (unsigned(point.x()) < unsigned(step.frame.width) && unsigned(point.y()) < unsigned(step.frame.height)) {
        step.frame.Row(point.y())[point.x()] = color;
    }
}

}  // namespace

void PaintRainbow(const FlatStep &step) {
    const int count = PatchedCount(step);
    for (int i = 0; i < count; ++i) {
        SetPatched(step, step.sens ? i : count - 1 - i, step.Band(float(i + step.position)));
    }
}

void PaintPatchWave(const FlatStep &step) {
    step.frame.Fill(step.Background());
    const int count = PatchedCount(step);
    const QRgb color = step.colors[size_t(step.state.ink)];
    const int edge = step.fade ? step.fadeSize : 0;
    for (int i = 0; i < step.size && count > 0; ++i) {
        // Distance from the nearer end where it matters: with size 10 and edge 3, pixels 0, 1 and
        // 2 have 0, 1/3 and 2/3 of the colour, pixels 8 and 9 have 2/3 and 1/3. Without fading the
        // edge is 0 and nothing is divided by it.
        const int fromEnd = i <= edge ? i : step.size - i;
        const int index = (step.position + i) % count;
        SetPatched(step, step.sens ? count - 1 - index : index,
                   fromEnd < edge ? MixPixels(float(fromEnd) / float(edge), color, step.Background()) : color);
    }
    // Takes effect from the next picture on.
    if (step.position % step.size == 0) {
        step.state.ink = step.NextInk(step.state.ink);
    }
}

void PaintHalfWave(const FlatStep &step) {
    step.frame.Fill(step.Background());
    const int count = PatchedCount(step);
    int ink = 0;
    for (int i = 0; i <= step.position; ++i) {
        if (i % step.size == 0) {
            ink = step.NextInk(ink);
        }
        const QRgb color = MixPixels(float(i % step.size) / float(step.size), step.colors[size_t(step.NextInk(ink))],
                                     step.colors[size_t(ink)]);
        // The halves grow from the middle: of 10 pixels, step 0 lights 5 and 4, step 1 lights 6
        // and 3. Steps beyond the ends are dropped by SetPatched.
        SetPatched(step, count / 2 + i, color);
        SetPatched(step, count - 1 - count / 2 - i, color);
    }
}

void PaintRandom(const FlatStep &step) {
    const int count = PatchedCount(step);
    if (count == 0) {
        return;
    }
    FlatPatternState &state = step.state;
    step.frame.Fill(step.Background());
    state.taken.assign(size_t(count), false);
    for (int lit = 0; lit < step.size; ++lit) {
        size_t index = size_t(std::min(state.random.UpTo(count), count - 1));
        // Moves on to the next free pixel. One is left as long as fewer than `count` are lit;
        // after that the first test prevents an endless search, and pixels are painted again.
        while (lit < count && state.taken[index]) {
            index = (index + 1) % size_t(count);
        }
        state.taken[index] = true;
        // Centres the square on the pixel: a space of 5 starts 2 pixels to the left and above.
        const QPoint corner = state.patchOrder[index] - QPoint(step.space / 2, step.space / 2);
        step.frame.Fill(corner.x(), corner.y(), step.space, step.space, step.colors[size_t(state.ink)]);
        state.ink = step.NextInk(state.ink);
    }
}
