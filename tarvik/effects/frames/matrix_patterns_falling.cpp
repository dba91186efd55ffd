/*
 * Draws drops, bubbles, bars, bricks and a curtain by simulation: what a frame shows depends on
 * state that the loop carries on, so the loops must run through the frames in rising order. Start
 * allocates the frames and has to come before the first one is touched. Drops and bubbles are set
 * cell by cell. The others compose a line of colours and let DrawLine spread it over the cells,
 * for which UseBands or UseLanes must have laid out the places.
 */
#include <QtCore/QRandomGenerator>
#include <algorithm>

#include "tarvik/effects/frames/matrix_painter.h"

// Patterns in which things fall, rise or pile up: each frame goes on from the one before.

namespace {

// Takes one number from Qt's global generator as the seed of a new one, so that two runs of the
// same effect can differ.
QRandomGenerator SeedRandom() {
    return QRandomGenerator(QRandomGenerator::global()->generate());
}

}  // namespace

/// Drops with a fading trail that enter at one edge and cross the matrix.
void DrawFountain(CMatrixPainter &s) {
    const bool isVertical = s.effect.vertical;
    const int edge = isVertical ? s.columns : s.rows;
    const int way = isVertical ? s.rows : s.columns;
    // Turns a place on the entry edge and a distance from it into a cell index, so that the loops
    // below can treat all directions alike. With 8 columns and 4 rows, vertical and reversed,
    // across 2 and passed 0 give row 3 and thus cell 3 * 8 + 2 = 26.
    const auto getCell = [&](int across, int passed) {
        const int along = s.effect.reverse ? way - 1 - passed : passed;
        return isVertical ? along * s.columns + across : across * s.columns + along;
    };
    // From the drop to the background.
    std::vector<Rgbw> trail;
    // With a size of 4 the shares of the drop colour are 1, 0.75, 0.5 and 0.25; the pure
    // background is not part of the trail.
    for (int i = 0; i < s.size; ++i) {
        trail.push_back(BlendColors(1 - float(i) / float(s.size), s.Color(1), s.Color(0)));
    }

    QRandomGenerator random = SeedRandom();
    const auto addDrops = [&](Rgbw *frame) {
        // One drop for every ten places of the edge, but at least one: 35 places get 3. Two may
        // fall on the same place.
        for (int i = 0; i < std::max(edge / 10, 1); ++i) {
            frame[getCell(std::min(random.bounded(edge + 1), edge - 1), 0)] = s.Color(1);
        }
    };

    const int count = s.Start(std::max((s.size + 6 * way) / s.step, 1), 1);
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Background(k, count, false);
        if (k == 0) {
            addDrops(frame);
            continue;
        }
        const Rgbw *before = s.frames[k - 1];
        for (int across = 0; across < edge; ++across) {
            const int first = getCell(across, 0);
            // The cell at the edge takes the colour that follows its last one in the trail. The
            // final colour is left out of the search because nothing follows it; a cell that had
            // it, or the background, stays background.
            const auto place = std::find(trail.begin(), trail.end() - 1, before[first]);
            if (place != trail.end() - 1) {
                frame[first] = *(place + 1);
            }
            // The other cells copy their neighbour nearer to the edge, so everything moves one
            // cell a frame; `step` only changes the number of frames.
            for (int passed = 1; passed < way; ++passed) {
                frame[getCell(across, passed)] = before[getCell(across, passed - 1)];
            }
        }
        // The last drops leave in time for the next pass.
        if (k < count - s.rows - s.size) {
            addDrops(frame);
        }
    }
}

