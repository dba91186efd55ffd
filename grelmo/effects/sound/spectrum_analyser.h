#pragma once

#include <QtCore/QtGlobal>
#include <memory>
#include <vector>

struct kiss_fftr_state;

struct SpectrumElement {
    double frequency = 0;  ///< Hz
    double amplitude = 0;  ///< 0 to 1, logarithmic
    bool clipped = false;
};
using FrequencySpectrum = std::vector<SpectrumElement>;

/// Splits a piece of sound into its frequencies.
class CSpectrumAnalyser {
public:
    static constexpr int kPoints = 4096;

    CSpectrumAnalyser();

    /// Of kPoints samples that lie `stride` apart. The two lowest frequencies are left out.
    const FrequencySpectrum &Calculate(const qint16 *samples, int stride, int sampleRate);

private:
    std::unique_ptr<kiss_fftr_state, void (*)(void *)> transform;
    std::vector<float> window;
    FrequencySpectrum spectrum;
};

/// -1 up to 1
inline double SampleToUnit(qint16 sample) {
    return sample / 32768.0;
}
