#pragma once

#include <QAudioDeviceInfo>
#include <QAudioFormat>
#include <functional>
#include <memory>

/// A sound output of the machine that takes samples as fast as it plays them. It is opened, used and closed on one
/// thread, which needs no event loop.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;

    /// Bytes that Write takes now; 0 while the output is full.
    virtual int Room() = 0;
    virtual void Write(const char *samples, int bytes) = 0;
    /// Milliseconds until a sample written now is heard.
    virtual int WaitingMs() = 0;
    /// 0.0 to 1.0
    virtual void SetVolume(double volume) = 0;
};

using AudioOutputOpener = std::function<std::unique_ptr<AudioOutput>(const QAudioDeviceInfo &, const QAudioFormat &)>;

// A null device, and one that isn't there any more, stand for the system's default output.

/// The wanted format, or the nearest one that the device takes.
QAudioFormat SupportedOutputFormat(const QAudioDeviceInfo &device, const QAudioFormat &wanted);

/// Never null: where no device answers, the samples are taken in real time and nobody hears them.
std::unique_ptr<AudioOutput> OpenAudioOutput(const QAudioDeviceInfo &device, const QAudioFormat &format);
