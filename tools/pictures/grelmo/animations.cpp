// The mapper's library of GIFs: the desk's loops in its own folders, and some in black and white.
#include <QHash>
#include <QtMath>

#include "tools/pictures/grelmo/content.h"
#include "tools/pictures/library/loops.h"

namespace {

// At time 1 each ring has the radius that the next one had at time 0, so the loop closes without a
// jump.
void Rings(QPainter &painter, double time) {
    for (int ring = 0; ring < 3; ++ring) {
        const double radius = (ring + time) * 0.55;
        // Near the centre the line gets thinner with the radius. The small addition keeps the
        // width above 0, which Qt would draw as a line one pixel wide.
        painter.setPen(QPen(Qt::white, qMin(0.24, 2 * radius + 0.001)));
        painter.drawEllipse(QPointF(), radius, radius);
    }
}

void Fan(QPainter &painter, double time) {
    painter.setBrush(Qt::white);
    for (int blade = 0; blade < 4; ++blade) {
        // Qt counts these angles in sixteenths of a degree. From time 0 to 1 the fan turns by 90
        // degrees, just one blade's place.
        painter.drawPie(QRectF(-1.5, -1.5, 3, 3), int((blade - time) * 90 * 16), 40 * 16);
    }
}

void Stripes(QPainter &painter, double time) {
    painter.rotate(45);
    for (int stripe = -3; stripe < 3; ++stripe) {
        // Stripes of 0.35 stand 0.7 apart, and time 1 moves them by one such step.
        painter.fillRect(QRectF((stripe + time) * 0.7, -1.5, 0.35, 3), Qt::white);
    }
}

void Tiles(QPainter &painter, double time) {
    for (int tile = 0; tile < 16; ++tile) {
        const QPointF centre(-0.75 + tile % 4 * 0.5, -0.75 + tile / 4 * 0.5);
        // Half the side swings between 0 and 0.25, where tiles 0.5 apart touch. The top left tile
        // leads and the bottom right one follows 6/7 of a loop later.
        const double half = 0.125 * (1 + cos(2 * M_PI * (time - (tile % 4 + tile / 4) / 7.0)));
        painter.fillRect(QRectF(centre - QPointF(half, half), centre + QPointF(half, half)), Qt::white);
    }
}

}  // namespace

void DrawAnimations(const QString &folder) {
    const QHash<QString, QString> ownFolders{{"Others", "Colors"}, {"Neon", "Shapes"}, {"Anim", "Other"}};
    std::vector<Loop> loops = LibraryLoops();
    const QString plain = "BlackAndWhite";
    loops.insert(loops.end(),
                 {{plain, "Rings", Rings}, {plain, "Fan", Fan}, {plain, "Stripes", Stripes}, {plain, "Tiles", Tiles}});
    for (const Loop &loop : loops) {
        // A folder without an entry in ownFolders, such as the black and white one, keeps its
        // name.
        SaveLoop(folder + ownFolders.value(loop.folder, loop.folder) + '/' + loop.name + ".gif", loop.draw);
    }
}
