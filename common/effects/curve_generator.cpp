#include "common/effects/curve_generator.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "common/effects/fixture_spread.h"

namespace {

constexpr int kFullRange = 65535;
constexpr float kHalfRange = 32767.5f;
constexpr int kLongestHalfPeriod = 1000000;  // stands for the one of ratio 0

/// The entry's values on the scales of the curves. All divisions drop the fraction.
struct Heights {
    explicit Heights(const CurveEntry &entry)
        : amplitude(Byte(entry.amplitude) * 50 / 255), offset(Byte(entry.offset) * 100 / 255 - 50) {}

    static int Byte(int value) { return qBound(0, value, 255); }

    int amplitude;  // 0 to 50
    int offset;     // -50 to 50

    int Height() const { return amplitude * 2 * kFullRange / 100; }
    int Base() const { return offset * kFullRange / 100; }
    int Centre() const { return (offset + 50) * kFullRange / 100; }
};

class CSine {
public:
    CSine(double phase, float width, int centre) : phase(phase), width(width), centre(centre) {}

    int At(int sample, float ratio, double frequency, double envelope = 1) const {
        const double step = ratio * frequency * 2 * M_PI / kCurveSamples;
        return int(std::sin(sample * step + phase) * double(width) * envelope + centre);
    }

    double Width() const { return double(width); }

private:
    double phase;
    float width;
    int centre;
};

/// Raises the ratio until the last sample meets the first one; false when it passes `end` before.
bool RaiseToClosedSine(float &ratio, float end, const CSine &sine, double frequency) {
    constexpr float kStep = 0.00001f;
    // A sum of floats can grow by up to twice the step. The last sample can't come nearer than this with each.
    const double nearer = sine.Width() * (kCurveSamples - 1) * frequency * 2 * M_PI / kCurveSamples * 2 * kStep;
    const int first = sine.At(0, ratio, frequency);
    while (const int gap = std::abs(sine.At(kCurveSamples - 1, ratio, frequency) - first)) {
        if (ratio > end || ratio + kStep == ratio) {  // too large for so small a step
            return false;
        }
        const int steps = std::max(int((gap - 1) / nearer), 1);
        for (int i = 0; i < steps; ++i) {
            ratio += kStep;
        }
    }
    return ratio <= end;
}

void CloseSine(float &ratio, const CSine &sine, double frequency) {
    // Files round the ratio to hundredths. One that was rounded up must find back, or the effect would run faster after
    // each time that its show is opened.
    constexpr float kRounding = 0.005f;
    float stored = ratio;
    if (sine.At(kCurveSamples - 1, ratio, frequency) != sine.At(0, ratio, frequency)) {
        stored -= kRounding;
    }
    if (RaiseToClosedSine(stored, ratio, sine, frequency)) {
        ratio = stored;
    } else {
        RaiseToClosedSine(ratio, std::numeric_limits<float>::max(), sine, frequency);
    }
}

void MakeSine(CurveEntry &entry, bool snap) {
    constexpr double kFrequency = 0.2;
    const Heights heights(entry);
    const CSine sine(entry.phase * 0.2, float(heights.amplitude) * 0.02f * kHalfRange, heights.Centre());
    if (snap) {
        CloseSine(entry.ratio, sine, kFrequency);
    }
    for (int i = 0; i < kCurveSamples; ++i) {
        entry.samples[size_t(i)] = sine.At(i, entry.ratio, kFrequency);
    }
}

void MakeSwell(CurveEntry &entry) {
    const Heights heights(entry);
    const int half = Heights::Byte(entry.amplitude) / 2 * 50 / 255;
    const CSine sine(entry.phase * 0.2, float(half) * 0.001f * kHalfRange, heights.Centre());
    for (int i = 0; i < kCurveSamples; ++i) {
        entry.samples[size_t(i)] = sine.At(i, entry.ratio, 0.4, i <= 100 ? 0.5 * i : 50 - 0.5 * (i - 100));
    }
}

int GetHalfPeriod(float ratio) {
    const double length = ratio > 0 ? kCurveSamples / (double(ratio) * 0.25) : kLongestHalfPeriod;
    return int(qBound<double>(1, length, kLongestHalfPeriod));
}

void SnapToWholePeriods(float &ratio) {
    ratio = std::max(ratio, 0.0f);
    while (kCurveSamples % (2 * GetHalfPeriod(ratio)) != 0) {
        ratio += 1;
    }
}

/// Rising by `height` in half a period and falling in the other half. Each half starts where the last one ended.
void MakeTriangle(CurveSamples &samples, int start, int half, int base, int height) {
    int value = base, from = base;
    double slope = -double(height) / half;
    for (int i = 0; i < start + kCurveSamples; ++i) {
        if (i % half == 0) {
            from = value;
            slope = -slope;
        }
        value = int(from + i % half * slope);
        if (i >= start) {
            samples[size_t(i - start)] = value;
        }
    }
}

/// What the other shapes of straight lines add to the base level. `at` is the place in the period.
double GetLineLevel(int shape, int at, int half, int height) {
    const int inHalf = at % half;
    const double rise = double(inHalf) * height / half;
    switch (CurveShape(shape)) {
        case CurveShape::Square:
            return at < half ? 0 : height;
        case CurveShape::Steps:
            if (inHalf >= half / 2) {
                return height / 2;
            }
            return at < half ? 0 : height;
        case CurveShape::RampUp:
            return rise;
        default:
            return height - rise;
    }
}

void MakeLines(CurveEntry &entry, bool snap) {
    if (snap) {
        SnapToWholePeriods(entry.ratio);
    }
    const Heights heights(entry);
    const int height = heights.Height(), base = heights.Base();
    const int half = GetHalfPeriod(entry.ratio), period = 2 * half;

    // The phase skips into the waveform; a negative one counts from the end of a period.
    const int start = WrapFrame(2 * qint64(entry.phase), period);
    if (entry.shape == int(CurveShape::Triangle)) {
        MakeTriangle(entry.samples, start, half, base, height);
        return;
    }
    for (int i = 0; i < kCurveSamples; ++i) {
        entry.samples[size_t(i)] = int(base + GetLineLevel(entry.shape, (start + i) % period, half, height));
    }
}

}  // namespace

