#pragma once

#include "common/media/players/sound_thread.h"
#include "common/media/players/stream_sound_player.h"

/// Plays through the machine's streaming sound library on the default output. Where none is installed, the program's
/// own decoding takes its place.
class CFModSoundPlayer : public CStreamSoundPlayer {
    Q_OBJECT

public:
    CFModSoundPlayer() : CStreamSoundPlayer(std::make_unique<CSoundThread>()) {}
};
