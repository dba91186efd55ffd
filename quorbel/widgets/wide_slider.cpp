/*
 * A vertical fader whose value lives in the number box alone. The mouse turns a pixel into a value
 * and painting turns the value back into a pixel, both with the same limits, so the handle appears
 * where the finger is. Typing and Enter report through the box's signal, while a drag sets the box
 * quietly and reports by itself.
 */
#include "quorbel/widgets/wide_slider.h"

#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/program/steady_clicks.h"
#include "common/widgets/sliders/slider_math.h"
#include "quorbel/widgets/skin_manager.h"

namespace {

using Piece = CSkinManager::SliderPiece;

constexpr int kWidth = 60, kLeastHeight = 90;
constexpr int kEndHeight = 20, kHandleHeight = 30;
constexpr int kTrackTop = 50;  // of the handle's middle

}  // namespace

CWideSlider::CWideSlider(int minimum, int maximum, QWidget *parent) : QWidget(parent), spin(new CLiveNumberBox(this)) {
    FollowHand(*this);
    setFixedWidth(kWidth);
    setMinimumHeight(kLeastHeight);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    spin->setRange(minimum, maximum);
    spin->setAlignment(Qt::AlignCenter);
    spin->setFixedWidth(kWidth);
    connect(spin, qOverload<int>(&QSpinBox::valueChanged), this, [this](int value) {
        update();
        emit sliderMoved(value);
    });
}

int CWideSlider::Value() const {
    return spin->value();
}

void CWideSlider::SetValue(int value) {
    spin->ShowValue(value);
    update();
}

// The box limits the value to its range and signals just when it changes.
void CWideSlider::Enter(int value) {
    spin->setValue(value);
}

int CWideSlider::TrackBottom() const {
    // The lowest pixel of the handle's middle, where the minimum lies; the maximum is at
    // kTrackTop. A height of 300 gives 279.
    return height() - 1 - kEndHeight;
}

void CWideSlider::mousePressEvent(QMouseEvent *event) {
    dragging = !(event->modifiers() & Qt::AltModifier);
    // The press counts as the first move, so the handle jumps at once. With Alt held no drag
    // begins and this does nothing.
    mouseMoveEvent(event);
}

void CWideSlider::mouseMoveEvent(QMouseEvent *event) {
    if (dragging) {
        SetValue(PixelToValue(event->y(), spin->minimum(), spin->maximum(), TrackBottom(), kTrackTop));
        // Reads the value back from the box, and reports at each move, even when the value is the
        // same.
        emit sliderMoved(Value());
    }
}

void CWideSlider::mouseReleaseEvent(QMouseEvent *) {
    dragging = false;
}

void CWideSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.drawPixmap(0, kTrackTop - kEndHeight, CSkinManager::Picture(Piece::GrooveTop));
    // The body is stretched between the two ends, over 229 pixels at a height of 300.
    painter.drawPixmap(0, kTrackTop, kWidth, TrackBottom() - kTrackTop, CSkinManager::Picture(Piece::GrooveBody));
    painter.drawPixmap(0, TrackBottom(), CSkinManager::Picture(Piece::GrooveBottom));
    const int handleY = ValueToPixel(Value(), spin->minimum(), spin->maximum(), TrackBottom(), kTrackTop);
    painter.drawPixmap(0, handleY - kHandleHeight / 2, CSkinManager::Picture(Piece::Handle));
}
