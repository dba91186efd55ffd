#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

/// An arrow or the dot of the middle, in the area that reacts to the mouse.
struct Arm {
    QRectF area;
    int degrees;  // 0 points up; -1 for the dot
};

void DrawArm(QPainter &p, const Arm &arm, const QColor &color, const QColor &edge) {
    p.save();
    p.setPen(QPen(edge, 1));
    p.setBrush(color);
    p.translate(arm.area.center());
    if (arm.degrees < 0) {
        const double r = arm.area.width() / 3.2;
        p.drawEllipse(QPointF(0, 0), r, r);
    } else {
        const double r = qMin(arm.area.width(), arm.area.height()) / 2;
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

void DrawPad(QPainter &p, const QVector<Arm> &arms, int lit, const Surface &surface) {
    for (int i = 0; i < arms.size(); i++) {
        DrawArm(p, arms[i], i == lit ? surface.chosen : surface.light, surface.edge);
    }
}

const QVector<Arm> &FourWays() {
    static const QVector<Arm> arms = {{{36, 36, 28, 28}, -1},
                                      {{36, 10, 28, 26}, 0},
                                      {{36, 64, 28, 26}, 180},
                                      {{10, 36, 26, 28}, 270},
                                      {{64, 36, 26, 28}, 90}};
    return arms;
}

const QVector<Arm> &EightWays() {
    static const QVector<Arm> arms = {{{38, 38, 24, 24}, -1},  {{39, 12, 22, 24}, 0},  {{39, 64, 22, 24}, 180},
                                      {{12, 39, 24, 22}, 270}, {{64, 39, 24, 22}, 90}, {{15, 15, 20, 20}, 315},
                                      {{15, 65, 20, 20}, 225}, {{65, 15, 20, 20}, 45}, {{65, 65, 20, 20}, 135}};
    return arms;
}

void DrawTile(const QString &path, const QVector<Arm> &arms, int lit) {
    CPaper paper(80, 68);
    DrawPad(paper.painter, arms, lit, SkinSurface(4));
    paper.Save(path);
}

}  // namespace

void DrawDirections(int skin, const QString &folder) {
    CPaper paper(1000, 200);
    const Surface &surface = SkinSurface(skin);
    for (int i = 0; i < 14; i++) {
        paper.painter.save();
        paper.painter.translate(i % 10 * 100, i / 10 * 100);
        DrawPad(paper.painter, i < 5 ? FourWays() : EightWays(), i < 5 ? i : i - 5, surface);
        paper.painter.restore();
    }
    paper.Save(folder + "Directions.png");
}

void DrawDirectionTiles(const QString &folder) {
    const QVector<Arm> two = {{{12, 22, 24, 24}, 270}, {{44, 22, 24, 24}, 90}};
    const QVector<Arm> four = {
        {{8, 22, 24, 24}, 270}, {{48, 22, 24, 24}, 90}, {{28, 2, 24, 24}, 0}, {{28, 42, 24, 24}, 180}};
    DrawTile(folder + "Left.png", two, 0);
    DrawTile(folder + "Right.png", two, 1);
    const char *const names[] = {"DirLeft", "DirRight", "DirUp", "DirDown"};
    for (int i = 0; i < 4; i++) {
        DrawTile(folder + names[i] + ".png", four, i);
    }
}
