#pragma once

#include "common/media/players/sound_thread.h"
#include "common/media/players/stream_sound_player.h"

/// Plays with the program's own decoding, on the chosen output device.
class CAvSoundPlayer : public CStreamSoundPlayer {
    Q_OBJECT

public:
    explicit CAvSoundPlayer(AudioOutputOpener openOutput = OpenAudioOutput)
        : CStreamSoundPlayer(std::make_unique<CSoundThread>(std::move(openOutput))) {}

    void SetOutputDevice(const QAudioDeviceInfo &device) override {
        static_cast<CSoundThread &>(Library()).SetOutputDevice(device);
        isMoved = true;
    }
    bool Prepare(const QString &file) override {
        return isMoved ? Library().Prepare(file) : CStreamSoundPlayer::Prepare(file);
    }
    bool Load(const QString &file) override {
        if (std::exchange(isMoved, false)) {
            Close();  // else a file that is loaded already would stay on the old device
        }
        return CStreamSoundPlayer::Load(file);
    }

private:
    bool isMoved = false;
};
