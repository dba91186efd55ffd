/*
 * Keeps one exchangeable player inside a widget that stays, so connections to this widget outlast
 * a change of type. The setters store each value as well as passing it on, and SetPlayerType
 * repeats the stored values to the new player.
 */
#include "common/widgets/video/video_player.h"

#include "common/widgets/video/av_video_player.h"
#include "common/widgets/video/qt_video_player.h"

namespace {

std::unique_ptr<OLVideoPlayer> MakePlayer(int type) {
    switch (type) {
        case kFfmpegVideo:
            return std::make_unique<CAvVideoPlayer>();
        case kQtVideo:
            return std::make_unique<CQtVideoPlayer>();
        default:
            // An unknown type gets the empty base, so there is a back end to call in any case.
            return std::make_unique<OLVideoPlayer>();
    }
}

}  // namespace

CVideoPlayer::CVideoPlayer(int type, QWidget *parent) : QWidget(parent), playerType(type), row(this) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    row.setContentsMargins(0, 0, 0, 0);
    CreateBackEnd();
}

CVideoPlayer::~CVideoPlayer() = default;

void CVideoPlayer::CreateBackEnd() {
    backEnd = MakePlayer(playerType);
    connect(backEnd.get(), &OLVideoPlayer::finished, this, &CVideoPlayer::finished);
    connect(backEnd.get(), &OLVideoPlayer::showMenu, this, &CVideoPlayer::showMenu);
    // The row makes the player a child, but backEnd still owns it and, declared last, deletes it
    // first.
    row.addWidget(backEnd.get(), 1);
}

// A real change invalidates references taken from BackEnd().
void CVideoPlayer::SetPlayerType(int type) {
    if (type == playerType) {
        return;
    }
    playerType = type;
    // Must come before CreateBackEnd, which deletes the old player: a finished() sent meanwhile
    // would be passed on.
    backEnd->disconnect(this);
    CreateBackEnd();
    backEnd->SetOutputDevice(outputDevice);
    backEnd->SetVolume(volume);
    backEnd->EnableSound(soundEnabled);
    backEnd->SetDisplayMode(displayMode);
}

void CVideoPlayer::SetDisplayMode(int mode) {
    displayMode = mode;
    backEnd->SetDisplayMode(mode);
}

void CVideoPlayer::SetVolume(int percent) {
    volume = percent;
    backEnd->SetVolume(percent);
}

void CVideoPlayer::EnableSound(bool on) {
    soundEnabled = on;
    backEnd->EnableSound(on);
}

void CVideoPlayer::SetOutputDevice(const QAudioDeviceInfo &device) {
    outputDevice = device;
    backEnd->SetOutputDevice(device);
}
