/*
 * Edits the control points of a caller's shape with the mouse and shows the path that the
 * generator derives from them. The mode decides what a press does: drag a point, choose the start,
 * move or resize the whole box, add or remove. Changes to the control points go through
 * UpdateShape, which renews the path, repairs the indexes and reports the selected position.
 * Refresh also fits the box to the points again. Screen y grows downwards but tilt upwards, so the
 * vertical direction is reversed on the way in. During a preview the shape comes from a cached
 * picture, which Redraw discards.
 */
#include "common/widgets/editors/pan_tilt_grid.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kSize = CShapeBox::kPixels;
constexpr int kMaxPosition = CShapeBox::kMaxPosition;
constexpr double kUnitsPerPixel = double(kMaxPosition) / kSize;
constexpr int kGridStep = 5;
constexpr int kGridLines = 50;
constexpr QRgb kOutline = 0xFF646464;
constexpr QRgb kBoxOutline = 0xFF005AA0;
constexpr QRgb kPreviewMark = 0xFFF02828;

QRect SquareAround(const QPoint &pixel, int size) {
    return QRect(pixel.x() - size / 2, pixel.y() - size / 2, size, size);
}

void DrawSquare(QPainter &painter, const QPoint &pixel, int size, const QColor &color) {
    DrawBox(painter, SquareAround(pixel, size), color, QColor(kOutline));
}

QPoint Bounded(const QPointF &position) {
    return QPoint(int(qBound(0.0, position.x(), double(kMaxPosition))),
                  int(qBound(0.0, position.y(), double(kMaxPosition))));
}

void PaintGround(QPainter &painter) {
    const CTheme &theme = Theme();
    painter.fillRect(0, 0, kSize, kSize, theme.Color(Col::GridFill));
    painter.setPen(theme.Color(Col::GridLines));
    for (int i = 1; i <= kGridLines; ++i) {
        painter.drawLine(i * kGridStep, 0, i * kGridStep, kSize);
        painter.drawLine(0, i * kGridStep, kSize, i * kGridStep);
    }
    const QColor axes = theme.Color(Col::GridAxes);
    painter.fillRect(kSize / 2 - 1, 0, 2, kSize, axes);
    painter.fillRect(0, kSize / 2 - 1, kSize, 2, axes);
    DrawFrame(painter, QRect(0, 0, kSize, kSize), axes, 1);
}

}  // namespace

// The start comes as an index into the path and is kept as one of a control point: with 10 path
// points per control, 25 becomes 2. The qMax avoids a division by zero.
CPanTiltGrid::CPanTiltGrid(PanTiltShape *shape, int start, QWidget *parent)
    : QWidget(parent),
      shape(shape),
      drag(Qt::Horizontal | Qt::Vertical),
      startIndex(start / qMax(1, shape->pointsPerControl)) {
    setFixedSize(kSize, kSize);
    generator.SetShape(shape);
    position = shape->controls.value(selected);
    connect(&Theme(), &CTheme::changed, this, &CPanTiltGrid::Redraw);
}

void CPanTiltGrid::SetMode(Mode newMode) {
    mode = newMode;
    dragging = false;
    // Only in Move does the cursor's shape depend on the place without a pressed button, so only
    // then are such moves needed.
    setMouseTracking(mode == Move);
    setCursor(Qt::ArrowCursor);
    if (mode == Start) {
        selected = startIndex;
        position = shape->controls.value(selected);
    }
    box.Fit(shape->controls);
    Redraw();
}

void CPanTiltGrid::SetPosition(int pan, int tilt) {
    MoveSelected(Bounded(QPointF(pan, tilt)));
}

void CPanTiltGrid::MoveSelected(const QPoint &newPosition) {
    if (selected < shape->controls.size()) {
        shape->controls[selected] = newPosition;
        Refresh();
    }
}

// Fitting the box is kept apart from UpdateShape, because a drag of the box itself must update the
// path without refitting the box under the mouse.
void CPanTiltGrid::Refresh() {
    UpdateShape();
    box.Fit(shape->controls);
}

void CPanTiltGrid::RebuildShape() {
    generator.GenerateShape();
    Refresh();
}

void CPanTiltGrid::UpdateShape() {
    generator.UpdatePath();
    // The list may have become shorter, so an index beyond its end falls back to the first point.
    startIndex = startIndex < shape->controls.size() ? startIndex : 0;
    SelectPoint(selected < shape->controls.size() ? selected : 0);
}

void CPanTiltGrid::SelectPoint(int index) {
    selected = index;
    position = shape->controls.value(selected);
    Redraw();
    emit positionChanged(position.x(), position.y());
}

void CPanTiltGrid::StartPreview() {
    preview = true;
    Redraw();
}

void CPanTiltGrid::StopPreview() {
    preview = false;
    Redraw();
}

void CPanTiltGrid::MoveCursor(int pan, int tilt) {
    // Calls update() rather than Redraw(), so the cached picture survives and only the mark moves.
    cursor = CShapeBox::ToPixel(QPoint(pan, tilt));
    update();
}

int CPanTiltGrid::PointAt(const QPoint &pixel) const {
    for (int i = 0; i < shape->controls.size(); ++i) {
        // The square is as large as the one painted for a control point. Where several overlap,
        // the lowest index wins.
        if (SquareAround(CShapeBox::ToPixel(shape->controls[i]), 8).contains(pixel)) {
            return i;
        }
    }
    return -1;
}

