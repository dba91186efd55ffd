#include "common/platform/audio_output.h"

#include <QAudioOutput>
#include <algorithm>
#include <chrono>

/// What an output holds ready. Enough for a busy machine, and little enough that a change of the sound is heard at
/// once.
constexpr int kBufferMs = 100;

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

namespace {

/// Qt waits for ever for a device that was pulled out.
QAudioDeviceInfo DeviceOrDefault(const QAudioDeviceInfo &device) {
    const bool isThere = QAudioDeviceInfo::availableDevices(QAudio::AudioOutput).contains(device);
    return isThere ? device : QAudioDeviceInfo::defaultOutputDevice();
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
    if (info.isNull()) {
        return std::make_unique<CSilentOutput>(format);
    }
    return std::make_unique<CDeviceOutput>(info, format);
}
