#include "common/platform/audio_devices.h"

QAudioDeviceInfo FindAudioDevice(QAudio::Mode mode, const QString &name) {
    if (!name.isEmpty()) {
        for (const QAudioDeviceInfo &device : QAudioDeviceInfo::availableDevices(mode)) {
            if (device.deviceName() == name) {
                return device;
            }
        }
    }
    return mode == QAudio::AudioInput ? QAudioDeviceInfo::defaultInputDevice()
                                      : QAudioDeviceInfo::defaultOutputDevice();
}
