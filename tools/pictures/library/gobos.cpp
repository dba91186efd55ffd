// Gobos and laser patterns: white light on black, 128 x 128, made from a few figures with different numbers.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>
#include <functional>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

constexpr double kFull = 2 * M_PI;

/// The middle is 0, 0; the gobo's edge is at 60.
using Figure = std::function<void(QPainter &)>;

// The figure finds the origin in the middle, no pen and a white brush. Most shapes rely on that
// brush, which is how Colored can tint them. What reaches beyond the disc is clipped, so a figure
// may overrun the edge.
void SaveGobo(const QString &path, const Figure &figure) {
    CPaper paper(128, 128);
    QPainter &p = paper.painter;
    QPainterPath disc;
    disc.addEllipse(QPointF(64, 64), 62, 62);
    p.fillPath(disc, Qt::black);
    p.setPen(QPen(QColor(110, 110, 110), 1.5));
    p.drawPath(disc);
    // Follows the rim, or the outer half of its line would be cut away, and precedes the move,
    // since the disc is given from the corner of the paper.
    p.setClipPath(disc);
    p.translate(64, 64);
    p.setPen(Qt::NoPen);
    p.setBrush(Qt::white);
    figure(p);
    paper.Save(path);
}

QPointF Polar(double r, double angle) {
    return {r * cos(angle), r * sin(angle)};
}

// The first dot is at the top. A count of 1 with r = 0 gives one disc in the middle. The numbers
// are captured by copy, here and in the figures below, because the figure is drawn after this call
// has returned.
Figure Dots(int count, double r, double size, bool middle) {
    return [=](QPainter &p) {
        for (int i = 0; i < count; ++i) {
            p.drawEllipse(Polar(r, i * kFull / count - M_PI / 2), size, size);
        }
        if (middle) {
            p.drawEllipse(QPointF(), size, size);
        }
    };
}

Figure Rays(int count, double inner, double outer, double share) {
    return [=](QPainter &p) {
        for (int i = 0; i < count; ++i) {
            const double a = i * kFull / count;
            // The share is the lit part of each sector: 4 rays at 0.5 have sectors of 90 degrees
            // and are 45 wide, 22.5 to each side. With an inner radius of 0 they become wedges
            // that meet in the middle.
            const double half = kFull / count * share / 2;
            p.drawPolygon(QPolygonF(
                {Polar(inner, a - half), Polar(outer, a - half), Polar(outer, a + half), Polar(inner, a + half)}));
        }
    };
}

// Corners alternate between the two radii, starting at the top. When inner is outer * cos(pi /
// points), the sides are straight and a plain polygon comes out: 56 and 28 give the triangle, and
// 56 with 40, close to 39.6, the square.
Figure Star(int points, double outer, double inner) {
    return [=](QPainter &p) {
        QPolygonF star;
        for (int i = 0; i < 2 * points; ++i) {
            star << Polar(i % 2 ? inner : outer, i * M_PI / points - M_PI / 2);
        }
        p.drawPolygon(star);
    };
}

Figure Rings(int count, double width) {
    return [=](QPainter &p) {
        // The pen takes over the brush before the brush is dropped; in the other order the rings
        // would lose their white or the gradient set by Colored.
        p.setPen(QPen(p.brush(), width));
        p.setBrush(Qt::NoBrush);
        for (int i = 0; i < count; ++i) {
            // The outermost ring is at 52 whatever the count: two rings lie at 26 and 52.
            const double r = 52. * (i + 1) / count;
            p.drawEllipse(QPointF(), r, r);
        }
    };
}

// Each arm is one closed shape, out along one edge and back along the other. The second edge is
// 0.9 of half the spacing ahead: with 3 arms 54 of 120 degrees. turns is the twist from the middle
// to the rim, so 0.4 means 144 degrees, and a negative value twists the other way.
Figure Swirl(int arms, double turns) {
    return [=](QPainter &p) {
        for (int i = 0; i < arms; ++i) {
            QPolygonF arm;
            const double start = i * kFull / arms;
            for (int k = 0; k <= 30; ++k) {
                arm << Polar(58 * k / 30., start + turns * kFull * k / 30);
            }
            for (int k = 30; k >= 0; k--) {
                arm << Polar(58 * k / 30., start + turns * kFull * k / 30 + M_PI / arms * 0.9);
            }
            p.drawPolygon(arm);
        }
    };
}

