// The shapes of selections and the sprites of particles.
#include <QPainterPath>
#include <QRadialGradient>
#include <QtMath>
#include <functional>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/grelmo/content.h"

namespace {

constexpr int kShapeSide = 100;
constexpr int kSpriteSide = 64;
/// Figures are drawn this large, cut to what they cover, and then scaled.
constexpr int kDraftSide = 400;

/// Draws in white into a square from -1 to 1.
using Figure = std::function<void(QPainter &)>;

// The path is captured by value, because callers pass temporaries that are gone when Save runs the
// figure.
Figure Filled(const QPainterPath &path) {
    return [path](QPainter &painter) { painter.fillPath(path, Qt::white); };
}

Figure Outlined(const QPainterPath &path, double width) {
    return [=](QPainter &painter) {
        // A line reaches half its width beyond the path. Shrinking first leaves room for that: a
        // square with a width of 0.35 ends at about 0.82 and isn't cut off at the edge of the
        // draft. The line's width shrinks too.
        painter.scale(0.7, 0.7);
        painter.strokePath(path, QPen(Qt::white, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    };
}

/// Through so many points around the centre, the first one on top; radiusAt takes a point's number.
QPainterPath Around(int points, const std::function<double(int)> &radiusAt) {
    QPolygonF polygon;
    // One step more than there are points leads back to the start. The remainder gives that last
    // step the radius of point 0, so the outline closes, which matters when it is stroked.
    for (int i = 0; i <= points; ++i) {
        const double angle = 2 * M_PI * i / points;
        // Point 0 lies straight up, as y grows downwards, and the others follow clockwise. Four
        // points therefore make a diamond, not an upright square.
        polygon << radiusAt(i % points) * QPointF(sin(angle), -cos(angle));
    }
    QPainterPath path;
    path.addPolygon(polygon);
    return path;
}

QPainterPath Polygon(int corners) {
    return Around(corners, [](int) { return 1.0; });
}

QPainterPath Circle() {
    // With 120 corners the sides miss a true circle by about 0.0003 of the radius, less than a
    // tenth of a pixel in the draft.
    return Polygon(120);
}

QPainterPath Star(int points, double inner) {
    // Even points are tips and odd ones are notches, hence twice as many points as tips.
    return Around(2 * points, [inner](int i) { return i % 2 ? inner : 1; });
}

QPainterPath Flower(int petals) {
    // The absolute cosine repeats once per petal, so the radius goes between 0.45 and 1 as many
    // times as there are petals. The root makes the petals broad and the notches narrow.
    return Around(360, [petals](int degrees) { return 0.45 + 0.55 * sqrt(qAbs(cos(M_PI * petals * degrees / 360))); });
}

QPainterPath Stain() {
    return Around(360, [](int degrees) {
        const double angle = qDegreesToRadians(double(degrees));
        // Whole multiples of the angle make the end meet the start. The waves add up to 0.32 at
        // most, so the radius stays between 0.34 and 0.98, inside the unit circle.
        return 0.66 + 0.17 * sin(7 * angle) + 0.09 * sin(4 * angle + 1) + 0.06 * sin(9 * angle + 2);
    });
}

QPainterPath Rectangles(std::initializer_list<QRectF> rectangles, double degrees = 0) {
    QPainterPath path;
    // Without this the default odd-even rule would leave a hole where two bars cross, as in the
    // middle of a plus.
    path.setFillRule(Qt::WindingFill);
    for (const QRectF &rectangle : rectangles) {
        path.addRect(rectangle);
    }
    return QTransform().rotate(degrees).map(path);
}

QPainterPath Square() {
    return Rectangles({{-1, -1, 2, 2}});
}

QPainterPath Plus(double thickness, double degrees) {
    return Rectangles({{-0.9, -thickness / 2, 1.8, thickness}, {-thickness / 2, -0.9, thickness, 1.8}}, degrees);
}

QPainterPath Moon() {
    // Taking away a circle that is shifted to the right and slightly up leaves a crescent on the
    // left.
    return Circle().subtracted(Circle().translated(0.7, -0.15));
}

QPainterPath Flag() {
    QPainterPath cloth({-0.9, -0.8});
    cloth.cubicTo(-0.2, -1.3, 0.2, -0.3, 0.9, -0.8);
    cloth.lineTo(0.9, 0.3);
    cloth.cubicTo(0.2, 0.8, -0.2, -0.2, -0.9, 0.3);
    cloth.addRect(-1, -0.95, 0.2, 1.95);
    // The pole overlaps the edge of the cloth. Both run clockwise, so with the winding rule their
    // overlap is filled; a cloth drawn the other way round would cancel it out.
    cloth.setFillRule(Qt::WindingFill);
    return cloth;
}

QPainterPath Snowflake() {
    QPainterPath arm;
    arm.lineTo(0, -1.2);
    // Starts a second, open line within the arm. The stem has no area, so a snowflake needs
    // Outlined; Filled would lose the stems.
    arm.addPolygon(QPolygonF({{-0.32, -0.98}, {0, -0.66}, {0.32, -0.98}}));
    QPainterPath flake;
    for (int degrees = 0; degrees < 360; degrees += 60) {
        flake.addPath(QTransform().rotate(degrees).map(arm));
    }
    return flake;
}

void Hand(QPainter &painter) {
    const QLineF fingers[] = {{-0.25, 0.2, -0.38, -0.62},
                              {0.02, 0.2, 0, -0.8},
                              {0.27, 0.2, 0.36, -0.68},
                              {0.45, 0.3, 0.7, -0.35},
                              {-0.2, 0.65, -0.8, 0.08}};
    // The thick round pen turns the lines into fingers. They begin inside the palm, so no gap
    // shows, and the same pen also widens the palm by 0.125 on each side.
    painter.setPen(QPen(Qt::white, 0.25, Qt::SolidLine, Qt::RoundCap));
    painter.drawLines(fingers, int(std::size(fingers)));
    painter.setBrush(Qt::white);
    painter.drawRoundedRect(QRectF(-0.27, 0, 0.73, 0.8), 0.25, 0.3);
}

/// Of the icon font.
Figure Symbol(const QString &name) {
    return [name](QPainter &painter) {
        // DrawPicture gets its place in pixels of the draft, so the square from -1 to 1 that Save
        // has set up must go. A scale set before this figure is lost as well.
        painter.resetTransform();
        DrawPicture(painter, {0, 0, kDraftSide, kDraftSide}, name + " #FFFFFF", SkinInks(0));
    };
}

/// Round light with so much alpha at each of evenly spaced distances from the centre.
Figure Haze(const std::vector<int> &alphas, const QPainterPath &within = Circle()) {
    return [=](QPainter &painter) {
        QRadialGradient gradient(0, 0, 1);
        for (size_t i = 0; i < alphas.size(); ++i) {
            // Four alphas lie at 0, 1/3, 2/3 and 1. There must be at least two, as one alone would
            // divide 0 by 0.
            gradient.setColorAt(double(i) / double(alphas.size() - 1), QColor(255, 255, 255, alphas[i]));
        }
        painter.fillPath(within, gradient);
    };
}

Figure Ball() {
    return [](QPainter &painter) {
        // The bright spot sits up and left of the middle. The far rim is about 1.42 away from it,
        // beyond the radius of 1.3, and keeps the last grey.
        QRadialGradient gradient(-0.3, -0.3, 1.3);
        gradient.setStops({{0.15, Qt::white}, {1, QColor(60, 60, 60)}});
        painter.fillPath(Circle(), gradient);
    };
}

// The two share one painter and nothing is restored between them. A lower figure that scales, as
// Outlined does, would scale the upper one too.
Figure Both(const Figure &lower, const Figure &upper) {
    return [=](QPainter &painter) {
        lower(painter);
        upper(painter);
    };
}

// Grows a rectangle around the pixels that aren't fully transparent. If there are none it stays
// null, and QImage::copy then takes the whole image.
QRect CoveredRect(const QImage &image) {
    QRect covered;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (qAlpha(image.pixel(x, y)) > 0) {
                covered |= QRect(x, y, 1, 1);
            }
        }
    }
    return covered;
}

void Save(const QString &path, const Figure &figure, int side, Qt::AspectRatioMode fit) {
    CPaper draft(kDraftSide, kDraftSide);
    // Moves the origin to the middle and makes one unit 200 pixels, so that -1 to 1 fills the
    // draft.
    draft.painter.translate(kDraftSide / 2, kDraftSide / 2);
    draft.painter.scale(kDraftSide / 2, kDraftSide / 2);
    figure(draft.painter);
    // Cutting before scaling makes the figure fill the side, whatever margin it was drawn with.
    const QImage cut =
        draft.Picture().copy(CoveredRect(draft.Picture())).scaled(side, side, fit, Qt::SmoothTransformation);
    CPaper paper(side, side);
    // With the aspect ratio kept, one side may be shorter: a cut of 64 by 40 is placed 12 pixels
    // down. Otherwise both offsets are 0.
    paper.painter.drawImage((side - cut.width()) / 2, (side - cut.height()) / 2, cut);
    paper.Save(path);
}

}  // namespace

