#include "grelmo/widgets/buttons/effects_wnd.h"

#include <QMouseEvent>
#include <QPainter>

namespace {

constexpr double kDimOpacity = 0.4;

}  // namespace

CEffectsWnd::CEffectsWnd(int buttonSize, int spacing, bool transparent, bool outerMargin, QWidget *parent)
    : OLButtonsWnd({{buttonSize, buttonSize}, spacing, outerMargin ? spacing : 0}, parent), transparent(transparent) {}

void CEffectsWnd::SetButtonEnabled(int index, bool on) {
    if (on) {
        disabled.remove(index);
    } else {
        disabled.insert(index);
    }
    update();
}

QColor CEffectsWnd::Ground() const {
    return transparent ? QColor(Qt::transparent) : OLButtonsWnd::Ground();
}

void CEffectsWnd::PaintButton(QPainter &painter, int index, const QPixmap &picture) const {
    const bool isBright = Selected() < 0 ? !disabled.contains(index) : index == Selected();
    painter.setOpacity(isBright ? 1 : kDimOpacity);
    painter.drawPixmap(ButtonRect(index), picture);
}

void CEffectsWnd::mouseReleaseEvent(QMouseEvent *event) {
    if (const int index = ButtonAt(event->pos()); !disabled.contains(index)) {
        Choose(index);
    }
}
