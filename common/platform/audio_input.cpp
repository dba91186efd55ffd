#include "common/platform/audio_input.h"

#include <QAudioInput>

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
