#include "common/platform/audio_input.h"

#include <QAudioInput>
#include <QTimer>

constexpr int kRetryMs = 2000;

/// Records again when the sound server has been started anew.
class CDeviceInput : public AudioInput {
public:
    CDeviceInput(const QAudioDeviceInfo &info, const QAudioFormat &format, QIODevice &sink)
        : sink(sink), device(info, format) {
        device.start(&sink);
        if (device.state() != QAudio::StoppedState) {
            QObject::connect(&retry, &QTimer::timeout, &device, [this] { StartAgain(); });
            retry.start(kRetryMs);
        }
    }
    ~CDeviceInput() override { device.stop(); }

    void Suspend() override {
        isWanted = false;
        device.suspend();
    }
    void Resume() override {
        isWanted = true;
        device.resume();
    }
    bool IsActive() const override { return device.state() == QAudio::ActiveState; }

private:
    void StartAgain() {
        if (isWanted && device.state() == QAudio::StoppedState) {
            device.start(&sink);
        }
    }

    QIODevice &sink;
    QAudioInput device;
    QTimer retry;
    bool isWanted = true;
};

namespace {

QAudioDeviceInfo DeviceOrDefault(const QAudioDeviceInfo &device) {
    return device.isNull() ? QAudioDeviceInfo::defaultInputDevice() : device;
}

}  // namespace

QAudioFormat SupportedInputFormat(const QAudioDeviceInfo &device, const QAudioFormat &wanted) {
    const QAudioDeviceInfo info = DeviceOrDefault(device);
    return info.isNull() || info.isFormatSupported(wanted) ? wanted : info.nearestFormat(wanted);
}

std::unique_ptr<AudioInput> OpenAudioInput(const QAudioDeviceInfo &device, const QAudioFormat &format,
                                           QIODevice &sink) {
    return std::make_unique<CDeviceInput>(DeviceOrDefault(device), format, sink);
}
