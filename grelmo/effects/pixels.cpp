/*
 * Shifts, copies and cross-fades whole pictures in place, reusing the target's memory where it
 * fits.
 */
#include "grelmo/effects/pixels.h"

#include <QtGui/QPainter>
#include <cstring>

void Pixels::Shift(bool vertical, bool backwards) const {
    // Rows lie back to back, so one move serves both directions: of 4 x 3 pixels a vertical shift
    // moves 8. The ranges overlap, hence memmove.
    const qsizetype distance = vertical ? width : 1;
    const size_t bytes = size_t(Count() - distance) * sizeof(QRgb);
    std::memmove(backwards ? data : data + distance, backwards ? data + distance : data, bytes);
}

void CopyPixels(const QImage &from, QImage &to) {
    if (from.isNull() || from.size() != to.size() || from.format() != to.format() ||
        from.bytesPerLine() != to.bytesPerLine()) {
        to = from.copy();
        return;
    }
    std::memcpy(to.bits(), from.constBits(), size_t(from.sizeInBytes()));
}

void CrossFade(QImage &image, const QImage &previous, const QImage &next, float opacity) {
    if (image.isNull()) {
        return;
    }
    QPainter painter(&image);
    painter.drawImage(0, 0, previous);
    painter.setOpacity(opacity);
    painter.drawImage(0, 0, next);
}
