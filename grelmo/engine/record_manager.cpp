#include "grelmo/engine/record_manager.h"

#include <QFileInfo>
#include <QPainter>

#include "common/media/files/media_file.h"
#include "common/media/picture_place.h"

extern "C" {
#include <libswscale/swscale.h>
}

namespace {

constexpr size_t kMostWaiting = 8;
constexpr int kQuantizer = 3;  // 2 is the finest, 31 the coarsest

QString ErrorText(int code) {
    char text[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(code, text, sizeof text);
    return QString::fromUtf8(text);
}

const AVOutputFormat *FormatFor(const QByteArray &file) {
    const AVOutputFormat *format = av_guess_format(nullptr, file.constData(), nullptr);
    const bool fits = format && !(format->flags & AVFMT_NOFILE) &&
                      avformat_query_codec(format, AV_CODEC_ID_MPEG4, FF_COMPLIANCE_NORMAL) == 1;
    return fits ? format : av_guess_format("avi", nullptr, nullptr);
}

}  // namespace

/// Its functions return FFmpeg's codes: below 0 for a failure.
class CRecordManager::CEncoder {
public:
    ~CEncoder() {
        sws_freeContext(converter);
        if (format) {
            avio_closep(&format->pb);
            avformat_free_context(format);
        }
    }

    int Open(const QByteArray &file, const QSize &size, int framesPerSecond) {
        canvas = QImage(size, QImage::Format_RGB32);
        const AVCodec *mpeg4 = avcodec_find_encoder(AV_CODEC_ID_MPEG4);
        if (!mpeg4 || avformat_alloc_output_context2(&format, FormatFor(file), nullptr, file.constData()) < 0) {
            return AVERROR_ENCODER_NOT_FOUND;
        }
        codec.reset(avcodec_alloc_context3(mpeg4));
        stream = avformat_new_stream(format, nullptr);
        converter = sws_getContext(size.width(), size.height(), AV_PIX_FMT_RGB32, size.width(), size.height(),
                                   AV_PIX_FMT_YUV420P, SWS_BILINEAR, nullptr, nullptr, nullptr);
        if (!codec || !stream || !converter || canvas.isNull()) {
            return AVERROR(EINVAL);
        }
        frame->width = codec->width = size.width();
        frame->height = codec->height = size.height();
        frame->format = codec->pix_fmt = AV_PIX_FMT_YUV420P;
        frame->quality = codec->global_quality = FF_QP2LAMBDA * kQuantizer;
        stream->time_base = codec->time_base = {1, framesPerSecond};
        stream->avg_frame_rate = {framesPerSecond, 1};
        codec->flags |=
            AV_CODEC_FLAG_QSCALE | (format->oformat->flags & AVFMT_GLOBALHEADER ? AV_CODEC_FLAG_GLOBAL_HEADER : 0);

        int result = avcodec_open2(codec.get(), mpeg4, nullptr);
        result = result < 0 ? result : av_frame_get_buffer(frame.get(), 0);
        result = result < 0 ? result : avcodec_parameters_from_context(stream->codecpar, codec.get());
        result = result < 0 ? result : avio_open(&format->pb, ("file:" + file).constData(), AVIO_FLAG_WRITE);
        return result < 0 ? result : avformat_write_header(format, nullptr);
    }

    int Write(const QImage &image, qint64 number) {
        canvas.fill(Qt::black);
        QPainter painter(&canvas);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(PlacePicture(canvas.rect(), image.size(), kKeepRatio), image);
        painter.end();
        if (const int result = av_frame_make_writable(frame.get()); result < 0) {
            return result;
        }
        const uint8_t *const rows[4] = {canvas.constBits()};
        const int strides[4] = {canvas.bytesPerLine()};
        sws_scale(converter, rows, strides, 0, canvas.height(), frame->data, frame->linesize);
        frame->pts = number;
        return Encode(frame.get());
    }

    int Finish() {
        int result = Encode(nullptr);
        result = result < 0 ? result : av_write_trailer(format);
        return result < 0 ? result : avio_closep(&format->pb);
    }

private:
    int Encode(const AVFrame *picture) {
        int result = avcodec_send_frame(codec.get(), picture);
        while (result >= 0 && avcodec_receive_packet(codec.get(), packet.get()) == 0) {
            packet->duration = 1;
            av_packet_rescale_ts(packet.get(), codec->time_base, stream->time_base);
            result = av_interleaved_write_frame(format, packet.get());
        }
        return result;
    }

    AVFormatContext *format = nullptr;
    AVStream *stream = nullptr;
    SwsContext *converter = nullptr;
    std::unique_ptr<AVCodecContext, FreeCodec> codec;
    std::unique_ptr<AVPacket, FreePacket> packet{av_packet_alloc()};
    FramePointer frame{av_frame_alloc()};
    QImage canvas;
};

CRecordManager::CRecordManager() = default;

CRecordManager::~CRecordManager() {
    Join();
}

bool CRecordManager::Start(const QString &file, QSize size, int framesPerSecond) {
    Join();
    // Colours are stored for two by two pixels.
    size = QSize(size.width() & ~1, size.height() & ~1).expandedTo({2, 2});
    auto encoder = std::make_unique<CEncoder>();
    const int result = encoder->Open(QFileInfo(file).absoluteFilePath().toUtf8(), size, framesPerSecond);
    isRecording = result >= 0;
    error = isRecording ? QString() : ErrorText(result);
    if (isRecording) {
        thread = std::thread([this, encoder = std::move(encoder)] { Run(*encoder); });
    }
    return result >= 0;
}

void CRecordManager::WriteFrame(const QImage &image, qint64 frame) {
    const std::lock_guard lock(mutex);
    if (isRecording && waiting.size() < kMostWaiting) {
        waiting.emplace_back(image, frame);
        changed.notify_one();
    }
}

void CRecordManager::Stop() {
    const std::lock_guard lock(mutex);
    isRecording = false;
    changed.notify_one();
}

bool CRecordManager::IsRecording() const {
    const std::lock_guard lock(mutex);
    return isRecording;
}

QString CRecordManager::TakeError() {
    const std::lock_guard lock(mutex);
    return std::exchange(error, {});
}

void CRecordManager::Join() {
    Stop();
    if (thread.joinable()) {
        thread.join();
    }
}

void CRecordManager::Run(CEncoder &encoder) {
    int result = 0;
    while (result >= 0) {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return !isRecording || !waiting.empty(); });
        if (waiting.empty()) {
            break;
        }
        const auto [image, frame] = waiting.front();
        waiting.pop_front();
        lock.unlock();
        result = encoder.Write(image, frame);
    }
    result = std::min(result, encoder.Finish());
    const std::lock_guard lock(mutex);
    isRecording = false;
    waiting.clear();
    if (result < 0) {
        error = ErrorText(result);
    }
}
