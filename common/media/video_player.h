#pragma once

#include <QAudioDeviceInfo>
#include <QString>

/// What a time line asks of a video player, whatever window shows the pictures.
class VideoPlayer {
public:
    virtual ~VideoPlayer() = default;

    virtual void Close() {}
    virtual void Play() {}
    /// Returns to the start; the picture turns black.
    virtual void Stop() {}
    virtual void Pause() {}
    virtual void SetPosition(int /*ms*/) {}
    virtual void EnableSound(bool /*on*/) {}
    /// 0 to 100 percent
    virtual void SetVolume(int /*percent*/) {}
    /// Milliseconds
    virtual int GetLength() const { return 0; }
    /// Milliseconds
    virtual int GetPosition() const { return 0; }
    /// The video can be started now.
    virtual bool IsReady() const { return false; }
    virtual bool Load(const QString & /*file*/, bool /*withSound*/) { return false; }
    /// Opens a file with its sound in the background, beside the one that plays. True once Load needn't wait for it.
    virtual bool Prepare(const QString & /*file*/) { return true; }
    /// Holds from the next Load on. A null device is the system's default output.
    virtual void SetOutputDevice(const QAudioDeviceInfo & /*device*/) {}
};

/// The numbers that the settings store; any other number gives an empty player.
enum VideoPlayerType { kFfmpegVideo = 1, kQtVideo = 2 };
