#pragma once

#include <QString>

/// A sound library that streams one file at a time: it decodes, plays and keeps the position by itself.
class StreamAudio {
public:
    virtual ~StreamAudio() = default;

    /// Takes the place of the file loaded before. False when the file can't be played.
    virtual bool Load(const QString &file, int loops, unsigned &lengthMs) = 0;
    virtual bool Play() = 0;
    virtual void Stop() = 0;
    virtual void SetPaused(bool paused) = 0;
    virtual bool IsPaused() const = 0;
    virtual bool IsPlaying() const = 0;
    /// 0.0 to 1.0
    virtual void SetVolume(float volume) = 0;
    virtual void SetPosition(unsigned ms) = 0;
    virtual unsigned Position() const = 0;
};
