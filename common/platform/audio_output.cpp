#include "common/platform/audio_output.h"

#include <QAudioOutput>
#include <algorithm>
#include <chrono>
#include <thread>

#include "common/platform/audio_devices.h"
#include "common/platform/pulse_stream.h"

namespace {

/// What an output holds ready. Enough for a busy machine, and little enough that a change of the sound is heard at
/// once.
constexpr int kBufferMs = 100;
constexpr std::chrono::milliseconds kPatience(300);

/// Stands in where there is no sound card: takes samples at the pace in which they would be heard.
class CSilentOutput : public AudioOutput {
public:
    explicit CSilentOutput(const QAudioFormat &format) : format(format) {}

    int Room() override { return format.bytesForDuration(std::max(0, kBufferMs - WaitingMs()) * 1000); }
    void Write(const char *, int bytes) override {
        playedAt = std::max(playedAt, Clock::now()) + std::chrono::microseconds(format.durationForBytes(bytes));
    }
    int WaitingMs() override {
        using std::chrono::milliseconds;
        return std::max(0, int(std::chrono::duration_cast<milliseconds>(playedAt - Clock::now()).count()));
    }
    void SetVolume(double) override {}

private:
    using Clock = std::chrono::steady_clock;

    QAudioFormat format;
    Clock::time_point playedAt;
};

/// Plays through the machine's sound server, in silence while there is none.
class CServerOutput : public AudioOutput {
public:
    CServerOutput(const QString &device, const QAudioFormat &format)
        : format(format), stream(PA_STREAM_PLAYBACK, device, format, kBufferMs), silence(format) {
        // A server that answers does so at once, and the sound's beginning would be lost before.
        const auto end = std::chrono::steady_clock::now() + kPatience;
        while (!stream.Get() && !stream.IsRefused() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    int Room() override {
        pa_stream *ready = stream.Get();
        return ready ? int(pa_stream_writable_size(ready)) : silence.Room();
    }
    void Write(const char *samples, int bytes) override {
        pa_stream *ready = stream.Get();
        if (!ready) {
            silence.Write(samples, bytes);
            return;
        }
        QByteArray scaled(samples, bytes);
        if (volume < 1) {
            Scale(scaled);
        }
        pa_stream_write(ready, scaled.constData(), size_t(scaled.size()), nullptr, 0, PA_SEEK_RELATIVE);
        stream.Get();  // sends it
    }
    int WaitingMs() override {
        pa_stream *ready = stream.Get();
        if (!ready) {
            return silence.WaitingMs();
        }
        const int waiting = int(pa_stream_get_buffer_attr(ready)->tlength) - int(pa_stream_writable_size(ready));
        return int(format.durationForBytes(std::max(0, waiting)) / 1000);
    }
    void SetVolume(double newVolume) override { volume = newVolume; }

private:
    /// The server's own volume is the user's, and may be that of the whole machine.
    void Scale(QByteArray &samples) const {
        if (format.sampleSize() == 8) {
            ScaleAs<quint8>(samples, 128);
        } else if (format.sampleSize() == 16) {
            ScaleAs<qint16>(samples);
        } else if (format.sampleType() == QAudioFormat::Float) {
            ScaleAs<float>(samples);
        } else {
            ScaleAs<qint32>(samples);
        }
    }
    template <typename Sample>
    void ScaleAs(QByteArray &samples, Sample silent = 0) const {
        auto *first = reinterpret_cast<Sample *>(samples.data());
        std::transform(first, first + size_t(samples.size()) / sizeof(Sample), first,
                       [&](Sample sample) { return Sample(silent + (sample - silent) * volume); });
    }

    const QAudioFormat format;
    CPulseStream stream;
    CSilentOutput silence;
    double volume = 1;
};

/// Plays through Qt, and goes on in silence when the device fails or is pulled out.
class CDeviceOutput : public AudioOutput {
public:
    CDeviceOutput(const QAudioDeviceInfo &info, const QAudioFormat &format)
        : format(format), device(info, format), silence(format) {
        device.setBufferSize(format.bytesForDuration(kBufferMs * 1000));
        stream = device.start();
    }

    int Room() override { return IsAlive() ? device.bytesFree() : silence.Room(); }
    void Write(const char *samples, int bytes) override {
        if (IsAlive()) {
            stream->write(samples, bytes);
        } else {
            silence.Write(samples, bytes);
        }
    }
    int WaitingMs() override {
        if (!IsAlive()) {
            return silence.WaitingMs();
        }
        return int(format.durationForBytes(std::max(0, device.bufferSize() - device.bytesFree())) / 1000);
    }
    void SetVolume(double volume) override { device.setVolume(volume); }
    bool IsAlive() const { return stream && device.state() != QAudio::StoppedState; }

private:
    QAudioFormat format;
    QAudioOutput device;
    QIODevice *stream = nullptr;
    CSilentOutput silence;
};

/// Qt waits for ever for a device that was pulled out.
QAudioDeviceInfo DeviceOrDefault(const QAudioDeviceInfo &device) {
    return AudioDevices(QAudio::AudioOutput).contains(device) ? device : FindAudioDevice(QAudio::AudioOutput);
}

}  // namespace

QAudioFormat SupportedOutputFormat(const QAudioDeviceInfo &device, const QAudioFormat &wanted) {
    const QAudioDeviceInfo info = DeviceOrDefault(device);
    if (info.isNull() || info.isFormatSupported(wanted)) {
        return wanted;
    }
    const QAudioFormat nearest = info.nearestFormat(wanted);
    return nearest.isValid() ? nearest : wanted;
}

std::unique_ptr<AudioOutput> OpenAudioOutput(const QAudioDeviceInfo &device, const QAudioFormat &format) {
    const QAudioDeviceInfo info = DeviceOrDefault(device);
    if (IsOfSoundServer(info)) {
        return std::make_unique<CServerOutput>(ServerName(QAudio::AudioOutput, device), format);
    }
    if (info.isNull()) {
        return std::make_unique<CSilentOutput>(format);
    }
    return std::make_unique<CDeviceOutput>(info, format);
}
