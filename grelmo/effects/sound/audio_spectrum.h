#pragma once

#include <QtCore/QObject>

#include "common/platform/audio_input.h"
#include "grelmo/effects/sound/spectrum_analyser.h"

struct SoundLevels;

/// How a spectrum is folded into bars of equal width; all in Hz.
struct SpectrumBands {
    int count = 10;
    double low = 100;
    double high = 4000;
    // What a display highlights
    double rangeLow = 0;
    double rangeHigh = 0;
};

/// Listens to a sound input. For every 50 ms of sound it measures the level and folds the spectrum into bars. It
/// belongs to the GUI thread.
class CAudioSpectrum : public QObject {
    Q_OBJECT

public:
    struct Bar {
        double value = 0;  ///< 0 to 1
        bool clipped = false;
    };

    explicit CAudioSpectrum(AudioInputOpener opener = OpenAudioInput);
    ~CAudioSpectrum() override;

    /// 16 bits with the lowest rate that the device has, and then the fewest channels. Invalid when there is none.
    static QAudioFormat ChooseFormat(const QAudioDeviceInfo &device);

    /// A null device is the system's default. Without a fitting format it stays inactive.
    void Start(const QAudioDeviceInfo &device) { Start(device, ChooseFormat(device)); }
    void Start(const QAudioDeviceInfo &device, const QAudioFormat &newFormat);
    /// The levels go to 0, the bars stay.
    void StopCapture();
    bool IsActive() const { return input != nullptr; }

    void SetBands(const SpectrumBands &newBands);
    const SpectrumBands &Bands() const { return bands; }

    const std::vector<Bar> &Bars() const { return bars; }
    double RmsLevel() const { return rms; }
    /// The largest sample above 0
    double PeakLevel() const { return peak; }
    /// For MapperState::sound
    SoundLevels Levels() const;

signals:
    void levelChanged(qreal rms, qreal peak, int sampleCount);
    void spectrumChanged();

private:
    void Receive(const char *data, qint64 length);
    /// The newest samples, so many frames of them; null while there are fewer.
    const qint16 *NewestFrames(int count) const;
    void MeasureLevel();
    void MeasureSpectrum();

    const AudioInputOpener opener;
    QAudioFormat format;
    QByteArray heard;  ///< begins with a whole frame
    qint64 unmeasuredBytes = 0;
    CSpectrumAnalyser analyser;
    SpectrumBands bands;
    std::vector<Bar> bars;
    double rms = 0;
    double peak = 0;
    std::unique_ptr<QIODevice> sink;
    std::unique_ptr<AudioInput> input;  ///< writes into the sink, so it goes first
};
