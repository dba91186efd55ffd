#pragma once

#include <QAudioDeviceInfo>

/// All that Qt finds. None when the machine's sound server hangs at the start: nobody waits for it, and whoever asks Qt
/// himself would.
QList<QAudioDeviceInfo> AudioDevices(QAudio::Mode mode);

/// The default one when none has the name: a device that is unplugged keeps its place in the settings.
QAudioDeviceInfo FindAudioDevice(QAudio::Mode mode, const QString &name = {});

/// Else it is one that the program uses without a server.
bool IsOfSoundServer(const QAudioDeviceInfo &device);

/// What the sound server calls it. Without a device, the one that was looked for while the server hung, or else the
/// default one.
QString ServerName(QAudio::Mode mode, const QAudioDeviceInfo &device);
