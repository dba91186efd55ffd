/*
 * Opens a media file, picks one stream and hands out its decoded frames one by one. Open sets up
 * container, stream and decoder; Seek and Next then work on these, and Next feeds packets to the
 * decoder until a frame comes out. After OpenContainer alone there is no stream or decoder, so
 * only the durations can be asked for. Stream times come in units of the stream and are turned
 * into milliseconds from the container's start time.
 */
#include "common/media/files/media_file.h"

#include <algorithm>

/// Pictures above this size are decoded on several threads; for small ones the threads cost more than they bring.
constexpr int kManyPixels = 1000000;

CMediaFile::Result CMediaFile::OpenContainer(const QString &file) {
    av_log_set_level(AV_LOG_FATAL);
    codec.reset();
    // The stream belongs to the container that is about to be replaced, so the pointer is cleared
    // along with the decoder.
    stream = nullptr;
    draining = false;
    // Without "file:", a colon in the name would be taken for the end of a protocol.
    AVFormatContext *context = nullptr;
    if (avformat_open_input(&context, ("file:" + file).toUtf8().constData(), nullptr, nullptr) < 0) {
        format.reset();
        return kNoFile;
    }
    format.reset(context);
    packet.reset(av_packet_alloc());
    return avformat_find_stream_info(context, nullptr) < 0 ? kNoStreamInfo : kOpened;
}

CMediaFile::Result CMediaFile::Open(const QString &file, AVMediaType type) {
    const Result result = OpenContainer(file);
    if (result != kOpened) {
        return result;
    }
    for (unsigned i = 0; i < format->nb_streams && !stream; ++i) {
        AVStream *candidate = format->streams[i];
        if (candidate->codecpar->codec_type == type && !(candidate->disposition & AV_DISPOSITION_ATTACHED_PIC)) {
            stream = candidate;
        }
    }
    if (!stream) {
        return kNoStream;
    }
    // What the demuxer needn't hand over isn't read: pictures of a video whose sound plays, and the other way round.
    for (unsigned i = 0; i < format->nb_streams; ++i) {
        format->streams[i]->discard = format->streams[i] == stream ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
    }
    const AVCodec *decoder = avcodec_find_decoder(stream->codecpar->codec_id);
    if (!decoder) {
        return kNoDecoder;
    }
    codec.reset(avcodec_alloc_context3(decoder));
    if (!codec || avcodec_parameters_to_context(codec.get(), stream->codecpar) < 0) {
        return kDecoderFailed;
    }
    codec->pkt_timebase = stream->time_base;
    // 1920 x 1080 is 2073600 pixels and gets four threads, 1280 x 720 is 921600 and gets one, as
    // does sound, whose size is 0.
    codec->thread_count = codec->width * codec->height > kManyPixels ? 4 : 1;
    return avcodec_open2(codec.get(), decoder, nullptr) < 0 ? kDecoderFailed : kOpened;
}

int CMediaFile::GetDuration() const {
    if (format->duration == AV_NOPTS_VALUE || format->duration < 0) {
        return 0;
    }
    return int(std::min<int64_t>(format->duration / 1000, INT_MAX));
}

// Keeps the latest end of the packets read, without decoding. The container's own figure is taken
// at once unless it is missing or was derived from the bit rate. Reading uses up the file: with a
// decoder open it is wound back, otherwise it stays at its end.
int CMediaFile::MeasureDuration() {
    const bool known = format->duration != AV_NOPTS_VALUE && format->duration > 0;
    if (known && format->duration_estimation_method != AVFMT_DURATION_FROM_BITRATE) {
        return GetDuration();
    }
    double end = 0;
    while (av_read_frame(format.get(), packet.get()) >= 0) {
        const AVStream &from = *format->streams[packet->stream_index];
        const int64_t time = packet->pts != AV_NOPTS_VALUE ? packet->pts : packet->dts;
        if (time != AV_NOPTS_VALUE) {
            // A packet at 90000 lasting 3000 in units of 1/90000 s ends at 93000 / 90000 * 1000,
            // about 1033 ms.
            end = std::max(end, (time + packet->duration) * av_q2d(from.time_base) * 1000);
        }
        av_packet_unref(packet.get());
    }
    if (format->start_time != AV_NOPTS_VALUE) {
        end -= format->start_time / 1000.0;
    }
    if (codec) {
        Seek(0);
    }
    return end > 0 ? int(std::min<double>(end, INT_MAX)) : GetDuration();
}

