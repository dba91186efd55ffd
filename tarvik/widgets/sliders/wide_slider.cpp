/*
 * Provides two thick faders that share their drawing: a track in three pieces with the handle
 * centred on HandlePos. TrackRect keeps a margin at both ends that depends on the skin. The
 * horizontal one overrides ValueAt as well, so that its values are spread over a shorter stretch
 * than its handle travels.
 */
#include "tarvik/widgets/sliders/wide_slider.h"

#include <QPainter>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/sliders/slider_math.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/slider_track.h"

namespace {

constexpr int kThickness = 60;
constexpr int kEndZone = 60;
constexpr QSize kTick(2, 10);

// Half of the handle, less what it may reach into the rounded ends
int HorizontalMargin() {
    return CSkinManager::Skin() == 2 ? 30 : 25;
}

int VerticalMargin() {
    return CSkinManager::Skin() == 2 ? 30 : 20;
}

}  // namespace

CHWideSlider::CHWideSlider(QWidget *parent) : CTriggerSlider(Qt::Horizontal, parent) {
    setFixedHeight(kThickness);
}

QRect CHWideSlider::TrackRect() const {
    return rect().adjusted(HorizontalMargin(), 0, -HorizontalMargin(), 0);
}

int CHWideSlider::ValueAt(int pixel) const {
    // At a width of 300 the values lie between pixels 60 and 239, while the track runs from 25 to
    // 274, or from 30 to 269 with skin 2. The handle therefore still moves inside the end zones.
    return PixelToValue(pixel, Minimum(), Maximum(), kEndZone, width() - 1 - kEndZone);
}

void CHWideSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawSliderTrack(painter, rect(), Qt::Horizontal, SliderPiece::WideLeft);

    // Four ticks, above and below at each zone's border. At a width of 300 they start at x 59 and
    // 239, two pixels wide, so they touch the outermost pixels that ValueAt uses, 60 and 239.
    for (const int x : {kEndZone - 1, width() - 1 - kEndZone}) {
        for (const int y : {0, height() - 1 - 16}) {
            painter.fillRect(QRect(QPoint(x, y), kTick), CSkinManager::Color(SkinColor::Frame));
        }
    }
    const QPixmap handle = CSkinManager::Picture(SliderPiece::WideHandle);
    painter.drawPixmap(HandlePos() - DrawnSize(handle).width() / 2, 0, handle);
}

CVWideSlider::CVWideSlider(QWidget *parent) : CTriggerSlider(Qt::Vertical, parent) {
    setFixedWidth(kThickness);
}

QRect CVWideSlider::TrackRect() const {
    return rect().adjusted(0, VerticalMargin(), 0, -VerticalMargin());
}

void CVWideSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawSliderTrack(painter, rect(), Qt::Vertical, SliderPiece::TallTop);
    const QPixmap handle = CSkinManager::Picture(SliderPiece::TallHandle);
    painter.drawPixmap(0, HandlePos() - DrawnSize(handle).height() / 2, handle);
}
