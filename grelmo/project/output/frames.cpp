#include "grelmo/project/output/frames.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "grelmo/effects/effect.h"
#include "grelmo/project/layout/matrix_layout.h"

namespace {

constexpr QRgb kBlack = 0xff000000;

void FillBlack(MatrixImages &images) {
    for (QImage &image : images) {
        image.fill(kBlack);
    }
}

}  // namespace

void Frames::Fit(const CMatrixLayout &layout) {
    for (MatrixImages *images : {&frameImages, &outputImages, &highlightImages}) {
        images->resize(size_t(layout.matrices.Count()));
        for (int i = 0; i < layout.matrices.Count(); i++) {
            QImage &image = (*images)[size_t(i)];
            if (image.size() != layout.matrices.At(i)->Size()) {
                image = QImage(layout.matrices.At(i)->Size(), kImageFormat);
                image.fill(kBlack);
            }
        }
    }
}

void Frames::Clear() {
    FillBlack(frameImages);
    if (useOutputImages) {
        FillBlack(outputImages);
    }
    useOutputImages = false;
}

void DimImage(const QImage &source, int percent, QImage &target) {
    std::array<quint8, 256> dimmed;
    for (int level = 0; level < 256; level++) {
        dimmed[size_t(level)] = quint8(DimLevel(level, std::clamp(percent, 0, 100)));
    }
    FitImage(target, source.size());
    const auto *from = reinterpret_cast<const QRgb *>(source.constBits());
    std::transform(from, from + qsizetype(source.width()) * source.height(), reinterpret_cast<QRgb *>(target.bits()),
                   [&dimmed](QRgb pixel) {
                       return qRgb(dimmed[size_t(qRed(pixel))], dimmed[size_t(qGreen(pixel))], dimmed[size_t(qBlue(pixel))]);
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
