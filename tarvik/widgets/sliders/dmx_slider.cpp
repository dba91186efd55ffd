/*
 * Paints a vertical fader with a number on its handle and lets a drag begin although another
 * widget got the press. StartDrag sets holdBack, which keeps NotifyMoved silent until one mouse
 * move has been handled or the slider is released. Painting goes from back to front: track, level,
 * handle, number. Level and handle both hang on HandlePos, and their measures follow the skin,
 * which is asked again at each paint.
 */
#include "tarvik/widgets/sliders/dmx_slider.h"

#include <QCursor>
#include <QPainter>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/move_pointer.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/slider_track.h"

namespace {

constexpr int kWidth = 40;

bool HasLargeHandle() {
    return CSkinManager::Skin() == 2;
}

}  // namespace

CDmxSlider::CDmxSlider(int channel, QWidget *parent) : CTriggerSlider(Qt::Vertical, parent) {
    setFixedWidth(kWidth);
    SetRange(0, 255);
    SetChannel(channel);
    connect(this, &CPrecisionSlider::sliderReleased, this, [this] { holdBack = false; });
}

void CDmxSlider::SetChannel(int channel) {
    label = channel >= 0 ? QString::number(channel + 1) : QString();
    update();
}

void CDmxSlider::StartDrag() {
    const QPoint handle(width() / 2, HandlePos());
    const bool isThere = MovePointer(mapToGlobal(handle));
    // The press went to another widget, so without the grab the moves and the release would not
    // come here.
    grabMouse();
    holdBack = true;
    const int kept = Value();  // a pixel may stand for several
    BeginDrag(handle, isThere ? handle : mapFromGlobal(QCursor::pos()));
    // Put back after BeginDrag: a value worked out from the handle's pixel could differ from the
    // one kept.
    SetValue(kept, false);
    emit sliderPressed();
}

void CDmxSlider::NotifyMoved() {
    if (!holdBack) {
        emit valueChanged(Value());
    }
}

void CDmxSlider::mouseMoveEvent(QMouseEvent *event) {
    CTriggerSlider::mouseMoveEvent(event);
    // Cleared only after the base has handled the move, so a report made during the first one is
    // still withheld.
    holdBack = false;
}

QRect CDmxSlider::TrackRect() const {
    return HasLargeHandle() ? rect().adjusted(0, 24, 0, -21) : rect().adjusted(0, 22, 0, -19);
}

void CDmxSlider::PaintLevel(QPainter &painter) const {
    if (HasLargeHandle()) {
        painter.fillRect(QRect(QPoint(17, HandlePos()), QPoint(22, height() - 3)), QColor(85, 110, 255));
        return;
    }
    // Brightness runs from 120 at zero to 200 at the maximum: value 128 of 255 gives 120 + 40 =
    // 160. qMax keeps a maximum of 0 from becoming a division by zero.
    const int light = 120 + 80 * Value() / qMax(1, Maximum());
    const bool isNight = CSkinManager::Skin() == 3;  // when only red leaves the eyes used to the dark
    painter.setPen(isNight ? QColor(100, 0, 0) : QColor(100, 100, 100));
    painter.setBrush(isNight ? QColor(light - 50, 0, 0) : QColor(light, light, light));
    painter.drawRoundedRect(QRect(QPoint(1, HandlePos()), QPoint(kWidth - 3, height() - 4)), 3, 3);
}

void CDmxSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawSliderTrack(painter, rect(), Qt::Vertical, SliderPiece::DmxTop);
    if (Value() > 0) {
        PaintLevel(painter);
    }
    const QPixmap handle = CSkinManager::Picture(SliderPiece::DmxHandle);
    const int top = HandlePos() - (HasLargeHandle() ? 23 : 20);
    painter.drawPixmap(0, top, handle);
    painter.setFont(QFont(QStringLiteral("Arial"), 10));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.drawText(QRect(0, top, kWidth, DrawnSize(handle).height()), Qt::AlignCenter, label);
}
