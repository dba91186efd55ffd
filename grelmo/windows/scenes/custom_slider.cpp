/*
 * Draws a vertical slider and converts between its value and a height on it. Both ways start from
 * the groove, which runs from 0 at the bottom up to the maximum.
 */
#include "grelmo/windows/scenes/custom_slider.h"

#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/round_parts.h"

namespace {

constexpr int kLabelHeight = 23, kGroove = 20, kHandle = 32;

}  // namespace

QLine CustomSlider::Groove() const {
    const int x = rect.left() + kWidth / 2;
    const int top = rect.top() + (isHue ? 0 : kLabelHeight) + kWidth / 2;
    // At least 1 long, however low the rect is, so that ValueAt() never divides by 0.
    return {x, std::max(top + 1, rect.bottom() - kWidth / 2), x, top};
}

QPoint CustomSlider::Handle() const {
    return Groove().p1() + QPoint(0, Groove().dy() * value / maximum);
}

int CustomSlider::ValueAt(double y) const {
    // With a groove from 200 up to 100 and a maximum of 255, y = 150 gives -50 * 255 / -100 =
    // 127.5, rounded to 128.
    return qBound(0, qRound((y - Groove().y1()) * maximum / Groove().dy()), maximum);
}

void CustomSlider::Paint(QPainter &painter) const {
    if (isHue) {
        DrawGroove(painter, Groove(), kGroove, HueGradient(Groove()));
    } else {
        painter.setPen(CSkinManager::Color(SkinColor::Text));
        painter.drawText(rect, Qt::AlignHCenter | Qt::AlignTop, QString::number(value));
        DrawGroove(painter, Groove(), kGroove, CSkinManager::Color(SkinColor::SliderGroove));
        DrawGroove(painter, QLine(Groove().p1(), Handle()), kGroove, color);
    }
    DrawRoundHandle(painter, Handle(), kHandle, color);
}
