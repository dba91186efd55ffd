#pragma once

#include <QAudioDeviceInfo>
#include <QAudioFormat>
#include <QIODevice>
#include <functional>
#include <memory>

/// A sound input of the machine. It writes what it records block by block into the sink, on the thread that opened it.
class AudioInput {
public:
    virtual ~AudioInput() = default;

    virtual void Suspend() = 0;
    virtual void Resume() = 0;
    /// Samples are arriving.
    virtual bool IsActive() const = 0;
};

/// The sink is open for writing and outlives the input.
using AudioInputOpener =
    std::function<std::unique_ptr<AudioInput>(const QAudioDeviceInfo &, const QAudioFormat &, QIODevice &sink)>;

/// The wanted format, or the nearest one that the device records in.
QAudioFormat SupportedInputFormat(const QAudioDeviceInfo &device, const QAudioFormat &wanted);

/// Never null; an input that can't record stays silent.
std::unique_ptr<AudioInput> OpenAudioInput(const QAudioDeviceInfo &device, const QAudioFormat &format, QIODevice &sink);