void DrawShapes(const QString &folder) {
    const std::pair<const char *, Figure> shapes[] = {
        {"Rect", Filled(Square())},
        {"Circle", Filled(Circle())},
        {"Triangle", Filled(Polygon(3))},
        {"Diamond", Filled(Polygon(4))},
        {"Hexa", Filled(Polygon(6))},
        {"Plus", Filled(Plus(0.6, 0))},
        {"Cross", Filled(Rectangles({{-0.25, -1, 0.5, 2}, {-1, -0.55, 2, 0.45}}))},
        {"X", Filled(Plus(0.4, 45))},
        {"Star", Filled(Star(5, 0.45))},
        {"Sun", Filled(Star(12, 0.66))},
        {"Flag", Filled(Flag())},
        {"Moon", Filled(Moon())},
        {"Flower", Filled(Flower(6))},
        {"Stain", Filled(Stain())},
        {"Cloud", Symbol("cloud")},
        {"Heart", Symbol("heart")},
        {"Hand", Hand},
        {"Paw", Symbol("paw")},
        {"Puzzle", Symbol("puzzle")},
        {"Leaf", Symbol("leaf")},
    };
    for (const auto &[name, figure] : shapes) {
        // Ignoring the aspect ratio stretches the figure to all four edges. The triangle, about
        // 1.73 wide and 1.5 high, becomes 100 by 100.
        Save(folder + name + ".png", figure, kShapeSide, Qt::IgnoreAspectRatio);
    }
}

