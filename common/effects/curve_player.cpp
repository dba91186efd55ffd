/*
 * Keeps one time within the cycle, from which sample, neighbour and fraction are derived. Point p
 * lasts length / points ms and stands for sample p * kCurveSamples / points.
 */
#include "common/effects/curve_player.h"

#include <cmath>

#include "common/effects/curve_entry.h"

namespace {
constexpr int kMinLengthMs = 40;
}

void CCurvePlayer::SetCycle(int lengthMs, int newPoints) {
    // The place in the cycle stays.
    const double part = time / length;
    // Must stay above 0, as times are divided by it.
    length = qMax(kMinLengthMs, lengthMs);
    points = qBound(1, newPoints, kCurveSamples);
    time = part * length;
}

void CCurvePlayer::Tick(int ms) {
    time = std::fmod(time + ms, length);
}

int CCurvePlayer::Sample() const {
    // With 10000 ms and 50 points, a point lasts 200 ms: time 500 falls in point 2, sample 8,
    // halfway to 12. The limit keeps rounding from reaching a point past the last.
    return qMin(int(time / PointMs()), points - 1) * kCurveSamples / points;
}

int CCurvePlayer::Next() const {
    return (Sample() + kCurveSamples / points) % kCurveSamples;
}

double CCurvePlayer::Fraction() const {
    return std::fmod(time, PointMs()) / PointMs();
}

int CCurvePlayer::Cursor() const {
    return int(Sample() + kCurveSamples / points * Fraction());
}

int CCurvePlayer::Place::Level(const QByteArray &coarse, const QByteArray &fine) const {
    const auto level = [&](int at) {
        const int high = at < coarse.size() ? quint8(coarse[at]) : 0;
        const int low = at < fine.size() ? quint8(fine[at]) : 0;
        return high * 256 + low;
    };
    const int from = level(sample), to = level(next);
    return int((1 - fraction) * from + fraction * to);
}

void CCurvePlayer::SetPosition(int sample, int ms) {
    if (sample >= 0 && sample < kCurveSamples) {
        // The inverse of Sample: in that example, sample 8 and 100 ms give 2 * 200 + 100 = 500.
        time = std::fmod(sample * points / kCurveSamples * PointMs() + ms, length);
    }
}

int CCurvePlayer::Offset() const {
    return int(std::fmod(time, PointMs()));
}
