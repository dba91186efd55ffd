/*
 * Paints square pictures without boxes and uses opacity alone to show the selection.
 */
#include "grelmo/widgets/buttons/effects_wnd.h"

#include <QPainter>

namespace {

constexpr double kDimOpacity = 0.4;

}  // namespace

CEffectsWnd::CEffectsWnd(int buttonSize, int spacing, bool transparent, bool outerMargin, QWidget *parent)
    : OLButtonsWnd({{buttonSize, buttonSize}, spacing, outerMargin ? spacing : 0}, parent), transparent(transparent) {}

QColor CEffectsWnd::Ground() const {
    return transparent ? QColor(Qt::transparent) : OLButtonsWnd::Ground();
}

void CEffectsWnd::PaintButton(QPainter &painter, int index, const QPixmap &picture) const {
    // With nothing selected, all pictures are bright. The painter is shared by all buttons, so the
    // opacity has to be set for each one.
    painter.setOpacity(Selected() < 0 || index == Selected() ? 1 : kDimOpacity);
    painter.drawPixmap(ButtonRect(index), picture);
}