void CPanTiltGrid::RemovePoint(int index) {
    if (shape->controls.size() <= 2) {
        ShowInformation(this, QStringLiteral("Pan Tilt"), Translate(Text::KeepTwoPoints));
        return;
    }
    generator.RemoveControlPoint(index);
    selected = 0;
    // With the start at 4, removing 1 makes it 3. If the start itself is removed, the index stays
    // and the following point takes over, or the first one if there is none, by way of
    // UpdateShape.
    if (index < startIndex) {
        --startIndex;  // it stays on its point
    }
    Refresh();
}

void CPanTiltGrid::mousePressEvent(QMouseEvent *event) {
    const QPoint mouse = event->pos();
    if (mode == Add) {
        selected = generator.InsertControlPoint(
            Bounded(QPointF(mouse.x() * kUnitsPerPixel, kMaxPosition - int(mouse.y() * kUnitsPerPixel))));
        // The comparison adds 1 if the new point was inserted at or before the start: with the
        // start at 3 and a point inserted at 2, it becomes 4 and so stays on its point.
        startIndex += selected <= startIndex;
        Refresh();
        return;
    }
    if (mode == Move) {
        ShowPartCursor(mouse);
        box.BeginDrag(mouse, shape->controls);
        dragging = true;
        return;
    }
    const int hit = PointAt(mouse);
    if (hit < 0) {
        return;
    }
    if (mode == Remove) {
        RemovePoint(hit);
        return;
    }
    if (mode == Start) {
        startIndex = hit;
    } else {
        dragging = true;
        // Kept for the whole drag: DragPoint adds the way to this position and not to the current
        // one, so rounding doesn't pile up.
        pressPosition = shape->controls[hit];
        drag.Begin(this, mouse, QPoint());
    }
    SelectPoint(hit);
}

void CPanTiltGrid::mouseMoveEvent(QMouseEvent *event) {
    if (mode == Move && dragging) {
        // The box returns all control points anew, so the whole list is replaced.
        shape->controls = box.DragTo(event->pos(), event->modifiers() & Qt::ShiftModifier);
        UpdateShape();
    } else if (mode == Move) {
        ShowPartCursor(event->pos());
    } else if (dragging) {
        DragPoint(event->pos());
    }
}

void CPanTiltGrid::DragPoint(const QPoint &mouse) {
    Qt::Edges atLimit;
    // Tells the drag at which sides the point can go no further. The top edge stands for the
    // highest tilt.
    atLimit.setFlag(Qt::LeftEdge, position.x() <= 0);
    atLimit.setFlag(Qt::RightEdge, position.x() >= kMaxPosition);
    atLimit.setFlag(Qt::TopEdge, position.y() >= kMaxPosition);
    atLimit.setFlag(Qt::BottomEdge, position.y() <= 0);
    // Precision 1 gives the factor 1.0 and precision 10 gives 0.1. Without a result the point
    // stays where it is.
    const auto way = drag.Move(mouse, (11 - precision) / 10.0, true, atLimit);
    if (way) {
        MoveSelected(Bounded(pressPosition + QPointF(way->x(), -way->y()) * kUnitsPerPixel));
    }
}

void CPanTiltGrid::mouseReleaseEvent(QMouseEvent *) {
    // Only the Default mode has begun the endless drag; Move uses the same flag for the box, which
    // needs no end here.
    if (dragging && mode == Default) {
        drag.End(CShapeBox::ToPixel(position));
    }
    dragging = false;
}

void CPanTiltGrid::ShowPartCursor(const QPoint &mouse) {
    setCursor(CursorOf(box.PartAt(mouse)));
}

void CPanTiltGrid::Redraw() {
    // An empty picture makes the next paint of a preview build it again, for instance in the new
    // theme's colours.
    shapePicture = {};
    update();
}

void CPanTiltGrid::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (!preview) {
        PaintShape(painter);
        return;
    }
    if (shapePicture.isNull()) {
        const qreal ratio = devicePixelRatioF();
        // Made in device pixels, so that it stays sharp on scaled screens: at a ratio of 2 it is
        // twice as wide and high.
        shapePicture = QPixmap(size() * ratio);
        shapePicture.setDevicePixelRatio(ratio);
        QPainter shapePainter(&shapePicture);
        PaintShape(shapePainter);
    }
    painter.drawPixmap(0, 0, shapePicture);
    DrawSquare(painter, cursor, 8, QColor(kPreviewMark));
}

void CPanTiltGrid::PaintShape(QPainter &painter) const {
    const CTheme &theme = Theme();
    PaintGround(painter);
    if (mode == Move) {
        painter.setPen(QPen(QColor(kBoxOutline), 1, Qt::DashLine, Qt::SquareCap, Qt::BevelJoin));
        painter.drawRect(box.Rect());
    }
    QPolygon path;
    for (const QPoint &point : shape->path) {
        path << CShapeBox::ToPixel(point);
    }
    painter.setPen(QColor(kOutline));
    // A polygon closes the path from its last point to the first. The squares follow, control
    // points above path points.
    painter.drawPolygon(path);
    for (const QPoint &pixel : path) {
        DrawSquare(painter, pixel, 4, theme.Color(Col::PathPoint));
    }
    for (const QPoint &point : shape->controls) {
        DrawSquare(painter, CShapeBox::ToPixel(point), 8, theme.Color(Col::ControlPoint));
    }
    // Guards against an empty list, where even index 0 is invalid.
    if (selected < shape->controls.size()) {
        const QPixmap mark = theme.Picture(mode == Start ? Pic::PointCursorSelected : Pic::PointCursor);
        painter.drawPixmap(CShapeBox::ToPixel(shape->controls[selected]) - QPoint(8, 8), mark);
    }
}
