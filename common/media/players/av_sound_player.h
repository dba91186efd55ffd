#pragma once

#include "common/media/players/sound_thread.h"
#include "common/media/players/stream_sound_player.h"

/// Plays with the program's own decoding, on the chosen output device.
class CAvSoundPlayer : public CStreamSoundPlayer {
    Q_OBJECT

public:
    CAvSoundPlayer() : CStreamSoundPlayer(std::make_unique<CSoundThread>()) {}

    void SetOutputDevice(const QAudioDeviceInfo &device) override {
        static_cast<CSoundThread &>(Library()).SetOutputDevice(device);
    }
};
