/*
 * Turns mouse drags into a pan and tilt pair and paints the mark that shows it. The integer values
 * are the state, and Mark derives the position in pixels from them, so resizing loses nothing. A
 * press anchors the drag, each move asks CEndlessDrag for a point, and MoveMarkTo converts it to
 * values and emits moved. SetValues itself stays silent, so owners can set a position without
 * hearing it back.
 */
#include "tarvik/windows/presets/pan_tilt/pan_tilt_grid_ctrl.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "common/widgets/frame.h"
#include "common/widgets/program/steady_clicks.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// The mark's share of the mouse's way.
constexpr double kSpeed = 0.6;
constexpr double kFineSpeed = 0.1;

constexpr int kSide = 256, kSmallSide = 127;
constexpr int kCells = 51, kSmallCells = 21;
constexpr int kMarkSize = 16;

/// Brings a value back whole from its place in pixels.
constexpr double kRoundingError = 1e-6;

}  // namespace

CPanTiltGridCtrl::CPanTiltGridCtrl(QWidget *parent) : QWidget(parent) {
    FollowHand(*this);
    SetSmall(false);
}

void CPanTiltGridCtrl::SetSmall(bool on) {
    isSmall = on;
    const int side = on ? kSmallSide : kSide;
    setFixedSize(side, side);
}

void CPanTiltGridCtrl::SetValues(const QPoint &newValues) {
    // A held axis is forced to 0 here, so drags and callers are limited alike.
    const QPoint allowed(held & Qt::Horizontal ? 0 : newValues.x(), held & Qt::Vertical ? 0 : newValues.y());
    if (values != allowed) {
        values = allowed;
        update();
    }
}

void CPanTiltGridCtrl::SetHeld(Qt::Orientations axes) {
    held = axes;
    // Passes the present values through the limit again, which brings a newly held axis to 0. An
    // axis set free stays at 0 until it gets a new value.
    SetValues(values);
}

QPointF CPanTiltGridCtrl::Mark() const {
    // Tilt grows upwards but pixels grow downwards, so y is flipped: the pair (0, 0) lies at the
    // bottom left, at (0, 256) on the large field.
    return QPointF(values.x(), kMaximum - values.y()) * width() / kMaximum;
}

// Cuts off the part of a pixel. On the large field one pixel spans about 256 values, so a drag
// must carry that part separately or the value would jump.
QPoint CPanTiltGridCtrl::MarkPixel() const {
    return {int(Mark().x()), int(Mark().y())};
}

void CPanTiltGridCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::Grid));
    const int side = width(), cells = isSmall ? kSmallCells : kCells;
    const QColor lines = CSkinManager::Color(SkinColor::GridLines), axes = CSkinManager::Color(SkinColor::GridAxes);
    const auto drawCross = [&](int at, int thickness, const QColor &color) {
        painter.fillRect(at, 0, thickness, side, color);
        painter.fillRect(0, at, side, thickness, color);
    };
    for (int line = 1; line < cells; ++line) {
        drawCross(line * (side / cells), 1, lines);
    }
    const int thickness = isSmall ? 1 : 2;
    // Centres the axes: pixels 127 and 128 of 256, or pixel 63 of 127.
    drawCross((side - thickness) / 2, thickness, axes);
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame));
    painter.drawPixmap(MarkPixel() - QPoint(kMarkSize, kMarkSize) / 2,
                       CSkinManager::Picture(CommonPicture::PointCursor));
}

// --- Dragging

void CPanTiltGridCtrl::MoveMarkTo(const QPointF &point) {
    const auto valueAt = [this](double pixel) {
        // The conversion to int cuts decimals, so a product just below a whole number would come
        // back one too low without the small addition. Points outside the field end at its border.
        return int(std::clamp(pixel * kMaximum / width() + kRoundingError, 0.0, double(kMaximum)));
    };
    SetValues({valueAt(point.x()), kMaximum - valueAt(point.y())});
    emit moved();
}

// Compares values, not pixels, so a mark near the border is not taken for one at the limit. A held
// pan counts as being at the left edge, a held tilt at the bottom.
Qt::Edges CPanTiltGridCtrl::EdgesAtLimit() const {
    Qt::Edges edges;
    edges.setFlag(Qt::LeftEdge, values.x() == 0);
    edges.setFlag(Qt::RightEdge, values.x() == kMaximum);
    edges.setFlag(Qt::BottomEdge, values.y() == 0);
    edges.setFlag(Qt::TopEdge, values.y() == kMaximum);
    return edges;
}

void CPanTiltGridCtrl::SetShift(bool pressed) {
    // Emits on a change only, so each press and release may call this freely.
    if (isShiftPressed != pressed) {
        isShiftPressed = pressed;
        emit shiftPressed(pressed);
    }
}

void CPanTiltGridCtrl::mousePressEvent(QMouseEvent *event) {
    const bool jumps = event->button() == Qt::RightButton;
    const QPoint anchor = jumps ? event->pos() : MarkPixel();
    // Keeps what MarkPixel cuts off. Pan 1000 on the large field lies at 3.906, so the anchor is 3
    // and the fraction 0.906; adding them again leaves the value as it was. A jump starts on a
    // whole pixel and needs no fraction.
    fraction = jumps ? QPointF() : Mark() - anchor;
    isDragging = true;
    drag.Begin(this, event->pos(), anchor);
    SetShift(event->modifiers().testFlag(Qt::ShiftModifier));
    MoveMarkTo(anchor + fraction);
}

void CPanTiltGridCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (!isDragging) {
        return;
    }
    // When Shift changes, the drag is anchored anew at the mark, so the new speed applies from
    // here on and not to the way already covered. This event moves nothing.
    if (event->modifiers().testFlag(Qt::ShiftModifier) != isShiftPressed) {
        SetShift(!isShiftPressed);
        fraction = Mark() - MarkPixel();
        drag.Rebase(MarkPixel());
        return;
    }
    // Shift and the precise mode do not add up: 100 pixels of the mouse move the mark 10 with
    // either or both, and 60 with neither.
    const double speed = isShiftPressed || isPrecise ? kFineSpeed : kSpeed;
    if (const std::optional<QPointF> point = drag.Move(event->pos(), speed, true, EdgesAtLimit())) {
        MoveMarkTo(*point + fraction);
    }
}

void CPanTiltGridCtrl::mouseReleaseEvent(QMouseEvent *) {
    isDragging = false;
    // Reports Shift as let go even if the key is still down, because the state belongs to the
    // drag.
    SetShift(false);
    drag.End(MarkPixel());
}
