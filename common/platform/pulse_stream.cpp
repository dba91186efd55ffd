/*
 * Keeps one PulseAudio stream going by polling: each Get turns the main loop without blocking,
 * looks at the states of context and stream, and takes the step that is due. Connecting and
 * opening a device are only started here; how they went shows in those states at a later Get. What
 * can't go on ends in Refuse, which drops loop, context and stream together and starts the clock
 * for the next attempt. A null context is therefore the mark of the refused state.
 */
#include "common/platform/pulse_stream.h"

#include <QCoreApplication>

namespace {

/// A server that was started anew needs a moment to find its devices.
constexpr int kRetryMs = 2000;

pa_sample_spec SpecOf(const QAudioFormat &format) {
    // Composes the library's name of a sample format: 16 bits, signed, little endian become
    // "s16le", 32 bits of float "float32le". A name that the library doesn't know gives an invalid
    // format, which OpenDevice catches.
    QByteArray name = "u8";
    if (format.sampleSize() > 8) {
        name = (format.sampleType() == QAudioFormat::Float ? "float" : "s") + QByteArray::number(format.sampleSize()) +
               (format.byteOrder() == QAudioFormat::BigEndian ? "be" : "le");
    }
    return {pa_parse_sample_format(name), uint32_t(format.sampleRate()), uint8_t(format.channelCount())};
}

}  // namespace

void CPulseStream::Closer::operator()(pa_mainloop *loop) const {
    pa_mainloop_free(loop);
}

void CPulseStream::Closer::operator()(pa_context *context) const {
    // Unref gives back only this reference, so the connection is ended explicitly before.
    pa_context_disconnect(context);
    pa_context_unref(context);
}

void CPulseStream::Closer::operator()(pa_stream *stream) const {
    pa_stream_disconnect(stream);
    pa_stream_unref(stream);
}

CPulseStream::CPulseStream(pa_stream_direction_t direction, const QString &device, const QAudioFormat &format,
                           int bufferMs)
    : direction(direction), device(device.toUtf8()), format(format), bufferMs(bufferMs) {
    Connect();
}

pa_stream *CPulseStream::Get() {
    // The context is null only after Refuse, so the timer is running by then.
    if (!context && sinceRefused.hasExpired(kRetryMs)) {
        Connect();
    }
    if (!context) {
        return nullptr;
    }
    // Handles all that is waiting. The 0 forbids blocking, and a failure, being negative, ends the
    // loop too.
    while (pa_mainloop_iterate(loop.get(), 0, nullptr) > 0) {
    }
    const pa_context_state_t state = pa_context_get_state(context.get());
    if (!PA_CONTEXT_IS_GOOD(state)) {
        Refuse();
    } else if (stream && !PA_STREAM_IS_GOOD(pa_stream_get_state(stream.get()))) {
        // A stream that fails on the chosen device is tried once more on the default one; when
        // that fails too, the connection is given up. The next Connect begins with the chosen
        // device again.
        if (usesDefault) {
            Refuse();
        } else {
            usesDefault = true;
            OpenDevice();
        }
    } else if (!stream && state == PA_CONTEXT_READY) {
        OpenDevice();
    }
    return stream && pa_stream_get_state(stream.get()) == PA_STREAM_READY ? stream.get() : nullptr;
}

void CPulseStream::Connect() {
    usesDefault = device.isEmpty();
    loop.reset(pa_mainloop_new());
    // The server keeps volumes by this name: what was muted in another evening is heard again.
    const QString name =
        QStringLiteral("%1 %2").arg(QCoreApplication::applicationName()).arg(QCoreApplication::applicationPid());
    context.reset(pa_context_new(pa_mainloop_get_api(loop.get()), qPrintable(name)));
    // To start a server would mean to wait for it.
    if (!context || pa_context_connect(context.get(), nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr) < 0) {
        Refuse();
    }
}

void CPulseStream::OpenDevice() {
    stream.reset();
    const pa_sample_spec spec = SpecOf(format);
    if (pa_channel_map places; pa_sample_spec_valid(&spec)) {
        // The extended map also covers channel counts for which there is no standard layout;
        // without a map such a stream would be refused.
        pa_channel_map_init_extend(&places, spec.channels, PA_CHANNEL_MAP_DEFAULT);
        stream.reset(pa_stream_new(context.get(), "sound", &spec, &places));
    }
    if (!stream) {
        Refuse();
        return;
    }
    const char *name = usesDefault ? nullptr : device.constData();
    // The duration is in microseconds: 20 ms of 48000 Hz, stereo, 16 bits are 3840 bytes. The
    // largest number leaves a field to the server.
    const auto bytes = uint32_t(format.bytesForDuration(bufferMs * 1000)), any = uint32_t(-1);
    // A failure shows in the stream's state.
    if (direction == PA_STREAM_RECORD) {
        // The fields are maxlength, tlength, prebuf, minreq and fragsize. Recording goes by the
        // last, playback by the second.
        const pa_buffer_attr buffer{any, any, any, any, bytes};
        pa_stream_connect_record(stream.get(), name, &buffer, PA_STREAM_ADJUST_LATENCY);
    } else {
        const pa_buffer_attr buffer{any, bytes, any, any, any};
        pa_stream_connect_playback(stream.get(), name, &buffer, PA_STREAM_NOFLAGS, nullptr, nullptr);
    }
}

void CPulseStream::Refuse() {
    // From the last to the first: closing the stream still needs the context, and closing the
    // context the loop.
    stream.reset();
    context.reset();
    loop.reset();
    sinceRefused.start();
}
