#pragma once

#include <QMediaPlayer>
#include <QVideoWidget>

#include "common/widgets/video/ol_video_player.h"

/// Shows a video with the system's own media player on the default sound output. Loading goes on in the background: the
/// video can start once IsReady says so, and a file that can't be played never gets there. finished() also follows a
/// stop.
class CQtVideoPlayer : public OLVideoPlayer {
    Q_OBJECT

public:
    explicit CQtVideoPlayer(QWidget *parent = nullptr);

    void Close() override { player.stop(); }
    void Play() override { player.play(); }
    void Stop() override { player.stop(); }
    void Pause() override { player.pause(); }
    void SetPosition(int ms) override { player.setPosition(ms); }
    void EnableSound(bool on) override;
    void SetVolume(int percent) override { player.setVolume(percent); }
    int GetLength() const override { return int(player.duration()); }
    int GetPosition() const override { return int(player.position()); }
    bool IsReady() const override { return player.isSeekable(); }
    bool Load(const QString &file, bool withSound) override;
    /// Pictures aren't shown at their own size here, but fill the widget instead.
    void SetDisplayMode(int mode) override;

private:
    QVideoWidget screen;
    QMediaPlayer player;
    bool soundWanted = true;
};
