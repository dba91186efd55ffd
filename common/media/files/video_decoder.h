#pragma once

#include <QImage>
#include <chrono>
#include <memory>
#include <vector>

#include "common/media/files/media_file.h"

struct SwsContext;

struct VideoPicture {
    double startMs = 0;
    QImage image;  ///< RGB888; its rows may be longer than the picture is wide
};

/// Reads the pictures of a video file, upright as they are meant to be seen.
class CVideoDecoder {
public:
    CVideoDecoder();
    ~CVideoDecoder();

    /// Fails also when not a single picture can be decoded; else that one is handed over.
    bool Open(const QString &name, VideoPicture &first);
    int GetDuration() const { return duration; }

    /// The picture that is shown at that time; past the end the last one.
    bool Find(double ms, VideoPicture &picture);
    /// The next picture. Those that were over at the time given are left out, but not for long.
    bool Next(double nowMs, VideoPicture &picture);
    /// When the picture read last is over
    double GetEnd() const { return current.startMs + current.duration; }

private:
    struct FreeScaler {
        void operator()(SwsContext *context) const;
    };
    struct TimedFrame {
        FramePointer frame;
        double startMs = 0;
        double duration = 0;
    };

    bool Read(TimedFrame &to);
    bool Advance();
    bool GoBefore(double ms);
    void DecodeTo(double ms);
    bool Convert(VideoPicture &picture);
    QImage SpareImage(int width, int height);

    CMediaFile file;
    TimedFrame current;
    TimedFrame following;  ///< read already to know how long the current one is shown
    bool hasFollowing = false;
    double usualDuration = 0;
    int duration = 0;
    int rotation = 0;  ///< quarter turns to the right
    double lead = 0;   ///< files that only say when a picture is decoded are this much late
    std::chrono::steady_clock::time_point converted;
    std::unique_ptr<SwsContext, FreeScaler> scaler;
    std::vector<QImage> images;  ///< used again when nobody else holds them any more
};
