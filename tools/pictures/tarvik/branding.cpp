// The mark of the desk: a T whose stem is a beam of light.
#include <QPainterPath>
#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

/// In a square of 100 units.
void DrawMark(QPainter &p, const QRectF &area, const QColor &bar) {
    // Scaling to the 100 unit square also changes the caller's coordinates, so the painter is
    // saved here and restored at the end.
    p.save();
    p.translate(area.topLeft());
    p.scale(area.width() / 100, area.height() / 100);
    // The gradient is given in the same units as the shapes: it starts at 26, the lower edge of
    // the bar, and ends at 94, the foot of the beam.
    QLinearGradient light(0, 26, 0, 94);
    light.setColorAt(0, "#FFD25A");
    light.setColorAt(0.5, "#FF8C32");
    light.setColorAt(1, "#E6465A");
    QPainterPath beam;
    beam.addPolygon(QPolygonF({{43, 30}, {57, 30}, {76, 94}, {24, 94}}));
    beam.closeSubpath();
    p.fillPath(beam, light);
    QPainterPath truss;
    truss.addRoundedRect(QRectF(8, 8, 84, 18), 5, 5);
    p.fillPath(truss, bar);
    p.restore();
}

void DrawGround(QPainter &p, const QSize &size) {
    QLinearGradient night(0, 0, 0, size.height());
    night.setColorAt(0, "#23263A");
    night.setColorAt(1, "#0E0F16");
    p.fillRect(QRect(QPoint(), size), night);
}

/// Beams from above that cross behind the name.
void DrawBeams(QPainter &p, const QSize &size) {
    const char *const colors[] = {"#5570FF", "#FF8C32", "#E6465A", "#32BEE6", "#FFD25A"};
    // Plus adds the light of crossing beams instead of covering one with the next. The mode has to
    // go back to SourceOver below, or the mark and the name would be added to the ground too.
    p.setCompositionMode(QPainter::CompositionMode_Plus);
    for (int i = 0; i < 5; ++i) {
        const double x = size.width() * (0.1 + i * 0.2);
        // The feet lean to both sides so that the beams cross: the tops stand at 0.1, 0.3, 0.5,
        // 0.7 and 0.9 of the width, the feet at 0.3, 0.08, 0.7, 0.92 and 0.7.
        const double lean = size.width() * (i % 2 ? -0.22 : 0.2) * (i > 2 ? -1 : 1);
        QLinearGradient fade(x, 0, x + lean, size.height());
        QColor near(colors[i]);
        near.setAlpha(120);
        QColor far(colors[i]);
        far.setAlpha(0);
        fade.setColorAt(0, near);
        fade.setColorAt(0.95, far);
        QPainterPath beam;
        beam.addPolygon(QPolygonF(
            {{x - 4, 0}, {x + 4, 0}, {x + lean + 70, double(size.height())}, {x + lean - 70, double(size.height())}}));
        p.fillPath(beam, fade);
    }
    p.setCompositionMode(QPainter::CompositionMode_SourceOver);
}

void DrawTitle(const QString &path, const QSize &size) {
    CPaper paper(size.width(), size.height());
    DrawGround(paper.painter, size);
    DrawBeams(paper.painter, size);
    const double side = size.height() * 0.36;
    const double top = size.height() * 0.28;
    // Mark and name are centred as one block of 3.1 sides: 1 for the mark, 0.1 as a gap, 2 for the
    // name. At 640 x 360 the side is 129.6 and the block starts at 119.12.
    const double left = (size.width() - side * 3.1) / 2;
    DrawMark(paper.painter, QRectF(left, top, side, side), Qt::white);
    DrawLabel(paper.painter, QRectF(left + side * 1.1, top + side * 0.2, side * 2, side * 0.6), "Tarvik", Qt::white);
    paper.Save(path);
}

void DrawLogo(const QString &path, int height, const QColor &color) {
    // Multiplying before dividing matters with whole numbers: 48 * 31 / 10 gives 148, while 31 /
    // 10 alone would be cut to 3.
    CPaper paper(height * 31 / 10, height);
    DrawMark(paper.painter, QRectF(0, 0, height, height), color);
    DrawLabel(paper.painter, QRectF(height * 1.1, height * 0.2, height * 2, height * 0.6), "Tarvik", color);
    paper.Save(path);
}

}  // namespace

// The folder is put straight before the names, so it has to end with a slash.
void DrawBranding(const QString &folder) {
    CPaper icon(256, 256);
    QPainterPath tile;
    tile.addRoundedRect(QRectF(8, 8, 240, 240), 48, 48);
    icon.painter.fillPath(tile, QColor("#1C1E2C"));
    DrawMark(icon.painter, QRectF(44, 44, 168, 168), Qt::white);
    icon.Save(folder + "Oem/WindowIcon.png");

    DrawTitle(folder + "Oem/Splash.png", {640, 360});
    DrawTitle(folder + "Oem/About.png", {480, 200});
    DrawTitle(folder + "Oem/WizardLogo.png", {480, 120});
    DrawTitle(folder + "Oem/OptionsLogo.png", {320, 80});
    DrawLogo(folder + "Common/Logo.png", 48, "#E6E6E6");
}
