#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <functional>

#include "common/media/beat_detector.h"
#include "grelmo/effects/sound/audio_spectrum.h"

struct TriggerEvent;

/// Beats step the scenes that follow them. They come from the sound input, a tempo, the user's taps, a MIDI clock or
/// the time line; the choices are kept in the settings.
class CBeatControl : public QObject {
    Q_OBJECT

public:
    explicit CBeatControl(const AudioInputOpener &openInput = OpenAudioInput);

    /// Starts and stops listening as the settings say now.
    void ApplyBpmMode();
    /// The chosen one, also while beats are off.
    BpmMode Source() const;
    bool IsByHand() const { return Source() == kBpmManual || Source() == kBpmTapped; }

    // What the user asks for
    void SwitchOnOff();
    void SetSource(BpmMode source);
    /// Ends tapping.
    void SetBpm(int bpm);
    /// The same by the slider, which answers on its trigger output.
    void SlideBpm(int bpm);
    void Tap();
    void SetGain(int step);
    void SetThreshold(double level);
    /// The part of the spectrum in which beats are looked for.
    void SetBand(int lowHz, int highHz);
    /// Listens anew, also to the device that it has.
    void SetAudioDevice(const QAudioDeviceInfo &device);
    QString AudioDeviceName() const { return input.deviceName(); }

    void ProcessTrigger(const TriggerEvent &event);
    void Tick(int elapsedMs);

    CBeatDetector detector;
    CAudioSpectrum spectrum;
    /// Milliseconds. Taps fall between ticks, so they have a clock of their own.
    std::function<qint64()> now = [this] { return clock.elapsed(); };

signals:
    void modeChanged();
    void bpmChanged();
    void beat();
    /// Of beats that don't come from the tempo; 0 when they have ended.
    void tempoMeasured(int bpm);

private:
    void OnNewBeat();
    void MeasureTempo();
    void OnSpectrumChanged();
    void SlideByTrigger(const TriggerEvent &event);

    QAudioDeviceInfo input;
    QString inputName;  // in the settings, when the device was looked up
    QElapsedTimer clock;
    double sinceBeatMs = 0;
    int beatCount = 0;  // since the last silence
    int intervals = 0;  // since groupStart
    qint64 groupStart = 0;
};
