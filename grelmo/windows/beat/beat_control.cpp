/*
 * Brings beats from several sources together in OnNewBeat, which steps the playback and announces
 * them. The detector reports beats of its own, Tap adds the user's, and Tick makes them from the
 * set tempo under kBpmManual. In the other modes MeasureTempo works out a tempo from the beats
 * instead. The spectrum feeds its levels to the detector. Choices live in the options, and
 * ApplyBpmMode carries a changed source, switch or device over to the detector and the spectrum.
 */
#include "grelmo/windows/beat/beat_control.h"

#include <cmath>

#include "common/platform/audio_devices.h"
#include "common/triggers/trigger_match.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kMinuteMs = 60000, kSilenceMs = 4000, kBeatsInGroup = 4;
constexpr int kBars = 20, kLowestHz = 100, kHighestHz = 4000;
constexpr int kWhole = 100;

auto &Settings() {
    return GetOptions()->beat;
}

int BarOf(int hz) {
    // Bars are 195 Hz wide: 2050 Hz gives 1950 * 20 / 3900 = bar 10. The highest frequency would
    // give 20 and is clamped to the last bar, 19. Limiting hz first keeps the product small.
    return std::clamp((std::min(hz, kHighestHz) - kLowestHz) * kBars / (kHighestHz - kLowestHz), 0, kBars - 1);
}

}  // namespace

CBeatControl::CBeatControl(const AudioInputOpener &openInput)
    : detector(openInput),
      spectrum(openInput),
      input(FindAudioDevice(QAudio::AudioInput, GetOptions()->audioDevices.input)),
      inputName(GetOptions()->audioDevices.input) {
    // now() reads this clock, so it has to run before the first beat is measured.
    clock.start();
    if (Source() == kBpmTapped) {
        Settings().source = kBpmManual;  // the program has been closed since the last tap; the tempo goes on
    }
    detector.SetInputDevice(input);
    detector.SetGain(Settings().gain);
    detector.SetThreshold(double(Settings().threshold) / kWhole);
    SetBand(Settings().lowHz, Settings().highHz);
    connect(&detector, &CBeatDetector::newBeat, this, &CBeatControl::OnNewBeat);
    connect(&spectrum, &CAudioSpectrum::spectrumChanged, this, &CBeatControl::OnSpectrumChanged);
}

BpmMode CBeatControl::Source() const {
    const int source = Settings().source;
    // A stored number outside this span reads as kBpmAuto, also for a setting that was damaged or
    // never made.
    return source >= kBpmAuto && source <= kBpmTimeLine ? BpmMode(source) : kBpmAuto;
}

void CBeatControl::ApplyBpmMode() {
    if (const QString &chosen = GetOptions()->audioDevices.input; chosen != inputName) {
        inputName = chosen;
        input = FindAudioDevice(QAudio::AudioInput, chosen);
        detector.SetInputDevice(input);
        // Stopped so that the check further down can start it again on the new device.
        spectrum.StopCapture();
    }
    CTriggerSet &slider = GetOptions()->beatTriggers.slider;
    std::tie(slider.valueMin, slider.valueMax) = std::pair(Settings().minBpm, Settings().maxBpm);
    const BpmMode mode = Settings().enabled ? Source() : kBpmOff;
    // Compared before SetBpmMode replaces the old mode. Beats counted in one mode must not enter
    // the tempo of another.
    if (mode != detector.GetBpmMode()) {
        sinceBeatMs = beatCount = 0;
    }
    detector.SetBpmMode(mode);
    if (mode != kBpmSpectrum) {
        spectrum.StopCapture();
    } else if (!spectrum.IsActive()) {
        spectrum.Start(input);
    }
    emit modeChanged();
}

// --- What the user asks for

void CBeatControl::SwitchOnOff() {
    Settings().enabled = !Settings().enabled;
    ApplyBpmMode();
    GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->beatTriggers.onOff, Settings().enabled);
}

void CBeatControl::SetSource(BpmMode source) {
    Settings().source = source;
    ApplyBpmMode();
}

void CBeatControl::SetBpm(int bpm) {
    Settings().bpm = bpm;
    // Left in tapped mode, the next measured group of taps would overwrite the tempo just set.
    if (Source() == kBpmTapped) {
        SetSource(kBpmManual);
    }
    emit bpmChanged();
}

void CBeatControl::SlideBpm(int bpm) {
    SetBpm(bpm);
    GetMainWnd().Feedback().SendTriggerValue(GetOptions()->beatTriggers.slider, bpm, Settings().minBpm,
                                             Settings().maxBpm);
}

void CBeatControl::Tap() {
    // Switched before the beat is handled, because OnNewBeat measures only outside kBpmManual.
    // While beats are on, the change also resets the count, so this tap is the first of its group.
    if (Source() == kBpmManual) {
        SetSource(kBpmTapped);
    }
    OnNewBeat();
    GetMainWnd().Feedback().SendTriggerFlash(GetOptions()->beatTriggers.tap);
}

void CBeatControl::SetGain(int step) {
    Settings().gain = step;
    detector.SetGain(step);
}

void CBeatControl::SetThreshold(double level) {
    // Kept in whole hundredths: 0.456 is stored as 45, and the constructor turns that into 0.45.
    Settings().threshold = int(level * kWhole);
    detector.SetThreshold(level);
}

