#pragma once

#include <QAudioDeviceInfo>
#include <QObject>
#include <QString>
#include <memory>

/// What plays one sound file. This base is a silent player; each way to play sound is a class below it.
/// No call waits for the file or the sound card, apart from Load, which opens the file.
class OLSoundPlayer : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    /// Stops and forgets the file.
    virtual void Close() {}
    /// Starts at the current position, or resumes.
    virtual void Play() {}
    /// Stops and returns to the start.
    virtual void Stop() {}
    virtual void Pause() {}
    /// Holds for the next start where nothing plays.
    virtual void SetPosition(int /*ms*/) {}
    /// 0 to 100 percent
    virtual void SetVolume(int /*percent*/) {}
    /// Milliseconds; 0 when the file doesn't say.
    virtual int GetLength() const { return 0; }
    /// The file can be started now.
    virtual bool IsReady() const { return false; }
    virtual bool IsPlaying() const { return false; }
    virtual bool IsPaused() const { return false; }
    /// False when the file can't be played. Loading the loaded file again only rewinds it.
    virtual bool Load(const QString & /*file*/) { return false; }
    /// Opens a file in the background, beside the one that plays. True once Load needn't wait for it.
    virtual bool Prepare(const QString & /*file*/) { return true; }
    /// Holds from the next Load on. A null device is the system's default output.
    virtual void SetOutputDevice(const QAudioDeviceInfo & /*device*/) {}

signals:
    /// The end of the sound was reached.
    void finished();
};

/// The numbers that the settings store; any other number gives a silent player.
enum SoundPlayerType { kFfmpegSound = 1, kQtSound = 2, kStreamSound = 3 };

/// Holds the player that was chosen in the settings, and hands volume and output device on to the next one when the
/// choice changes.
class CSoundPlayer : public QObject {
    Q_OBJECT

public:
    explicit CSoundPlayer(int type);
    ~CSoundPlayer() override;

    /// Another type drops the loaded file and stops the sound, without finished().
    void SetPlayerType(int type);
    int GetPlayerType() const { return playerType; }

    void SetVolume(int percent);
    int GetVolume() const { return volume; }
    void SetOutputDevice(const QAudioDeviceInfo &device);

    /// The player itself: load, play and stop here. Another one takes its place in SetPlayerType.
    OLSoundPlayer &BackEnd() const { return *backEnd; }

signals:
    void finished();

private:
    void CreateBackEnd();

    int playerType;
    int volume = 100;
    QAudioDeviceInfo outputDevice;
    std::unique_ptr<OLSoundPlayer> backEnd;
};
