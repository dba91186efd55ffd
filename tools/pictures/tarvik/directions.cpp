/*
 * Draws pads of direction arrows with one arm lit in each, as one sheet per skin and as single
 * tiles that use the surface of skin 4. The lists of arms hold a rectangle and an angle for each
 * arm, and DrawPad gets the index of the lit one. The order of a list therefore decides which
 * picture shows which direction.
 */
#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/library/controls.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// Angles run clockwise from up; the middle has -1, which is no angle. The list is built once and
// lives on, so the reference stays valid.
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
    for (int i = 0; i < 14; ++i) {
        paper.painter.save();
        paper.painter.translate(i % 10 * 100, i / 10 * 100);
        // Cells 0 to 4 light the five arms of the first list, 5 to 13 the nine of the second. Cell
        // 12 stands at 200, 100 and lights arm 7.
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
    // Names and arms share their index: 2 gives DirUp and the arm at the top with angle 0.
    const char *const names[] = {"DirLeft", "DirRight", "DirUp", "DirDown"};
    for (int i = 0; i < 4; ++i) {
        DrawTile(folder + names[i] + ".png", four, i);
    }
}
