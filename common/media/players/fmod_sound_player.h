#pragma once

#include "common/media/players/av_sound_player.h"

/// Plays through the machine's streaming sound library. Where none is installed, the program's own decoding takes its
/// place.
class CFModSoundPlayer : public CAvSoundPlayer {
    Q_OBJECT

public:
    using CAvSoundPlayer::CAvSoundPlayer;
};
