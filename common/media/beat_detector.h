#pragma once

#include <QAudioDeviceInfo>
#include <QElapsedTimer>
#include <QObject>
#include <memory>

#include "common/media/audio_info.h"
#include "common/platform/audio_input.h"

/// Where beats come from; the numbers are stored in the settings.
enum BpmMode {
    kBpmOff,
    kBpmAuto,       ///< the sound input, by itself
    kBpmThreshold,  ///< the sound input, whenever it rises above a level
    kBpmSpectrum,   ///< levels handed to AddSpectrumLevel
    kBpmManual,
    kBpmTapped,
    kBpmMidiClock,
    kBpmTimeLine
};

/// Finds the beats in what a sound input records, and passes on those of other sources while they are chosen.
class CBeatDetector : public QObject {
    Q_OBJECT

public:
    explicit CBeatDetector(AudioInputOpener openInput = OpenAudioInput);
    ~CBeatDetector() override;

    /// A BpmMode. Recording starts with the first mode that needs it and is suspended in the others.
    void SetBpmMode(int newMode);
    int GetBpmMode() const { return mode; }
    void SetThresholdMode(bool on);
    void Start();
    void Suspend();
    void StopCapture();
    bool IsCapturing() const { return input && input->IsActive(); }
    /// Replaces the input of a running capture at once.
    void SetInputDevice(const QAudioDeviceInfo &info);

    /// -9 to 9: a tenth to nine times the level
    void SetGain(int value);
    /// 0.0 to 1.0
    void SetThreshold(double level) { threshold = level; }
    double GetThreshold() const { return threshold; }

    /// A beat of another source; counts while that source is the mode.
    void ExternalBeat(int source);
    /// A level of the watched part of the spectrum; counts in mode kBpmSpectrum.
    void AddSpectrumLevel(double level);

    /// Milliseconds between the last two beats found by level; 0 before. More exact than the time between the signals,
    /// which come with the blocks of the sound input.
    int GetBeatInterval() const { return beatInterval; }

signals:
    /// The level of every block examined
    void refresh(qreal value);
    void newBeat();

private:
    struct Demand {
        double ofMean;
        double ofAverage;
    };

    void StartCapture();
    void Process();
    void CheckThreshold(double level);
    void AnalyseLevel(double level, double atMs, double &lastBeat, const Demand &inTime, const Demand &outOfTime);

    AudioInputOpener openInput;
    std::unique_ptr<CAudioInfo> sink;
    std::unique_ptr<AudioInput> input;
    QAudioFormat format;
    QAudioDeviceInfo device;
    QElapsedTimer spectrumClock;
    int mode = kBpmAuto;
    int gain = 0;
    int beatInterval = 0;
    double lastSoundBeat = 0.0;     ///< milliseconds of recorded sound
    double lastSpectrumBeat = 0.0;  ///< milliseconds on the spectrum's clock
    double average = 0.0;
    double surroundings = 0.0;  ///< mean level of the last moments
    double threshold = 0.5;
    bool armed = true;
};
