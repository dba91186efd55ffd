/*
 * Extends a horizontal slider with a start and a stop mark below the groove and with times written
 * as text. A press on a mark begins a drag, which dragsMark records; moves then change that mark's
 * time and the release reports it. Mouse events outside such a drag go to the base class, which
 * moves the position. The selected mark stays highlighted after the drag.
 */
#include "grelmo/widgets/sliders/video_slider.h"

#include <QMouseEvent>

#include "common/widgets/sliders/slider_math.h"

namespace {

constexpr int kHeight = 94, kMargin = 24, kGrooveY = 45;
constexpr int kTextWidth = 80, kTextHeight = 20, kTextGap = 16;
constexpr QSize kMarkSize(16, 24);

// Hours, minutes, seconds and hundredths: 3723450 ms becomes 01:02:03:45.
QString TimeText(int ms) {
    return QString::asprintf("%.2d:%.2d:%.2d:%.2d", ms / 3600000, ms / 60000 % 60, ms / 1000 % 60, ms % 1000 / 10);
}

}  // namespace

CVideoSlider::CVideoSlider(QWidget *parent) : CHorizontalSlider(parent) {
    setFixedHeight(kHeight);
}

void CVideoSlider::SetRange(int minimum, int maximum) {
    CHorizontalSlider::SetRange(minimum, maximum);
    // Ends a drag in progress too, since its mark is about to be moved to an end.
    selected = kNone;
    dragsMark = false;
    SetStartMark(minimum);
    SetStopMark(maximum);
}

// The mark is an index into times, so kNone must not come here. Neither the range nor the order of
// the marks is checked; dragging keeps the order itself.
void CVideoSlider::SetMark(Mark mark, int time) {
    times[mark] = time;
    update();
}

// The margin has to match the one in Groove, or the marks and the handle would not line up with
// the ends of the bar.
QRect CVideoSlider::TrackRect() const {
    return rect().adjusted(kMargin, 0, -kMargin, 0);
}

QLineF CVideoSlider::Groove() const {
    return QLineF(kMargin, kGrooveY, width() - kMargin, kGrooveY);
}

int CVideoSlider::PixelOf(Mark mark) const {
    const QRect track = TrackRect();
    // A stop time at or past the maximum goes straight to the right end. With an empty range, such
    // as 0 to 0, the marks can thus stand apart.
    return mark == kStop && times[mark] >= Maximum()
               ? track.right()
               : ValueToPixel(times[mark], Minimum(), Maximum(), track.left(), track.right());
}

QRect CVideoSlider::BoxOf(Mark mark) const {
    return {QPoint(PixelOf(mark) - kMarkSize.width() / 2, height() - kMarkSize.height() - 1), kMarkSize};
}

void CVideoSlider::PaintGroove(QPainter &painter) const {
    CHorizontalSlider::PaintGroove(painter);
    for (const Mark mark : {kStart, kStop}) {
        const QRect box = BoxOf(mark);
        painter.setPen(QPen(CSkinManager::Color(mark == selected ? SkinColor::Selected : SkinColor::Outline), 2));
        // Drawn before the picture, which covers the line's lower end.
        painter.drawLine(PixelOf(mark), kGrooveY - kGrooveThickness / 2 + 1, PixelOf(mark), box.center().y());
        painter.drawPixmap(
            box, CSkinManager::Picture(mark == selected ? SliderPiece::VideoMarkSelected : SliderPiece::VideoMark));
    }
    PaintTimes(painter);
}

void CVideoSlider::PaintTimes(QPainter &painter) const {
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.drawText(QRect(0, 0, width(), kTextHeight), Qt::AlignCenter, TimeText(Value()));
    const auto write = [&](Mark mark, bool atLeft) {
        const int x = PixelOf(mark) + (atLeft ? -kTextGap - kTextWidth : kTextGap);
        painter.drawText(QRect(x, BoxOf(mark).top(), kTextWidth, kTextHeight),
                         Qt::AlignVCenter | (atLeft ? Qt::AlignRight : Qt::AlignLeft), TimeText(times[mark]));
    };
    // The start time goes left of its mark if there is room, else right of it if the stop mark is
    // more than 80 pixels away. With marks at 24 and 90 neither holds, and it is left out.
    if (PixelOf(kStart) > kTextWidth || PixelOf(kStop) - PixelOf(kStart) > kTextWidth) {
        write(kStart, PixelOf(kStart) > kTextWidth);
    }
    // The stop time changes sides near the right edge: at a width of 400, from pixel 319 on.
    write(kStop, PixelOf(kStop) >= width() - 1 - kTextWidth);
}

void CVideoSlider::mousePressEvent(QMouseEvent *event) {
    // Where both lie at the left end, only the stop mark can move.
    const bool stopFirst = times[kStop] <= Minimum();
    // The first box that contains the point wins where the two overlap. The start mark normally
    // goes first, because with both at the right end it is the one that can move.
    for (const Mark mark : {stopFirst ? kStop : kStart, stopFirst ? kStart : kStop}) {
        if (BoxOf(mark).contains(event->pos())) {
            selected = mark;
            dragsMark = true;
            update();
            return;
        }
    }
    CHorizontalSlider::mousePressEvent(event);
}

void CVideoSlider::mouseMoveEvent(QMouseEvent *event) {
    if (!dragsMark) {
        CHorizontalSlider::mouseMoveEvent(event);
        return;
    }
    const int time = ValueAt(event->x());
    // Each mark stops at the other, so they can meet but not cross.
    SetMark(selected, selected == kStart ? std::min(time, times[kStop]) : std::max(time, times[kStart]));
    emit sliderMoved(times[selected]);
}

void CVideoSlider::mouseReleaseEvent(QMouseEvent *event) {
    // The flag is cleared before the signal goes out, so a slot finds the drag finished.
    if (!std::exchange(dragsMark, false)) {
        CHorizontalSlider::mouseReleaseEvent(event);
    } else if (selected == kStart) {
        emit startChanged(times[kStart]);
    } else {
        emit stopChanged(times[kStop]);
    }
}
