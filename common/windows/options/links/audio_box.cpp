/*
 * Builds the lists of sound input and output devices and the group around them. The entries of a
 * list stand in the same order as the devices found when it was made, and a choice goes straight
 * to the callback of its AudioWay.
 */
#include "common/windows/options/links/audio_box.h"

#include "common/platform/audio_devices.h"

namespace {

constexpr int kHelpSize = 24;
constexpr int kShownLetters = 20;  // at least; the names of devices can be very long

}  // namespace

QComboBox *NewAudioDeviceList(QAudio::Mode mode, const AudioWay &way) {
    const QList<QAudioDeviceInfo> devices = AudioDevices(mode);
    QStringList names;
    for (const QAudioDeviceInfo &device : devices) {
        names += device.deviceName();
    }
    // The index is -1 if the current device isn't among those found; of equal names the first is
    // taken.
    QComboBox *list = Form::List(names, names.indexOf(way.current));
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    list->setMinimumContentsLength(kShownLetters);
    // Devices and callback are copied, since `way` may be gone by then; the index fits only this
    // copy of the devices.
    Form::OnChosen(list, list, [devices, choose = way.choose](int index) { choose(devices.at(index)); });
    return list;
}

QGroupBox *NewAudioGroup(const AudioWay &input, const AudioWay &output, const std::function<void()> &help) {
    auto *grid = new QGridLayout;
    Form::AddRow(grid, Text::AudioInput, NewAudioDeviceList(QAudio::AudioInput, input));
    Form::AddRow(grid, Text::AudioOutput, NewAudioDeviceList(QAudio::AudioOutput, output));
    grid->setColumnStretch(1, 1);
    if (help) {
        QPushButton *button = Form::PictureButton(Pic::Help, kHelpSize);
        QObject::connect(button, &QPushButton::clicked, button, help);
        grid->addWidget(button, 0, 2);
    }
    return Form::Group(Text::Sound, grid);
}
