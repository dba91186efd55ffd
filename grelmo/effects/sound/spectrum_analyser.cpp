/*
 * Turns a block of 16-bit samples into logarithmic amplitudes by frequency. Calculate weights the
 * samples with the window from the constructor, transforms them and returns a member that the next
 * call overwrites.
 */
#include "grelmo/effects/sound/spectrum_analyser.h"

#include <kiss_fftr.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int kFirstPoint = 2;
constexpr int kLastPoint = CSpectrumAnalyser::kPoints / 2;
constexpr double kAmplitudePerLog = 0.2;

}  // namespace

CSpectrumAnalyser::CSpectrumAnalyser() : transform(kiss_fftr_alloc(kPoints, 0, nullptr, nullptr), std::free) {
    for (int i = 0; i < kPoints; ++i) {
        window.push_back(float(0.5 * (1 - std::cos(2 * M_PI * i / (kPoints - 1)))));  // Hann
    }
}

const FrequencySpectrum &CSpectrumAnalyser::Calculate(const qint16 *samples, int stride, int sampleRate) {
    std::array<float, kPoints> input;
    std::array<kiss_fft_cpx, kLastPoint + 1> output;
    for (size_t i = 0; i < input.size(); ++i) {
        input[i] = float(SampleToUnit(samples[i * size_t(stride)])) * window[i];
    }
    kiss_fftr(transform.get(), input.data(), output.data());
    spectrum.clear();
    for (int i = kFirstPoint; i <= kLastPoint; ++i) {
        const kiss_fft_cpx &point = output[size_t(i)];
        // Magnitudes up to 1 give 0, and about 148 gives the full 1; what lies above is capped and
        // marked as clipped.
        const double amplitude = kAmplitudePerLog * std::log(std::max(std::hypot(point.r, point.i), 1.0f));
        // At 8000 Hz, i = 512 stands for 512 * 8000 / 4096 = 1000 Hz.
        spectrum.push_back({double(i) * sampleRate / kPoints, std::min(amplitude, 1.0), amplitude > 1});
    }
    return spectrum;
}
