/*
 * Turns sound levels into beat signals, with the mode deciding which source counts. Recorded
 * blocks pass from the sink to Process, which compares them with a fixed threshold or hands them
 * to AnalyseLevel, as AddSpectrumLevel does with its own levels and clock. Capture begins when
 * Start finds no input; later changes of mode just suspend or resume it.
 */
#include "common/media/beat_detector.h"

#include <cmath>

namespace {

/// Beats are never closer than this.
constexpr double kShortestBeatMs = 300;
/// A beat this close to the last interval is expected, so less speaks for it.
constexpr double kInTimeMs = 49;

/// A beat stands out from this much sound before it. A single block can be so short that the beat fills it.
constexpr double kSurroundingsMs = 200;

// Positive steps multiply and the others go down in tenths: 3 gives 3, 0 gives 1, -9 gives 0.1.
double FactorOf(int gain) {
    return gain > 0 ? gain : 1 + gain / 10.0;
}

}  // namespace

CBeatDetector::CBeatDetector(AudioInputOpener opener) : openInput(std::move(opener)) {}

CBeatDetector::~CBeatDetector() = default;

void CBeatDetector::SetBpmMode(int newMode) {
    mode = newMode;
    armed = true;
    // The range relies on the order of BpmMode: whatever lies from kBpmSpectrum to kBpmTimeLine
    // needs no recording.
    if (mode == kBpmOff || (mode >= kBpmSpectrum && mode <= kBpmTimeLine)) {
        Suspend();
    } else {
        Start();
    }
    if (mode == kBpmSpectrum) {
        spectrumClock.start();
        lastSpectrumBeat = 0;
    }
}

void CBeatDetector::SetThresholdMode(bool on) {
    mode = on ? kBpmThreshold : kBpmAuto;
    armed = true;
}

void CBeatDetector::Start() {
    if (input) {
        input->Resume();
    } else {
        StartCapture();
    }
}

void CBeatDetector::Suspend() {
    if (input) {
        input->Suspend();
    }
}

void CBeatDetector::StartCapture() {
    QAudioFormat wanted;
    wanted.setCodec("audio/pcm");
    wanted.setSampleType(QAudioFormat::SignedInt);
    wanted.setByteOrder(QAudioFormat::LittleEndian);
    wanted.setChannelCount(1);
    wanted.setSampleRate(44100);
    wanted.setSampleSize(16);
    format = SupportedInputFormat(device, wanted);
    sink = std::make_unique<CAudioInfo>(format);
    sink->SetGain(FactorOf(gain));
    sink->open(QIODevice::WriteOnly);
    connect(sink.get(), &CAudioInfo::update, this, &CBeatDetector::Process);
    input = openInput(device, format, *sink);
    // A new sink counts its time from zero, so the last beat must start there too.
    lastSoundBeat = 0;
}

void CBeatDetector::StopCapture() {
    // The input was given a reference to the sink, so it has to go first.
    input.reset();
    sink.reset();
}

void CBeatDetector::SetInputDevice(const QAudioDeviceInfo &info) {
    device = info;
    if (input) {
        StopCapture();
        StartCapture();  // it may have another format
    }
}

void CBeatDetector::SetGain(int value) {
    gain = value;
    if (sink) {
        sink->SetGain(FactorOf(gain));
    }
}

void CBeatDetector::ExternalBeat(int source) {
    if (source == mode) {
        emit newBeat();
    }
}

void CBeatDetector::AddSpectrumLevel(double level) {
    if (mode != kBpmSpectrum) {
        return;
    }
    AnalyseLevel(level, spectrumClock.elapsed(), lastSpectrumBeat, {0, 0.8}, {0, 1});
    emit refresh(level);
}

void CBeatDetector::Process() {
    const double level = sink->GetPeak();
    if (mode == kBpmThreshold) {
        CheckThreshold(level);
    } else if (mode == kBpmAuto) {
        // Blocks weigh by their length: one of 50 ms moves the mean a quarter of the way, one of
        // 200 ms or more replaces it.
        surroundings += (sink->GetMean() - surroundings) * std::min(1.0, sink->GetBlockMs() / kSurroundingsMs);
        AnalyseLevel(level, sink->GetRiseTime(), lastSoundBeat, {2 * surroundings, 1}, {3 * surroundings, 1.2});
    } else {
        return;
    }
    emit refresh(level);
}

void CBeatDetector::CheckThreshold(double level) {
    const bool isLoud = level >= threshold;
    if (isLoud && armed) {
        emit newBeat();
    }
    // A level that stays high gives no second beat; one below the threshold arms again.
    armed = !isLoud;
}

void CBeatDetector::AnalyseLevel(double level, double atMs, double &lastBeat, const Demand &inTime,
                                 const Demand &outOfTime) {
    if (average <= 0) {
        average = level;
        return;
    }
    // Silence counts as well: with it left out, clicks of one loudness would never rise above their own average.
    average = (average + level) / 2;
    const double elapsed = atMs - lastBeat;
    if (elapsed <= kShortestBeatMs) {
        return;
    }
    // With a last interval of 500 ms, a beat after 540 ms is in time and one after 560 ms isn't.
    // If the average was 0.2, a level of 0.6 lifts it to 0.4 and in mode kBpmAuto must then exceed
    // 0.4 in time or 0.48 out of time, besides the demand on the mean.
    const Demand &demand = std::abs(elapsed - beatInterval) <= kInTimeMs ? inTime : outOfTime;
    if (level > demand.ofMean && level > demand.ofAverage * average) {
        beatInterval = int(std::lround(elapsed));
        lastBeat = atMs;
        emit newBeat();
    }
}
