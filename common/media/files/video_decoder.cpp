#include "common/media/files/video_decoder.h"

#include <QTransform>
#include <cmath>

extern "C" {
#include <libavutil/display.h>
#include <libswscale/swscale.h>
}

/// Used where the file gives no frame rate, or an impossible one.
constexpr double kDefaultFrameRate = 25;
constexpr double kHighestFrameRate = 1000;
/// On a machine that is too slow for the video, a picture is shown this often all the same.
constexpr std::chrono::milliseconds kLongestGap(150);
/// Up to this far ahead, decoding on is quicker than going back to the last complete picture.
constexpr double kNearMs = 1000;
/// The last pictures before the one that is looked for are all decoded, since one of them may be it.
constexpr double kCarefulMs = 500;
constexpr double kCarefulPictures = 6;
constexpr size_t kMaxImages = 4;
/// The fast converter writes whole vectors, and leaves out the end of a row that has no room for the last one.
constexpr size_t kBufferPadding = 64;
constexpr int kPixelsOfVector = 32;

void CVideoDecoder::FreeScaler::operator()(SwsContext *context) const {
    sws_freeContext(context);
}

CVideoDecoder::CVideoDecoder() {
    current.frame.reset(av_frame_alloc());
    following.frame.reset(av_frame_alloc());
}

CVideoDecoder::~CVideoDecoder() = default;

namespace {

double FrameRateOf(const AVStream &stream) {
    for (const AVRational rate : {stream.avg_frame_rate, stream.r_frame_rate}) {
        const double value = rate.den > 0 ? av_q2d(rate) : 0;
        if (value > 0 && value <= kHighestFrameRate) {
            return value;
        }
    }
    return kDefaultFrameRate;
}

/// Phones store upright pictures lying on their side, with a note on how to turn them.
int RotationOf(const CMediaFile &file) {
    size_t size = 0;
    const uint8_t *matrix = file.SideData(AV_PKT_DATA_DISPLAYMATRIX, size);
    if (!matrix || size < 9 * sizeof(int32_t)) {
        return 0;
    }
    const double angle = -av_display_rotation_get(reinterpret_cast<const int32_t *>(matrix));
    return std::isnan(angle) ? 0 : int(std::lround(angle / 90)) & 3;
}

}  // namespace

bool CVideoDecoder::Open(const QString &name, VideoPicture &first) {
    if (file.Open(name, AVMEDIA_TYPE_VIDEO) != CMediaFile::kOpened) {
        return false;
    }
    usualDuration = 1000 / FrameRateOf(file.Stream());
    rotation = RotationOf(file);
    duration = file.MeasureDuration();
    if (!Advance()) {
        return false;
    }
    if (current.frame->pts == AV_NOPTS_VALUE) {
        lead = current.startMs;
        current.startMs = 0;
    }
    return Convert(first);
}

bool CVideoDecoder::Read(TimedFrame &to) {
    const double expected = GetEnd();
    if (!file.Next(*to.frame)) {
        return false;
    }
    const double stamp = file.TimeOf(*to.frame);
    const double duration = file.DurationOf(*to.frame);
    to.startMs = stamp < 0 ? expected : std::max(stamp - lead, 0.0);
    to.duration = duration > 0 ? duration : usualDuration;
    return true;
}

bool CVideoDecoder::Advance() {
    if (hasFollowing) {
        hasFollowing = false;
        std::swap(current, following);
        return true;
    }
    return Read(current);
}

bool CVideoDecoder::GoBefore(double ms) {
    // Some files lead past the time that was asked for; then a place further back serves.
    for (const double from : {ms, ms - 5000, 0.0}) {
        hasFollowing = false;
        current.startMs = 0;
        current.duration = 0;
        if (file.Seek(from) && Advance() && (current.startMs <= ms || from <= 0)) {
            return true;
        }
    }
    return false;
}

void CVideoDecoder::DecodeTo(double ms) {
    while (current.startMs < ms && (hasFollowing || Read(following))) {
        hasFollowing = following.startMs > ms;
        if (hasFollowing) {
            return;
        }
        std::swap(current, following);
    }
}

bool CVideoDecoder::Find(double ms, VideoPicture &picture) {
    const double hurryTo = ms - std::max(kCarefulMs, kCarefulPictures * usualDuration);
    file.HurryTo(hurryTo);
    const bool isNear = ms >= current.startMs && ms < current.startMs + kNearMs;
    if (!isNear && !GoBefore(ms)) {
        return false;
    }
    DecodeTo(ms);
    if (!isNear && current.startMs < hurryTo) {
        // A picture that stands for long: the one that was left out in a hurry may be it.
        file.HurryTo(0);
        if (!GoBefore(ms)) {
            return false;
        }
        DecodeTo(ms);
    }
    return Convert(picture);
}

bool CVideoDecoder::Next(double nowMs, VideoPicture &picture) {
    while (Advance()) {
        const bool isOver = GetEnd() < nowMs;
        if (isOver && std::chrono::steady_clock::now() - converted < kLongestGap) {
            continue;
        }
        return Convert(picture);
    }
    return false;
}

QImage CVideoDecoder::SpareImage(int width, int height) {
    for (QImage &image : images) {
        if (image.isDetached() && image.width() == width && image.height() == height) {
            image.bits();  // tells whoever keeps things by the image's key that it is a new one
            return image;
        }
    }
    const int rowBytes = (width + kPixelsOfVector - 1) / kPixelsOfVector * kPixelsOfVector * 3;
    auto *pixels = new uchar[size_t(rowBytes) * height + kBufferPadding];
    const auto release = [](void *buffer) { delete[] static_cast<uchar *>(buffer); };
    const QImage image(pixels, width, height, rowBytes, QImage::Format_RGB888, release, pixels);
    if (images.size() >= kMaxImages) {
        images.erase(images.begin());
    }
    images.push_back(image);
    return image;
}

bool CVideoDecoder::Convert(VideoPicture &picture) {
    const AVFrame &from = *current.frame;
    if (from.width <= 0 || from.height <= 0) {
        return false;
    }
    scaler.reset(sws_getCachedContext(scaler.release(), from.width, from.height, AVPixelFormat(from.format), from.width,
                                      from.height, AV_PIX_FMT_RGB24, SWS_BICUBIC, nullptr, nullptr, nullptr));
    if (!scaler) {
        return false;
    }
    const int *coefficients = sws_getCoefficients(from.colorspace);
    sws_setColorspaceDetails(scaler.get(), coefficients, from.color_range == AVCOL_RANGE_JPEG, coefficients, 1, 0,
                             1 << 16, 1 << 16);
    picture.image = QImage();
    const QImage image = SpareImage(from.width, from.height);
    uint8_t *const target[] = {const_cast<uchar *>(image.constBits()), nullptr, nullptr, nullptr};
    const int lineSizes[] = {image.bytesPerLine(), 0, 0, 0};
    if (sws_scale(scaler.get(), from.data, from.linesize, 0, from.height, target, lineSizes) <= 0) {
        return false;
    }
    converted = std::chrono::steady_clock::now();
    picture.startMs = current.startMs;
    picture.image = rotation == 0 ? image : image.transformed(QTransform().rotate(rotation * 90));
    return true;
}