Figure Bars(int count, bool crossed) {
    return [=](QPainter &p) {
        for (int i = 0; i < count; ++i) {
            // Bars fill half of their pitch, and the quarter centers the set: three bars cover -50
            // to -30, -10 to 10 and 30 to 50.
            const double at = -60 + 120. * (i + 0.25) / count;
            p.drawRect(QRectF(at, -64, 60. / count, 128));
            if (crossed) {
                p.drawRect(QRectF(-64, at, 128, 60. / count));
            }
        }
    };
}

Figure Flower(int petals) {
    return [=](QPainter &p) {
        for (int i = 0; i < petals; ++i) {
            // Saved and restored for each petal, so the turns don't add up. Petals get slimmer as
            // their number grows, 14.4 to each side for 5 and about 8.3 for 12.
            p.save();
            p.rotate(i * 360. / petals);
            p.drawEllipse(QPointF(0, -32), 52. / petals + 4, 22);
            p.restore();
        }
        p.drawEllipse(QPointF(), 8, 8);
    };
}

/// Spots that look strewn and are the same in every build.
Figure Strewn(int seed, int count, double smallest, double largest, bool colored) {
    return [=](QPainter &p) {
        // The state lives inside the figure and depends on the seed alone, so each drawing gives
        // the same spots. Unsigned arithmetic wraps on overflow, which this generator needs; a
        // signed type would make that undefined.
        quint32 state = quint32(seed) * 2654435761u + 1;
        const auto next = [&state] {
            state = state * 1664525u + 1013904223u;
            // The upper 24 bits divided by 2 to the 24th give 0 up to but not including 1.
            return (state >> 8) / double(1 << 24);
        };
        for (int i = 0; i < count; ++i) {
            const double angle = kFull * next();  // first: compilers differ in which argument they take first
            // The root spreads the spots evenly over the area; without it they would crowd in the
            // middle. A draw of 0.25 lands at half the radius, 29.
            const QPointF at = Polar(58 * sqrt(next()), angle);
            const double r = smallest + (largest - smallest) * next();
            if (colored) {
                // Takes one more number from the sequence, so a colored set differs from a plain
                // one of the same seed in place and size too.
                p.setBrush(QColor::fromHsvF(next(), 0.85, 1));
            }
            p.drawEllipse(at, r, r * (0.5 + 0.5 * next()));
        }
    };
}

/// Light through structured glass: soft bands that cross.
Figure Glass(int seed, const QColor &color) {
    return [=](QPainter &p) {
        QImage image(128, 128, QImage::Format_RGB32);
        for (int y = 0; y < 128; ++y) {
            for (int x = 0; x < 128; ++x) {
                // Both run through one full turn across the picture, so the whole multiples of
                // them used below make complete waves.
                const double u = x / 128. * kFull;
                const double v = y / 128. * kFull;
                const double wave = sin((1 + seed % 3) * u + 2 * sin((2 + seed % 4) * v + seed)) +
                                    sin((2 + seed % 2) * v + 2.5 * sin(u * (1 + seed % 3) + 2 * seed));
                // The wave lies between -2 and 2, which would give -0.4 to 1.4. The bound keeps
                // the color parts in 0 to 255 and leaves broad areas fully dark or fully lit.
                const double light = qBound(0., 0.5 + 0.45 * wave, 1.);
                image.setPixelColor(
                    x, y, QColor(int(color.red() * light), int(color.green() * light), int(color.blue() * light)));
            }
        }
        // Covers the whole square, and the clip of SaveGobo makes it round. An image ignores the
        // brush, so Colored would not change this figure.
        p.drawImage(QPointF(-64, -64), image);
    };
}

