#pragma once

#include <QString>
#include <memory>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

struct FreeFormat {
    void operator()(AVFormatContext *context) const { avformat_close_input(&context); }
};
struct FreeCodec {
    void operator()(AVCodecContext *context) const { avcodec_free_context(&context); }
};
struct FreeFrame {
    void operator()(AVFrame *frame) const { av_frame_free(&frame); }
};
struct FreePacket {
    void operator()(AVPacket *packet) const { av_packet_free(&packet); }
};
using FramePointer = std::unique_ptr<AVFrame, FreeFrame>;

/// A media file and the decoder of one of its streams. All times are milliseconds from the start of the file.
class CMediaFile {
public:
    enum Result { kOpened, kNoFile, kNoStreamInfo, kNoStream, kNoDecoder, kDecoderFailed };

    /// Opens the first stream of the type; cover pictures don't count as video.
    Result Open(const QString &file, AVMediaType type);
    /// Only the file: enough to ask for its duration.
    Result OpenContainer(const QString &file);

    /// What the file says; 0 when it doesn't.
    int GetDuration() const;
    /// Reads through a file that only guesses its duration, and returns to the start.
    int MeasureDuration();

    /// Goes to the last place at or before the time from which decoding can begin. Times below 0 also reach what some
    /// decoders read before the first sample.
    bool Seek(double ms);
    /// Lets the decoder hurry up to that time: pictures on which no other one stands are left out.
    void HurryTo(double ms) { hurryTo = ms; }
    /// Decodes one frame further; false at the end. Damaged parts of the file are skipped.
    bool Next(AVFrame &frame);
    /// Negative when the frame bears no time.
    double TimeOf(const AVFrame &frame) const;
    double DurationOf(const AVFrame &frame) const;
    /// What the file notes beside the stream; null when it doesn't.
    const uint8_t *SideData(AVPacketSideDataType type, size_t &size) const;

    AVStream &Stream() const { return *stream; }

private:
    double ToMs(int64_t streamTime) const;

    std::unique_ptr<AVFormatContext, FreeFormat> format;
    std::unique_ptr<AVCodecContext, FreeCodec> codec;
    std::unique_ptr<AVPacket, FreePacket> packet;
    AVStream *stream = nullptr;
    double hurryTo = 0;
    bool draining = false;
};