namespace {

struct Bubble {
    int across = 0, along = 0;
    int drift = 0;  // how far it went to one side; negative to the other
};

// Turns a bubble back at both edges. In between, `drift` moves away from 0 by one a call, and when
// its size equals `width` chance picks the side anew. The drift is settled before the bubble
// moves: with a width of 10, one at 9 gets -1 and goes to 8 in the same call.
void Drift(Bubble &bubble, int width, QRandomGenerator &random) {
    if (bubble.across == 0) {
        bubble.drift = 1;
    } else if (bubble.across == width - 1) {
        bubble.drift = -1;
    } else if (std::abs(bubble.drift) == width) {
        bubble.drift = random.bounded(2) == 0 ? 2 : -2;
    } else {
        bubble.drift += bubble.drift > 0 ? 1 : -1;
    }
    bubble.across += bubble.drift > 0 ? 1 : -1;
}

void DrawBubble(CMatrixPainter &s, Rgbw *frame, int x, int y, Rgbw color) {
    const double hollow = 0.3 * s.size;
    // The bounds are cut to the matrix, so a centre outside it draws only the part that reaches
    // in, or nothing.
    for (int row = std::max(y - s.size, 0); row < std::min(y + s.size + 1, s.rows); ++row) {
        for (int column = std::max(x - s.size, 0); column < std::min(x + s.size + 1, s.columns); ++column) {
            const double distance = std::hypot(column - x, row - y);
            if (distance >= s.size) {
                continue;
            }
            // With a fade the middle takes the background colour and the rim that of the bubble:
            // for a size of 10 the share is 0 up to a distance of 3 and 0.5 at 6.5.
            const double share = std::max(distance - hollow, 0.0) / (s.size - hollow);
            frame[row * s.columns + column] = s.effect.hasFade ? BlendColors(float(share), color, s.Color(0)) : color;
        }
    }
}

}  // namespace

/// Bubbles that rise, or cross the matrix, and swing to and fro.
void DrawBubbles(CMatrixPainter &s) {
    constexpr size_t kMaxBubbles = 25;
    // Colour 0 is the background, so a bubble needs a second one, and number - 1 is a divisor
    // below.
    s.number = std::max(s.number, 2);
    const bool isVertical = s.effect.vertical;
    const int way = isVertical ? s.rows : s.columns;
    const int width = isVertical ? s.columns : s.rows;
    QRandomGenerator random = SeedRandom();
    std::vector<Bubble> bubbles;

    const qint64 length = way + qint64(way) * int(kMaxBubbles) / (s.number - 1) + 5 * s.size;
    const int count = s.Start(std::max<qint64>(length / s.step, 1), 1);
    for (int k = 0; k < count; ++k) {
        // A group of number - 1 bubbles joins every `way` frames until there are 25: with 4
        // colours they come in threes.
        for (int i = 1; k % way == 0 && i < s.number && bubbles.size() < kMaxBubbles; ++i) {
            Bubble bubble;
            bubble.across = random.bounded(width + 1);
            const int start = random.bounded(way + 1);
            // Twice the size keeps the whole bubble out of sight at first; the random part spreads
            // the group out.
            bubble.along = isVertical ? start + 2 * s.size + way : start - 2 * s.size - way;
            bubble.drift = random.bounded(2) == 0 ? 1 : -1;
            bubbles.push_back(bubble);
        }
        for (Bubble &bubble : bubbles) {
            Drift(bubble, width, random);
            bubble.along += isVertical ? -s.step : s.step;
        }
        Rgbw *frame = s.Background(k, count, s.effect.reverse != isVertical);
        for (size_t i = bubbles.size(); i-- > 0;) {  // the first one covers the others
            const Bubble &bubble = bubbles[i];
            DrawBubble(s, frame, isVertical ? bubble.across : bubble.along, isVertical ? bubble.along : bubble.across,
                       s.Color(int(i) % (s.number - 1) + 1));
        }
    }
}

/// Bars at random places.
void DrawTubes(CMatrixPainter &s) {
    const int count = s.Start(40);
    const int length = s.UseBands(!s.effect.vertical);
    std::vector<Rgbw> line(static_cast<size_t>(length));
    QRandomGenerator random = SeedRandom();
    // Lives outside the loop, so a frame goes on with the colour after that of the last bar.
    int color = 1;
    for (int k = 0; k < count; ++k) {
        std::fill(line.begin(), line.end(), s.Color(0));
        for (int bar = 0; bar < std::max(length / (2 * s.size), 1); ++bar) {
            const int first = random.bounded(length);
            const int last = std::min(first + s.size, length - 1);
            std::fill(line.begin() + first, line.begin() + last + 1, s.Color(color));
            color = s.Next(color);
        }
        s.DrawLine(s.frames[k], line);
    }
}

