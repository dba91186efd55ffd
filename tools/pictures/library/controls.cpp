/*
 * Paints the parts of sliders, rulers and direction pads with the painter and colors of the
 * caller. DrawPad picks the color of each arm and leaves its shape to DrawArm; DrawRulerPieces
 * fills a whole row of pieces and uses DrawMarker for four of them. Grooves and arms put the
 * painter back as they found it, whereas handles, markers and ruler pieces leave their pen behind.
 * DrawRulerPieces also switches clipping off, so a caller's own clip doesn't outlast it.
 */
#include "tools/pictures/library/controls.h"

#include <QPolygonF>

namespace {

void DrawArm(QPainter &p, const Arm &arm, const QColor &color, const QColor &edge) {
    p.save();
    p.setPen(QPen(edge, 1));
    p.setBrush(color);
    p.translate(arm.area.center());
    if (arm.degrees < 0) {
        // Negative degrees mean the dot; an area 50 wide gives a radius of about 15.6.
        const double r = arm.area.width() / 3.2;
        p.drawEllipse(QPointF(0, 0), r, r);
    } else {
        const double r = qMin(arm.area.width(), arm.area.height()) / 2;
        // Turned after the move to the area's center, so the arrow spins in place; the other way
        // round it would swing about the painter's origin.
        p.rotate(arm.degrees);
        p.drawPolygon(QPolygonF({{0, -r},
                                 {r, r * 0.15},
                                 {r * 0.4, r * 0.15},
                                 {r * 0.4, r},
                                 {-r * 0.4, r},
                                 {-r * 0.4, r * 0.15},
                                 {-r, r * 0.15}}));
    }
    p.restore();
}

}  // namespace

void DrawGroove(QPainter &p, const QRectF &piece, Qt::Orientation way, End end, double thickness, double start,
                const Surface &surface) {
    const bool upright = way == Qt::Vertical;
    // Everything is drawn upright: a lying piece is turned.
    const double across = upright ? piece.width() : piece.height();
    const double along = upright ? piece.height() : piece.width();
    p.save();
    // Set before the move and the turn, as the piece is in the caller's coordinates.
    p.setClipRect(piece);
    p.translate(piece.topLeft());
    if (!upright) {
        // Together the turn and the mirror swap the axes: the upright point (3, 20) lands at (20,
        // 3). The turn alone would put it at (-20, 3), outside the clip.
        p.rotate(90);
        p.scale(1, -1);
    }
    const double radius = qMin(thickness / 2, 4.);
    // An end that joins another piece runs 10 past it, so the clip cuts off its rounded corners,
    // whose radius is at most 4. A first piece 20 long with start 2 is drawn from 2 to 30, a last
    // one from -10 to 18.
    const double from = end == kFirst ? start : -10;
    const double to = end == kLast ? along - start : along + 10;
    p.setPen(QPen(surface.groundEdge, 1));
    p.setBrush(surface.ground);
    // The half pixel puts the 1 wide outline on whole pixels, and the outline stays within the
    // thickness.
    p.drawRoundedRect(QRectF((across - thickness) / 2 + 0.5, from + 0.5, thickness - 1, to - from - 1), radius, radius);
    p.restore();
}

void DrawHandle(QPainter &p, const QRectF &piece, Qt::Orientation way, const Surface &surface) {
    const QRectF body = piece.adjusted(1, 1, -1, -1);
    DrawRaised(p, body, 4, surface.light, surface.shade, surface.edge);
    p.setPen(QPen(surface.chosen, 2, Qt::SolidLine, Qt::FlatCap));
    const QPointF middle = body.center();
    if (way == Qt::Vertical) {
        p.drawLine(QPointF(body.left() + 3, middle.y()), QPointF(body.right() - 3, middle.y()));
    } else {
        p.drawLine(QPointF(middle.x(), body.top() + 3), QPointF(middle.x(), body.bottom() - 3));
    }
    p.setPen(QPen(surface.edge, 1));
    for (const int side : {-1, 1}) {
        // The side lines sit at most 6 from the middle and move closer on a short handle: a body
        // 12 long gives 12 / 4 + 1 = 4.
        const double away = side * qMin(6., (way == Qt::Vertical ? body.height() : body.width()) / 4 + 1);
        if (way == Qt::Vertical) {
            p.drawLine(QPointF(body.left() + 6, middle.y() + away), QPointF(body.right() - 6, middle.y() + away));
        } else {
            p.drawLine(QPointF(middle.x() + away, body.top() + 6), QPointF(middle.x() + away, body.bottom() - 6));
        }
    }
}

void DrawMarker(QPainter &p, const QRectF &piece, const QColor &color, bool pause) {
    // 1.5 leaves a margin of 1 outside the outline. The point takes the lowest 7, so a piece has
    // to be clearly taller than that.
    const QRectF body = piece.adjusted(1.5, 1.5, -1.5, -1.5);
    p.setPen(QPen(QColor("#1E1E1E"), 1));
    p.setBrush(color);
    p.drawPolygon(QPolygonF({body.topLeft(),
                             body.topRight(),
                             {body.right(), body.bottom() - 7},
                             {body.center().x(), body.bottom()},
                             {body.left(), body.bottom() - 7}}));
    if (pause) {
        p.fillRect(QRectF(body.center().x() - 3, body.top() + 3, 2, 6), Qt::black);
        p.fillRect(QRectF(body.center().x() + 1, body.top() + 3, 2, 6), Qt::black);
    }
}

void DrawPad(QPainter &p, const QVector<Arm> &arms, int lit, const Surface &surface) {
    for (int i = 0; i < arms.size(); ++i) {
        DrawArm(p, arms[i], i == lit ? surface.chosen : surface.light, surface.edge);
    }
}

void DrawRulerPieces(QPainter &p, const QRect *pieces, const Surface &surface) {
    const auto at = [pieces](int n) { return QRectF(pieces[n]); };
    // The thumb runs over three pieces.
    for (int i = 0; i < 3; ++i) {
        const QRectF piece = at(i);
        p.setClipRect(piece);
        // Inner ends reach 10 beyond the piece and are clipped, so the thumb is rounded only at
        // its two outer ends and can be joined without a seam.
        DrawRaised(p, piece.adjusted(i == 0 ? 1 : -10, 1, i == 2 ? -1 : 10, -1), 4, surface.light, surface.shade,
                   surface.edge);
        p.setClipping(false);
    }
    p.fillRect(at(3), surface.ground);
    // What remains is the height less 14 at the top, and likewise at the bottom below: lines of 2
    // on a track 16 high.
    p.fillRect(at(3).adjusted(0, 0, 0, -14), surface.groundEdge);
    p.fillRect(at(3).adjusted(0, 14, 0, 0), surface.groundEdge);
    const QRectF head = at(4);
    p.setPen(QPen(QColor("#1E1E1E"), 1));
    p.setBrush(surface.chosen);
    p.drawPolygon(QPolygonF({head.topLeft() + QPointF(0.5, 0.5), head.topLeft() + QPointF(20.5, 0.5),
                             head.topLeft() + QPointF(20.5, 11), head.topLeft() + QPointF(10.5, 21.5),
                             head.topLeft() + QPointF(0.5, 11)}));
    // Pieces 5 and 6 are the plain markers, 7 and 8 those with pause bars, the green one second in
    // each pair.
    for (const int pause : {0, 1}) {
        DrawMarker(p, at(5 + 2 * pause), "#C8C8C8", pause);
        DrawMarker(p, at(6 + 2 * pause), "#32E632", pause);
    }
}
