/*
 * Draws sliders as a groove, a filled part and a round handle, placed by the value that the base
 * class holds. paintEvent runs the drawing and leaves two steps to subclasses: PaintGroove for the
 * bar and HandleColor for the disc in the handle. Groove and TrackRect leave the same margin at
 * both ends, which keeps the painted line and the span for the handle together. A disabled slider
 * shows a bare groove without a handle.
 */
#include "grelmo/widgets/sliders/round_slider.h"

namespace {

constexpr double kFineFactor = 0.1;
// Half a handle, so that the round handle has room at either end of the groove.
constexpr int kMargin = kSliderThickness / 2;
constexpr int kShortest = 2 * kSliderThickness;

/// In the order of SliderColor, from Red on.
constexpr QRgb kKinds[] = {0xFF8282, 0x41FF41, 0x556EFF, 0x50FFFF, 0xFFA0FF, 0xF0F000, 0xFAFAFA};

}  // namespace

CRoundSlider::CRoundSlider(Qt::Orientation orientation, QWidget *parent)
    : CPrecisionSlider(orientation, kFineFactor, parent) {
    SetColorKind(SliderColor::Plain);
    if (IsVertical()) {
        setFixedWidth(kSliderThickness);
        setMinimumHeight(kShortest);
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    } else {
        setFixedHeight(kSliderThickness);
        setMinimumWidth(kShortest);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    }
}

void CRoundSlider::SetColorKind(SliderColor kind) {
    // Plain has no entry in kKinds and takes the skin's colour; Red is 1 and so reads entry 0.
    // QColor ignores the alpha of a QRgb, so the entries need none.
    SetCustomColor(kind == SliderColor::Plain ? CSkinManager::Color(SkinColor::SliderHandle)
                                              : QColor(kKinds[int(kind) - 1]));
}

void CRoundSlider::SetCustomColor(const QColor &newColor) {
    color = newColor;
    update();
}

QRect CRoundSlider::TrackRect() const {
    return IsVertical() ? rect().adjusted(0, kMargin, 0, -kMargin) : rect().adjusted(kMargin, 0, -kMargin, 0);
}

QLineF CRoundSlider::Groove() const {
    // The vertical line starts at the bottom, because the minimum lies there; the fill in
    // PaintGroove grows from this first point.
    return IsVertical() ? QLineF(kMargin, height() - kMargin, kMargin, kMargin)
                        : QLineF(kMargin, kMargin, width() - kMargin, kMargin);
}

QPointF CRoundSlider::HandleCentre() const {
    return IsVertical() ? QPointF(Groove().x1(), HandlePos()) : QPointF(HandlePos(), Groove().y1());
}

void CRoundSlider::PaintGroove(QPainter &painter) const {
    DrawGroove(painter, Groove(), kGrooveThickness, CSkinManager::Color(SkinColor::SliderGroove));
    // Painted over the empty groove, from the minimum up to the handle.
    DrawGroove(painter, {Groove().p1(), HandleCentre()}, kGrooveThickness, color);
}

void CRoundSlider::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (!isEnabled()) {
        DrawGroove(painter, Groove(), kGrooveThickness, CSkinManager::Color(SkinColor::SliderDisabled));
        return;
    }
    PaintGroove(painter);
    DrawRoundHandle(painter, HandleCentre(), kSliderThickness, HandleColor());
}

void CCustomHSlider::SetEndColors(SkinColor start, SkinColor end) {
    startColor = start;
    endColor = end;
    update();
}

void CCustomHSlider::PaintGroove(QPainter &painter) const {
    QLinearGradient fade(0, 0, width() - 1, 0);
    fade.setColorAt(0, CSkinManager::Color(startColor));
    fade.setColorAt(1, CSkinManager::Color(endColor));
    DrawGroove(painter, Groove(), kGrooveThickness, fade);
}

QColor CCustomHSlider::HandleColor() const {
    const QColor start = CSkinManager::Color(startColor), end = CSkinManager::Color(endColor);
    const auto mix = [this](int from, int to) {
        // Multiplied before dividing, as whole numbers would lose the fraction: from 200 to 100 at
        // value 25 of 0 to 100 gives 200 - 2500 / 100 = 175. The divisor is at least 1, so an
        // empty range yields the start colour at its minimum.
        return from + (to - from) * (Value() - Minimum()) / std::max(1, Maximum() - Minimum());
    };
    return {mix(start.red(), end.red()), mix(start.green(), end.green()), mix(start.blue(), end.blue())};
}

void CColorSlider::PaintGroove(QPainter &painter) const {
    DrawGroove(painter, Groove(), kGrooveThickness, HueGradient(Groove()));
}