void CBeatControl::SetBand(int lowHz, int highHz) {
    Settings().lowHz = lowHz;
    Settings().highHz = highHz;
    spectrum.SetBands({kBars, kLowestHz, kHighestHz, double(lowHz), double(highHz)});
}

void CBeatControl::SetAudioDevice(const QAudioDeviceInfo &device) {
    input = device;
    // Both names change together, so ApplyBpmMode sees no difference and keeps the given device
    // instead of looking one up by name.
    inputName = GetOptions()->audioDevices.input = device.deviceName();
    detector.SetInputDevice(device);
    spectrum.StopCapture();
    ApplyBpmMode();
}

void CBeatControl::ProcessTrigger(const TriggerEvent &event) {
    auto &triggers = GetOptions()->beatTriggers;
    if (GetSwitchState(triggers.onOff, event, Settings().enabled, Hold::SwitchesOn)) {
        SwitchOnOff();
    }
    if (RunsCommand(triggers.tap, event)) {
        Tap();
    }
    SlideByTrigger(event);
}

void CBeatControl::SlideByTrigger(const TriggerEvent &event) {
    CTriggerSet &set = GetOptions()->beatTriggers.slider;
    // A maximum below the minimum counts as an empty range, since std::clamp needs its bounds in
    // order.
    const int lowest = Settings().minBpm, range = std::max(Settings().maxBpm - lowest, 0);
    const int current = std::clamp(Settings().bpm, lowest, lowest + range);
    const int chosen = std::clamp(set.value, lowest, lowest + range);
    const std::optional<int> bpm = GetTempo(set, event, lowest, lowest + range);
    if (!bpm) {
        return;
    }
    // A level sets the tempo directly; other events switch between the chosen tempo and the
    // lowest. With 120 chosen and 60 lowest, a press at 90 gives 120, the next 60, the next 120.
    const int target = IsLevel(event) ? *bpm : (current == chosen ? lowest : chosen);
    // A key press works while beats are off too, other events only while they are on.
    if (event.kind == TriggerEvent::KeyPress || Settings().enabled) {
        SlideBpm(target);
    }
}

// --- Beats

void CBeatControl::Tick(int elapsedMs) {
    if (!Settings().enabled) {
        return;
    }
    sinceBeatMs += elapsedMs;
    // These beats come from elsewhere, so here only their absence is noticed: after more than 4
    // seconds the count starts over and listeners get a tempo of 0.
    if (Source() != kBpmManual) {
        if (sinceBeatMs > kSilenceMs) {
            sinceBeatMs = beatCount = 0;
            emit tempoMeasured(0);
        }
        return;
    }
    int &knownPeriodMs = GetOptions()->beatPeriodMs;  // a tempo of 0 leaves it as it was
    const double periodMs = Settings().bpm > 0 ? double(kMinuteMs) / Settings().bpm : knownPeriodMs;
    // The option holds whole milliseconds, at least 1, while the beats follow the exact period:
    // 128 beats a minute make 468.75 here and 468 there.
    knownPeriodMs = std::max(int(periodMs), 1);
    // At most one beat a tick, however late it comes: 1000 ms at a period of 468.75 give one beat
    // and leave 62.5.
    if (sinceBeatMs >= periodMs) {
        sinceBeatMs = std::fmod(sinceBeatMs, periodMs);  // the rest counts, or the light would fall behind the music
        OnNewBeat();
    }
}

void CBeatControl::OnNewBeat() {
    if (!GetMainWnd().IsBusy()) {
        GetProject()->playback.OnNewBeat();
    }
    emit beat();
    // MeasureTempo sets sinceBeatMs to 0 and would discard the rest that Tick has just kept.
    if (Source() != kBpmManual) {
        MeasureTempo();
    }
}

// Averages over groups that end at every fourth beat. The first beat only starts the time, so the
// first group has 3 intervals and later ones 4: beats 500 ms apart give 3 * 60000 / 1500 = 120,
// then 4 * 60000 / 2000 = 120.
void CBeatControl::MeasureTempo() {
    const qint64 time = now();
    sinceBeatMs = 0;
    intervals++;
    const bool isFirst = beatCount++ == 0, endsGroup = beatCount % kBeatsInGroup == 0;
    // Beats within the same millisecond would mean a division by zero.
    if (endsGroup && time > groupStart) {
        const int bpm = qRound(double(intervals) * kMinuteMs / double(time - groupStart));
        if (Source() == kBpmTapped) {
            Settings().bpm = bpm;
        }
        emit tempoMeasured(bpm);
    }
    // The beat that ends a group also starts the next, so no interval between them is lost.
    if (isFirst || endsGroup) {
        groupStart = time;
        intervals = 0;
    }
}

void CBeatControl::OnSpectrumChanged() {
    // The mean over the chosen band. last is never below first, so at least one bar counts even if
    // the limits are swapped; 100 to 490 Hz takes bars 0 to 2 and divides by 3.
    const int first = BarOf(Settings().lowHz), last = std::max(first, BarOf(Settings().highHz));
    double sum = 0;
    for (int bar = first; bar <= last; ++bar) {
        sum += spectrum.Bars()[size_t(bar)].value;
    }
    detector.AddSpectrumLevel(sum / (last - first + 1));
}
