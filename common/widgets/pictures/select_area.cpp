#include "common/widgets/pictures/select_area.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/theme.h"

namespace {

/// Lets whole pixels survive the way through their share.
constexpr double kRounding = 1e-6;

QRectF ShareOf(const QRect &area, const QRect &frame) {
    const double width = frame.width(), height = frame.height();
    return QRectF(area.left() / width, area.top() / height, area.width() / width, area.height() / height);
}

}  // namespace

CSelectAreaCtrl::CSelectAreaCtrl(QWidget *parent) : QWidget(parent) {}

void CSelectAreaCtrl::SetSelecting(bool on) {
    selecting = on;
    dragging = false;
    setMouseTracking(on);  // the cursor shows what a press would take
    if (!on) {
        unsetCursor();
    } else if (!area.isValid()) {
        share = QRectF(0.25, 0.25, 0.5, 0.5);
        ShowShare();
    }
    update();
}

void CSelectAreaCtrl::SetArea(const QRect &newArea, const QRect &frame) {
    if (frame.isEmpty()) {
        area = {};
        SetSelecting(false);
        return;
    }
    share = ShareOf(newArea, frame);
    ShowShare();
    SetSelecting(true);
}

void CSelectAreaCtrl::ShowShare() {
    const auto pixels = [](double part, int whole) { return int(part * whole + kRounding); };
    area = QRect(pixels(share.left(), width()), pixels(share.top(), height()), pixels(share.width(), width()),
                 pixels(share.height(), height()));
}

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
    if (part == RectPart::Outside) {
        const QPoint way = point - pressPoint;
        area = QRect(qMin(pressPoint.x(), point.x()), qMin(pressPoint.y(), point.y()), qAbs(way.x()), qAbs(way.y()));
    } else if (part == RectPart::Inside) {
        area.translate(point - lastPoint);
        area.moveTopLeft(QPoint(qBound(0, area.left(), qMax(0, width() - area.width())),
                                qBound(0, area.top(), qMax(0, height() - area.height()))));
    } else {
        DragEdges(area, part, point);
    }
    lastPoint = point;
    share = ShareOf(area, rect());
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
    if (!share.isNull()) {
        ShowShare();
    }
}

void CSelectAreaCtrl::PaintArea(QPainter &painter) const {
    if (!selecting || !area.isValid()) {
        return;
    }
    painter.setPen(QPen(Theme().Color(Col::SelectedEntry), 2));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(area);
}
