/*
 * Draws colour sequences for a row of cells. Each sequence settles on a frame count, allocates the
 * frames and paints them one by one, and gives up with 0 when there would be too many. Where a
 * direction is a matter of time, the same pictures are stored from the last frame to the first. A
 * sequence that comes back is drawn one way only: the caller mirrors from the returned count on,
 * so that has to be the number of frames painted.
 */
#include "tarvik/effects/frames/color_sequences.h"

#include <QtCore/QRandomGenerator>
#include <algorithm>
#include <vector>

#include "tarvik/effects/frames/color_frames.h"

namespace {

// A count above the limit becomes 4097: that fits an int, and Allocate still refuses it.
int LimitFrames(qint64 frames) {
    return int(std::min<qint64>(frames, CColorFrames::kMaxFrames + 1));
}

}  // namespace

Rgbw BlendFrameColors(const Rgbw &a, const Rgbw &b, double share) {
    const auto blend = [share](int from, int to) {
        // Equal values skip the sum, which could come out a hair too low and lose one when the
        // fraction is dropped.
        return from == to ? quint8(from) : quint8(from * (1 - share) + to * share);
    };
    return {blend(a.red, b.red), blend(a.green, b.green), blend(a.blue, b.blue), blend(a.white, b.white)};
}

/// Colours side by side that move by `step` cells a frame until the pattern is back at its start.
int DrawRainbow(CColorSequence &s) {
    // With 3 colours, size 4 and step 2 the pattern is 12 cells long and takes 6 frames; a seventh
    // would start at place 12, which looks like place 0.
    const int count = LimitFrames(qint64(s.number) * s.size / s.step);
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        // The place grows with the frame, so in drawing order the colours run towards cell 0.
        // Storing the last frame first makes them run the other way unless the effect is reversed.
        Rgbw *frame = s.Frame(f, count, !s.effect.reverse);
        for (int cell = 0; cell < s.cells; ++cell) {
            const int place = f * s.step + cell;
            const int color = place / s.size % s.number;
            frame[cell] = s.Color(color);
            if (s.effect.hasFade) {
                // With size 4 the shares within a block are 0, 0.25, 0.5 and 0.75, so the next
                // block starts with its pure colour.
                frame[cell] =
                    BlendFrameColors(frame[cell], s.Color((color + 1) % s.number), double(place % s.size) / s.size);
            }
        }
    }
    return count;
}

/// A band that crosses the cells, or goes round when it is continuous.
int DrawWave(CColorSequence &s) {
    const bool isRound = s.effect.continuous;
    if (s.effect.hasFade) {
        s.size = std::max(s.size, 2);
    }
    // This asks the effect's own number, because the limited one is at least 1 and would hide a
    // fade size of 0.
    const bool fades = s.effect.hasFade && s.effect.fadeSize > 0;
    // Without a turn the band also needs its own length to leave. With 10 cells, size 3 and step 1
    // there are 13 frames: in the first the band is still outside at -3 to -1, in the last only
    // cell 9 is lit.
    const int count = LimitFrames((isRound ? s.cells : qint64(s.cells) + s.size) / s.step);
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    int color = 1;
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Background(f, count, s.effect.reverse);
        // The band without a turn ends at its head, the round one begins there.
        const int head = f * s.step;
        const int first = isRound ? head : head - s.size;
        for (int i = 0; i < s.size; ++i) {
            const int cell = first + i;
            if (!isRound && (cell < 0 || cell >= s.cells)) {
                continue;
            }
            double background = 0;
            // With size 8 and fade size 2 the background's share is 1, 0.5 and 0 at the cells 0 to
            // 2 of the band, and 0 and 0.5 at 6 and 7.
            if (fades && i <= s.fadeSize) {
                background = double(s.fadeSize - i) / s.fadeSize;
            } else if (fades && i >= s.size - s.fadeSize) {
                background = double(i + s.fadeSize - s.size) / s.fadeSize;
            }
            frame[cell % s.cells] = BlendFrameColors(s.Color(color), s.Color(0), background);
        }
        // With fewer than three colours the band keeps colour 1; otherwise it takes the next one
        // after every `size` frames.
        if (s.number >= 3 && (f + 1) % s.size == 0) {
            color = s.Next(color);
        }
    }
    return count;
}

/// Grows from the middle to both ends, and shrinks again.
int DrawHalfWave(CColorSequence &s) {
    const int size = std::max(s.size / 2, 1);
    const int count = std::max(s.cells - 1, 1) / s.step;
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    const int half = (s.cells + 1) / 2, middle = s.cells / 2;
    int f = 0;
    // With 9 cells and step 1 there are 8 frames. Those from 0 to 4 are drawn, and the caller's
    // mirroring fills 5 to 7 from 2 to 0.
    for (; f < s.frames.Count() && (f == 0 || f * s.step < half); ++f) {
        Rgbw *frame = s.Background(f, 0, false);
        // The last frame drawn goes right to the ends, even if the step doesn't hit them: with 9
        // cells and step 2 the reach is 0, 2 and 4.
        const int reach = (f + 1) * s.step < half ? f * s.step : half - 1;
        int from = 1, to = s.number < 3 ? 1 : 2;
        for (int i = 0; i <= reach; ++i) {
            if (i > 0 && i % size == 0) {
                from = s.Next(from);
                to = s.Next(from);
            }
            const int cell = middle + i;
            frame[cell] = BlendFrameColors(s.Color(from), s.Color(to), double(i % size) / size);
            frame[s.cells - 1 - cell] = frame[cell];
        }
    }
    return f;
}