/// Bars across the whole matrix that pile up at one end.
void DrawBarStack(CMatrixPainter &s) {
    const int length = s.UseBands(s.effect.vertical);
    qint64 total = length + 1;
    // Adds up the way of each bar, which is `size` shorter than the one before. Length 10 and size
    // 3 give 1 + 10 + 7 + 4 + 1 = 23 frames, the first 1 being the empty frame.
    for (int left = length; left > s.size;) {
        left -= s.size;
        total += left;
    }
    const int count = s.Start(total);
    std::vector<Rgbw> pile(size_t(length), s.Color(0));
    int top = 0, bar = length, color = 1;
    for (int k = 0; k < count; ++k) {
        std::vector<Rgbw> line = pile;
        if (k > 0) {
            bar = std::max(bar - 1, 0);
            std::fill(line.begin() + top, line.end(), s.Color(0));
            std::fill(line.begin() + bar, line.begin() + std::min(bar + s.size, length), s.Color(color));
        }
        s.DrawLine(s.frames[k], line, !s.effect.reverse);
        // Until the bar reaches the pile its line is thrown away; only the line in which it lands
        // becomes the new pile.
        if (k == 0 || bar > top) {
            continue;
        }
        pile = line;
        top = std::min(bar + s.size, length - 1);
        bar = length;
        color = s.Next(color);
    }
}

/// Bricks that run through one lane after the other and pile up from the end of the last one.
void DrawBrickStack(CMatrixPainter &s) {
    const int brick = 4 * s.size;
    const int length = s.UseLanes(s.space, false);
    qint64 total = 1;
    // Each brick runs `brick` places less than the one before: 20 places and bricks of 8 take 1 +
    // 20 + 12 + 4 = 37 frames.
    for (int left = length; left > 0; left -= brick) {
        total += left;
    }
    const int count = s.Start(total);
    std::vector<Rgbw> pile(size_t(length), s.Color(0));
    int front = -1, end = length - 1, color = 1;
    for (int k = 0; k < count; ++k) {
        std::vector<Rgbw> line = pile;
        if (k > 0) {
            ++front;
            // A brick enters bit by bit, hence the lower bound: with its front at 2, only places 0
            // to 2 are filled.
            std::fill(line.begin() + std::max(front - brick + 1, 0), line.begin() + front + 1, s.Color(color));
        }
        s.DrawLine(s.frames[k], line, s.effect.reverse);
        if (k == 0 || front < end) {
            continue;
        }
        pile = line;
        end = std::max(end - brick, 0);
        front = -1;
        color = s.Next(color);
    }
}

/// Colours that flow into one another, lane after lane, until they cover the matrix.
void DrawCurtain(CMatrixPainter &s) {
    const int length = s.UseLanes(s.space, s.effect.reverse);
    const int passes = length / s.step;
    const int count = s.Start(passes + (passes % s.step > 0 ? 2 : 1));
    // Fill needs frame 0 to exist, unlike the loops, which simply do nothing without frames.
    if (count == 0) {
        return;
    }
    std::vector<Rgbw> segments;
    int from = 0, to = 1;
    // Makes one entry more than there are places, since `last` can equal `length`: with 10 places
    // and a step of 2, k = 5 asks for entry 10, which wraps to place 0.
    for (int i = 0; i <= length; ++i) {
        if (i % s.size == 0) {
            from = s.Next(from);
            to = s.Next(from);
        }
        segments.push_back(BlendColors(float(i % s.size) / float(s.size), s.Color(to), s.Color(from)));
    }
    s.frames.Fill(0, s.Color(0));
    for (int k = 1; k < count; ++k) {
        int last = s.step < 2 ? k - 1 : k * s.step;
        // The last frame covers what the step leaves over: 10 places in steps of 4 are filled up
        // to 4, 8 and then 9.
        if (s.step > 1 && k == count - 1) {
            last = length - 1;
        }
        std::vector<Rgbw> line(size_t(length), s.Color(0));
        for (int i = 0; i <= last; ++i) {
            line[size_t(i % length)] = segments[size_t(i)];
        }
        s.DrawLine(s.frames[k], line);
    }
}
