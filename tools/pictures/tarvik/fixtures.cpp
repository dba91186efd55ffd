// Fixtures as the plan and the profile editor show them, 200 x 200, seen from the front.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// What the fixtures are put together from. Painter and surface are references, so both must
// outlive this object; the methods are const but still change the painter's pen and brush.
struct Brushes {
    QPainter &p;
    const Surface &surface;
    QColor glow;

    void Body(const QRectF &area, double radius) const {
        DrawRaised(p, area, radius, surface.light, surface.shade, surface.edge);
    }
    // A square whose corner radius is half its side becomes a circle.
    void Round(QPointF middle, double r) const { Body(QRectF(middle.x() - r, middle.y() - r, 2 * r, 2 * r), r); }
    void Lens(QPointF middle, double r, const QColor &color) const {
        // The bright spot sits a third of the radius up and to the left, as if lit from there. The
        // rim at the lower right lies beyond the gradient's end and keeps the darkest colour.
        QRadialGradient glass(middle - QPointF(r / 3, r / 3), r * 1.3);
        glass.setColorAt(0, color.lighter(170));
        glass.setColorAt(0.5, color);
        glass.setColorAt(1, color.darker(220));
        p.setPen(QPen(surface.edge, 2));
        p.setBrush(glass);
        p.drawEllipse(middle, r, r);
    }
    void Lens(QPointF middle, double r) const { Lens(middle, r, glow); }
    void Yoke(double left, double right, double top, double bottom) const {
        // The same line is drawn twice, 16 wide in the edge colour and 12 wide in the metal, which
        // leaves an outline of 2 on both sides. With bottom smaller than top the yoke opens
        // downwards, as Traditional uses it.
        p.setPen(QPen(surface.edge, 16, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        p.setBrush(Qt::NoBrush);
        const QPolygonF arms({{left, top}, {left, bottom}, {right, bottom}, {right, top}});
        p.drawPolyline(arms);
        p.setPen(QPen(surface.shade, 12, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        p.drawPolyline(arms);
    }
};

const QColor kLeds[] = {"#FF4638", "#46DC50", "#4678FF", "#F5F5F5"};

// Lenses in the middle of equal cells, sized by the shorter side of a cell so that they don't
// touch. The panel has cells of 39 and lenses of radius 14.82. Column plus row picks the colour,
// which gives slanting stripes.
void Grid(const Brushes &b, const QRectF &area, int columns, int rows) {
    const double x = area.width() / columns;
    const double y = area.height() / rows;
    for (int i = 0; i < columns * rows; ++i) {
        b.Lens(area.topLeft() + QPointF((i % columns + 0.5) * x, (i / columns + 0.5) * y), qMin(x, y) * 0.38,
               kLeds[(i % columns + i / columns) % 4]);
    }
}

// Spread evenly around the middle of the 200 x 200 cell, starting at the right and going
// clockwise, since y grows downwards.
void Ring(const Brushes &b, double r, int count, double size) {
    for (int i = 0; i < count; ++i) {
        const double a = i * 2 * M_PI / count;
        b.Lens(QPointF(100 + r * cos(a), 100 + r * sin(a)), size, kLeds[i % 4]);
    }
}

void Led(const Brushes &b, int n) {
    switch (n) {
        case 0:  // round lamp
            b.Round({100, 100}, 90);
            Ring(b, 66, 12, 14);
            Ring(b, 32, 6, 14);
            b.Lens({100, 100}, 14, kLeds[3]);
            break;
        case 1:  // panel
            b.Body({12, 12, 176, 176}, 12);
            Grid(b, {22, 22, 156, 156}, 4, 4);
            break;
        case 2:  // bar
            b.Body({4, 70, 192, 60}, 8);
            Grid(b, {10, 74, 180, 52}, 4, 1);
            break;
        case 3:  // tube
            b.Body({4, 84, 192, 32}, 14);
            Grid(b, {14, 88, 172, 24}, 8, 1);
            break;
        case 4:  // one point
            b.Round({100, 100}, 54);
            b.Lens({100, 100}, 38);
            break;
        case 5:  // matrix
            b.Body({8, 8, 184, 184}, 6);
            Grid(b, {12, 12, 176, 176}, 6, 6);
            break;
        default:  // ring
            b.Round({100, 100}, 90);
            Ring(b, 70, 16, 11);
            // The hole is painted over in the ground colour, not cut out. Its edge comes from the
            // pen that the last lens of the ring left behind. The lenses reach inwards to 59, so a
            // radius of 48 leaves them whole.
            b.p.setBrush(b.surface.ground);
            b.p.drawEllipse(QPointF(100, 100), 48, 48);
    }
}

void Traditional(const Brushes &b, int n) {
    // The blinder has no yoke and so has to return before one is drawn.
    if (n == 3) {  // blinder
        b.Body({14, 14, 172, 172}, 12);
        for (int i = 0; i < 4; ++i) {
            b.Lens(QPointF(60 + i % 2 * 80, 60 + i / 2 * 80), 34);
        }
        return;
    }
    // The yoke comes before the body, which then covers its inner parts.
    b.Yoke(28, 172, 110, 20);
    if (n == 0) {  // can
        b.Round({100, 112}, 68);
        b.Lens({100, 112}, 52);
    } else if (n == 1) {  // with barn doors
        b.Body({44, 56, 112, 112}, 10);
        b.Lens({100, 112}, 44);
        b.p.setPen(QPen(b.surface.edge, 2));
        b.p.setBrush(b.surface.shade);
        b.p.drawPolygon(QPolygonF({{44, 56}, {156, 56}, {176, 34}, {24, 34}}));
        b.p.drawPolygon(QPolygonF({{44, 168}, {156, 168}, {176, 190}, {24, 190}}));
    } else {  // long tube
        b.Body({62, 40, 76, 100}, 10);
        b.Body({52, 130, 96, 60}, 8);
        b.Lens({100, 160}, 26);
    }
}

void Scanner(const Brushes &b, int n) {
    // Number 2 has its mirror above the body, the others below it. The dots in the numbers are
    // needed: an int chosen at run time would not be accepted as a qreal inside braces.
    b.Body({54, n == 2 ? 70. : 10., 92, n == 2 ? 122. : 128.}, n == 1 ? 30 : 8);
    const QPointF mirror(100, n == 2 ? 40 : 165);
    b.p.setPen(QPen(b.surface.edge, 3));
    QLinearGradient glass(mirror - QPointF(50, 20), mirror + QPointF(50, 20));
    glass.setColorAt(0, "#E6F5FF");
    glass.setColorAt(0.5, "#78A0BE");
    glass.setColorAt(1, "#F0FAFF");
    b.p.setBrush(glass);
    b.p.drawPolygon(QPolygonF(
        {mirror + QPointF(-44, -10), mirror + QPointF(36, -22), mirror + QPointF(44, 12), mirror + QPointF(-36, 24)}));
    b.Lens({100, n == 2 ? 92. : 116.}, 16);
}

// Base first, then yoke, then head, so that each covers the one before. The tilting bar leaves
// before the yoke, and the other special heads return once they are drawn.
void MovingHead(const Brushes &b, int n) {
    b.Body({34, 150, 132, 42}, 8);
    if (n == 5) {  // bar that tilts
        b.Body({4, 60, 192, 70}, 10);
        Grid(b, {12, 66, 176, 58}, 4, 1);
        return;
    }
    b.Yoke(30, 170, 84, 146);
    if (n == 4 || n == 7) {  // square heads
        b.Body({46, 14, 108, 116}, 10);
        Grid(b, {52, 22, 96, 100}, n == 4 ? 2 : 4, n == 4 ? 2 : 4);
        return;
    }
    if (n == 6) {  // two lenses
        b.Body({46, 10, 108, 124}, 18);
        b.Lens({100, 42}, 24);
        b.Lens({100, 102}, 24, kLeds[2]);
        return;
    }
    b.Round({100, 74}, 62);
    if (n == 1) {  // wash
        for (int i = 0; i < 7; ++i) {
            const double a = i * M_PI / 3;
            // Six lenses at steps of 60 degrees, and a seventh with radius 0 in the middle.
            const double r = i < 6 ? 36 : 0;
            b.Lens(QPointF(100 + r * cos(a), 74 + r * sin(a)), 16, kLeds[i % 4]);
        }
        return;
    }
    // Numbers 0, 2 and 3 get this far; the entry for 1 just keeps the places in step. A new number
    // needs a branch of its own above or an entry here, or the index runs past the end.
    const double lens[] = {40, 0, 24, 50};
    b.Lens({100, 74}, lens[n]);
}

void Laser(const Brushes &b) {
    const QColor beams[] = {"#FF3C32", "#3CF050", "#5078FF", "#3CF050", "#FF3C32"};
    // The beams are drawn before the body, whose top at 90 hides their common start at 96. Their
    // ends stand 40 apart, from 20 to 180.
    for (int i = 0; i < 5; ++i) {
        b.p.setPen(QPen(beams[i], 4, Qt::SolidLine, Qt::RoundCap));
        b.p.drawLine(QPointF(100, 96), QPointF(20 + i * 40, 8));
    }
    b.Body({24, 90, 152, 98}, 10);
    b.p.setPen(QPen(b.surface.edge, 3));
    b.p.setBrush(QColor("#0A140A"));
    b.p.drawRoundedRect(QRectF(76, 98, 48, 24), 4, 4);
    DrawPicture(b.p, QRectF(72, 130, 56, 50), "alert #FFC81E", SkinInks(4));
}

void Other(const Brushes &b, int n) {
    // Looked up by n. Entry 3 keeps the later ones in place; the mirror ball returns before the
    // lookup.
    const char *const signs[] = {"weather-fog", "fan", "flash", "", "tune-vertical", "power-socket"};
    if (n == 3) {  // mirror ball
        b.p.setPen(QPen(b.surface.edge, 4));
        b.p.drawLine(QPointF(100, 4), QPointF(100, 30));
        b.Lens({100, 110}, 82, "#A0AAB4");
        QPainterPath ball;
        ball.addEllipse(QPointF(100, 110), 80, 80);
        // The lines across would stick out of the ball without the clip. It is 2 smaller than the
        // lens, which keeps the rim free, and is taken off again below.
        b.p.setClipPath(ball);
        b.p.setPen(QPen(QColor(30, 34, 40), 2));
        b.p.setBrush(Qt::NoBrush);
        for (int i = 1; i < 5; ++i) {
            // Sines push the lines together towards the rim, so the ball looks round: half widths
            // of about 25, 47, 65 and 76, and heights of about 57 and 21 above and below the
            // middle.
            b.p.drawEllipse(QPointF(100, 110), 80 * sin(i * M_PI / 10), 80);
            const double y = 80 * sin((i - 2.5) * M_PI / 6);
            b.p.drawLine(QPointF(20, 110 + y), QPointF(180, 110 + y));
        }
        b.p.setClipping(false);
        return;
    }
    b.Body({16, 34, 168, 132}, 12);
    DrawPicture(b.p, QRectF(44, 44, 112, 112), QString(signs[n]) + (n == 2 ? " #FFF0A0" : " #1E1E1E"), SkinInks(4));
}

}  // namespace

void DrawFixtures(int skin, const QString &folder) {
    CPaper paper(1600, 1200);
    // Metal that stands out from light and dark plans.
    Surface metal = SkinSurface(skin);
    // These colours go into a copy, so the skin's own surface stays as it is. Skin 3 gets a warmer
    // metal than the others.
    metal.light = skin == 3 ? "#C8B4AF" : "#D2D6DC";
    metal.shade = skin == 3 ? "#7D6964" : "#7D828C";
    metal.edge = "#26282D";
    const Brushes b{paper.painter, metal, "#FFC85A"};
    // Fixtures in each row, in the order of the cases below. A row has room for 8 and the sheet
    // for 6 rows, at 200 per cell; a higher count needs a wider paper.
    const int counts[] = {7, 4, 3, 8, 1, 6};
    for (int type = 0; type < 6; ++type) {
        for (int n = 0; n < counts[type]; ++n) {
            // Restoring after each cell takes back the shift and also pen, brush and clip, so
            // nothing carries over to the next fixture.
            paper.painter.save();
            paper.painter.translate(n * 200, type * 200);
            switch (type) {
                case 0:
                    Led(b, n);
                    break;
                case 1:
                    Traditional(b, n);
                    break;
                case 2:
                    Scanner(b, n);
                    break;
                case 3:
                    MovingHead(b, n);
                    break;
                case 4:
                    Laser(b);
                    break;
                default:
                    Other(b, n);
            }
            paper.painter.restore();
        }
    }
    paper.Save(folder + "Fixtures.png");
}