void CCurveGenerator::SetIntensity(int percent) {
    intensity = percent >= 0 && percent <= 100 ? float(percent) / 100 : 1;
}

void CCurveGenerator::Generate(CurveEntry &entry) {
    if (lastShape != entry.shape) {
        lastShape = entry.shape;
        lastRatio = 0;
    }
    const bool snap = lastRatio != entry.ratio;
    if (entry.shape == int(CurveShape::Sine)) {
        MakeSine(entry, snap);
    } else if (entry.shape == int(CurveShape::Swell)) {
        MakeSwell(entry);
    } else if (entry.shape > int(CurveShape::Sine) && entry.shape <= int(CurveShape::RampDown)) {
        MakeLines(entry, snap);
    } else {
        entry.samples.fill(0);
    }
    lastRatio = entry.ratio;
    for (int &sample : entry.samples) {
        sample = qBound(0, int(float(sample) * intensity), kFullRange);
    }
}

void GetRowLevels(const CurveEntry &curve, int index, int count, QByteArray &coarse, QByteArray &fine) {
    const qint64 shift = qint64(curve.phi) * kCurveSamples / 100;
    GetLeadingLevels(curve, -index * shift, coarse, fine);
    if (curve.spread <= 0 || count < 2) {
        return;
    }
    const int step = curve.spread / (count - 1);
    for (char &level : coarse) {
        level = char(GetFannedLevel(quint8(level), step, index, count));
    }
}

int GetRowLevel(const CurveEntry &curve, int index, int count, int sample) {
    const int shift = WrapFrame(qint64(curve.phi) * kCurveSamples / 100, kCurveSamples);
    const int level = curve.samples[size_t(GetLaggingFrame(sample, index, shift, kCurveSamples))];
    if (curve.spread <= 0 || count < 2) {
        return level;
    }
    return GetFannedLevel(level >> 8, curve.spread / (count - 1), index, count) << 8 | (level & 255);
}

void GetLeadingLevels(const CurveEntry &curve, qint64 lead, QByteArray &coarse, QByteArray &fine) {
    coarse.resize(kCurveSamples);
    fine.resize(curve.fine ? kCurveSamples : 0);
    const int start = WrapFrame(lead, kCurveSamples);
    for (int i = 0; i < kCurveSamples; ++i) {
        const int sample = curve.samples[size_t((start + i) % kCurveSamples)];
        coarse[i] = char(sample >> 8);
        if (curve.fine) {
            fine[i] = char(sample & 255);
        }
    }
}
