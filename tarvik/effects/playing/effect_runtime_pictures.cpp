#include <QtGui/QImage>
#include <QtGui/QImageReader>

#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"

// Effects whose frames are pictures.

namespace {

/// As many as the patterns can have on the largest matrix.
constexpr qint64 kMostColors = qint64(CColorFrames::kMaxFrames) * kMaxUniverses * kUniverseChannels;

/// A file that is missing or can't be read gives one black frame: its effect keeps its place in the scene.
int CountPictures(const QString &file, int found) {
    return file.isEmpty() ? 0 : std::max(found, 1);
}

}  // namespace

void CEffectRuntime::TakePictures(int count, int frameTime, const std::function<QImage(int)> &getPicture) {
    const qint64 most = std::min<qint64>(CMatrixMediaEffect::kMostPictures, kMostColors / (qint64(rows) * columns));
    count = int(qBound<qint64>(0, count, most));
    SetLength(frameTime, count);
    if (count == 0) {
        return;
    }
    CColorFrames frames;
    frames.Resize(count, rows * columns);
    for (int frame = 0; frame < count; ++frame) {
        const QImage picture = getPicture(frame).convertToFormat(QImage::Format_ARGB32);
        if (picture.size() != QSize(columns, rows)) {
            continue;  // a damaged one stays black
        }
        for (int cell = 0; cell < frames.Cells(); ++cell) {
            const QRgb color = picture.pixel(cell % columns, cell / columns);
            frames[frame][cell] = {quint8(qRed(color)), quint8(qGreen(color)), quint8(qBlue(color)), 0};
        }
    }
    TakeFrames(frames);
}

void CEffectRuntime::GenerateGif() {
    const auto &gif = static_cast<const CMatrixGifEffect &>(*effect);
    QImageReader reader(gif.file);
    reader.setScaledSize({columns, rows});
    TakePictures(CountPictures(gif.file, reader.imageCount()), gif.frameTime, [&reader](int) { return reader.read(); });
}

void CEffectRuntime::GenerateMedia() {
    const auto &media = static_cast<const CMatrixMediaEffect &>(*effect);
    if (media.kind == CMatrixMediaEffect::Sequence) {
        TakePictures(media.pictures.size(), media.frameTime, [this, &media](int frame) {
            const QImage &picture = media.pictures[frame];
            return picture.isNull() ? picture : picture.scaled(columns, rows);
        });
        return;
    }
    QImageReader reader(media.file);
    reader.setAutoTransform(true);
    const int pictures = media.kind == CMatrixMediaEffect::Animation ? reader.imageCount() : 1;
    TakePictures(CountPictures(media.file, pictures), media.frameTime, [&reader, &media](int) {
        const QImage picture = reader.read();
        return picture.isNull() ? picture : media.GetMatrixImage(picture);
    });
}

void CEffectRuntime::GenerateVideo() {
    // The step that plays it asks for the current picture; until then it is black.
    frameCount = 0;
    Resize(1);
    SetLength(40, 1);
}
