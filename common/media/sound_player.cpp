/*
 * Makes the player that belongs to a type number and keeps it replaceable. CSoundPlayer owns one
 * back end at a time, passes on its finished() and remembers volume and output device to give them
 * to the next one. An unknown number yields the silent base class, so there is a back end to call
 * in any case.
 */
#include "common/media/sound_player.h"

#include "common/media/players/av_sound_player.h"
#include "common/media/players/fmod_sound_player.h"
#include "common/media/players/qt_sound_player.h"

namespace {

std::unique_ptr<OLSoundPlayer> MakePlayer(int type) {
    switch (type) {
        case kFfmpegSound:
            return std::make_unique<CAvSoundPlayer>();
        case kQtSound:
            return std::make_unique<CQtSoundPlayer>();
        case kStreamSound:
            return std::make_unique<CFModSoundPlayer>();
        default:
            return std::make_unique<OLSoundPlayer>();
    }
}

}  // namespace

CSoundPlayer::CSoundPlayer(int type) : playerType(type) {
    CreateBackEnd();
}

CSoundPlayer::~CSoundPlayer() = default;

void CSoundPlayer::CreateBackEnd() {
    // The former back end is destroyed here, so a reference from BackEnd() mustn't be kept across
    // a change of type.
    backEnd = MakePlayer(playerType);
    connect(backEnd.get(), &OLSoundPlayer::finished, this, &CSoundPlayer::finished);
}

void CSoundPlayer::SetPlayerType(int type) {
    if (type == playerType) {
        return;
    }
    playerType = type;
    // Cut off first, so that a finished() sent while the old player is being destroyed isn't
    // passed on.
    backEnd->disconnect(this);
    CreateBackEnd();
    backEnd->SetOutputDevice(outputDevice);
    backEnd->SetVolume(volume);
}

void CSoundPlayer::SetVolume(int percent) {
    volume = percent;
    backEnd->SetVolume(percent);
}

void CSoundPlayer::SetOutputDevice(const QAudioDeviceInfo &device) {
    outputDevice = device;
    backEnd->SetOutputDevice(device);
}
