/*
 * Shows a row of fixed colours and keeps the index of the chosen one. Painting and mouse handling
 * both take their geometry from SwatchRect, so a press hits just what is drawn. A press changes
 * the index and emits colorChosen, whereas SelectColor changes it silently.
 */
#include "tarvik/widgets/colors/color_viewer.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <iterator>

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr Qt::GlobalColor kColors[] = {Qt::green, Qt::blue, Qt::red, Qt::cyan, Qt::magenta, Qt::yellow, Qt::white};
constexpr int kCount = int(std::size(kColors));
constexpr int kSize = 20;

}  // namespace

CColorViewer::CColorViewer(QWidget *parent) : QWidget(parent) {
    setFixedHeight(22);
}

void CColorViewer::SelectColor(const QColor &color) {
    // The match must be exact: a dark green isn't taken for green by nearness, it falls back to
    // index 0.
    const auto found =
        std::find_if(std::begin(kColors), std::end(kColors), [&](Qt::GlobalColor c) { return QColor(c) == color; });
    selected = found == std::end(kColors) ? 0 : int(found - std::begin(kColors));
    update();
}

QColor CColorViewer::GetSelectedColor() const {
    return kColors[selected];
}

QRect CColorViewer::SwatchRect(int i) const {
    // Equal gaps lie before, between and after the swatches. At a width of 180, (180 - 140) / 8
    // gives 5, so they start at 5, 30, 55 and so on; what the division drops is left at the right.
    const int gap = (width() - kCount * kSize) / (kCount + 1);
    return QRect(gap + i * (gap + kSize), (height() - kSize) / 2, kSize, kSize);
}

void CColorViewer::mousePressEvent(QMouseEvent *event) {
    for (int i = 0; i < kCount; ++i) {
        if (SwatchRect(i).contains(event->pos())) {
            selected = i;
            update();
            // The index is set before the signal, so a receiver that asks GetSelectedColor gets
            // the new colour.
            emit colorChosen(GetSelectedColor());
            return;
        }
    }
}

void CColorViewer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int i = 0; i < kCount; ++i) {
        const QRect swatch = SwatchRect(i);
        DrawBox(painter, swatch, QColor(kColors[i]), CSkinManager::Color(SkinColor::Frame));
        if (i == selected) {
            painter.setPen(QPen(Qt::black, 2, Qt::DashLine));
            painter.drawRect(swatch.adjusted(1, 1, -1, -1));
        }
    }
}
