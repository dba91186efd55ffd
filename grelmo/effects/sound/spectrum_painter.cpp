/*
 * Paints a spectrum from back to front: a grid image, one translucent bar for each value, then a
 * translucent band over the highlighted range. The grid is kept between calls and built again only
 * when the size or the number of bars changes. The range rectangle is kept too once it is valid,
 * so it does not follow new bands or a new size until someone invalidates it.
 */
#include "grelmo/effects/sound/spectrum_painter.h"

#include <QtGui/QPainter>

#include "grelmo/effects/sound/audio_spectrum.h"

namespace {

constexpr QRgb kBarColor = qRgba(30, 255, 0, 191);
constexpr QRgb kRangeColor = qRgba(255, 128, 0, 128);
constexpr QRgb kGridColor = qRgb(51, 204, 102);
constexpr int kGridRows = 10;
constexpr int kGap = 2;

}  // namespace

void CSpectrumPainter::BuildGrid(const QSize &size, int barCount) {
    gridBars = barCount;
    grid = QImage(size, QImage::Format_RGB32);
    grid.fill(Qt::black);
    QPainter painter(&grid);
    QPen pen(QColor(kGridColor).darker(200));
    painter.setPen(pen);
    painter.drawRect(grid.rect().adjusted(0, 0, -1, -1));
    pen.setDashPattern({2, 2});
    painter.setPen(pen);
    for (int bar = 1; bar < barCount; ++bar) {
        const int x = bar * (size.width() / barCount);
        painter.drawLine(x, 0, x, size.height() - 1);
    }
    for (int row = 1; row < kGridRows; ++row) {
        const int y = row * (size.height() / kGridRows);
        painter.drawLine(0, y, size.width() - 1, y);
    }
}

void CSpectrumPainter::Draw(QPainter &painter, const QRect &rect, const CAudioSpectrum &spectrum) {
    const int count = int(spectrum.Bars().size());
    if (rect.isEmpty()) {
        return;
    }
    if (grid.size() != rect.size() || gridBars != count) {
        BuildGrid(rect.size(), count);
    }
    painter.drawImage(rect, grid);
    // The grid shows even without bars, but the divisions below need a count above 0.
    if (count == 0) {
        return;
    }
    const int step = rect.width() / count;
    // Half of the pixels left over by the division goes to the left side: 100 pixels for 16 bars
    // give steps of 6 and a rest of 4, so the first bar starts at 2 - kGap = 0.
    int left = rect.left() + rect.width() % count / 2 - kGap;
    for (int i = 0; i < count; ++i, left += step) {
        const int top = rect.bottom() + 1 - int(rect.height() * spectrum.Bars()[size_t(i)].value);
        const QRect bar(QPoint(left, top),
                        QPoint(i + 1 < count ? left + step - kGap : rect.right() - 1, rect.bottom() - 1));
        // With a height under 2 pixels the top lies below the bottom edge, and nothing is drawn.
        if (bar.isValid()) {
            painter.fillRect(bar, QColor::fromRgba(kBarColor));
        }
    }
    const SpectrumBands &bands = spectrum.Bands();
    if (!rangeRect.isValid() && bands.high > bands.low) {
        const auto xOf = [&](double hz) {
            return rect.left() + int(rect.width() * (hz - bands.low) / (bands.high - bands.low));
        };
        // QRect counts its right edge as inside, hence the - 1; an empty range therefore stays
        // invalid and is worked out again next time.
        rangeRect.setCoords(xOf(bands.rangeLow), rect.top(), xOf(bands.rangeHigh) - 1, rect.bottom());
    }
    if (rangeRect.isValid()) {
        painter.fillRect(rangeRect, QColor::fromRgba(kRangeColor));
    }
}
