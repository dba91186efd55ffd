/*
 * Lets the user draw, move and reshape a rectangle over a picture, and keeps it on the same part
 * when the widget or the picture changes its size. A press notes which part was hit, moves change
 * the area, and the release reports it. Changes by hand go through Mark, which stores the area
 * together with the widget's rectangle. FitArea reckons from that pair and not from its own last
 * result, so that rounding doesn't add up over many resizes.
 */
#include "common/widgets/pictures/select_area.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/media/picture_place.h"
#include "common/widgets/theme.h"

CSelectAreaCtrl::CSelectAreaCtrl(QWidget *parent) : QWidget(parent) {}

void CSelectAreaCtrl::SetSelecting(bool on) {
    selecting = on;
    dragging = false;
    setMouseTracking(on);  // the cursor shows what a press would take
    if (!on) {
        unsetCursor();
    } else if (!area.isValid()) {
        const QRect place = PicturePlace();
        // A quarter in from each side: a place of 400 x 200 at (0, 50) gives an area of 200 x 100
        // at (100, 100).
        Mark(QRect(place.topLeft() + QPoint(place.width(), place.height()) / 4, place.size() / 2));
    }
    update();
}

void CSelectAreaCtrl::SetArea(const QRect &newArea, const QRect &frame) {
    // FitArea leaves the area alone when the old frame has no place for a picture, and the one
    // before would survive.
    area = {};
    marked = newArea;
    markedFrame = frame;
    FitArea();
    SetSelecting(!frame.isEmpty());
}

void CSelectAreaCtrl::SetPictureSize(const QSize &size) {
    if (size != pictureSize) {
        pictureSize = size;
        FitArea();
    }
}

QRect CSelectAreaCtrl::PictureIn(const QRect &frame) const {
    return PlacePicture(frame, pictureSize, kKeepRatio);
}

void CSelectAreaCtrl::Mark(const QRect &newArea) {
    area = marked = newArea;
    markedFrame = rect();
}

void CSelectAreaCtrl::FitArea() {
    const QRect before = PictureIn(markedFrame), now = PictureIn(rect());
    if (before.isEmpty()) {
        return;
    }
    // Multiplied first to lose less, in 64 bits so that the product fits: 100 into a place 400
    // wide becomes 50 into one 200 wide.
    const auto scale = [](int length, int to, int from) { return int(qint64(length) * to / from); };
    area = QRect(now.left() + scale(marked.left() - before.left(), now.width(), before.width()),
                 now.top() + scale(marked.top() - before.top(), now.height(), before.height()),
                 scale(marked.width(), now.width(), before.width()),
                 scale(marked.height(), now.height(), before.height()));
}

// A drag goes on outside the widget, as the press grabs the mouse; the point then stays on the
// nearest pixel inside.
QPoint CSelectAreaCtrl::Bounded(const QPoint &point) const {
    return QPoint(qBound(0, point.x(), width() - 1), qBound(0, point.y(), height() - 1));
}

void CSelectAreaCtrl::mousePressEvent(QMouseEvent *event) {
    if (!selecting) {
        return;
    }
    part = PartAt(area, event->pos());
    pressPoint = lastPoint = Bounded(event->pos());
    dragging = true;
}

void CSelectAreaCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (!selecting) {
        return;
    }
    if (!dragging) {
        setCursor(CursorOf(PartAt(area, event->pos())));
        return;
    }
    const QPoint point = Bounded(event->pos());
    QRect dragged = area;
    if (part == RectPart::Outside) {
        const QPoint way = point - pressPoint;
        // Works whichever way the mouse went: from (50, 40) to (20, 60) it is 30 x 20 at (20, 40).
        dragged = QRect(qMin(pressPoint.x(), point.x()), qMin(pressPoint.y(), point.y()), qAbs(way.x()), qAbs(way.y()));
    } else if (part == RectPart::Inside) {
        dragged.translate(point - lastPoint);
        // In a widget 300 wide an area of 100 may start from 0 to 200. One wider than the widget
        // stays at 0, since the upper bound must not fall below the lower.
        dragged.moveTopLeft(QPoint(qBound(0, dragged.left(), qMax(0, width() - dragged.width())),
                                   qBound(0, dragged.top(), qMax(0, height() - dragged.height()))));
    } else {
        DragEdges(dragged, part, point);
    }
    Mark(dragged);
    lastPoint = point;
    update();
}

void CSelectAreaCtrl::mouseReleaseEvent(QMouseEvent *) {
    if (selecting) {
        dragging = false;
        emit areaChanged();
    }
}

void CSelectAreaCtrl::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    FitArea();
}

void CSelectAreaCtrl::PaintArea(QPainter &painter) const {
    if (!selecting || !area.isValid()) {
        return;
    }
    painter.setPen(QPen(Theme().Color(Col::SelectedEntry), 2));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(area);
}