bool CMediaFile::Seek(double ms) {
    // A drained decoder takes no more packets until it is flushed, so the flag and the buffers are
    // reset together.
    draining = false;
    avcodec_flush_buffers(codec.get());
    const int64_t start = format->start_time == AV_NOPTS_VALUE ? 0 : format->start_time;
    const int64_t wanted = start + int64_t(ms * 1000);
    // For 2000 ms in a file that starts at 1400000 microseconds, 3400000 are wanted, which is
    // 306000 in units of 1/90000 s.
    const int64_t time = av_rescale_q(wanted, AVRational{1, AV_TIME_BASE}, stream->time_base);
    if (avformat_seek_file(format.get(), stream->index, INT64_MIN, time, time, 0) >= 0) {
        return true;
    }
    // Files without an index, or whose first frame comes later: from the very beginning, if need be.
    return av_seek_frame(format.get(), stream->index, time, AVSEEK_FLAG_BACKWARD) >= 0 ||
           avformat_seek_file(format.get(), stream->index, INT64_MIN, 0, INT64_MAX, 0) >= 0 ||
           av_seek_frame(format.get(), -1, 0, AVSEEK_FLAG_BYTE) >= 0;
}

bool CMediaFile::Next(AVFrame &frame) {
    for (;;) {
        // Frames are fetched before a packet is sent, because one packet can yield several and a
        // full decoder refuses more.
        if (avcodec_receive_frame(codec.get(), &frame) >= 0) {
            return true;
        }
        if (draining) {
            return false;
        }
        if (av_read_frame(format.get(), packet.get()) < 0) {
            draining = true;
            // The null packet makes the decoder give out the frames it still holds back; false
            // follows when these are used up.
            avcodec_send_packet(codec.get(), nullptr);
            continue;
        }
        if (packet->stream_index == stream->index) {
            const bool hurries = packet->dts != AV_NOPTS_VALUE && ToMs(packet->dts) < hurryTo;
            codec->skip_frame = hurries ? AVDISCARD_NONREF : AVDISCARD_DEFAULT;
            avcodec_send_packet(codec.get(), packet.get());
        }
        av_packet_unref(packet.get());
    }
}

double CMediaFile::ToMs(int64_t streamTime) const {
    const double start = format->start_time == AV_NOPTS_VALUE ? 0 : format->start_time / 1000.0;
    return streamTime * av_q2d(stream->time_base) * 1000 - start;
}

double CMediaFile::TimeOf(const AVFrame &frame) const {
    const int64_t time = frame.best_effort_timestamp != AV_NOPTS_VALUE ? frame.best_effort_timestamp : frame.pts;
    // Times before the start become 0, so that a negative result means just a missing time.
    return time == AV_NOPTS_VALUE ? -1 : std::max(0.0, ToMs(time));
}

// FFmpeg 6.1 brings both of these under new names, and later ones know no others.
#if LIBAVCODEC_VERSION_INT >= AV_VERSION_INT(60, 31, 102)
constexpr auto kFrameDuration = &AVFrame::duration;

const uint8_t *CMediaFile::SideData(AVPacketSideDataType type, size_t &size) const {
    const AVCodecParameters &from = *stream->codecpar;
    const AVPacketSideData *found = av_packet_side_data_get(from.coded_side_data, from.nb_coded_side_data, type);
    size = found ? found->size : 0;
    return found ? found->data : nullptr;
}
#else
constexpr auto kFrameDuration = &AVFrame::pkt_duration;

const uint8_t *CMediaFile::SideData(AVPacketSideDataType type, size_t &size) const {
    return av_stream_get_side_data(stream, type, &size);
}
#endif

double CMediaFile::DurationOf(const AVFrame &frame) const {
    const int64_t duration = frame.*kFrameDuration;
    return duration > 0 ? duration * av_q2d(stream->time_base) * 1000 : 0;
}