Figure Colored(const Figure &figure, int turns) {
    return [=](QPainter &p) {
        QConicalGradient colors(0, 0, 90);
        for (int i = 0; i <= 6; ++i) {
            // The last stop comes back to hue 0, so no seam shows where the circle closes. Two
            // turns give 0, 120, 240, 0, 120, 240, 0.
            colors.setColorAt(i / 6., QColor::fromHsv(i * 60 * turns % 360, 230, 255));
        }
        p.setBrush(colors);
        // Drawn after the brush is set. It takes effect only in figures that paint with the brush
        // they find.
        figure(p);
    };
}

Figure Filter(int kind) {
    return [=](QPainter &p) {
        const QColor color = QColor::fromHsv(kind * 45 % 360, 210, 255);
        QLinearGradient half(-60, 0, 60, 0);
        half.setColorAt(0, color);
        // Odd kinds have stops at 0.499 and 0.5, a sharp border between two halves: kind 1 is hue
        // 45 beside 195. For even kinds both calls name position 1, where the second replaces the
        // first, so the color fades across the disc: kind 2 goes from 90 to 240.
        half.setColorAt(kind % 2 ? 0.499 : 1, color);
        half.setColorAt(kind % 2 ? 0.5 : 1, QColor::fromHsv((kind * 45 + 150) % 360, 210, 255));
        p.setBrush(half);
        p.drawEllipse(QPointF(), 60, 60);
    };
}

// place turns 0 to 1 into a point within -1 to 1, which is scaled to 52 of the 64 available so
// that the wide line has room. points counts the segments, so one more position is asked for, and
// a closed curve has to return to its start at 1 by itself.
void SavePattern(const QString &path, const std::function<QPointF(double)> &place, int points) {
    CPaper paper(128, 128);
    paper.painter.fillRect(0, 0, 128, 128, Qt::black);
    paper.painter.translate(64, 64);
    QPolygonF line;
    for (int i = 0; i <= points; ++i) {
        line << 52 * place(double(i) / points);
    }
    // The wide faint line comes first and the thin bright one over it, like the glow of a beam.
    for (const auto &pen : {QPen(QColor(60, 240, 80, 70), 7), QPen(QColor(170, 255, 180), 2)}) {
        QPen round = pen;
        round.setCapStyle(Qt::RoundCap);
        round.setJoinStyle(Qt::RoundJoin);
        paper.painter.setPen(round);
        paper.painter.drawPolyline(line);
    }
    paper.Save(path);
}

}  // namespace

