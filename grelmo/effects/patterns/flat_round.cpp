// Flat patterns around the centre.
#include "grelmo/effects/patterns/flat_painters.h"

namespace {

/// Parts of an ellipse's radius: where its colour has come up from the centre, and where its rim begins.
constexpr float kHubEnd = 0.4f;
constexpr float kRimStart = 0.9f;

float Squared(float x, float y) {
    return x * x + y * y;
}

}  // namespace

void PaintCircles(const FlatStep &step) {
    const float centreX = CentreOf(step.frame.width);
    const float centreY = CentreOf(step.frame.height);
    // A rising phase draws the rings inward, so `sens`, which counts it down, sends them outward.
    // Neither distance nor phase is negative, as Band needs for its unsigned index.
    const float phase = float(step.Phase(step.sens));
    step.frame.Paint([=](int x, int y) { return step.Band(std::sqrt(Squared(x - centreX, y - centreY)) + phase); });
}

void PaintFlatRhombus(const FlatStep &step) {
    // Reversed the other way round from the circles, because PaintRhombus measures from the
    // corners and not from the centre. Both therefore run inward when `sens` is false.
    PaintRhombus(step.frame, step, step.Phase(!step.sens));
}

void PaintHeadlight(const FlatStep &step) {
    const Pixels &frame = step.frame;
    const CBeams beams(step, !step.vertical, std::max(frame.width, frame.height));
    const float centreX = CentreOf(frame.width);
    // Rows count downwards but the beams measure upwards, so this is the centre as seen from the
    // bottom row: 5 rows give 4 - 2.5 = 1.5.
    const float centreY = float(frame.height - 1) - CentreOf(frame.height);
    frame.Paint([&](int x, int y) { return beams.ColorAt(x - centreX, centreY - y, 0); });
}

void PaintBorderLines(const FlatStep &step) {
    step.frame.Fill(step.Background());
    for (int ink = 1; ink < step.count; ++ink) {
        // The last colour leads and the others follow at one line and one space each. With 3
        // colours, size 2 and space 2, colour 2 starts at phase - 4 and colour 1 at phase - 8.
        const int start = step.Phase(!step.sens) - (step.count - ink) * (step.size + step.space);
        PaintFrameLines(step.frame, start, start, step.size, step.colors[size_t(ink)]);
    }
}

void PaintEllipse(const FlatStep &step) {
    const float middleX = step.frame.width / 2.0f;
    const float middleY = step.frame.height / 2.0f;
    // Half the diagonal, which is also how far the circles' centres lie from the middle, so the
    // rims meet there. A frame of 8 by 6 has its middle at (4, 3), a radius of 5 and, at angle 0,
    // a centre at (8, 6).
    const float radius = std::sqrt(Squared(middleX, middleY));
    std::array<float, kEffectColorCount> centresX{}, centresY{};
    const double turned = (step.sens ? -2 : 2) * M_PI * step.position / step.period;
    for (int i = 0; i < step.count; ++i) {
        const double angle = i * 2 * M_PI / step.count + turned;
        centresX[size_t(i)] = float(std::cos(angle) * middleX - std::sin(angle) * middleY + middleX);
        centresY[size_t(i)] = float(std::sin(angle) * middleX + std::cos(angle) * middleY + middleY);
    }
    step.frame.Paint([=](int x, int y) {
        const auto squaredDistance = [&](int i) { return Squared(x - centresX[size_t(i)], y - centresY[size_t(i)]); };
        // Each circle lies above the one before it: the last of the first run of circles that cover the pixel shows.
        int top = 0;
        while (top < step.count && squaredDistance(top) >= radius * radius) {
            ++top;
        }
        if (top == step.count) {
            return step.Background();
        }
        // Stopping at the end of the first run closes the ring: where circles 3 and 0 of four
        // overlap, 0 shows, just as 1 shows above 0.
        while (top + 1 < step.count && squaredDistance(top + 1) < radius * radius) {
            ++top;
        }
        if (!step.fade) {
            return step.colors[size_t(top)];
        }
        // The weight is a product of two parts from 0 to 1. With a radius of 100, a pixel 20 from
        // the middle has a hub of 0.5, and one 95 from its circle's centre a rim of 0.5; together
        // they give 0.25.
        const float hub = std::min(std::sqrt(Squared(x - middleX, y - middleY)) / (kHubEnd * radius), 1.0f);
        const float rim = (std::sqrt(squaredDistance(top)) / radius - kRimStart) / (1 - kRimStart);
        return MixPixels(hub * std::clamp(rim, 0.0f, 1.0f), step.colors[size_t(top)],
                         step.colors[size_t(top + 1 == step.count ? 0 : top + 1)]);
    });
}
