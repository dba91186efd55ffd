#include <QtCore/QPointF>
#include <QtCore/QtMath>
#include <algorithm>
#include <cmath>

#include "tarvik/effects/frames/matrix_painter.h"

// Patterns around the middle of the matrix.

namespace {

/// Always between two cells, so that no cell has the distance 0.
double GetCentre(int cells) {
    return cells % 2 == 0 ? cells * 0.5 - 0.5 : cells * 0.5;
}

}  // namespace

void DrawCircles(CMatrixPainter &s) {
    std::vector<double> distances;
    distances.reserve(size_t(s.cells));
    for (int y = 0; y < s.rows; ++y) {
        for (int x = 0; x < s.columns; ++x) {
            distances.push_back(std::hypot(x - GetCentre(s.columns), y - GetCentre(s.rows)));
        }
    }

    const int count = s.Start(qint64(s.number) * s.size / s.step);
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Frame(k, count, !s.effect.reverse);
        for (int cell = 0; cell < s.cells; ++cell) {
            frame[cell] = s.ColorAt(distances[size_t(cell)] + k * s.step);
        }
    }
}

void DrawRhombus(CMatrixPainter &s) {
    std::vector<Rgbw> line(size_t(s.UseDiamonds()));
    const int count = s.Start(qint64(s.number) * s.size / s.step);
    for (int k = 0; k < count; ++k) {
        for (size_t i = 0; i < line.size(); ++i) {
            line[i] = s.ColorAt(k * s.step + int(i));
        }
        s.DrawLine(s.Frame(k, count, s.effect.reverse), line);
    }
}

/// Beams that turn around the middle; without `vertical` each has a second one opposite to it and turns half as far.
void DrawHeadlight(CMatrixPainter &s) {
    const int count = s.Start(s.effect.vertical ? 40 : 20);
    const int beams = s.number - 1;
    const double turn = s.effect.vertical ? 2 * M_PI : M_PI;
    // Each cell lies between two beams: 1.25 is a quarter of the way from the second to the third one, clockwise.
    std::vector<double> places;
    places.reserve(size_t(s.cells));
    for (int y = 0; y < s.rows; ++y) {
        for (int x = 0; x < s.columns; ++x) {
            places.push_back(beams / turn * std::atan2(x - GetCentre(s.columns), s.rows - 1 - y - GetCentre(s.rows)));
        }
    }

    const double halfWidth = double(s.size) / (2 * std::max(s.rows, s.columns));
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Background(k, count, s.effect.reverse);
        for (int cell = 0; cell < s.cells && beams > 0; ++cell) {
            const double place = places[size_t(cell)] - double(k) * beams / count;
            const double nearest = std::floor(place + 0.5);
            const double distance = std::abs(place - nearest);
            if (distance > halfWidth) {
                continue;
            }
            const int beam = int(nearest) % beams;
            const Rgbw color = s.Color(beam < 0 ? beam + beams + 1 : beam + 1);
            frame[cell] = s.effect.hasFade ? BlendColors(float(distance / halfWidth), s.Color(0), color) : color;
        }
    }
}

/// Lines that run from the borders to the middle: columns in colour 1, rows in colour 2.
void DrawBorderLines(CMatrixPainter &s) {
    const int count = s.Start(qint64(s.number) * s.size + (std::max(s.rows, s.columns) + 1) / 2);
    for (int k = 0; k < count; ++k) {
        Rgbw *frame = s.Background(k, count, !s.effect.reverse);
        for (int line = 0; line < s.number; ++line) {
            const int place = k - (s.number - line) * s.size;
            if (place < 0) {
                continue;
            }
            if (place <= (s.columns - 1) / 2) {
                for (int y = 0; y < s.rows; ++y) {
                    frame[y * s.columns + place] = frame[(y + 1) * s.columns - 1 - place] = s.Color(1);
                }
            }
            if (place <= (s.rows - 1) / 2) {
                for (int x = 0; x < s.columns; ++x) {
                    frame[place * s.columns + x] = frame[(s.rows - 1 - place) * s.columns + x] = s.Color(2);
                }
            }
        }
    }
}

/// Large discs whose centres turn around the middle of the matrix; where two overlap, their colours blend.
void DrawEllipse(CMatrixPainter &s) {
    constexpr int kFrames = 32;
    s.number = std::clamp(s.number, 3, 10);
    const int count = s.Start(kFrames);
    const double centreX = s.columns * 0.5, centreY = s.rows * 0.5;
    const double radius = std::hypot(centreX, centreY);
    std::vector<QPointF> discs(size_t(s.number));

    for (int k = 0; k < count; ++k) {
        for (int i = 0; i < s.number; ++i) {
            const double angle = i * 2 * M_PI / s.number + k * M_PI / 16;
            discs[size_t(i)] = {centreX + std::cos(angle) * centreX - std::sin(angle) * centreY,
                                centreY + std::sin(angle) * centreX + std::cos(angle) * centreY};
        }
        Rgbw *frame = s.Background(k, count, s.effect.reverse);
        for (int cell = 0; cell < s.cells; ++cell) {
            const int x = cell % s.columns, y = cell / s.columns;
            const auto getSquare = [&](int disc) {
                const double dx = x - discs[size_t(disc)].x(), dy = y - discs[size_t(disc)].y();
                return dx * dx + dy * dy;
            };
            const auto covers = [&](int disc) { return disc < s.number && getSquare(disc) < radius * radius; };
            int disc = 0;
            while (disc < s.number && !covers(disc)) {
                ++disc;
            }
            if (disc == s.number) {
                continue;
            }
            while (covers(disc + 1)) {
                ++disc;
            }
            frame[cell] = s.Color(disc);
            if (!s.effect.hasFade) {
                continue;
            }
            // The next colour fills the disc; its own shows at the rim, the more so the farther from the middle.
            const double fromCentre = std::hypot(x - centreX, y - centreY) / (0.4 * radius);
            const double rim = (std::sqrt(getSquare(disc)) / radius - 0.9) / 0.1;
            const double share = std::min(fromCentre, 1.0) * std::max(rim, 0.0);
            frame[cell] = BlendColors(float(share), s.Color(disc), s.Color((disc + 1) % s.number));
        }
    }
}
