#pragma once

#include <cmath>
#include <vector>

#include "grelmo/effects/patterns/pattern_settings.h"
#include "grelmo/effects/pixels.h"

// What the flat and the spatial patterns are made with.

/// Of patterns that never visibly start again.
constexpr int kEndlessPeriod = 65535;

/// A fountain throws one drop for so many pixels of its edge.
constexpr int kPixelsPerDrop = 50;

/// Always halfway between two pixels, so that each pixel has a direction from it.
inline float CentreOf(int length) {
    return length % 2 ? length / 2.0f : length / 2.0f - 0.5f;
}

/// One step of a pattern: its settings, with the colours as pixels, and where its clock stands.
struct PatternStep {
    PatternStep(const PatternSettings &settings, int position, int period);

    /// The position, counted from the end of the period when `reversed`.
    int Phase(bool reversed) const { return reversed ? period - 1 - position : position; }
    /// The colour after this one, leaving out the background.
    int NextInk(int index) const { return std::max((index + 1) % count, 1); }
    QRgb Background() const { return colors[0]; }

    /// The colour at a distance along endless bands of `size` pixels, which go through all colours in turn.
    QRgb Band(float distance) const {
        const float bands = distance / float(size);
        const unsigned whole = unsigned(bands);
        const unsigned index = whole % unsigned(count);
        if (!fade) {
            return colors[index];
        }
        return MixPixels(bands - float(whole), colors[index + 1 == unsigned(count) ? 0 : index + 1], colors[index]);
    }

    int count;  ///< of colours
    int size;
    int space;
    int fadeSize;
    bool fade;
    bool sens;
    int position;
    int period;
    std::array<QRgb, kEffectColorCount> colors;
};

/// Diamonds around the centre, `phase` pixels on their way.
void PaintRhombus(const Pixels &pixels, const PatternStep &step, int phase);

/// Columns from `left` and rows from `top` on, as far as they lie between border and centre, and their mirror images.
void PaintFrameLines(const Pixels &pixels, int left, int top, int thickness, QRgb color);

/// The period of frames that run between border and centre.
int LinesPeriod(const PatternSettings &settings, const QSize &size);

/// Beams that turn around a centre: one for each colour but the background, a later one above an earlier one.
class CBeams {
public:
    /// Beams with two ends share half a turn among them. `extent` is the longer side across which they turn.
    CBeams(const PatternStep &step, bool twoEnded, int extent);

    /// Measured from the centre. `away` is the distance from the plane in which they turn.
    QRgb ColorAt(float right, float up, float away) const {
        const float length = std::sqrt(right * right + up * up + away * away);
        const float least = leastCosine * length;
        for (int beam = step.count - 1; beam > 0; --beam) {
            const float along = right * sines[size_t(beam)] + up * cosines[size_t(beam)];
            if (along >= least) {
                return Shade(beam, along / length);
            }
            if (twoEnded && -along >= least) {
                return Shade(beam, -along / length);
            }
        }
        return step.Background();
    }

private:
    /// The arc cosine to a ten-thousandth, in a fraction of the time.
    static float AngleOf(float cosine) {
        const float x = std::min(std::abs(cosine), 1.0f);
        const float angle = std::sqrt(1 - x) * (1.5707288f + x * (-0.2121144f + x * (0.0742610f - x * 0.0187293f)));
        return cosine < 0 ? float(M_PI) - angle : angle;
    }

    QRgb Shade(int beam, float cosine) const {
        const QRgb color = step.colors[size_t(beam)];
        if (!step.fade) {
            return color;
        }
        return MixPixels(std::min(AngleOf(cosine) / halfWidth, 1.0f), step.Background(), color);
    }

    const PatternStep step;
    const bool twoEnded;
    float halfWidth = 0;  ///< radians
    float leastCosine = 0;
    std::array<float, kEffectColorCount> sines{}, cosines{};
};

/// The nozzles of a fountain. One that threw a drop lets a trail follow that fades into the background.
class CFountain {
public:
    static constexpr int kLongestTrail = 32;

    void Reset(int nozzleCount) { ages.assign(size_t(nozzleCount), kLongestTrail); }
    void Age();
    void Throw(int nozzle) { ages[size_t(nozzle)] = 0; }
    QRgb ColorAt(int nozzle, const PatternStep &step) const;

private:
    std::vector<int> ages;  ///< steps since the last drop
};