// Lights `size` cells at random in each frame, or all of them if there are fewer. The colour runs
// on from one frame to the next instead of starting again.
int DrawRandom(CColorSequence &s) {
    constexpr int kFrames = 40;
    if (!s.Allocate(kFrames)) {
        return 0;
    }
    int color = 1;
    std::vector<bool> lit;
    for (int f = 0; f < kFrames; ++f) {
        Rgbw *frame = s.Background(f, 0, false);
        lit.assign(size_t(s.cells), false);
        for (int i = 0; i < std::min(s.size, s.cells); ++i) {
            int cell = QRandomGenerator::global()->bounded(s.cells);
            // A cell that is taken passes the turn to the next free one. There is one, since no
            // more cells are lit than exist, so the search ends.
            while (lit[size_t(cell)]) {
                cell = (cell + 1) % s.cells;
            }
            lit[size_t(cell)] = true;
            frame[cell] = s.Color(color);
            color = s.Next(color);
        }
    }
    return kFrames;
}

/// Blocks that shrink to their middle, and grow again.
int DrawWagons(CColorSequence &s) {
    // Room for both ways, although only the first half is drawn here: this kind is mirrored
    // without the effect asking for it, so Allocate doesn't double the count.
    if (!s.Allocate(2 * s.size)) {
        return 0;
    }
    for (int f = 0; f < s.size; ++f) {
        Rgbw *frame = s.Background(f, 0, false);
        int color = 1;
        for (int start = 0; start < s.cells; start += 2 * s.size) {
            // A block is twice `size` long and loses a cell at both ends in each frame. With size
            // 3 the first one covers cells 0 to 5, then 1 to 4, then 2 and 3.
            for (int cell = start + f; cell < std::min(start + 2 * s.size - f, s.cells); ++cell) {
                frame[cell] = s.Color(color);
            }
            color = s.Next(color);
        }
    }
    return s.size;
}

/// Even and odd blocks change colour in turn: at once, or sweeping across the block.
int DrawFourColors(CColorSequence &s) {
    // The colours of the even and the odd blocks, and what the one that changes comes to.
    struct Quarter {
        int even, odd, evenNext, oddNext;
    };
    // In each row just one of the two colours changes, and the next row starts with the result.
    // The last row ends where the first begins, so the sequence can repeat without a jump.
    static constexpr Quarter kQuarters[] = {{0, 1, 2, 1}, {2, 1, 2, 3}, {2, 3, 0, 3}, {0, 3, 0, 1}};
    const int block = 2 * s.size;
    const bool sweeps = !s.effect.continuous;
    const int count = sweeps ? LimitFrames(qint64(s.size) * 4 / s.step) : 4;
    if (!s.Allocate(count)) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Frame(f, count, sweeps && !s.effect.reverse);
        const int quarter = f < count / 4 ? 0 : f < count / 2 ? 1 : f < 3 * count / 4 ? 2 : 3;
        const Quarter &colors = kQuarters[quarter];
        for (int cell = 0; cell < s.cells; ++cell) {
            const bool isEven = cell % block < s.size;
            // The change enters at the block's last cell. With size 4 and step 1, frame 1 changes
            // cell 3 and frame 2 cells 2 and 3; frame 4 begins the next quarter with the whole
            // block changed.
            const bool hasChanged = sweeps && (f * s.step + cell) % block >= s.size;
            frame[cell] = s.Color(isEven ? (hasChanged ? colors.evenNext : colors.even)
                                         : (hasChanged ? colors.oddNext : colors.odd));
        }
    }
    return count;
}

/// Every so many cells one is lit, and the lit ones move on.
int DrawInterleaved(CColorSequence &s) {
    // With 12 cells and size 3 every fourth cell is lit. Three colours then take 8 frames: colour
    // 1 in the first four, colour 2 in the others.
    const int lit = s.cells / std::max(s.size, 2), distance = std::max(lit, 1);
    const int count = LimitFrames(qint64(lit) * (s.number - 1));
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Background(f, count, s.effect.reverse);
        const Rgbw color = s.Color((f / distance + 1) % s.number);
        for (int cell = f % distance; cell < s.cells; cell += distance) {
            frame[cell] = color;
        }
    }
    return count;
}

