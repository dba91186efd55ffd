#pragma once

#include <QAudioDeviceInfo>

#include "common/widgets/form.h"

class QComboBox;

/// One way of the sound: the device in use, and who is told when the user chooses another.
struct AudioWay {
    QString current;  ///< its name
    std::function<void(const QAudioDeviceInfo &)> choose;
};

QComboBox *NewAudioDeviceList(QAudio::Mode mode, const AudioWay &way);

/// The choice of the sound devices, which acts at once. Without `help` there is no help button.
QGroupBox *NewAudioGroup(const AudioWay &input, const AudioWay &output, const std::function<void()> &help = {});
