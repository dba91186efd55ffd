#pragma once

#include <QAudioDeviceInfo>

/// The default one when none has the name: a device that is unplugged keeps its place in the settings.
QAudioDeviceInfo FindAudioDevice(QAudio::Mode mode, const QString &name);

/// Else it is one that the program uses without a server.
bool IsOfSoundServer(const QAudioDeviceInfo &device);
