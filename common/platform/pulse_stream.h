#pragma once

#include <pulse/pulseaudio.h>

#include <QAudioFormat>
#include <QElapsedTimer>
#include <memory>

/// A stream to or from the machine's sound server. It comes back by itself when the server was started anew, and uses
/// the default device while the chosen one isn't there. Qt's own streams stay silent after the first, and wait for ever
/// for the second. All calls come from one thread, and none of them waits.
class CPulseStream {
public:
    /// An empty name stands for the default device.
    CPulseStream(pa_stream_direction_t direction, const QString &device, const QAudioFormat &format, int bufferMs);

    /// Does what is due, so it wants to be called every few milliseconds. Null while there is no sound; else good until
    /// the next call.
    pa_stream *Get();
    /// There is no server or no device now; it tries again in a while.
    bool IsRefused() const { return !context; }

private:
    struct Closer {
        void operator()(pa_mainloop *loop) const;
        void operator()(pa_context *context) const;
        void operator()(pa_stream *stream) const;
    };

    void Connect();
    void OpenDevice();
    void Refuse();

    const pa_stream_direction_t direction;
    const QByteArray device;
    const QAudioFormat format;
    const int bufferMs;
    bool usesDefault = false;
    QElapsedTimer sinceRefused;
    // Each needs the one before it.
    std::unique_ptr<pa_mainloop, Closer> loop;
    std::unique_ptr<pa_context, Closer> context;
    std::unique_ptr<pa_stream, Closer> stream;
};