void DrawGobos(const QString &folder) {
    const QVector<Figure> figures = {Dots(1, 0, 34, false),
                                     Dots(3, 30, 16, false),
                                     Dots(6, 36, 11, true),
                                     Dots(8, 42, 7, true),
                                     Star(5, 54, 22),
                                     Star(6, 54, 28),
                                     Star(8, 56, 20),
                                     Star(12, 56, 36),
                                     Rays(4, 8, 62, 0.5),
                                     Rays(8, 12, 62, 0.45),
                                     Rays(12, 24, 62, 0.4),
                                     Rays(24, 30, 56, 0.5),
                                     Rings(2, 10),
                                     Rings(3, 7),
                                     Rings(5, 4),
                                     Swirl(3, 0.4),
                                     Swirl(5, 0.5),
                                     Swirl(8, -0.3),
                                     Bars(3, false),
                                     Bars(6, false),
                                     Bars(4, true),
                                     Flower(5),
                                     Flower(8),
                                     Flower(12),
                                     Strewn(3, 40, 2, 7, false),
                                     Strewn(5, 110, 1, 3, false),
                                     Strewn(9, 18, 6, 13, false),
                                     Glass(1, Qt::white)};
    // The number follows the place in the list, Gobo0001.png to Gobo0028.png, so a figure inserted
    // in the middle renames those after it.
    for (int i = 0; i < figures.size(); ++i) {
        SaveGobo(folder + QString("Gobos/Gobo%1.png").arg(i + 1, 4, 10, QChar('0')), figures[i]);
    }
    const std::pair<const char *, Figure> classic[] = {
        {"Cone", Dots(1, 0, 50, false)}, {"Triangle", Star(3, 56, 28)},   {"Square", Star(4, 56, 40)},
        {"Sun", Rays(16, 34, 60, 0.5)},  {"Dots", Dots(12, 46, 6, true)}, {"Star", Star(5, 56, 21)},
        {"Spiral", Swirl(2, 1.2)},       {"Wheel", Rays(6, 0, 60, 0.5)},  {"Tunnel", Rings(4, 5)},
        {"Blinds", Bars(5, false)},      {"Flower", Flower(6)},           {"Leaves", Strewn(21, 46, 4, 12, false)}};
    for (const auto &gobo : classic) {
        SaveGobo(folder + "Gobos/Classic/" + gobo.first + ".png", gobo.second);
    }
    for (int i = 0; i < 12; ++i) {
        const QString number = QString("%1.png").arg(i + 1, 2, 10, QChar('0'));
        SaveGobo(folder + "Gobos/Color/Color" + number,
                 i == 11 ? Strewn(7, 46, 3, 9, true) : Colored(figures[(i * 5 + 2) % 24], 1 + i % 2));
        // Every third one has no saturation and is white, the others go round the hues in steps of
        // 30.
        SaveGobo(folder + "Gobos/Glass/Glass" + number, Glass(i + 2, QColor::fromHsv(i * 30, i % 3 ? 120 : 0, 255)));
        // Eight filters are enough, as their hues are 45 apart and the ninth would be the first
        // hue again.
        if (i < 8) {
            SaveGobo(folder + "Gobos/Filter/Filter" + number, Filter(i));
        }
    }

    const auto wave = [](double k) { return [k](double t) { return QPointF(2 * t - 1, 0.7 * sin(k * kFull * t)); }; };
    // Whole numbers bring both sines back to 0 at the end, which closes the curve.
    const auto knot = [](int a, int b) {
        return [a, b](double t) { return QPointF(sin(a * kFull * t), sin(b * kFull * t)); };
    };
    const auto polygon = [](int n, int step) {
        return [n, step](double t) {
            // Rounding guards against t * n falling just short of a whole corner. It also means
            // that points has to equal n. An even n is turned by half a corner, so the square and
            // the hexagon lie on a flat side, while odd ones point up.
            return Polar(1, qRound(t * n) * step * kFull / n - M_PI / 2 + (n % 2 ? 0 : M_PI / n));
        };
    };
    SavePattern(
        folder + "Patterns/Circle.png", [](double t) { return Polar(1, kFull * t); }, 90);
    // A straight line needs only its two ends, hence one segment.
    SavePattern(
        folder + "Patterns/Line.png", [](double t) { return QPointF(2 * t - 1, 0); }, 1);
    SavePattern(folder + "Patterns/Wave.png", wave(1), 90);
    SavePattern(folder + "Patterns/Waves.png", wave(3), 180);
    SavePattern(folder + "Patterns/Triangle.png", polygon(3, 1), 3);
    SavePattern(folder + "Patterns/Square.png", polygon(4, 1), 4);
    SavePattern(folder + "Patterns/Hexagon.png", polygon(6, 1), 6);
    SavePattern(folder + "Patterns/Star.png", polygon(5, 2), 5);
    SavePattern(folder + "Patterns/Star7.png", polygon(7, 3), 7);
    SavePattern(folder + "Patterns/Eight.png", knot(1, 2), 120);
    SavePattern(folder + "Patterns/Knot.png", knot(2, 3), 240);
    SavePattern(folder + "Patterns/Net.png", knot(3, 4), 360);
    // The radius grows with t over four turns, 60 segments to each.
    SavePattern(
        folder + "Patterns/Spiral.png", [](double t) { return Polar(t, 4 * kFull * t); }, 240);
    // The radius swings between 0.3 and 1, six times in one round, which makes six petals of 60
    // segments each.
    SavePattern(
        folder + "Patterns/Flower.png", [](double t) { return Polar(0.65 + 0.35 * cos(6 * kFull * t), kFull * t); },
        360);
}
