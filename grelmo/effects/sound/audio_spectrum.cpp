/*
 * Listens to a sound input and turns its 16-bit samples into a level and frequency bars. The input
 * writes into a sink that calls Receive, which keeps the newest stretch of sound and regularly
 * runs MeasureLevel and MeasureSpectrum on its end. Start stops the former capture first, so the
 * buffer never mixes two formats.
 */
#include "grelmo/effects/sound/audio_spectrum.h"

#include <cmath>
#include <set>

#include "common/platform/audio_devices.h"
#include "grelmo/project/mapper.h"

namespace {

// In microseconds, the unit in which QAudioFormat takes durations.
constexpr qint64 kMeasureEveryUs = 50'000;
constexpr qint64 kLevelWindowUs = 100'000;
/// Enough for the bars, and devices convert to it although they don't list it.
constexpr int kLowestRate = 8000;

class CSampleSink : public QIODevice {
public:
    explicit CSampleSink(std::function<void(const char *, qint64)> receive) : receive(std::move(receive)) {
        // A QIODevice refuses writes until it is open.
        open(WriteOnly);
    }

protected:
    qint64 readData(char *, qint64) override { return 0; }
    qint64 writeData(const char *data, qint64 length) override {
        receive(data, length);
        return length;
    }

private:
    const std::function<void(const char *, qint64)> receive;
};

// The set sorts and drops duplicates, so ChooseFormat tries the lowest numbers first and the added
// rate just once.
std::set<int> Ascending(const QList<int> &numbers) {
    return {numbers.begin(), numbers.end()};
}

}  // namespace

CAudioSpectrum::CAudioSpectrum(AudioInputOpener opener)
    : opener(std::move(opener)),
      sink(std::make_unique<CSampleSink>([this](const char *data, qint64 length) { Receive(data, length); })) {
    SetBands({});
}

CAudioSpectrum::~CAudioSpectrum() = default;

QAudioFormat CAudioSpectrum::ChooseFormat(const QAudioDeviceInfo &device) {
    const QAudioDeviceInfo info = device.isNull() ? FindAudioDevice(QAudio::AudioInput) : device;
    QAudioFormat format;
    format.setCodec(QStringLiteral("audio/pcm"));
    format.setByteOrder(QAudioFormat::LittleEndian);
    format.setSampleType(QAudioFormat::SignedInt);
    format.setSampleSize(16);
    if (IsOfSoundServer(info)) {  // it converts to any
        format.setSampleRate(kLowestRate);
        format.setChannelCount(1);
        return format;
    }
    // The rate counts before the channels: 8000 Hz in stereo wins over 16000 Hz in mono.
    for (const int rate : Ascending(info.supportedSampleRates() << kLowestRate)) {
        for (const int channels : Ascending(info.supportedChannelCounts())) {
            format.setSampleRate(rate);
            format.setChannelCount(channels);
            if (info.isFormatSupported(format)) {
                return format;
            }
        }
    }
    return {};
}

void CAudioSpectrum::Start(const QAudioDeviceInfo &device, const QAudioFormat &newFormat) {
    StopCapture();
    format = newFormat;
    if (format.isValid()) {
        input = opener(device, format, *sink);
    }
}

void CAudioSpectrum::StopCapture() {
    // The input goes before the buffer that it fills.
    input.reset();
    heard.clear();
    unmeasuredBytes = 0;
    rms = peak = 0;
    emit levelChanged(0, 0, 0);
}

void CAudioSpectrum::SetBands(const SpectrumBands &newBands) {
    bands = newBands;
    // A negative count gives no bars. Those that remain keep their values until the next
    // measurement.
    bars.resize(size_t(std::max(bands.count, 0)));
}

SoundLevels CAudioSpectrum::Levels() const {
    SoundLevels levels{IsActive(), float(peak), {}};
    // Bars beyond the room in the levels are dropped; places without a bar stay 0.
    for (size_t i = 0; i < std::min(bars.size(), levels.bars.size()); ++i) {
        levels.bars[i] = float(bars[i].value);
    }
    return levels;
}

void CAudioSpectrum::Receive(const char *data, qint64 length) {
    heard.append(data, int(length));
    // Enough for the longer of the two measurements: at 8000 Hz the level needs 800 frames, so the
    // 4096 of the spectrum decide; at 48000 Hz the level's 4800 do.
    const int keptFrames = std::max(CSpectrumAnalyser::kPoints, format.framesForDuration(kLevelWindowUs));
    // Only whole frames are removed, so the buffer still begins with one even when the data ends
    // within a frame.
    heard.remove(0, format.bytesForFrames(std::max(format.framesForBytes(heard.size()) - keptFrames, 0)));
    unmeasuredBytes += length;
    const int interval = format.bytesForDuration(kMeasureEveryUs);
    if (unmeasuredBytes >= interval) {
        // The rest counts towards the next measurement. At 8000 Hz in mono the interval is 800
        // bytes, so 2000 bytes at once cause one measurement and leave 400.
        unmeasuredBytes %= interval;
        MeasureLevel();
        MeasureSpectrum();
    }
}

const qint16 *CAudioSpectrum::NewestFrames(int count) const {
    const int older = format.framesForBytes(heard.size()) - count;
    return older < 0 ? nullptr : reinterpret_cast<const qint16 *>(heard.constData() + format.bytesForFrames(older));
}

void CAudioSpectrum::MeasureLevel() {
    const int frames = format.framesForDuration(kLevelWindowUs);
    const qint16 *samples = NewestFrames(frames);
    if (!samples) {
        return;
    }
    // The samples of all channels go into one level: 800 stereo frames are 1600 samples.
    const int count = frames * format.channelCount();
    double squares = 0;
    peak = 0;
    for (int i = 0; i < count; ++i) {
        const double value = SampleToUnit(samples[i]);
        peak = std::max(peak, value);
        squares += value * value;
    }
    rms = std::sqrt(squares / count);
    emit levelChanged(rms, peak, count);
}

void CAudioSpectrum::MeasureSpectrum() {
    // At 8000 Hz it takes about half a second of sound until there are enough frames for the first
    // bars.
    const qint16 *samples = NewestFrames(CSpectrumAnalyser::kPoints);
    if (!samples || bars.empty()) {
        return;
    }
    std::fill(bars.begin(), bars.end(), Bar());
    const double barWidth = (bands.high - bands.low) / double(bars.size());
    // With the channel count as stride only the first channel is analysed.
    for (const SpectrumElement &element : analyser.Calculate(samples, format.channelCount(), format.sampleRate())) {
        if (element.frequency >= bands.low && element.frequency < bands.high) {
            // From 100 to 4000 Hz ten bars are 390 Hz wide, so 1000 Hz falls into bar 900 / 390 =
            // 2. The limit catches rounding at the upper end. A bar shows its loudest element, not
            // a sum.
            Bar &bar = bars[std::min(size_t((element.frequency - bands.low) / barWidth), bars.size() - 1)];
            bar.value = std::max(bar.value, element.amplitude);
            bar.clipped = bar.clipped || element.clipped;
        }
    }
    emit spectrumChanged();
}
