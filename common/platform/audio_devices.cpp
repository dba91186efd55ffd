#include "common/platform/audio_devices.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QSemaphore>
#include <QThread>

namespace {

constexpr unsigned long kPatienceMs = 200;

QThread *watch = nullptr;

/// Qt's list follows a sound server that was started anew. It does so on the thread that asked for devices first, and
/// waits there for the server's answer: so that is a thread of its own, and one that hangs is left behind.
void WatchDevices() {
    if (watch) {
        return;
    }
    QSemaphore listed;
    watch = QThread::create([&listed] {
        QEventLoop loop;
        QAudioDeviceInfo::defaultOutputDevice();
        listed.release();
        loop.exec();
    });
    watch->start();
    listed.acquire();
    qAddPostRoutine([] {
        watch->quit();
        if (watch->wait(kPatienceMs)) {
            delete std::exchange(watch, nullptr);
        }
    });
}

}  // namespace

QAudioDeviceInfo FindAudioDevice(QAudio::Mode mode, const QString &name) {
    WatchDevices();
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

bool IsOfSoundServer(const QAudioDeviceInfo &device) {
    return device.realm() == QLatin1String("default");  // Qt's name for it; other devices have "alsa"
}
