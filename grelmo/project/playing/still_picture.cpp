/*
 * Collects scene items in one set of transparent images and paints it, with a fading opacity, into
 * the frames. Items have to come in from the lowest up, because the first one's blend mode becomes
 * that of the whole picture.
 */
#include "grelmo/project/playing/still_picture.h"

#include <QtCore/QScopedValueRollback>

#include "grelmo/project/layout/matrix_layout.h"

CStillPicture::CStillPicture(const CMatrixLayout &layout) {
    for (const auto &matrix : layout.matrices) {
        FitImage(own.frameImages.emplace_back(), matrix->Size());
        own.frameImages.back().fill(0);
    }
    own.outputImages.resize(own.frameImages.size());
}

void CStillPicture::Add(CSceneRenderer &item) {
    const QScopedValueRollback<QPainter::CompositionMode> itsOwn(item.blendMode);
    if (std::exchange(isEmpty, false)) {
        // What the lowest scene blends with lies below this picture, not in it.
        blendMode = std::exchange(item.blendMode, QPainter::CompositionMode_SourceOver);
    }
    item.Compose(own);
}

void CStillPicture::FadeOut(int elapsedMs, int remainingMs) {
    // remainingMs counts from before this step, which makes the fade even: steps of 25 ms from 100
    // give 0.75, 0.5, 0.25 and 0. The comparison also keeps a remaining time of 0 out of the
    // division.
    opacity *= elapsedMs < remainingMs ? 1 - double(elapsedMs) / remainingMs : 0;
}

void CStillPicture::Paint(Frames &frames) const {
    const auto paint = [this](const MatrixImages &from, MatrixImages &to) {
        for (size_t i = 0; i < std::min(from.size(), to.size()); ++i) {
            if (!from[i].isNull()) {
                QPainter painter(&to[i]);
                painter.setCompositionMode(blendMode);
                painter.setOpacity(opacity);
                painter.drawImage(0, 0, from[i]);
            }
        }
    };
    if (own.useOutputImages) {
        frames.UseOutputImages();
    }
    paint(own.frameImages, frames.frameImages);
    if (frames.useOutputImages) {
        // Output() is asked because the picture's own output images may still be the null ones of
        // the constructor, which would be skipped.
        paint(own.Output(), frames.outputImages);
    }
}
