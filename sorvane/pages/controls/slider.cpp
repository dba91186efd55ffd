#include "sorvane/pages/controls/slider.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/sliders/slider_math.h"

namespace sorvane {
namespace {

/// From the end of the minimum on.
struct Pieces {
    Icon trackStart, track, trackEnd, fillStart, fill, handle;
};

Pieces PiecesOf(bool isUpright, SliderColor color) {
    if (!isUpright) {
        return {Icon::BarLeft, Icon::Bar, Icon::BarRight, Icon::BarFillLeft, Icon::BarFill, Icon::HandleGrey};
    }
    const int index = int(color);
    return {Icon::TrackBottom,
            Icon::Track,
            Icon::TrackTop,
            Nth(Icon::FillBottomRed, index),
            Nth(Icon::FillRed, index),
            Nth(Icon::HandleRed, index)};
}

}  // namespace

CSlider::CSlider(Qt::Orientation orientation, int thickness, QWidget *parent)
    : QWidget(parent), isUpright(orientation == Qt::Vertical), thickness(thickness) {
    FollowHand(*this);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    isUpright ? setFixedWidth(thickness) : setFixedHeight(thickness);
}

void CSlider::SetColor(SliderColor newColor) {
    color = newColor;
    update();
}

void CSlider::SetRange(int lowest, int highest) {
    minimum = lowest;
    maximum = highest;
    if (value < minimum || value > maximum) {
        value = maximum;
    }
    update();
}

void CSlider::SetValue(int newValue) {
    if (!isDragged && newValue >= minimum && newValue <= maximum) {
        value = newValue;
        update();
    }
}

void CSlider::Move(int newValue) {
    value = std::clamp(newValue, minimum, maximum);
    update();
    emit valueChanged(value);
}

QRect CSlider::Piece(int from, int to) const {
    return isUpright ? QRect(0, height() - to, thickness, to - from) : QRect(from, 0, to - from, thickness);
}

void CSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // Bodies are stretched from their square copies, so that no copy is kept for each length.
    const auto draw = [&](Icon icon, int from, int to) {
        if (to > from) {
            painter.drawPixmap(Piece(from, to), Scaled(Picture(icon), {thickness, thickness}));
        }
    };
    const Pieces pieces = PiecesOf(isUpright, color);
    draw(pieces.trackStart, 0, thickness);
    draw(pieces.track, thickness, Length() - thickness);
    draw(pieces.trackEnd, Length() - thickness, Length());
    const int handle = ValueToPixel(value, minimum, maximum, 0, Length() - thickness);
    if (value > 0) {
        const int end = handle + thickness / 2;
        painter.setClipRect(Piece(0, end));
        draw(pieces.fillStart, 0, thickness);
        draw(pieces.fill, thickness, end);
        painter.setClipping(false);
    }
    draw(pieces.handle, handle, handle + thickness);
}

void CSlider::mousePressEvent(QMouseEvent *event) {
    isDragged = true;
    mouseMoveEvent(event);
}

void CSlider::mouseMoveEvent(QMouseEvent *event) {
    if (isDragged) {
        const int along = isUpright ? height() - event->y() : event->x();
        Move(PixelToValue(along, minimum, maximum, thickness / 2, Length() - thickness / 2));
    }
}

void CSlider::mouseReleaseEvent(QMouseEvent *) {
    isDragged = false;
}

void CSlider::hideEvent(QHideEvent *) {
    isDragged = false;
}

}  // namespace sorvane
