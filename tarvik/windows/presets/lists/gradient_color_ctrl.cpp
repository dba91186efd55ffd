/*
 * Paints two swatches with a gradient bar between them and lets a press choose the swatch to edit.
 * The colours sit in an array indexed by End, and `selected` decides which entry SetSelectedColor
 * replaces. Painting and hit testing share SwatchRect, so they agree on the geometry.
 */
#include "tarvik/windows/presets/lists/gradient_color_ctrl.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/lists/multi_color_select.h"

namespace {

constexpr int kHeight = 318;
constexpr int kSwatch = 24;
constexpr int kMargin = 10;
constexpr int kGap = 5;

}  // namespace

// The order of the initialiser follows End: Bottom is 0, Top is 1.
CGradientColorCtrl::CGradientColorCtrl(const QColor &bottom, const QColor &top, QWidget *parent)
    : QWidget(parent), colors{bottom, top} {
    setFixedHeight(kHeight);
    setMinimumWidth(kSwatch + 2 * kMargin);
}

void CGradientColorCtrl::SetSelectedColor(const QColor &color) {
    colors[selected] = color;
    update();
}

// With a height of 318 the top swatch starts at y = 10 and the bottom one at 318 - 10 - 24 = 284.
QRect CGradientColorCtrl::SwatchRect(End end) const {
    return {(width() - kSwatch) / 2, end == Top ? kMargin : height() - kMargin - kSwatch, kSwatch, kSwatch};
}

void CGradientColorCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const QColor frame = CSkinManager::Color(SkinColor::Frame);
    DrawFrame(painter, rect(), frame);
    for (const End end : {Bottom, Top}) {
        DrawBox(painter, SwatchRect(end), colors[end], frame);
    }
    // QRect counts its last pixel, so the bar runs from 33 + 5 = 38 to 284 - 5 = 279.
    const QRect bar(SwatchRect(Top).bottomLeft() + QPoint(0, kGap), SwatchRect(Bottom).topRight() - QPoint(0, kGap));
    QLinearGradient gradient(bar.topLeft(), bar.bottomRight());
    gradient.setColorAt(0, colors[Top]);
    gradient.setColorAt(1, colors[Bottom]);
    DrawBox(painter, bar, gradient, frame);
    DrawCurrentMark(painter, SwatchRect(selected));
}

void CGradientColorCtrl::mousePressEvent(QMouseEvent *event) {
    // A press on the swatch already selected changes nothing and emits nothing.
    const End other = selected == Top ? Bottom : Top;
    if (SwatchRect(other).contains(event->pos())) {
        selected = other;
        update();
        emit selChanged(colors[selected]);
    }
}
