#pragma once

#include <QMediaPlayer>

#include "common/media/sound_player.h"

/// Plays with the system's own media player. Loading goes on in the background: the sound can start once IsReady says
/// so, and a file that can't be played never gets there. finished() also follows a stop.
class CQtSoundPlayer : public OLSoundPlayer {
    Q_OBJECT

public:
    CQtSoundPlayer();

    void Close() override { player.stop(); }
    void Play() override { player.play(); }
    void Stop() override { player.stop(); }
    void Pause() override { player.pause(); }
    void SetPosition(int ms) override { player.setPosition(ms); }
    void SetVolume(int percent) override { player.setVolume(percent); }
    int GetLength() const override { return int(player.duration()); }
    bool IsReady() const override { return player.isSeekable(); }
    bool IsPlaying() const override { return player.state() == QMediaPlayer::PlayingState; }
    bool IsPaused() const override { return player.state() == QMediaPlayer::PausedState; }
    bool Load(const QString &file) override;

private:
    QMediaPlayer player;
};
