/*
 * Paints the spectrum and turns horizontal drags into new bands. A press records the zone and the
 * pixels of both band edges; the moves that follow are worked out from these and reported through
 * bandChanged. The owner must write the band back to the spectrum, since painting and hit testing
 * read it there, and must set bandChanged before a drag, as it is called unchecked.
 */
#include "grelmo/windows/beat/spectrograph.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/program/steady_clicks.h"
#include "grelmo/effects/sound/audio_spectrum.h"

namespace {

constexpr int kEdgePixels = 6, kNarrowestShare = 10;
constexpr QSize kSmallest(100, 60);

}  // namespace

CSpectrograph::CSpectrograph(const CAudioSpectrum &spectrum, QWidget *parent) : QWidget(parent), spectrum(spectrum) {
    FollowHand(*this);
    setMouseTracking(true);
    setMinimumSize(kSmallest);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    connect(&spectrum, &CAudioSpectrum::spectrumChanged, this, QOverload<>::of(&QWidget::update));
}

void CSpectrograph::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    bars.rangeRect = {};  // band and size may have changed
    bars.Draw(painter, rect(), spectrum);
}

// A linear scale: with 200 pixels for 0 to 2000 Hz, 500 Hz lies at pixel 50, and HertzAt(50) gives
// 500 again.
int CSpectrograph::PixelOf(double hz) const {
    const SpectrumBands &bands = spectrum.Bands();
    return qRound(width() * (hz - bands.low) / (bands.high - bands.low));
}

int CSpectrograph::HertzAt(int x) const {
    const SpectrumBands &bands = spectrum.Bands();
    // A drag can leave the widget, so x is clamped to keep the result within the spectrum's
    // limits.
    return int(bands.low + (bands.high - bands.low) * std::clamp(x, 0, width()) / width());
}

CSpectrograph::Zone CSpectrograph::ZoneAt(int x) const {
    const int left = PixelOf(spectrum.Bands().rangeLow), right = PixelOf(spectrum.Bands().rangeHigh);
    if (x < left || x > right) {
        return Zone::Outside;
    }
    // The grips lie inside the band: with edges at 50 and 100, 50 to 55 is the left one and 94 to
    // 100 the right. In a very narrow band the left one wins.
    return x < left + kEdgePixels ? Zone::LeftEdge : x >= right - kEdgePixels ? Zone::RightEdge : Zone::Band;
}

void CSpectrograph::mousePressEvent(QMouseEvent *event) {
    zone = ZoneAt(event->x());
    pressX = event->x();
    leftAtPress = PixelOf(spectrum.Bands().rangeLow);
    rightAtPress = PixelOf(spectrum.Bands().rangeHigh);
}

void CSpectrograph::mouseMoveEvent(QMouseEvent *event) {
    if (event->buttons() != Qt::NoButton) {
        return DragTo(event->x());
    }
    // In the order of Zone, whose value is the index.
    constexpr Qt::CursorShape kCursors[] = {Qt::ArrowCursor, Qt::PointingHandCursor, Qt::SizeHorCursor,
                                            Qt::SizeHorCursor};
    setCursor(kCursors[size_t(ZoneAt(event->x()))]);
}

void CSpectrograph::DragTo(int x) {
    // At a width of 200, a dragged edge stops 20 pixels short of the other.
    const int narrowest = width() / kNarrowestShare;
    if (zone == Zone::LeftEdge) {
        bandChanged(HertzAt(std::min(x, rightAtPress - narrowest)), int(spectrum.Bands().rangeHigh));
    } else if (zone == Zone::RightEdge) {
        bandChanged(int(spectrum.Bands().rangeLow), HertzAt(std::max(x, leftAtPress + narrowest)));
    } else if (zone == Zone::Band) {
        // The shift is limited rather than the edges, so the band isn't squeezed at the ends. With
        // edges at 30 and 80 in a width of 200, it runs from -30 to 120.
        const int way = qBound(-leftAtPress, x - pressX, width() - rightAtPress);
        bandChanged(HertzAt(leftAtPress + way), HertzAt(rightAtPress + way));
    }
    update();
}
