// Signs without a thing behind them: triangles, cells, curves, texts, flags.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>
#include <functional>

#include "tools/pictures/drawing/hand.h"

namespace {

constexpr double kFull = 2 * M_PI;

// Takes t from 0 to 1 with both ends, so it gives points + 1 of them. A closed shape ends where it
// began and needs no extra line.
QPolygonF Curve(int points, const std::function<QPointF(double)> &place) {
    QPolygonF curve;
    for (int i = 0; i <= points; ++i) {
        curve << place(double(i) / points);
    }
    return curve;
}

void Triangle(QPainter &p, const QString &direction, const Inks &) {
    UseFill(p);
    // The triangle points up around the origin. The index in "urdl" counts quarter turns
    // clockwise, so "d" gives 2 * 90 = 180.
    p.translate(12, 12);
    p.rotate(QStringLiteral("urdl").indexOf(direction) * 90);
    p.drawPolygon(QPolygonF({{0, -6}, {9, 6}, {-9, 6}}));
}

/// Nine cells; "1" is a full one.
void Cells(QPainter &p, const QString &full, const Inks &inks) {
    UseFill(p);
    for (int i = 0; i < 9; ++i) {
        // Where the text is too short, mid() returns an empty string and the cell is dim.
        // "100010001" lights a diagonal.
        p.setBrush(full.mid(i, 1) == "1" ? inks.amber : inks.dim);
        // Six wide at a pitch of 7: cell 5 is in column 2 and row 1, at (16, 9).
        p.drawRect(QRectF(2 + i % 3 * 7, 2 + i / 3 * 7, 6, 6));
    }
}

/// Cells in colours, with "soft" only a hint of them.
void ColorCells(QPainter &p, const QString &kind, const Inks &) {
    p.setPen(Qt::NoPen);
    for (int i = 0; i < 9; ++i) {
        // Hues from 10 to 330 in steps of 40, so no two cells share one.
        p.setBrush(QColor::fromHsv((i * 40 + 10) % 360, kind == "soft" ? 110 : 230, kind == "soft" ? 190 : 245));
        p.drawRect(QRectF(2 + i % 3 * 7, 2 + i / 3 * 7, 6, 6));
    }
}

void Text(QPainter &p, const QString &text, const Inks &) {
    DrawLabel(p, QRectF(1, 5, 22, 14), text, p.pen().color());
}

/// Two lines, divided by "/".
void Lines(QPainter &p, const QString &text, const Inks &) {
    // Each line is fitted by itself, so the two may differ in size. The second keeps any further
    // slashes.
    DrawLabel(p, QRectF(1, 2, 22, 9), text.section('/', 0, 0), p.pen().color());
    DrawLabel(p, QRectF(1, 13, 22, 9), text.section('/', 1), p.pen().color());
}

void BigText(QPainter &p, const QString &text, const Inks &) {
    DrawLabel(p, QRectF(3, 3, 18, 18), text, p.pen().color());
}

/// A fade: "u" rises, "d" falls.
void Ramp(QPainter &p, const QString &direction, const Inks &) {
    UseFill(p);
    const bool up = direction == "u";
    p.drawPolygon(QPolygonF({{2, 20}, {22, 20}, {up ? 22. : 2., 4}}));
}

void ColorRamp(QPainter &p, const QString &, const Inks &) {
    QLinearGradient colors(2, 0, 22, 0);
    // Seven stops, 50 degrees of hue apart, from 0 to 300; going on to 360 would end in red again.
    for (int i = 0; i <= 6; ++i) {
        colors.setColorAt(i / 6., QColor::fromHsv(i * 50, 230, 245));
    }
    p.setPen(Qt::NoPen);
    p.setBrush(colors);
    p.drawPolygon(QPolygonF({{2, 20}, {22, 20}, {22, 4}}));
}

void Gradient(QPainter &p, const QString &, const Inks &) {
    QLinearGradient colors(2, 0, 22, 0);
    colors.setColorAt(0, "#FF3C28");
    colors.setColorAt(0.5, "#FFDC32");
    colors.setColorAt(1, "#2896FF");
    p.setBrush(colors);
    p.drawRoundedRect(QRectF(2, 5, 20, 14), 2, 2);
}

/// Three colours that run on.
void Chaser(QPainter &p, const QString &, const Inks &) {
    const QColor colors[] = {"#FF3C32", "#46D250", "#4678FF"};
    // Each arrow is 8 wide and starts 7 after the last, so its tip reaches into the notch of the
    // next.
    for (int i = 0; i < 3; ++i) {
        QPainterPath arrow;
        arrow.addPolygon(QPolygonF({{1. + i * 7, 4},
                                    {4. + i * 7, 4},
                                    {9. + i * 7, 12},
                                    {4. + i * 7, 20},
                                    {1. + i * 7, 20},
                                    {6. + i * 7, 12}}));
        p.fillPath(arrow, colors[i]);
    }
}

/// Pan/tilt shapes.
void Shape(QPainter &p, const QString &name, const Inks &) {
    if (name == "circle") {
        p.drawEllipse(QPointF(12, 12), 9, 9);
    } else if (name == "cross") {
        p.drawLine(QPointF(4, 4), QPointF(20, 20));
        p.drawLine(QPointF(20, 4), QPointF(4, 20));
    } else if (name == "lines") {
        p.drawPolyline(QPolygonF({{3, 19}, {8, 5}, {12, 19}, {16, 5}, {21, 19}}));
    } else if (name == "8v" || name == "8h") {
        const bool upright = name == "8v";
        p.drawPolyline(Curve(60, [upright](double t) {
            // Up and down runs twice as fast as left and right, so the line crosses itself in the
            // middle, at t = 0 and t = 0.5. Swapping x and y sets it upright.
            const QPointF eight(9.5 * sin(kFull * t), 5.5 * sin(2 * kFull * t));
            return QPointF(12, 12) + (upright ? QPointF(eight.y(), eight.x()) : eight);
        }));
    } else if (name == "flower") {
        p.drawPolyline(Curve(120, [](double t) {
            // The radius swings between 3 and 10 five times in a turn, once for each petal. The
            // quarter turn taken off puts the first petal at the top.
            const double r = 6.5 + 3.5 * cos(5 * kFull * t);
            return QPointF(12 + r * cos(kFull * t - M_PI / 2), 12 + r * sin(kFull * t - M_PI / 2));
        }));
    } else if (name == "random") {
        p.drawPolyline(QPolygonF({{3, 14}, {9, 4}, {12, 20}, {20, 8}, {6, 9}, {18, 19}, {20, 15}}));
    } else if (name == "star") {
        p.drawPolyline(Curve(10, [](double t) {
            // Even points lie at 10 and odd ones at 4.5, which gives five tips. t * 10 may miss
            // the whole number by a hair, so it is rounded and not cut.
            const double r = qRound(t * 10) % 2 ? 4.5 : 10;
            return QPointF(12 + r * sin(kFull * t), 12 - r * cos(kFull * t));
        }));
    } else {
        // Any other name gives a spiral that grows to a radius of 10 in 2.6 turns.
        p.drawPolyline(Curve(80, [](double t) {
            return QPointF(12 + 10 * t * cos(2.6 * kFull * t), 12 + 10 * t * sin(2.6 * kFull * t));
        }));
    }
}

/// A curve, and in the accent colour what one of its settings changes.
void Wave(QPainter &p, const QString &kind, const Inks &inks) {
    // from and to are parts of the width, shift is a part of a whole wave. y runs downwards, so
    // the height is subtracted: wave(0, 7, 12) has its crest at (7, 5), where x is 0.25.
    const auto wave = [&p](double shift, double height, double base, double from = 0, double to = 1) {
        p.drawPolyline(Curve(40, [=](double t) {
            const double x = from + t * (to - from);
            return QPointF(2 + 20 * x, base - height * sin(kFull * (x - shift)));
        }));
    };
    const QPen ink = p.pen();
    const QPen mark(inks.amber, ink.widthF(), Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
    const auto arrow = [&](QPointF from, QPointF to) {
        // The pen stays on the mark, so whatever is to be in ink has to be drawn before the first
        // arrow.
        p.setPen(mark);
        p.drawLine(from, to);
        // Three units along the arrow, whatever its length; from and to must differ, or this
        // divides by zero.
        const QPointF way = (to - from) / sqrt(QPointF::dotProduct(to - from, to - from)) * 3;
        const QPointF side(-way.y(), way.x());
        p.drawPolyline(QPolygonF({to - way + side, to, to - way - side}));
    };
    if (kind == "phasing") {
        wave(0, 7, 12);
        p.setPen(mark);
        wave(0.25, 7, 12);
    } else if (kind == "lag") {
        p.drawLine(QPointF(2, 12), QPointF(9, 12));
        // The shift equals the start, so the wave sets off from its base line, level with the flat
        // piece.
        wave(0.4, 7, 12, 0.4, 1);
        arrow({2, 19}, {9, 19});
    } else if (kind == "precision") {
        p.setBrush(ink.color());
        for (int i = 0; i < 8; ++i) {
            // Divided by 7 and not 8, so the dots reach both ends of the wave.
            const double x = i / 7.;
            p.setPen(Qt::NoPen);
            p.drawEllipse(QPointF(2.5 + 19 * x, 12 - 8 * sin(kFull * x)), 1.7, 1.7);
        }
    } else if (kind == "height") {
        // Only 0.55 of the wave, up to x = 13, which leaves room for the arrows at 19.
        wave(0, 8, 12, 0, 0.55);
        arrow({19, 12}, {19, 3});
        arrow({19, 12}, {19, 21});
    } else if (kind == "start") {
        // A shift of -0.25 puts the crest at the left edge, on the marked line.
        wave(-0.25, 7, 12);
        p.setPen(mark);
        p.drawLine(QPointF(2, 2), QPointF(2, 22));
    } else if (kind == "ratio") {
        p.drawPolyline(QPolygonF({{2, 15}, {2, 4}, {8, 4}, {8, 15}, {22, 15}, {22, 4}}));
        arrow({9, 20}, {2, 20});
        arrow({15, 20}, {22, 20});
    } else if (kind == "base") {
        // Lifted to 8, so that its lowest point, 13, stays clear of the line at 20.
        wave(0, 5, 8);
        p.setPen(mark);
        p.drawLine(QPointF(2, 20), QPointF(22, 20));
    } else {
        wave(0, 7, 12);
    }
}

/// How a filter lets low and high tones through.
void Band(QPainter &p, const QString &kind, const Inks &inks) {
    QPolygonF line;
    if (kind == "low") {
        line << QPointF(2, 7) << QPointF(12, 7) << QPointF(18, 19);
    } else if (kind == "high") {
        line << QPointF(6, 19) << QPointF(12, 7) << QPointF(22, 7);
    } else {
        line << QPointF(3, 19) << QPointF(8, 7) << QPointF(16, 7) << QPointF(21, 19);
    }
    QPolygonF below = line;
    // Closes the area down to y = 19. In the last case both points fall on the ends of the line
    // and change nothing.
    below << QPointF(line.last().x(), 19) << QPointF(line.first().x(), 19);
    QColor fill = inks.amber;
    fill.setAlpha(110);
    QPainterPath area;
    area.addPolygon(below);
    p.fillPath(area, fill);
    p.drawPolyline(line);
    p.setPen(QPen(inks.dim, 1));
    p.drawLine(QPointF(2, 21), QPointF(22, 21));
}

/// The way through a matrix: rows (H) or columns (V), from which corner, and whether every other one runs back.
void Order(QPainter &p, const QString &name, const Inks &inks) {
    const bool columns = name.startsWith('V');
    // The number, 1 to 8, less one holds three switches: 1 starts at the bottom, 2 at the right,
    // and 4 runs every other line back. "H7" gives 6 = 4 + 2, so rows from the top right: (20, 4)
    // to (4, 4), then (4, 12) to (20, 12).
    const int n = name.mid(1).toInt() - 1;
    const bool back = n >= 4;
    const bool lastRow = n & 1;
    const bool fromRight = n & 2;
    QPolygonF way;
    for (int i = 0; i < 3; ++i) {
        for (int k = 0; k < 2; ++k) {
            const bool turned = back && i % 2 == 1;
            QPointF at(turned ? 1 - k : k, i / 2.);
            if (columns) {
                // Swapped before the mirroring below, so a number stands for the same corner with
                // rows and columns.
                at = QPointF(at.y(), at.x());
            }
            way << QPointF(fromRight ? 1 - at.x() : at.x(), lastRow ? 1 - at.y() : at.y());
        }
    }
    for (QPointF &point : way) {
        point = QPointF(4 + 16 * point.x(), 4 + 16 * point.y());
    }
    const QPen ink = p.pen();
    p.setPen(QPen(inks.dim, 1, Qt::DotLine));
    p.drawPolyline(way);
    // Points 0 and 1, 2 and 3, 4 and 5 are the lines; the jumps between them stay dotted.
    for (int i = 0; i < 6; i += 2) {
        p.setPen(QPen(ink.color(), 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        const QPointF from = way[i];
        const QPointF to = way[i + 1];
        p.drawLine(from, to);
        const QPointF along = (to - from) / 16 * 3;
        const QPointF side(-along.y() * 0.8, along.x() * 0.8);
        p.drawPolyline(QPolygonF({to - along + side, to, to - along - side}));
    }
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    p.drawEllipse(way[0], 2.6, 2.6);
}

/// How a picture lies in its frame.
void Fit(QPainter &p, const QString &kind, const Inks &inks) {
    const QRectF frame(2, 4, 20, 16);
    const QRectF picture = kind == "adjust" ? QRectF(5, 4, 14, 16) : kind == "center" ? QRectF(7, 8, 10, 8) : frame;
    QPainterPath hill;
    hill.addRect(picture);
    p.fillPath(hill, inks.blue);
    p.drawRect(frame);
    if (kind == "stretch") {
        p.setPen(QPen(inks.ink, 1.8));
        p.drawLine(QPointF(6, 12), QPointF(18, 12));
        p.drawPolyline(QPolygonF({{8, 9.5}, {5.5, 12}, {8, 14.5}}));
        p.drawPolyline(QPolygonF({{16, 9.5}, {18.5, 12}, {16, 14.5}}));
    }
}

/// A dashed frame: what is chosen.
void Select(QPainter &p, const QString &, const Inks &) {
    // The flat cap matters: round ones would take 2 units from each gap.
    p.setPen(QPen(p.pen().color(), 2, Qt::CustomDashLine, Qt::FlatCap));
    QPen pen = p.pen();
    // Counted in pen widths: at a width of 2 this makes 3.6 drawn and 3.06 free, 6.66 together.
    // Three of these fill a side of 20, so all sides look alike.
    pen.setDashPattern({1.8, 1.53});
    p.setPen(pen);
    p.drawRect(QRectF(2, 2, 20, 20));
}

void Frame(QPainter &p, const QString &, const Inks &) {
    p.drawRoundedRect(QRectF(2, 2, 20, 20), 2, 2);
}

void Disc(QPainter &p, const QString &, const Inks &) {
    UseFill(p);
    p.drawEllipse(QPointF(12, 12), 10, 10);
}

/// Outlines of the fixtures in the plan.
void Outline(QPainter &p, const QString &kind, const Inks &) {
    if (kind == "circle") {
        p.drawEllipse(QPointF(12, 12), 9, 9);
    } else if (kind == "square") {
        p.drawRect(QRectF(3, 3, 18, 18));
    } else {
        const int corners = kind.toInt();
        // The first corner is at the top. A triangle reaches 10 up but only 5 down from its
        // centre, which is therefore lowered to 14, and the shape spans 4 to 19.
        p.drawPolygon(Curve(corners, [corners](double t) {
            return QPointF(12, corners == 3 ? 14 : 12) + 10 * QPointF(sin(kFull * t), -cos(kFull * t));
        }));
    }
}

void Plus(QPainter &p, const QString &sign, const Inks &) {
    QPen pen = p.pen();
    pen.setWidthF(3.5);
    p.setPen(pen);
    p.drawLine(QPointF(4, 12), QPointF(20, 12));
    if (sign != "minus") {
        p.drawLine(QPointF(12, 4), QPointF(12, 20));
    }
}

// Three stripes, from left to right when upright, else from top to bottom. One colour three times
// makes a plain ground for what DrawFlag() adds.
struct Flag {
    const char *name;
    bool upright;
    const char *colors[3];
};

/// Flags stand for languages in the first start's list.
void DrawFlag(QPainter &p, const QString &name, const Inks &) {
    static const Flag kFlags[] = {
        {"fr", true, {"#0055A4", "#FFFFFF", "#EF4135"}},  {"de", false, {"#000000", "#DD0000", "#FFCE00"}},
        {"nl", false, {"#AE1C28", "#FFFFFF", "#21468B"}}, {"es", false, {"#AA151B", "#F1BF00", "#AA151B"}},
        {"it", true, {"#009246", "#FFFFFF", "#CE2B37"}},  {"ru", false, {"#FFFFFF", "#0039A6", "#D52B1E"}},
        {"pl", false, {"#FFFFFF", "#DC143C", "#DC143C"}}, {"cz", false, {"#FFFFFF", "#D7141A", "#D7141A"}},
        {"br", false, {"#009739", "#009739", "#009739"}}, {"cn", false, {"#DE2910", "#DE2910", "#DE2910"}},
        {"kr", false, {"#FFFFFF", "#FFFFFF", "#FFFFFF"}}, {"jp", false, {"#FFFFFF", "#FFFFFF", "#FFFFFF"}},
        {"gr", false, {"#0D5EAF", "#0D5EAF", "#0D5EAF"}}, {"gb", false, {"#012169", "#012169", "#012169"}}};
    const QRectF area(1, 5, 22, 14);
    QPainterPath clip;
    clip.addRoundedRect(area, 1.5, 1.5);
    // Rounds the corners of whatever follows; DrawLayer() drops the clip with its restore().
    p.setClipPath(clip);
    p.setPen(Qt::NoPen);
    // Halves are 7 high, so their third stripe starts at 19, the lower edge of the clip, and
    // doesn't show.
    const bool halves = name == "pl" || name == "cz";
    for (const Flag &flag : kFlags) {
        // The name is tested in the loop's condition, so the other rows draw nothing; an unknown
        // name leaves just the border.
        for (int i = 0; i < 3 && name == flag.name; ++i) {
            p.setBrush(QColor(flag.colors[i]));
            // The extra 0.1 lets a stripe reach under the next one, or smooth edges could leave a
            // seam.
            p.drawRect(flag.upright   ? QRectF(area.left() + i * 22 / 3., 5, 22 / 3. + 0.1, 14)
                       : halves       ? QRectF(1, 5 + i * 7, 22, 7)
                       : name == "es" ? QRectF(1,
                                               i == 0   ? 5
                                               : i == 1 ? 8.5
                                                        : 15.5,
                                               22, i == 1 ? 7 : 3.5)
                                      : QRectF(1, 5 + i * 14 / 3., 22, 14 / 3. + 0.1));
        }
    }
    if (name == "cz") {
        p.setBrush(QColor("#11457E"));
        p.drawPolygon(QPolygonF({{1, 5}, {11, 12}, {1, 19}}));
    } else if (name == "br") {
        p.setBrush(QColor("#FEDD00"));
        p.drawPolygon(QPolygonF({{3, 12}, {12, 6}, {21, 12}, {12, 18}}));
        p.setBrush(QColor("#012169"));
        p.drawEllipse(QPointF(12, 12), 3.4, 3.4);
    } else if (name == "jp") {
        p.setBrush(QColor("#BC002D"));
        p.drawEllipse(QPointF(12, 12), 4.2, 4.2);
    } else if (name == "kr") {
        p.setBrush(QColor("#CD2E3A"));
        // Angles are in sixteenths of a degree, counter-clockwise from the right: this is the
        // upper half, the blue pie the lower.
        p.drawPie(QRectF(8, 8, 8, 8), 0, 180 * 16);
        p.drawEllipse(QPointF(10, 12), 2, 2);
        p.setBrush(QColor("#0047A0"));
        p.drawPie(QRectF(8, 8, 8, 8), 180 * 16, 180 * 16);
        p.drawEllipse(QPointF(14, 12), 2, 2);
        p.setPen(QPen(Qt::black, 1));
        for (const double x : {4.5, 19.5}) {
            for (const double y : {7.5, 16.5}) {
                // The bars at the top left and bottom right rise to the right, the other two fall,
                // as y runs downwards.
                const double slope = (x < 12) == (y < 12) ? -1.5 : 1.5;
                p.drawLine(QPointF(x - 1.5, y - slope), QPointF(x + 1.5, y + slope));
            }
        }
    } else if (name == "cn") {
        p.setBrush(QColor("#FFDE00"));
        const auto star = [&p](QPointF at, double size) {
            p.drawPolygon(Curve(10, [=](double t) {
                return at + (qRound(t * 10) % 2 ? 0.42 : 1) * size * QPointF(sin(kFull * t), -cos(kFull * t));
            }));
        };
        star({5.5, 9}, 2.8);
        star({10, 6.8}, 1.1);
        star({11.5, 8.8}, 1.1);
        star({11.5, 11}, 1.1);
        star({10, 13}, 1.1);
    } else if (name == "gr") {
        p.setBrush(Qt::white);
        // Nine stripes, of which the odd ones are painted white on the blue ground: four white,
        // five blue.
        for (int i = 1; i < 9; i += 2) {
            p.drawRect(QRectF(1, 5 + i * 14 / 9., 22, 14 / 9.));
        }
        p.setBrush(QColor("#0D5EAF"));
        p.drawRect(QRectF(1, 5, 7.8, 7.8));
        p.setBrush(Qt::white);
        p.drawRect(QRectF(4.1, 5, 1.6, 7.8));
        p.drawRect(QRectF(1, 8.1, 7.8, 1.6));
    } else if (name == "gb") {
        // White first, then a narrower red on top, which leaves 0.9 of white on either side. Both
        // diagonals get one colour before the next, so neither cuts through the other's red.
        for (const auto &band : {std::pair<const char *, double>{"#FFFFFF", 3}, {"#C8102E", 1.2}}) {
            p.setPen(QPen(QColor(band.first), band.second));
            p.drawLine(QPointF(1, 5), QPointF(23, 19));
            p.drawLine(QPointF(23, 5), QPointF(1, 19));
        }
        // After the diagonals, as the upright cross covers them where they meet.
        for (const auto &band : {std::pair<const char *, double>{"#FFFFFF", 4.6}, {"#C8102E", 2.8}}) {
            p.setPen(QPen(QColor(band.first), band.second, Qt::SolidLine, Qt::FlatCap));
            p.drawLine(QPointF(12, 5), QPointF(12, 19));
            p.drawLine(QPointF(1, 12), QPointF(23, 12));
        }
    }
    // A thin translucent edge sets white flags off from a light ground. The clip still holds and
    // shows only the inner half of the line.
    p.setPen(QPen(QColor(0, 0, 0, 90), 0.6));
    p.setBrush(Qt::NoBrush);
    p.drawRoundedRect(area, 1.5, 1.5);
}

}  // namespace

// These names stand before the colon in a layer; what follows it reaches the function as its
// second parameter.
void AddSignSymbols(QHash<QString, DrawSymbol> &symbols) {
    symbols["tri"] = Triangle;
    symbols["cells"] = Cells;
    symbols["color-cells"] = ColorCells;
    symbols["text"] = Text;
    symbols["lines"] = Lines;
    symbols["letter"] = BigText;
    symbols["ramp"] = Ramp;
    symbols["color-ramp"] = ColorRamp;
    symbols["gradient"] = Gradient;
    symbols["chaser"] = Chaser;
    symbols["shape"] = Shape;
    symbols["wave"] = Wave;
    symbols["band"] = Band;
    symbols["order"] = Order;
    symbols["fit"] = Fit;
    symbols["select"] = Select;
    symbols["frame"] = Frame;
    symbols["disc"] = Disc;
    symbols["outline"] = Outline;
    symbols["sign"] = Plus;
    symbols["flag"] = DrawFlag;
}
