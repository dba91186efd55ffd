#pragma once

#include <QString>

/// A sound library that streams one file at a time: it decodes, plays and keeps the position by itself.
class StreamAudio {
public:
    virtual ~StreamAudio() = default;

    /// Takes the place of the file loaded before. False when the file can't be played. The length is 0 when the file
    /// doesn't say.
    virtual bool Load(const QString &file, unsigned &lengthMs) = 0;
    /// Opens a file in the background, beside the one that plays. True once Load needn't wait for it.
    virtual bool Prepare(const QString & /*file*/) { return true; }
    virtual void Unload() = 0;
    /// From the position on, once to the end. False when nothing is loaded.
    virtual bool Play() = 0;
    /// Returns to the start, as the end of the sound does.
    virtual void Stop() = 0;
    virtual void SetPaused(bool paused) = 0;
    virtual bool IsPaused() const = 0;
    /// Also true while paused
    virtual bool IsPlaying() const = 0;
    /// 0.0 to 1.0
    virtual void SetVolume(float volume) = 0;
    virtual void SetPosition(unsigned ms) = 0;
    virtual unsigned Position() const = 0;
};
