/*
 * Plays through a sound thread that is handed to the base class, while a reference of the thread's
 * own type stays here for choosing the output device.
 */
#pragma once

#include "common/media/sound_thread.h"
#include "common/media/stream_sound_player.h"

/// Plays with the program's own decoding, on the chosen output device.
class CAvSoundPlayer : public CStreamSoundPlayer {
    Q_OBJECT

public:
    explicit CAvSoundPlayer(std::unique_ptr<CSoundThread> sound = std::make_unique<CSoundThread>())
        : CAvSoundPlayer(*sound, std::move(sound)) {}

    void SetOutputDevice(const QAudioDeviceInfo &device) override { thread.SetOutputDevice(device); }

private:
    CAvSoundPlayer(CSoundThread &sound, std::unique_ptr<CSoundThread> owned)
        : CStreamSoundPlayer(std::move(owned)), thread(sound) {}

    // Valid only while the object given to the base class lives.
    CSoundThread &thread;
};