/// Blocks of all colours, half as long in each frame.
int DrawHalvingBlocks(CColorSequence &s) {
    std::vector<int> lengths{s.cells};
    // An odd length is rounded up before it is halved, and the loop ends once it has stored a 1: 8
    // cells give 8, 4, 2, 1 and 5 cells give 5, 3, 2, 1.
    for (int even = 4; s.cells >= 2 && even > 3;) {
        even = lengths.back() + lengths.back() % 2;
        lengths.push_back(even / 2);
    }
    const bool isSingle = s.cells < 2 && !s.comesBack;  // even then there are two frames
    if (!s.Allocate(isSingle ? 2 : qint64(lengths.size()))) {
        return 0;
    }
    for (size_t f = 0; f < lengths.size(); ++f) {
        Rgbw *frame = s.Frame(int(f), 0, false);
        for (int cell = 0; cell < s.cells; ++cell) {
            frame[cell] = s.Color(cell / lengths[f] % s.number);
        }
    }
    return int(lengths.size());
}

/// Colours that fade into each other, the same from the middle to both ends.
int DrawCentreFade(CColorSequence &s) {
    const int count = LimitFrames(qint64(s.fadeSize) * s.number);
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Frame(f, 0, false);
        const int base = int(qint64(f) * s.fadeSize % s.number);
        const double share = double(f % s.fadeSize) / s.fadeSize;
        // The offsets end at the last cell for even and odd numbers alike: 8 cells are drawn from
        // 4 to 7, 9 cells from 4 to 8, and the other half is copied.
        for (int i = 0; i <= (s.cells - 1) / 2; ++i) {
            const int color = (base + (i % s.size == 0 ? 0 : 1)) % s.number;
            const int cell = s.cells / 2 + i;
            frame[cell] = BlendFrameColors(s.Color((color + 1) % s.number), s.Color(color), share);
            frame[s.cells - 1 - cell] = frame[cell];
        }
    }
    return count;
}

/// Blocks run to one end and stay there until all cells are covered.
int DrawStack(CColorSequence &s) {
    // One frame for the empty start and one for each move of a block. With 6 cells and size 2 the
    // blocks travel 6, 4 and 2 cells, which makes 13 frames.
    qint64 wanted = qint64(s.cells) + 1;
    for (int distance = s.cells; distance > s.size;) {
        distance -= s.size;
        wanted += distance;
    }
    const int count = LimitFrames(std::max<qint64>(wanted, 2));
    if (!s.Allocate(count)) {
        return 0;
    }

    // Drawn as if the stack grew from cell 0; the other side is the mirror image.
    const bool fromStart = s.effect.reverse;
    // The direction turns the cells and not the frames, because a stack played backwards would
    // shrink.
    const auto place = [&s, fromStart](int cell) { return fromStart ? cell : s.cells - 1 - cell; };
    s.Background(0, 0, false);
    std::vector<Rgbw> stack(size_t(s.cells), s.Color(0));
    int top = 0, block = s.cells, color = 1;
    for (int f = 1; f < count; ++f) {
        Rgbw *frame = s.Background(f, 0, false);
        block = std::max(block - 1, 0);
        for (int cell = 0; cell < top; ++cell) {
            frame[place(cell)] = stack[size_t(cell)];
        }
        for (int cell = block; cell < std::min(block + s.size, s.cells); ++cell) {
            frame[place(cell)] = s.Color(color);
        }
        if (block > top) {
            continue;
        }
        // The block has arrived, so the picture becomes the new stack. It is kept in drawing
        // order, since later frames pass it through `place` again.
        for (int cell = 0; cell < s.cells; ++cell) {
            stack[size_t(cell)] = frame[place(cell)];
        }
        top = std::min(top + s.size, s.cells - 1);
        block = s.cells;
        color = s.Next(color);
    }
    return count;
}

/// Two bars move from both ends to the middle, in a new colour each time.
int DrawConvergingBars(CColorSequence &s) {
    const int half = std::max(s.cells / 2, 1);
    // Each colour but the background gets one run to the middle: 10 cells and 3 colours make 10
    // frames, five for each.
    const int count = LimitFrames((s.number - 1) * qint64(s.cells) / 2);
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Background(f, count, !s.effect.reverse);
        const Rgbw color = s.Color((f / half + 1) % s.number);
        for (int cell = f % half; cell < std::min(f % half + s.size, s.cells / 2); ++cell) {
            frame[cell] = frame[s.cells - 1 - cell] = color;
        }
    }
    return count;
}

/// Bars that start from the two ends in turn.
int DrawAlternatingBars(CColorSequence &s) {
    // With 12 cells, size 3 and 3 colours there are 8 frames. The bars start at 0, 0, 3, 3, 6, 6,
    // 9, 9, the odd frames count from the other end, and colour 2 takes over at frame 4.
    const int count = LimitFrames((s.number - 1) * qint64(s.cells) / s.size);
    if (!s.Allocate(std::max(count, 2))) {
        return 0;
    }
    for (int f = 0; f < count; ++f) {
        Rgbw *frame = s.Background(f, count, s.effect.reverse);
        const int start = f / 2 * s.size % s.cells;
        const Rgbw color = s.Color((f * s.size / s.cells + 1) % s.number);
        const bool fromEnd = f % s.cells % 2 != 0;
        for (int cell = start; cell < std::min(start + s.size, s.cells); ++cell) {
            frame[fromEnd ? s.cells - 1 - cell : cell] = color;
        }
    }
    return count;
}
