/*
 * Passes the sound devices and the volume from the options on to the beat detector, the players
 * and the time line window, and runs the sound button with its pop-up. Start has to come first,
 * since it creates the button that ShowState and OnSound use. The Set methods store a choice in
 * the options and then apply it through the Use methods, which store nothing there. Muting applies
 * volume 0 and leaves the stored volume alone.
 */
#include "tarvik/shell/links/audio_choice.h"

#include <QToolBar>
#include <QToolButton>

#include "common/base/texts.h"
#include "common/media/beat_detector.h"
#include "common/platform/audio_devices.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/theme.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/live/sound_menu_wnd.h"
#include "tarvik/windows/time_line_window.h"

CAudioChoice::CAudioChoice(CBeatDetector &beatDetector, QWidget &mainWindow)
    : detector(beatDetector), window(mainWindow) {}

void CAudioChoice::Start(CMainActions &actions) {
    const COptionsStore &options = *GetOptions();
    UseInput(FindAudioDevice(QAudio::AudioInput, options.audioDevices.input));
    if (const QString &chosen = options.audioDevices.output;
        !chosen.isEmpty()) {  // else that of the system at any time
        UseOutput(FindAudioDevice(QAudio::AudioOutput, chosen));
    }
    GetShow()->soundPlayer.SetPlayerType(options.playerTypes.sound);
    UseVolume(options.sound.on ? options.sound.volume : 0);

    button = new QToolButton;
    button->setIconSize(actions.ToolBar().iconSize());
    // A click on the button leaves the keyboard focus where it was.
    button->setFocusPolicy(Qt::NoFocus);
    // The tool bar takes ownership of the button here.
    actions.ToolBar().addWidget(button);
    connect(button, &QToolButton::pressed, this, &CAudioChoice::OnSound);
    // The picture is made for the current theme, so it has to be fetched again when that changes.
    connect(&Theme(), &CTheme::changed, this, &CAudioChoice::ShowState);
    ShowState();
}

void CAudioChoice::ShowState() {
    const QPixmap picture = CSkinManager::Picture(GetOptions()->sound.on ? Icon16::SoundOn : Icon16::SoundOff);
    button->setIcon(Centred(picture, button->iconSize()));
    button->setToolTip(Translate(Text::Sound));
}

QString CAudioChoice::OutputName() const {
    // Looked up by the stored name at each call, whereas the input device is kept in a member.
    return FindAudioDevice(QAudio::AudioOutput, GetOptions()->audioDevices.output).deviceName();
}

void CAudioChoice::UseInput(const QAudioDeviceInfo &device) {
    // Kept because InputName and HasInput answer from it.
    input = device;
    detector.SetInputDevice(device);
}

void CAudioChoice::UseOutput(const QAudioDeviceInfo &device) {
    GetShow()->soundPlayer.SetOutputDevice(device);
    // The time line window has to be told separately from the show's player, and it may not exist.
    if (CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine) {
        timeLine->SetAudioDevice(device);
    }
}

void CAudioChoice::UseVolume(int percent) {
    GetShow()->live.SetVolume(percent);
    if (CTimeLineWindow *timeLine = GetMainWnd().Windows().timeLine) {
        timeLine->SetVolume(percent);
    }
}

void CAudioChoice::SetAudioInputDevice(const QAudioDeviceInfo &device) {
    // Only the name is stored. Start finds the device by it the next time.
    GetOptions()->audioDevices.input = device.deviceName();
    UseInput(device);
}

void CAudioChoice::SetAudioOutputDevice(const QAudioDeviceInfo &device) {
    GetOptions()->audioDevices.output = device.deviceName();
    UseOutput(device);
}

void CAudioChoice::OnSound() {
    // Built on first use and then only hidden, so the signals are connected once.
    if (!popUp) {
        popUp = new CSoundMenuWnd(&window);
        connect(popUp, &CSoundMenuWnd::muteToggled, this, &CAudioChoice::OnVolume);
        connect(popUp, &CSoundMenuWnd::volumeChanged, this, &CAudioChoice::OnVolumeChanged);
    }
    if (popUp->isVisible()) {
        popUp->hide();
    } else {
        // Opens at the button's lower left corner, in screen coordinates.
        popUp->ShowAt(button->mapToGlobal(button->rect().bottomLeft()));
    }
}

void CAudioChoice::OnVolume() {
    auto &sound = GetOptions()->sound;
    sound.on = !sound.on;
    // With a stored volume of 70, the first call applies 0 and the next one applies 70 again.
    UseVolume(sound.on ? sound.volume : 0);
    ShowState();
}

void CAudioChoice::OnVolumeChanged(int percent) {
    auto &sound = GetOptions()->sound;
    UseVolume(percent);
    // While muted, a new volume is applied but not stored: with 70 stored and 30 coming in, 30 is
    // used now and the next OnVolume goes back to 70.
    if (sound.on) {
        sound.volume = percent;
    }
}
