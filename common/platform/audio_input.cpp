#include "common/platform/audio_input.h"

#include <QAudioInput>
#include <QPointer>
#include <QTimer>
#include <optional>
#include <vector>

#include "common/platform/audio_devices.h"
#include "common/platform/pulse_stream.h"

namespace {

constexpr int kBlockMs = 50;
constexpr int kReadMs = 5;
/// Low notes fall silent within shorter blocks, and would cross a threshold several times. A sound server may hand on
/// less.
constexpr int kShortestMs = 20;
/// Enough for whoever measures what was heard last.
constexpr int kSilenceMs = 1000;

/// Records from the machine's sound server, and goes on when that was started anew.
class CServerInput : public AudioInput {
public:
    CServerInput(const QString &device, const QAudioFormat &format, QIODevice &sink)
        : device(device), format(format), sink(sink) {
        QObject::connect(&timer, &QTimer::timeout, &timer, [this] { Read(); });
        Resume();
    }

    void Suspend() override {
        timer.stop();
        stream.reset();
        heard.clear();
        isActive = false;
    }
    void Resume() override {
        if (!stream) {
            stream.emplace(PA_STREAM_RECORD, device, format, kBlockMs);
            timer.start(kReadMs);
        }
    }
    bool IsActive() const override { return isActive; }

private:
    void Read() {
        std::vector<QByteArray> blocks;
        pa_stream *ready = stream->Get();
        if (std::exchange(isActive, ready != nullptr) && !ready) {
            // else the last sound would seem to go on
            blocks.emplace_back(format.bytesForDuration(kSilenceMs * 1000), '\0');
        }
        while (ready && pa_stream_readable_size(ready) > 0) {
            const void *data = nullptr;
            size_t size = 0;
            if (pa_stream_peek(ready, &data, &size) < 0 || size == 0) {
                break;
            }
            heard += data ? QByteArray(static_cast<const char *>(data), int(size)) : QByteArray(int(size), 0);
            pa_stream_drop(ready);
            if (heard.size() >= format.bytesForDuration(kShortestMs * 1000)) {
                blocks.push_back(std::exchange(heard, {}));
            }
        }
        // One by one: after a busy moment, a beat would hide others in the same block. Whoever hears it may close the
        // input.
        const QPointer<QTimer> open = &timer;
        for (const QByteArray &block : blocks) {
            if (!open || !open->isActive()) {
                return;
            }
            sink.write(block);
        }
    }

    const QString device;
    const QAudioFormat format;
    QIODevice &sink;
    std::optional<CPulseStream> stream;
    QTimer timer;
    QByteArray heard;  ///< not enough for a block yet
    bool isActive = false;
};

/// Records through Qt.
class CDeviceInput : public AudioInput {
public:
    CDeviceInput(const QAudioDeviceInfo &info, const QAudioFormat &format, QIODevice &sink) : device(info, format) {
        device.start(&sink);
    }
    ~CDeviceInput() override { device.stop(); }

    void Suspend() override { device.suspend(); }
    void Resume() override { device.resume(); }
    bool IsActive() const override { return device.state() == QAudio::ActiveState; }

private:
    QAudioInput device;
};

QAudioDeviceInfo DeviceOrDefault(const QAudioDeviceInfo &device) {
    return device.isNull() ? FindAudioDevice(QAudio::AudioInput) : device;
}

}  // namespace

QAudioFormat SupportedInputFormat(const QAudioDeviceInfo &device, const QAudioFormat &wanted) {
    const QAudioDeviceInfo info = DeviceOrDefault(device);
    return info.isNull() || info.isFormatSupported(wanted) ? wanted : info.nearestFormat(wanted);
}

std::unique_ptr<AudioInput> OpenAudioInput(const QAudioDeviceInfo &device, const QAudioFormat &format,
                                           QIODevice &sink) {
    const QAudioDeviceInfo info = DeviceOrDefault(device);
    if (IsOfSoundServer(info)) {
        return std::make_unique<CServerInput>(ServerName(QAudio::AudioInput, device), format, sink);
    }
    return std::make_unique<CDeviceInput>(info, format, sink);
}
