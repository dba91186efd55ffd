/*
 * Lets the user pick a colour from a wheel for hue and saturation and a slider for brightness. The
 * wheel object holds the colour; touching the wheel and moving the slider both lead to
 * TakeBrightness, which joins the two parts, repaints and signals the result. Colours from outside
 * come in through SetColor. A second, simple widget just displays a colour.
 */
#include "sorvane/pages/colors/color_circle.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/program/steady_clicks.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider.h"

namespace sorvane {

CColorCircle::CColorCircle(QWidget *parent)
    : QWidget(parent), brightness(new CSlider(Qt::Horizontal, OfWidth(0.15), this)) {
    FollowHand(*this);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    brightness->setAccessibleName(tr("Brightness"));
    // Set before the connection is made, so it sends no signal.
    brightness->SetValue(255);
    connect(brightness, &CSlider::valueChanged, this, &CColorCircle::TakeBrightness);
}

void CColorCircle::SetColor(const QColor &color) {
    // During a touch, a colour from outside would pull the marker away from the finger.
    if (isTracking || color == GetColor()) {
        return;  // hue and saturation are more exact than the colour that they gave
    }
    wheel.SetRgb({color.red(), color.green(), color.blue()});
    // A zone without a colour is black, and the first touch of the wheel shall give light.
    brightness->SetValue(color == Qt::black ? 255 : color.value());
    update();
}

void CColorCircle::SetBrightness(int value) {
    brightness->Move(value);
}

void CColorCircle::TakeBrightness() {
    wheel.SetHsv({wheel.Hsv().first, wheel.Hsv().second, brightness->Value()});
    update();
    emit colorChanged(GetColor());
}

void CColorCircle::resizeEvent(QResizeEvent *) {
    const int barRoom = brightness->height() + Margin();
    // With 300 by 400 and 60 for the bar, the radius is min(300, 340) / 2 = 150 and the top (340 -
    // 300) / 2 = 20. The lower limit of 1 keeps the radius positive in a tiny widget.
    const int radius = std::max(1, std::min(width(), height() - barRoom) / 2);
    const int top = (height() - barRoom - 2 * radius) / 2;
    wheel.SetLayout({width() / 2, top + radius}, radius, radius / 20);
    brightness->setGeometry(0, top + 2 * radius + Margin(), width(), brightness->height());
}

void CColorCircle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QPoint reach(wheel.Radius(), wheel.Radius());
    // QRect includes its second corner, hence the step back by one pixel.
    Draw(painter, {wheel.Centre() - reach, wheel.Centre() + reach - QPoint(1, 1)}, Picture("ColorPicker.png"));
    const int marker = wheel.Radius() / 20;
    // A wide dark ring under a narrower white one keeps the marker visible on light and dark
    // colours.
    painter.setPen(QPen(kBarColor, Fitted(6)));
    painter.drawEllipse(wheel.Cursor(), marker, marker);
    painter.setPen(QPen(Qt::white, Fitted(3)));
    painter.setBrush(wheel.BrightColor());
    painter.drawEllipse(wheel.Cursor(), marker, marker);
}

void CColorCircle::mousePressEvent(QMouseEvent *event) {
    // Only a press that begins on the wheel is followed, but then also beyond its rim.
    isTracking = wheel.Contains(event->pos());
    mouseMoveEvent(event);
}

void CColorCircle::mouseMoveEvent(QMouseEvent *event) {
    if (isTracking) {
        wheel.PickAt(event->pos());
        // Joins the picked hue and saturation with the slider's value.
        TakeBrightness();
    }
}

void CColorCircle::mouseReleaseEvent(QMouseEvent *) {
    isTracking = false;
}

CColorViewer::CColorViewer(const QSize &size, QWidget *parent) : QWidget(parent) {
    setFixedSize(size);
}

void CColorViewer::SetColor(const QColor &newColor) {
    color = newColor;
    update();
}

void CColorViewer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(kTileColor, 2));
    painter.setBrush(color);
    // Inset by 1 for the outer half of the pen. At a height of 40 the shape is 38 high with a
    // radius of 19, so its ends are half circles.
    painter.drawRoundedRect(rect().marginsRemoved(QMargins() + 1), height() / 2.0 - 1, height() / 2.0 - 1);
}

}  // namespace sorvane
