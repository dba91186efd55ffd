#pragma once

#include <QAudioDeviceInfo>
#include <QImage>
#include <QObject>
#include <QString>
#include <memory>

#include "common/media/players/media_clock.h"

class CSoundThread;
class CVideoThread;

/// Plays a video file as a row of pictures, with its sound if wanted. Decoding has threads of its own; this object, its
/// picture and its signals belong to the thread that made it, and no call but Open waits.
class CAvVideoManager : public QObject {
    Q_OBJECT

public:
    explicit CAvVideoManager(QObject *parent = nullptr);
    ~CAvVideoManager() override;

    /// False when the file holds no video that can be decoded. Opening the open file again only rewinds it.
    bool Open(const QString &file, bool withSound);
    /// Opens a file with its sound in the background, beside the one that plays. True once Open needn't wait for it.
    bool Prepare(const QString &file);
    /// Opens it without sound and plays it as soon as that is done; doesn't wait. What can't be decoded stays silent.
    void PlayFile(const QString &file);
    void Close();
    void Play();
    void Pause();
    /// Returns to the start and clears the picture.
    void Stop();
    void StopAndClose();
    /// The picture of that time follows as soon as it's decoded, unless the video is stopped.
    void Seek(int ms);

    /// 0 to 100; 50 is normal, 0 a twentieth of it, 100 six times as fast. The sound keeps its speed.
    void SetSpeed(int newSpeed);
    void SetVolume(int percent);
    void EnableSound(bool on);
    /// Holds from the next Open on.
    void SetOutputDevice(const QAudioDeviceInfo &device) { outputDevice = device; }

    bool IsOpen() const { return !fileName.isEmpty(); }
    /// Also true while paused
    bool IsPlaying() const { return playing; }
    bool IsPaused() const { return paused; }
    /// Milliseconds
    int GetPosition() const;
    /// Whole seconds
    int GetDuration() const { return durationMs / 1000; }
    /// Milliseconds; 0 when the file doesn't say.
    int GetDurationMs() const { return durationMs; }

    /// RGB888; null while there is no picture.
    const QImage &GetFrame() const { return frame; }

signals:
    void frameChanged();
    /// The end was reached; the video is stopped by then.
    void finished();

private:
    void MakeThread();
    CSoundThread &Sound();
    void OnOpened();
    void OnPicture();
    void OnEnd();
    void SetClock(double ms);
    void LoadSound(const QString &file);
    void PlaySound();
    bool IsRunning() const { return playing && !paused; }

    QString fileName;
    QString opening;  ///< is to play once it's open
    std::unique_ptr<CVideoThread> video;
    std::unique_ptr<CSoundThread> sound;
    CMediaClock clock;
    QImage first;  ///< shown without delay at every start
    QImage frame;
    QAudioDeviceInfo outputDevice;
    int durationMs = 0;
    int volume = 100;
    int speed = 50;
    bool playing = false;
    bool paused = false;
    bool withSound = false;
    bool soundLoaded = false;
    bool soundWanted = true;
};
