// Flat patterns of things that travel, and so depend on the step before.
#include "grelmo/effects/patterns/flat_painters.h"

namespace {

/// The part of a bubble's radius that is hollow.
constexpr float kHollow = 0.3f;
/// Marks the pixels that no bubble has taken yet; all colours are opaque.
constexpr QRgb kFree = 0;

// Moves `place` by one between 0 and length - 1 and turns it at both ends. With a length of 5, a
// bubble at 0 gets motion 1, arrives at 4 with motion 4, then gets motion -1 and goes back to 3.
// The length must be at least 2, since in a single line the step away from 0 would leave the
// range.
void Sway(int &place, int &motion, int length, CEffectRandom &random) {
    if (place == 0) {
        motion = 1;
    } else if (place + 1 == length) {
        motion = -1;
    } else if (std::abs(motion) == length) {
        motion = random.UpTo(100) % 2 ? -2 : 2;
    } else {
        motion += motion > 0 ? 1 : -1;
    }
    place += motion > 0 ? 1 : -1;
}

void MoveBubble(const FlatStep &step, FlatPatternState::Bubble &bubble) {
    // References into the centre itself, so that the changes below move the bubble.
    int &along = step.vertical ? bubble.centre.ry() : bubble.centre.rx();
    int &across = step.vertical ? bubble.centre.rx() : bubble.centre.ry();
    const int breadth = LengthAcross(step.frame, step.vertical);
    // One that starts outside, or in a single line, would never meet an edge to turn at.
    across = std::clamp(across, 0, std::max(breadth - 1, 0));
    if (breadth > 1) {
        Sway(across, bubble.motion, breadth, step.state.random);
    }
    // Far enough out that the jump to the other side isn't seen. With a length of 10 and a radius
    // of 2 the bound is 14: a bubble that would reach 15 goes on at -14, where it covers no pixel
    // of the frame.
    const int bound = 2 * step.size + LengthAlong(step.frame, step.vertical);
    along += step.sens ? -1 : 1;
    if (std::abs(along) > bound) {
        along = step.sens ? bound : -bound;
    }
}

/// Into the pixels that are still free.
void PaintBubble(const FlatStep &step, const QPoint &centre, QRgb color) {
    const int radius = step.size;
    const float hollow = kHollow * float(radius);
    const int left = std::max(centre.x() - radius, 0);
    const int right = std::min(centre.x() + radius, step.frame.width);
    for (int y = std::max(centre.y() - radius, 0); y < std::min(centre.y() + radius, step.frame.height); ++y) {
        QRgb *row = step.frame.Row(y);
        for (int x = left; x < right; ++x) {
            const int squared = (x - centre.x()) * (x - centre.x()) + (y - centre.y()) * (y - centre.y());
            // A pixel belongs to the first bubble that reaches it, so earlier bubbles lie above
            // later ones. A hollow middle counts as taken too.
            if (row[x] != kFree || squared >= radius * radius) {
                continue;
            }
            // 0 within the hollow and 1 at the edge: with a radius of 10 the hollow is 3, and a
            // distance of 6.5 gives 0.5.
            const float rim = std::max(std::sqrt(float(squared)) - hollow, 0.0f) / (float(radius) - hollow);
            row[x] = step.fade ? MixPixels(rim, color, step.Background()) : color;
        }
    }
}

/// Lets the block fall by one place. The line is counted from where the blocks come.
void DropBlock(const FlatStep &step) {
    FlatPatternState &state = step.state;
    const int last = int(state.line.size()) - 1;
    // Keeps the loop below within the line.
    state.stackTop = std::min(state.stackTop, last);
    state.blockEnd = std::min(state.blockEnd + 1, state.stackTop);
    const int blockStart = state.blockEnd - step.size + 1;
    // Repaints all places that are still free, which also wipes out where the block was a step
    // ago. Places beyond stackTop hold the stack and stay as they are.
    for (int place = 0; place <= state.stackTop; ++place) {
        const bool inBlock = place >= blockStart && place <= state.blockEnd;
        state.line[size_t(place)] = step.colors[size_t(inBlock ? state.ink : 0)];
    }
    // The block has landed and becomes part of the stack. In 10 places a block of 3 lands on 7 to
    // 9, so the next one falls as far as 6.
    if (state.blockEnd == state.stackTop) {
        state.stackTop = std::max(blockStart - 1, 0);
        state.blockEnd = -1;
        state.ink = step.NextInk(state.ink);
    }
}

}  // namespace

void PaintFountain(const FlatStep &step) {
    CFountain &fountain = step.state.fountain;
    const int nozzles = LengthAcross(step.frame, step.vertical);
    const int edge = step.sens ? LengthAlong(step.frame, step.vertical) - 1 : 0;
    // Frames may have been left out, so the picture catches up step by step.
    for (int i = 0; i < step.steps; ++i) {
        step.frame.Shift(step.vertical, step.sens);
        // Ages before it throws, so that a new drop has age 0 and shows its full colour at the
        // edge.
        fountain.Age();
        for (int drop = 0; drop < std::max(1, nozzles / kPixelsPerDrop); ++drop) {
            fountain.Throw(std::min(step.state.random.UpTo(nozzles + 1), nozzles - 1));
        }
        for (int nozzle = 0; nozzle < nozzles; ++nozzle) {
            FillAlong(step, edge, 1, nozzle, 1, fountain.ColorAt(nozzle, step));
        }
    }
}

void PaintBubbles(const FlatStep &step) {
    step.frame.Fill(kFree);
    int ink = 0;
    for (FlatPatternState::Bubble &bubble : step.state.bubbles) {
        MoveBubble(step, bubble);
        // Starts from 0 in every frame, so a bubble keeps its colour: with 3 colours they get 1,
        // 2, 1, 2 and so on.
        ink = step.NextInk(ink);
        PaintBubble(step, bubble.centre, step.colors[size_t(ink)]);
    }
    // Has to wait for the last bubble, because background put in earlier would look taken.
    std::replace(step.frame.data, step.frame.data + step.frame.Count(), kFree, step.Background());
}

void PaintStack(const FlatStep &step) {
    FlatPatternState &state = step.state;
    const int last = int(state.line.size()) - 1;
    // A new round begins with an empty line, and no block falls in this frame.
    if (step.position == 0) {
        state.ink = 1;
        state.blockEnd = -1;
        state.stackTop = last;
        std::fill(state.line.begin(), state.line.end(), step.Background());
    }
    for (int i = 0; i < step.steps && step.position > 0; ++i) {
        DropBlock(step);
    }
    // The line starts where the blocks come from, so it is read backwards when they run left or
    // up.
    PaintAcross(step, [&](int place) { return state.line[size_t(step.sens ? last - place : place)]; });
}
