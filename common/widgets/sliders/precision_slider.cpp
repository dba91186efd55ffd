/*
 * Keeps a value and the pixel of its handle in step, from either side. SetValue limits the value
 * and derives the pixel from it; a drag goes through DragTo to MoveHandleTo, which sets the pixel
 * and derives the value. Both call ShowValue before NotifyMoved. The way of the mouse is scaled by
 * CEndlessDrag, which needs Begin before Move and a Rebase when the factor changes.
 */
#include "common/widgets/sliders/precision_slider.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QToolTip>

#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/sliders/slider_math.h"
#include "common/widgets/theme.h"

namespace {

// 100 pixels of the mouse move the handle by 90.
constexpr double kCoarseFactor = 0.9;
constexpr int kHoverMargin = 5;

struct KeyStep {
    int key;
    int step;
};
constexpr KeyStep kKeySteps[] = {{Qt::Key_Plus, 5},  {Qt::Key_Minus, -5}, {Qt::Key_Up, 1},
                                 {Qt::Key_Right, 1}, {Qt::Key_Down, -1},  {Qt::Key_Left, -1}};

}  // namespace

CPrecisionSlider::CPrecisionSlider(Qt::Orientation orientation, double fineFactor, QWidget *parent)
    : QWidget(parent), vertical(orientation == Qt::Vertical), fineFactor(fineFactor), drag(orientation) {
    FollowHand(*this);
    connect(&Theme(), &CTheme::changed, this, &CPrecisionSlider::UpdateHandle);
}

void CPrecisionSlider::SetRange(int newMinimum, int newMaximum) {
    minimum = newMinimum;
    maximum = newMaximum;
}

void CPrecisionSlider::SetValue(int newValue, bool notify) {
    // The minimum is applied last, so it wins when the range is empty or reversed.
    value = qMax(minimum, qMin(newValue, maximum));
    ShowValue();
    UpdateHandle();
    if (notify) {
        NotifyMoved();
    }
}

void CPrecisionSlider::SetPercent(int percent, bool notify) {
    // The range of two ints may not fit into an int. Fractions are dropped: 50 percent of 0 to 255
    // is 127.
    const qint64 range = qint64(maximum) - minimum;
    SetValue(int(minimum + qBound(0, percent, 100) * range / 100), notify);
}

void CPrecisionSlider::SetHoverText(const QString &text) {
    hoverText = text;
    // Without tracking, Qt sends moves only while a button is down, and the hover text would not
    // appear.
    setMouseTracking(!text.isEmpty());
}

int CPrecisionSlider::ValueAt(int pixel) const {
    const auto [atMin, atMax] = TrackEnds();
    return PixelToValue(pixel, minimum, maximum, atMin, atMax);
}

bool CPrecisionSlider::AltPressed() {
    if (!(QGuiApplication::keyboardModifiers() & Qt::AltModifier)) {
        return false;
    }
    emit editTrigger();
    return true;
}

QPair<int, int> CPrecisionSlider::TrackEnds() const {
    const QRect track = TrackRect();
    return vertical ? qMakePair(track.bottom(), track.top()) : qMakePair(track.left(), track.right());
}

QPoint CPrecisionSlider::HandlePoint() const {
    return vertical ? QPoint(width() / 2, handlePos) : QPoint(handlePos, height() / 2);
}

void CPrecisionSlider::UpdateHandle() {
    const auto [atMin, atMax] = TrackEnds();
    handlePos = ValueToPixel(value, minimum, maximum, atMin, atMax);
    update();
}

void CPrecisionSlider::MoveHandleTo(int pixel) {
    const auto [atMin, atMax] = TrackEnds();
    // The pixel isn't recomputed from the value: when one value covers many pixels, the handle
    // still glides instead of snapping. ValueAt gets the unlimited pixel, which PixelToValue takes
    // to an end of the range.
    handlePos = qMax(qMin(atMin, atMax), qMin(pixel, qMax(atMin, atMax)));
    value = ValueAt(pixel);
    ShowValue();
    update();
    NotifyMoved();
}

void CPrecisionSlider::BeginDrag(const QPoint &handle, const QPoint &pointer) {
    setFocus(Qt::OtherFocusReason);
    dragging = true;
    // If Shift is already held at the press, the first move sees a change of mode and rebases.
    fineMode = false;
    drag.Begin(this, pointer, handle);
    MoveHandleTo(PixelAlong(handle));
}

void CPrecisionSlider::DragTo(const QPoint &mouse) {
    const bool shift = QGuiApplication::keyboardModifiers() & Qt::ShiftModifier;
    if (shift != fineMode) {
        fineMode = shift;
        // The new factor must not apply to the way already made: after 100 pixels at 0.9 the
        // handle would fall back from 90 to 10 with a fineFactor of 0.1. This event only sets the
        // new base.
        drag.Rebase(HandlePoint());
        return;
    }
    const auto position = drag.Move(mouse, fineMode ? fineFactor : kCoarseFactor, fineMode, EdgesAtLimit());
    // Empty for an event from before a pointer jump; using it would throw the handle back.
    if (position) {
        MoveHandleTo(int(vertical ? position->y() : position->x()));
    }
}

Qt::Edges CPrecisionSlider::EdgesAtLimit() const {
    Qt::Edges edges;
    edges.setFlag(vertical ? Qt::TopEdge : Qt::RightEdge, value >= maximum);
    edges.setFlag(vertical ? Qt::BottomEdge : Qt::LeftEdge, value <= minimum);
    return edges;
}

void CPrecisionSlider::EndDrag() {
    dragging = false;
    drag.End(HandlePoint());
    releaseMouse();
    Theme().ReturnFocus();
    emit sliderReleased();
}

void CPrecisionSlider::mousePressEvent(QMouseEvent *event) {
    if (AltPressed()) {
        return;
    }
    // This already moves the handle and notifies, so by default sliderMoved arrives before
    // sliderPressed.
    BeginDrag(event->pos(), event->pos());
    emit sliderPressed();
}

void CPrecisionSlider::mouseMoveEvent(QMouseEvent *event) {
    if (dragging) {
        DragTo(event->pos());
    } else {
        ShowHoverText(event->pos());
    }
}

void CPrecisionSlider::mouseReleaseEvent(QMouseEvent *) {
    EndDrag();
}

void CPrecisionSlider::ShowHoverText(const QPoint &mouse) {
    if (hoverText.isEmpty()) {
        return;
    }
    // Moves end once the pointer has left, so the tip is hidden in a band of 5 pixels along the
    // edge.
    const QRect inner = rect().adjusted(kHoverMargin, kHoverMargin, -kHoverMargin, -kHoverMargin);
    if (inner.contains(mouse)) {
        QToolTip::showText(mapToGlobal(mouse), hoverText, this);
    } else {
        QToolTip::hideText();
    }
}

void CPrecisionSlider::keyPressEvent(QKeyEvent *event) {
    for (const KeyStep &entry : kKeySteps) {
        if (entry.key == event->key()) {
            SetValue(value + entry.step, true);
            return;
        }
    }
    QWidget::keyPressEvent(event);
}

void CPrecisionSlider::resizeEvent(QResizeEvent *) {
    UpdateHandle();
}