void DrawSprites(const QString &folder) {
    const Figure glow = Haze({255, 110, 30, 0});
    const Figure sprites[] = {
        Haze({255, 255, 190, 70, 0}),
        glow,
        Filled(Circle()),
        Ball(),
        Haze({0, 0, 60, 255, 60, 0}),
        Haze({30, 35, 45, 70, 130, 255}),
        Outlined(Circle(), 0.3),
        Both(glow, Filled(Star(4, 0.16))),
        Both(glow, Filled(Star(8, 0.2))),
        Haze({255, 230, 120, 0}, Star(16, 0.5)),
        Filled(Star(5, 0.45)),
        Outlined(Star(5, 0.45), 0.2),
        Filled(Square()),
        Outlined(Square(), 0.35),
        Filled(Polygon(3)),
        Outlined(Polygon(3), 0.25),
        Filled(Polygon(4)),
        Filled(Polygon(6)),
        Filled(Plus(0.5, 0)),
        Filled(Plus(0.3, 45)),
        Haze({255, 220, 0}, Rectangles({{-0.14, -1, 0.28, 2}})),
        Haze({220, 200, 120, 0}, Stain()),
        Filled(Flower(5)),
        Filled(Moon()),
        Symbol("heart"),
        Outlined(Snowflake(), 0.17),
        Symbol("water"),
        Symbol("fire"),
        Symbol("flash"),
        Symbol("music-note"),
    };
    // The place in the list makes the file name, starting with P1. A sprite put in between renames
    // those after it, so new ones belong at the end.
    int number = 1;
    for (const Figure &sprite : sprites) {
        Save(folder + QString("P%1.png").arg(number++), sprite, kSpriteSide, Qt::KeepAspectRatio);
    }
}

void DrawBroadcastIcon(const QString &path) {
    constexpr int kSide = 120;
    constexpr int kColors = 5;
    CPaper paper(kSide, kSide);
    DrawPicture(paper.painter, {22, 6, 76, 76}, "access-point", SkinInks(0));
    paper.painter.setPen(Qt::NoPen);
    for (int i = 0; i < kColors; ++i) {
        // Hues step by a fifth and stop at 0.8, since 1 would be red again.
        paper.painter.setBrush(QColor::fromHsvF(double(i) / kColors, 0.9, 1));
        // Five boxes of 18 with gaps of 4 take 106 pixels, which leaves 7 on either side of the
        // 120.
        paper.painter.drawRoundedRect(QRectF(7 + i * 22, 84, 18, 26), 4, 4);
    }
    paper.Save(path);
}
