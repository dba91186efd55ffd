/*
 * Stores the beat detector and main window given to the constructor; the other methods have empty
 * bodies, so calling them changes nothing.
 */
#include "tarvik/shell/audio_choice.h"

CAudioChoice::CAudioChoice(CBeatDetector &beatDetector, QWidget &mainWindow)
    : detector(beatDetector), window(mainWindow) {}
void CAudioChoice::Start(CMainActions &) {}
void CAudioChoice::SetAudioInputDevice(const QAudioDeviceInfo &) {}
void CAudioChoice::SetAudioOutputDevice(const QAudioDeviceInfo &) {}
void CAudioChoice::OnSound() {}
void CAudioChoice::OnVolume() {}
void CAudioChoice::OnVolumeChanged(int) {}
