/*
 * Holds the building blocks that flat and spatial patterns share: the step with its colours turned
 * into pixels, diamonds, frame lines, turning beams and the trails of a fountain. The shapes
 * follow from a phase or a position alone, while a fountain's ages carry over from step to step.
 */
#include "grelmo/effects/patterns/pattern_step.h"

// The count is cut to the colours there are, because a fountain's may be a larger number of drops.
PatternStep::PatternStep(const PatternSettings &settings, int position, int period)
    : count(std::min(settings.colorCount, kEffectColorCount)),
      size(settings.size),
      space(settings.space),
      fadeSize(settings.fadeSize),
      fade(settings.fade),
      sens(settings.sens),
      position(position),
      period(period) {
    std::transform(settings.colors.begin(), settings.colors.end(), colors.begin(), PixelOf);
}

void PaintRhombus(const Pixels &pixels, const PatternStep &step, int phase) {
    // The middle line of an odd side repeats its neighbour.
    const int lastColumn = std::max(pixels.width / 2 - 1, 0);
    // Works out the upper left quarter and mirrors it. With 5 rows the last index is 1, so row 2
    // repeats row 1.
    const int lastRow = std::max(pixels.height / 2 - 1, 0);
    for (int y = 0; y < (pixels.height + 1) / 2; ++y) {
        QRgb *row = pixels.Row(y);
        for (int x = 0; x < (pixels.width + 1) / 2; ++x) {
            row[x] = row[pixels.width - 1 - x] =
                step.Band(float(std::min(x, lastColumn) + std::min(y, lastRow) + phase));
        }
        if (y < pixels.height / 2) {
            std::copy_n(row, pixels.width, pixels.Row(pixels.height - 1 - y));
        }
    }
}

void PaintFrameLines(const Pixels &pixels, int left, int top, int thickness, QRgb color) {
    // Stops at the centre: of 10 columns, a line from column 4 on gets 1, and its mirror image is
    // column 5.
    const int columns = std::min(thickness, int(CentreOf(pixels.width)) + 1 - left);
    const int rows = std::min(thickness, int(CentreOf(pixels.height)) + 1 - top);
    pixels.Fill(left, 0, columns, pixels.height, color);
    pixels.Fill(pixels.width - left - columns, 0, columns, pixels.height, color);
    pixels.Fill(0, top, pixels.width, rows, color);
    pixels.Fill(0, pixels.height - top - rows, pixels.width, rows, color);
}

// Time for the first colour, which comes last, to get to the centre: 3 colours with size 2 and
// space 2 on 10 by 10 pixels need 8 + 5 = 13 steps.
int LinesPeriod(const PatternSettings &settings, const QSize &size) {
    return (settings.size + settings.space) * (settings.colorCount - 1) +
           (std::max(size.width(), size.height()) + 1) / 2;
}

CBeams::CBeams(const PatternStep &step, bool twoEnded, int extent) : step(step), twoEnded(twoEnded) {
    const int beams = std::max(step.count - 1, 1);
    const double turn = twoEnded ? M_PI : 2 * M_PI;
    // A beam fills size / extent of its share of the turn, so beams as wide as the extent touch.
    halfWidth = float(step.size * turn / 2 / (beams * extent));
    // From half a turn on the cosine would rise again; -2 lies below any cosine and takes in every
    // direction.
    leastCosine = halfWidth < float(M_PI) ? std::cos(halfWidth) : -2;
    for (int beam = 1; beam < step.count; ++beam) {
        const double angle = step.Phase(step.sens) * turn / step.period + (beam - 1) * turn / beams;
        sines[size_t(beam)] = float(std::sin(angle));
        cosines[size_t(beam)] = float(std::cos(angle));
    }
}

void CFountain::Age() {
    for (int &age : ages) {
        // Stops at the longest trail, where a nozzle shows background whatever the size.
        age = std::min(age + 1, kLongestTrail);
    }
}

QRgb CFountain::ColorAt(int nozzle, const PatternStep &step) const {
    const int age = ages[size_t(nozzle)];
    // A trail of 4 gives the drop's colour shares of 1, 0.75, 0.5 and 0.25 at ages 0 to 3, then
    // background.
    const int trail = std::min(step.size, kLongestTrail);
    return age < trail ? MixPixels(1 - float(age) / float(trail), step.colors[1], step.Background())
                       : step.Background();
}
