/*
 * Plays a video by handing most calls straight on to a CAvVideoManager, whose frames the widget
 * paints itself. Close, Stop and SetDisplayMode do more than that: they also ask for a repaint.
 */
#pragma once

#include "common/media/video_manager.h"
#include "common/widgets/video/ol_video_player.h"

/// Shows a video with the program's own decoding.
class CAvVideoPlayer : public OLVideoPlayer {
    Q_OBJECT

public:
    explicit CAvVideoPlayer(QWidget *parent = nullptr);

    void Close() override;
    void Play() override { video.Play(); }
    void Stop() override;
    void Pause() override { video.Pause(); }
    void SetPosition(int ms) override { video.Seek(ms); }
    void EnableSound(bool on) override { video.EnableSound(on); }
    void SetVolume(int percent) override { video.SetVolume(percent); }
    int GetLength() const override { return video.GetDurationMs(); }
    int GetPosition() const override { return video.GetPosition(); }
    // Follows the manager's open state, while the player of CQtVideoPlayer is ready only when it
    // can seek.
    bool IsReady() const override { return video.IsOpen(); }
    bool Load(const QString &file, bool withSound) override { return video.Open(file, withSound); }
    bool Prepare(const QString &file) override { return video.Prepare(file); }
    void SetOutputDevice(const QAudioDeviceInfo &device) override { video.SetOutputDevice(device); }
    void SetDisplayMode(int mode) override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    // As a member it is destroyed before the widget base, which its signals repaint.
    CAvVideoManager video;
};
