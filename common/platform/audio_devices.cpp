#include "common/platform/audio_devices.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QSemaphore>
#include <QThread>
#include <atomic>
#include <map>
#include <mutex>

namespace {

constexpr int kServerMs = 5000;  // one that is only just being started answers sooner
constexpr unsigned long kPatienceMs = 200;

QSemaphore &listed = *new QSemaphore;  // the thread may go on until the process has gone
QThread *watch = nullptr;

std::mutex missedLock;
std::map<QAudio::Mode, QString> missed;  // names that were asked for before the devices were listed

/// Qt's list follows a sound server that was started anew. It does so on the thread that asked for devices first, and
/// waits there for the server's answer: so that is a thread of its own, and one that hangs is left behind.
bool WatchDevices() {
    watch = QThread::create([] {
        QEventLoop loop;
        QAudioDeviceInfo::defaultOutputDevice();
        listed.release();
        loop.exec();
    });
    watch->start();
    qAddPostRoutine([] {
        watch->quit();
        if (watch->wait(kPatienceMs)) {
            delete std::exchange(watch, nullptr);
        }
    });
    return listed.tryAcquire(1, kServerMs);
}

/// Only a server that hangs holds up the list. It may go on later.
bool AreDevicesListed() {
    static std::atomic<bool> areListed = WatchDevices();
    if (!areListed && listed.tryAcquire()) {
        areListed = true;
    }
    return areListed;
}

}  // namespace

QList<QAudioDeviceInfo> AudioDevices(QAudio::Mode mode) {
    return AreDevicesListed() ? QAudioDeviceInfo::availableDevices(mode) : QList<QAudioDeviceInfo>();
}

QAudioDeviceInfo FindAudioDevice(QAudio::Mode mode, const QString &name) {
    if (!AreDevicesListed()) {
        if (!name.isEmpty()) {
            const std::lock_guard guard(missedLock);
            missed[mode] = name;
        }
        return {};
    }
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
    return !AreDevicesListed() || device.realm() == QLatin1String("default");  // Qt's name for it; others have "alsa"
}

QString ServerName(QAudio::Mode mode, const QAudioDeviceInfo &device) {
    const std::lock_guard guard(missedLock);
    return device.isNull() ? missed[mode] : device.deviceName();
}
