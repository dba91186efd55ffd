/*
 * Lets the user pick colours by dragging on a surface. The base class runs the drag: press, move
 * and release keep one flag, and each step has the subclass store the value, repaints and then
 * emits picked. The subclasses only convert between points and colours. The circle and the palette
 * write straight into their owner's colour, the white palette into its own fields.
 */
#include "grelmo/widgets/colors/color_areas.h"

#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/program/steady_clicks.h"
#include "grelmo/widgets/colors/color_fields.h"

CColorArea::CColorArea(std::optional<Text> otherDisplay, QWidget *parent)
    : QWidget(parent), otherDisplay(otherDisplay) {
    FollowHand(*this);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CColorArea::mousePressEvent(QMouseEvent *event) {
    // A second mouse button pressed during a drag changes nothing.
    if (dragging) {
        return;
    }
    if (event->button() == Qt::RightButton && otherDisplay) {
        QMenu *menu = NewPopupMenu(this);
        menu->addAction(Translate(Text::Display) + " : " + Translate(*otherDisplay), this, &CColorArea::switchDisplay);
        PopUpBeside(*menu, event->globalPos());
    } else if (Contains(event->pos())) {
        // Must be set before the call below, which does nothing without it; that call makes the
        // press itself pick a colour.
        dragging = true;
        setCursor(Qt::BlankCursor);
        mouseMoveEvent(event);
    }
}

void CColorArea::mouseMoveEvent(QMouseEvent *event) {
    if (dragging) {
        PickAt(event->pos());
        update();
        emit picked();
    }
}

// Releasing any mouse button ends the drag.
void CColorArea::mouseReleaseEvent(QMouseEvent *) {
    dragging = false;
    unsetCursor();
}

void CColorCircle::resizeEvent(QResizeEvent *) {
    constexpr int kRingMargin = 4;
    // The shorter side sets the radius: at 200x120 the centre is (100, 60) and the radius 60.
    color.SetLayout({width() / 2, height() / 2}, std::min(width(), height()) / 2, kRingMargin);
}

void CColorCircle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintWheel(painter, color);
}

void CColorPalette::PickAt(const QPoint &point) {
    PickInField(color, rect(), point);
}

void CColorPalette::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintField(painter, rect(), color);
}

void CWhitePalette::PickAt(const QPoint &point) {
    // x carries white and y hot white; each has to fit into 0 to 255 to survive the cast.
    const QPoint levels = FieldLevelsAt(rect(), point);
    white = quint8(levels.x());
    hotWhite = quint8(levels.y());
}

void CWhitePalette::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintWhiteField(painter, rect(), {white, hotWhite}, coldColor, hotColor);
}
