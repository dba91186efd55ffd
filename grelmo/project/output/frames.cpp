/*
 * Looks after the images that a tick paints into, and gives the pixel helpers for dimming and
 * copying them. Fit has to follow a change of the layout, since the other methods take the lists
 * as equally long. In a tick, Clear comes first; UseOutputImages may then split the output from
 * the views.
 */
#include "grelmo/project/output/frames.h"

#include <algorithm>
#include <cstring>

#include "grelmo/effects/effect.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

constexpr QRgb kBlack = 0xff000000;

}  // namespace

void Frames::Fit(const CMatrixLayout &layout) {
    for (MatrixImages *images : {&frameImages, &outputImages, &highlightImages}) {
        images->resize(size_t(layout.matrices.Count()));
        for (int i = 0; i < layout.matrices.Count(); ++i) {
            QImage &image = (*images)[size_t(i)];
            // A matrix whose size is unchanged keeps its images and what they show.
            if (image.size() != layout.matrices.At(i)->Size()) {
                image = QImage(layout.matrices.At(i)->Size(), kImageFormat);
                image.fill(kBlack);
            }
        }
    }
}

void Frames::Clear() {
    // The output images needn't be cleared, because UseOutputImages overwrites them before they
    // are used.
    for (QImage &image : frameImages) {
        image.fill(kBlack);
    }
    useOutputImages = false;
}

void Frames::UseOutputImages() {
    // A second copy in the same tick would wipe out what was painted on the output images alone.
    if (useOutputImages) {
        return;
    }
    useOutputImages = true;
    for (size_t i = 0; i < frameImages.size(); ++i) {
        CopyImage(frameImages[i], outputImages[i]);
    }
}

DimTable MakeDimTable(int percent) {
    DimTable dimmed;
    for (int level = 0; level < int(dimmed.size()); ++level) {
        // Rounds down: 255 at 50 percent becomes 127.
        dimmed[size_t(level)] = quint8(level * std::clamp(percent, 0, kFullIntensity) / kFullIntensity);
    }
    return dimmed;
}

void DimImage(const QImage &source, int percent, QImage &target) {
    const DimTable dimmed = MakeDimTable(percent);
    FitImage(target, source.size());
    const auto *from = reinterpret_cast<const QRgb *>(source.constBits());
    // Pixels of 32 bits leave no padding at the end of a line, so the whole image is one run.
    std::transform(from, from + qsizetype(source.width()) * source.height(), reinterpret_cast<QRgb *>(target.bits()),
                   [&dimmed](QRgb pixel) {
                       return qRgba(dimmed[size_t(qRed(pixel))], dimmed[size_t(qGreen(pixel))],
                                    dimmed[size_t(qBlue(pixel))], qAlpha(pixel));
                   });
}

void CopyImage(const QImage &source, QImage &target) {
    FitImage(target, source.size());
    if (!target.isNull()) {
        std::memcpy(target.bits(), source.constBits(), size_t(target.sizeInBytes()));
    }
}

void FitImage(QImage &image, QSize size) {
    if (image.size() != size) {
        image = QImage(size, kImageFormat);
    }
}
