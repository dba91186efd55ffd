/*
 * Draws the sheet of button pieces for one skin and saves it under a name that depends on the
 * scale. The rectangles come from ButtonPieces, and a piece's number decides whether it becomes
 * raised metal, glass, a drop mark or an empty cell. Later numbers are drawn with the same
 * painter, so each step sets the pen and brush it needs.
 */
#include <QPainterPath>

#include "tarvik/widgets/skin_pieces.h"
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

/// Glass over a colour that the button has of its own: light above, shade below, and an edge.
void DrawCover(QPainter &p, const QRectF &area, double radius, const Surface &surface) {
    // Half a pixel inwards, a pen of width 1 covers whole pixels at scale 1 and stays inside the
    // area.
    const QRectF body = area.adjusted(0.5, 0.5, -0.5, -0.5);
    QLinearGradient glass(body.topLeft(), body.bottomLeft());
    glass.setColorAt(0, QColor(255, 255, 255, 110));
    glass.setColorAt(0.12, QColor(255, 255, 255, 40));
    // White turns into black where both are fully clear, so neither half takes a tint from the
    // other.
    glass.setColorAt(0.5, QColor(255, 255, 255, 0));
    glass.setColorAt(0.501, QColor(0, 0, 0, 0));
    glass.setColorAt(1, QColor(0, 0, 0, 80));
    p.setPen(QPen(surface.edge, 1));
    p.setBrush(glass);
    p.drawRoundedRect(body, radius, radius);
}

void DrawDropMark(QPainter &p, const QRectF &area, const Surface &surface) {
    QColor veil = surface.chosen;
    veil.setAlpha(70);
    p.setPen(QPen(surface.chosen, 3));
    p.setBrush(veil);
    p.drawRoundedRect(area.adjusted(1.5, 1.5, -1.5, -1.5), 8, 8);
}

void DrawEmptyCell(QPainter &p, const QRectF &area, const Surface &surface) {
    QColor edge = surface.groundEdge;
    edge.setAlpha(150);
    p.setPen(QPen(edge, 1));
    p.setBrush(Qt::NoBrush);
    p.drawRoundedRect(area.adjusted(0.5, 0.5, -0.5, -0.5), 8, 8);
}

}  // namespace

void DrawButtons(int skin, int scale, const QString &folder) {
    const Surface &surface = SkinSurface(skin);
    const QVector<QRect> &pieces = ButtonPieces();
    CPaper paper(840, 160, scale);
    QPainter &p = paper.painter;
    // Leaves 2 units free on each side of a piece. The numbers below run up to 12, so the list
    // needs at least 13 entries in this order.
    const auto inside = [&pieces](int n) { return QRectF(pieces[n]).adjusted(2, 2, -2, -2); };
    for (const int idle : {0, 6}) {
        DrawRaised(p, inside(idle), 8, surface.light, surface.shade, surface.edge);
    }
    DrawCover(p, inside(1), 8, surface);
    DrawCover(p, inside(2), 8, surface);
    for (const int running : {3, 7}) {
        DrawRaised(p, inside(running), 8, surface.chosen, surface.chosenDark, "#FFFFFF");
    }
    // Each drop mark is followed by its empty cell: 4 and 5, then 8 and 9.
    for (const int drop : {4, 8}) {
        DrawDropMark(p, inside(drop), surface);
        DrawEmptyCell(p, inside(drop + 1), surface);
    }
    DrawCover(p, inside(10), 4, surface);
    DrawRaised(p, inside(11), 4, surface.chosen, surface.chosenDark, "#FFFFFF");

    // The corner hangs in a button's upper right.
    const QRectF corner(pieces[12]);
    // Closing the path runs a slanted line from the lower right back to the upper left, which
    // leaves a triangle with a rounded upper right corner.
    QPainterPath flap;
    flap.moveTo(corner.left() + 2, corner.top() + 2);
    flap.lineTo(corner.right() - 8, corner.top() + 2);
    flap.quadTo(corner.right() - 2, corner.top() + 2, corner.right() - 2, corner.top() + 8);
    flap.lineTo(corner.right() - 2, corner.bottom() - 2);
    flap.closeSubpath();
    p.fillPath(flap, QColor(0, 0, 0, 150));
    p.setPen(Qt::NoPen);
    p.setBrush(Qt::white);
    for (int i = 0; i < 3; ++i) {
        p.drawEllipse(QPointF(corner.right() - 7, corner.top() + 7 + i * 4.5), 1.5, 1.5);
    }
    paper.Save(folder + "Buttons" + FileEnding(scale));
}
