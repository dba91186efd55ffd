#include <QPolygonF>

#include "tarvik/widgets/skin_pieces.h"
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/library/controls.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

/// A handle with room for a number in its middle.
void DrawNumberHandle(QPainter &p, const QRectF &piece, const Surface &surface) {
    const QRectF body = piece.adjusted(1, 1, -1, -1);
    DrawRaised(p, body, 4, surface.light, surface.shade, surface.edge);
    p.setPen(QPen(surface.chosen, 2, Qt::SolidLine, Qt::FlatCap));
    p.drawLine(QPointF(body.left() + 6, body.top() + 7), QPointF(body.right() - 6, body.top() + 7));
    p.drawLine(QPointF(body.left() + 6, body.bottom() - 7), QPointF(body.right() - 6, body.bottom() - 7));
}

/// What the ends of the value slider leave for its number above the groove, and for the range on both sides.
struct EndRoom {
    double key;            // height of the arrow keys
    double top, topRange;  // before the groove begins, without and with the range
    double bottom, bottomRange;
};
constexpr EndRoom kEndRooms[] = {{15, 30, 41, 17, 25}, {17, 35, 44, 23, 30}};

/// An end of the value slider: an arrow key, in the accent colour while it is pressed.
void DrawArrowEnd(QPainter &p, const QRectF &piece, bool up, bool pressed, bool range, int skin) {
    const Surface &surface = SkinSurface(skin);
    const EndRoom &room = kEndRooms[skin == 2];
    const QRectF key(piece.left() + 4, up ? piece.top() : piece.bottom() - room.key, piece.width() - 8, room.key);
    const double start = up ? (range ? room.topRange : room.top) : (range ? room.bottomRange : room.bottom);
    DrawGroove(p, piece, Qt::Vertical, up ? kFirst : kLast, 8, start, surface);
    DrawRaised(p, key, 4, pressed ? surface.chosen : surface.light, pressed ? surface.chosenDark : surface.shade,
               surface.edge);
    const double tip = up ? -4 : 4;
    p.setPen(Qt::NoPen);
    p.setBrush(SkinInks(skin).ink);
    const QPointF middle = key.center();
    p.drawPolygon(QPolygonF({middle + QPointF(0, tip), middle + QPointF(6, -tip + 1), middle + QPointF(-6, -tip + 1)}));
}

}  // namespace

void DrawSliders(int skin, int scale, const QString &folder) {
    const bool large = skin == 2;
    const Surface &surface = SkinSurface(skin);
    const QVector<QRect> &pieces = SliderPieces(large);
    CPaper paper(334, large ? 208 : 192, scale);
    QPainter &p = paper.painter;
    const auto at = [&pieces](int n) { return QRectF(pieces[n]); };

    // Value slider
    for (const int pressed : {0, 1}) {
        DrawArrowEnd(p, at(pressed ? 3 : 0), true, pressed, false, skin);
        DrawArrowEnd(p, at(pressed ? 4 : 2), false, pressed, false, skin);
        DrawArrowEnd(p, at(pressed ? 7 : 5), true, pressed, true, skin);
        DrawArrowEnd(p, at(pressed ? 8 : 6), false, pressed, true, skin);
    }
    DrawGroove(p, at(1), Qt::Vertical, kBody, 8, 0, surface);
    DrawHandle(p, at(9), Qt::Vertical, surface);

    const char *const levels[] = {"#8CC8FF", "#FF3C32", "#3CD250", "#3C6EFF",
                                  "#00D2E6", "#F03CC8", "#FFDC1E", "#FFFFFF"};
    constexpr int kGrooveInside = 14;  // the column lies at the slider's left edge, and shows in the groove only
    for (int i = 0; i < 8; ++i) {
        // At night a row of full columns must not light up the room.
        p.fillRect(at(10 + i).adjusted(kGrooveInside, 0, 0, 0), QColor(levels[i]).darker(skin == 3 ? 150 : 100));
    }

    struct Groove {
        int first;
        Qt::Orientation way;
        double thickness, start;
    };
    for (const Groove &groove :
         {Groove{18, Qt::Vertical, 10, 4}, Groove{22, Qt::Horizontal, 8, 3}, Groove{27, Qt::Horizontal, 8, 2},
          Groove{31, Qt::Horizontal, 16, 4}, Groove{35, Qt::Vertical, 16, 4}}) {
        for (int i = 0; i < 3; ++i) {
            DrawGroove(p, at(groove.first + i), groove.way, End(i), groove.thickness, groove.start, surface);
        }
    }
    DrawNumberHandle(p, at(21), surface);
    DrawHandle(p, at(25), Qt::Horizontal, surface);
    DrawRaised(p, at(26), 4, surface.light, surface.shade, surface.edge);
    DrawHandle(p, at(30), Qt::Horizontal, surface);
    DrawHandle(p, at(34), Qt::Horizontal, surface);
    DrawHandle(p, at(38), Qt::Vertical, surface);

    DrawRulerPieces(p, &pieces[39], surface);
    paper.Save(folder + "Sliders" + FileEnding(scale));
}
