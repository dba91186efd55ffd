#pragma once

#include <QAudioDeviceInfo>
#include <QHBoxLayout>
#include <memory>

#include "common/widgets/video/ol_video_player.h"

/// Holds the video player that was chosen in the settings, and hands device, volume, sound and display mode on to the
/// next one when the choice changes.
class CVideoPlayer : public QWidget {
    Q_OBJECT

public:
    /// A VideoPlayerType
    explicit CVideoPlayer(int type, QWidget *parent = nullptr);
    ~CVideoPlayer() override;

    /// Another type drops the loaded video without finished().
    void SetPlayerType(int type);
    int GetPlayerType() const { return playerType; }

    void SetDisplayMode(int mode);
    int GetDisplayMode() const { return displayMode; }
    void SetVolume(int percent);
    int GetVolume() const { return volume; }
    void EnableSound(bool on);
    bool IsSoundEnabled() const { return soundEnabled; }
    void SetOutputDevice(const QAudioDeviceInfo &device);

    /// The player itself: load, play and stop here. Another one takes its place in SetPlayerType.
    OLVideoPlayer &BackEnd() const { return *backEnd; }

signals:
    void finished();
    void showMenu(const QPoint &position);

private:
    void CreateBackEnd();

    int playerType;
    int displayMode = kKeepRatio;
    int volume = 100;
    bool soundEnabled = true;
    QAudioDeviceInfo outputDevice;
    QHBoxLayout row;
    std::unique_ptr<OLVideoPlayer> backEnd;
};
