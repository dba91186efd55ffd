/*
 * Implements the sound player interface over a StreamAudio that it owns. A file name that is set
 * means ready, and a running timer or a paused library means playing, so there are no state flags
 * to keep in step. Subclasses reach the library through Library().
 */
#pragma once

#include <QTimer>
#include <memory>

#include "common/media/sound_player.h"
#include "common/platform/stream_audio.h"

/// A sound player on top of a sound library that streams files.
class CStreamSoundPlayer : public OLSoundPlayer {
    Q_OBJECT

public:
    explicit CStreamSoundPlayer(std::unique_ptr<StreamAudio> library);

    void Close() override;
    void Play() override;
    void Stop() override;
    void Pause() override;
    void SetPosition(int ms) override;
    void SetVolume(int percent) override;
    int GetLength() const override { return int(length); }
    bool IsReady() const override { return !fileName.isEmpty(); }
    // Pause halts the timer, so the library has to be asked as well for a paused sound to count as
    // playing.
    bool IsPlaying() const override { return timer.isActive() || audio->IsPaused(); }
    bool IsPaused() const override { return audio->IsPaused(); }
    bool Load(const QString &file) override;
    bool Prepare(const QString &file) override { return file == fileName || audio->Prepare(file); }

protected:
    StreamAudio &Library() { return *audio; }

private:
    void OnTimer();

    std::unique_ptr<StreamAudio> audio;
    QTimer timer;
    QString fileName;  ///< empty while none is loaded
    unsigned length = 0;
};
