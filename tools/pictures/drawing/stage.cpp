// Things of a lighting desk: fixtures and beams, plugs, faders, keys.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>

#include "tools/pictures/drawing/hand.h"

namespace {

void Beam(QPainter &p, const QPolygonF &beam, const QColor &color) {
    QColor far = color;
    far.setAlpha(40);
    QLinearGradient fade(beam[0], (beam[1] + beam[2]) / 2);
    fade.setColorAt(0, color);
    fade.setColorAt(1, far);
    QPainterPath path;
    path.addPolygon(beam);
    path.closeSubpath();
    p.fillPath(path, fade);
}

/// A spotlight that shines down; the argument turns it, in degrees.
void Lamp(QPainter &p, const QString &angle, const Inks &inks) {
    const QColor body = p.pen().color();
    p.translate(12, 12);
    p.rotate(angle.toDouble());
    p.translate(-12, -12);
    Beam(p, QPolygonF({{12, 9}, {21, 22}, {3, 22}}), inks.amber);
    QPainterPath head;
    head.addRoundedRect(QRectF(7.5, 3, 9, 8), 2, 2);
    head.addRect(QRectF(6, 9, 12, 2.5));
    p.fillPath(head.simplified(), body);
    p.setPen(QPen(body, 1.8, Qt::SolidLine, Qt::RoundCap));
    p.drawLine(QPointF(12, 1.2), QPointF(12, 3));
    p.drawLine(QPointF(8.5, 1.2), QPointF(15.5, 1.2));
}

/// Fixtures in the plan: "h" in a row, "v" in a column, "o" in a circle, "m" in a matrix.
void Lamps(QPainter &p, const QString &kind, const Inks &) {
    UseFill(p);
    const auto lamp = [&p](double x, double y, double r) { p.drawEllipse(QPointF(x, y), r, r); };
    for (int i = 0; i < 9; ++i) {
        if (kind == "m") {
            lamp(5 + i % 3 * 7, 5 + i / 3 * 7, 2.6);
        } else if (kind == "o" && i < 8) {
            lamp(12 + 8.2 * cos(i * M_PI / 4), 12 + 8.2 * sin(i * M_PI / 4), 2.3);
        } else if (kind == "h" && i < 3) {
            lamp(4.5 + i * 7.5, 12, 3);
        } else if (kind == "v" && i < 3) {
            lamp(12, 4.5 + i * 7.5, 3);
        }
    }
}

/// A cell of the plan with several beams in it.
void Beams(QPainter &p, const QString &, const Inks &inks) {
    p.drawRoundedRect(QRectF(2, 2, 20, 20), 3, 3);
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    for (int i = 0; i < 4; ++i) {
        p.drawEllipse(QPointF(8 + i % 2 * 8, 8 + i / 2 * 8), 2.6, 2.6);
    }
}

/// Round plugs by their pins: five around the middle, or five in the lower arc.
void Plug(QPainter &p, const QString &kind, const Inks &) {
    const QColor color = p.pen().color();
    if (kind == "rs232") {
        p.drawPolygon(QPolygonF({{2, 6}, {22, 6}, {19, 18}, {5, 18}}));
        UseFill(p);
        for (int i = 0; i < 5; ++i) {
            p.drawEllipse(QPointF(6 + i * 3, 10), 1.1, 1.1);
        }
        for (int i = 0; i < 4; ++i) {
            p.drawEllipse(QPointF(7.5 + i * 3, 14.2), 1.1, 1.1);
        }
        return;
    }
    p.drawEllipse(QPointF(12, 12), 9.6, 9.6);
    const bool midi = kind == "midi";
    if (midi) {
        p.fillRect(QRectF(9.5, 18.8, 5, 2.4), color);
    } else {
        p.fillRect(QRectF(10.5, 2.4, 3, 2.8), color);
    }
    UseFill(p);
    for (int i = 0; i < 5; ++i) {
        const double angle = midi ? M_PI + i * M_PI / 4 : (i * 72 + 54) * M_PI / 180;
        const double r = midi ? 5.8 : 5;
        p.drawEllipse(QPointF(12 + r * cos(angle), 12 + r * sin(angle)), 1.6, 1.6);
    }
}

/// A fader, or with "3" a row of them.
void Fader(QPainter &p, const QString &count, const Inks &inks) {
    const QColor color = p.pen().color();
    const bool three = count == "3";
    const double heights[] = {7, 14, 10};
    for (int i = 0; i < (three ? 3 : 1); ++i) {
        const double x = three ? 4.5 + i * 7.5 : 12;
        const double y = three ? heights[i] : 9;
        p.setPen(QPen(inks.dim, 2, Qt::SolidLine, Qt::RoundCap));
        p.drawLine(QPointF(x, 3), QPointF(x, y));
        p.setPen(QPen(inks.amber, 2, Qt::SolidLine, Qt::RoundCap));
        p.drawLine(QPointF(x, y), QPointF(x, 21));
        QPainterPath knob;
        knob.addRoundedRect(three ? QRectF(x - 3, y - 2.2, 6, 4.4) : QRectF(x - 6, y - 3.2, 12, 6.4), 1.4, 1.4);
        p.fillPath(knob, color);
    }
}

/// An empty key or round button; callers write on it.
void Key(QPainter &p, const QString &kind, const Inks &) {
    if (kind == "round") {
        p.drawEllipse(QPointF(12, 12), 10, 10);
    } else {
        p.drawRoundedRect(QRectF(2, 2, 20, 20), 4, 4);
    }
}

/// A face mask: channels that a scene leaves alone.
void Mask(QPainter &p, const QString &, const Inks &) {
    QPainterPath mask;
    mask.moveTo(1, 7);
    mask.cubicTo(7, 5, 10, 7, 12, 8);
    mask.cubicTo(14, 7, 17, 5, 23, 7);
    mask.cubicTo(23, 14, 20, 19, 16, 18);
    mask.cubicTo(13.5, 17, 13, 15, 12, 15);
    mask.cubicTo(11, 15, 10.5, 17, 8, 18);
    mask.cubicTo(4, 19, 1, 14, 1, 7);
    QPainterPath eyes;
    eyes.addEllipse(QPointF(7, 11.5), 2.8, 1.9);
    eyes.addEllipse(QPointF(17, 11.5), 2.8, 1.9);
    p.fillPath(mask.subtracted(eyes), p.pen().color());
}

/// Arrows that spread from one point: positions side by side.
void Spread(QPainter &p, const QString &, const Inks &) {
    for (const int angle : {-50, 0, 50}) {
        p.save();
        p.translate(12, 21);
        p.rotate(angle);
        p.drawLine(QPointF(0, -1), QPointF(0, -16));
        p.drawPolyline(QPolygonF({{-3, -13}, {0, -17}, {3, -13}}));
        p.restore();
    }
}

void Metronome(QPainter &p, const QString &, const Inks &inks) {
    const QColor hand = p.pen().color() == inks.dim ? inks.dim : inks.amber;
    p.drawPolygon(QPolygonF({{9, 3}, {15, 3}, {20, 21}, {4, 21}}));
    p.drawLine(QPointF(6, 16), QPointF(18, 16));
    p.setPen(QPen(hand, 2.2, Qt::SolidLine, Qt::RoundCap));
    p.drawLine(QPointF(12, 16), QPointF(19, 5));
}

/// A switch outside of the computer.
void Contact(QPainter &p, const QString &, const Inks &) {
    p.drawLine(QPointF(1, 16), QPointF(6, 16));
    p.drawLine(QPointF(18, 16), QPointF(23, 16));
    p.drawLine(QPointF(6, 16), QPointF(17, 7));
    UseFill(p);
    p.drawEllipse(QPointF(6, 16), 2.4, 2.4);
    p.drawEllipse(QPointF(18, 16), 2.4, 2.4);
}

/// Numbered switches, the first ones up.
void DipSwitch(QPainter &p, const QString &, const Inks &inks) {
    p.drawRoundedRect(QRectF(1, 5, 22, 14), 2, 2);
    p.setPen(Qt::NoPen);
    for (int i = 0; i < 4; ++i) {
        p.setBrush(inks.amber);
        p.drawRect(QRectF(4 + i * 4.3, i < 2 ? 8 : 12, 3, 4));
    }
}

/// Beams by the facets of a prism: the count, then "c" in a circle or "l" in a line.
void Prism(QPainter &p, const QString &kind, const Inks &inks) {
    const int facets = kind.leftRef(1).toInt();
    const QColor color = p.pen().color();
    p.drawPolygon(QPolygonF({{12, 2}, {22, 20}, {2, 20}}));
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    const bool line = kind.contains('l');
    for (int i = 0; i < facets; ++i) {
        const double angle = i * 2 * M_PI / facets - M_PI / 2;
        const double r = facets > 1 ? 4 : 0;
        p.drawEllipse(line ? QPointF(12 + (i - (facets - 1) / 2.) * 13. / facets, 15)
                           : QPointF(12 + r * cos(angle), 14 + r * sin(angle)),
                      facets > 3 ? 1.5 : 1.8, facets > 3 ? 1.5 : 1.8);
    }
    if (kind.contains('c')) {
        p.setBrush(color);
        p.drawEllipse(QPointF(12, 14), 1.2, 1.2);
    }
}

/// A gobo: what stands in the beam as a picture.
void Gobo(QPainter &p, const QString &, const Inks &inks) {
    p.drawEllipse(QPointF(12, 12), 10, 10);
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    for (int i = 0; i < 6; ++i) {
        p.drawEllipse(QPointF(12 + 5.6 * cos(i * M_PI / 3), 12 + 5.6 * sin(i * M_PI / 3)), 1.9, 1.9);
    }
    p.drawEllipse(QPointF(12, 12), 2, 2);
}

/// A wheel with coloured glass, or with "gobo" one with pictures.
void Wheel(QPainter &p, const QString &kind, const Inks &inks) {
    p.drawEllipse(QPointF(12, 12), 10, 10);
    p.setPen(Qt::NoPen);
    for (int i = 0; i < 6; ++i) {
        p.setBrush(kind == "gobo" ? (i % 2 ? inks.ink : inks.amber) : QColor::fromHsv(i * 60, 230, 240));
        p.drawEllipse(QPointF(12 + 6 * cos(i * M_PI / 3), 12 + 6 * sin(i * M_PI / 3)), 2.5, 2.5);
    }
}

/// The blades of an iris; the argument is the opening, 0 to 9.
void Iris(QPainter &p, const QString &opening, const Inks &inks) {
    const double r = 1.5 + opening.toDouble() * 0.75;
    p.drawEllipse(QPointF(12, 12), 10, 10);
    const QPen ink = p.pen();
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    p.drawEllipse(QPointF(12, 12), r, r);
    p.setPen(QPen(ink.color(), 1.4));
    for (int i = 0; i < 6; ++i) {
        const double a = i * M_PI / 3;
        p.drawLine(QPointF(12 + r * cos(a), 12 + r * sin(a)), QPointF(12 + 10 * cos(a + 0.9), 12 + 10 * sin(a + 0.9)));
    }
}

/// A beam from the left: "narrow", "wide", "soft" or "sharp".
void Ray(QPainter &p, const QString &kind, const Inks &inks) {
    const double spread = kind == "narrow" ? 3 : 9;
    Beam(p, QPolygonF({{6, 12}, {22, 12 - spread}, {22, 12 + spread}}), inks.amber);
    if (kind == "sharp" || kind == "soft") {
        p.setPen(QPen(p.pen().color(), kind == "sharp" ? 2 : 1.4, kind == "sharp" ? Qt::SolidLine : Qt::DotLine));
        p.drawEllipse(QPointF(21, 12), 1.8, 9);
    }
    QPainterPath head;
    head.addRoundedRect(QRectF(1, 8, 7, 8), 2, 2);
    p.fillPath(head, p.pen().color());
}

/// A moving head that turns in a way: "pan", "tilt" or both.
void Head(QPainter &p, const QString &way, const Inks &inks) {
    const QColor body = p.pen().color();
    QPainterPath head;
    head.addRoundedRect(QRectF(8.5, 6, 7, 8), 2.4, 2.4);
    head.addRoundedRect(QRectF(6.5, 19, 11, 3.4), 1, 1);
    p.fillPath(head, body);
    p.setPen(QPen(body, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    p.drawPolyline(QPolygonF({{6.2, 9.5}, {6.2, 17}, {17.8, 17}, {17.8, 9.5}}));
    p.setPen(QPen(inks.amber, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    if (way != "tilt") {
        p.drawPolyline(QPolygonF({{4, 1}, {1.5, 3.5}, {4, 6}}));
        p.drawPolyline(QPolygonF({{20, 1}, {22.5, 3.5}, {20, 6}}));
        p.drawLine(QPointF(1.5, 3.5), QPointF(22.5, 3.5));
    }
    if (way != "pan") {
        p.drawPolyline(QPolygonF({{way == "tilt" ? 0.8 : 0.8, 11}, {2.8, 8.5}, {4.8, 11}}));
        p.drawPolyline(QPolygonF({{0.8, 19}, {2.8, 21.5}, {4.8, 19}}));
        p.drawLine(QPointF(2.8, 8.5), QPointF(2.8, 21.5));
    }
}

/// How much colour: a wedge that grows pale.
void Wedge(QPainter &p, const QString &, const Inks &inks) {
    QLinearGradient fade(2, 0, 22, 0);
    fade.setColorAt(0, "#FFFFFF");
    fade.setColorAt(1, "#FF3C28");
    p.setBrush(fade);
    p.setPen(QPen(inks.ink, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    p.drawPolygon(QPolygonF({{2, 12}, {22, 4}, {22, 20}}));
}

/// Three discs of light that overlap; "cmy" for the colours of filters.
void Mix(QPainter &p, const QString &kind, const Inks &) {
    const bool filters = kind == "cmy";
    const QColor colors[] = {filters ? "#00C8E6" : "#FF3C32", filters ? "#F03CC8" : "#3CD250",
                             filters ? "#FFDC1E" : "#3C6EFF"};
    p.setPen(Qt::NoPen);
    for (int i = 0; i < 3; ++i) {
        p.setBrush(colors[i]);
        p.setOpacity(i ? 0.8 : 1);
        const double a = i * 2 * M_PI / 3 - M_PI / 2;
        p.drawEllipse(QPointF(12 + 4.2 * cos(a), 12.8 + 4.2 * sin(a)), 6.4, 6.4);
    }
    if (kind == "rgbw") {
        p.setOpacity(1);
        p.setBrush(Qt::white);
        p.drawEllipse(QPointF(12, 12.8), 3.2, 3.2);
    }
}

/// A drop of one colour, for the channel that mixes it.
void Drop(QPainter &p, const QString &, const Inks &inks) {
    const QColor color = p.pen().color();
    p.setPen(QPen(inks.ink, 1.2));
    p.setBrush(color);
    p.drawEllipse(QPointF(12, 12), 9.6, 9.6);
    p.setPen(QPen(QColor(255, 255, 255, 130), 1.8, Qt::SolidLine, Qt::RoundCap));
    p.drawArc(QRectF(5.5, 5.5, 13, 13), 100 * 16, 70 * 16);
}

/// A film frame, a lightning or whatever stands beside blocks of a time line.
void Blocks(QPainter &p, const QString &, const Inks &inks) {
    const QRectF rows[] = {{2, 3, 11, 4.5}, {8, 9.7, 14, 4.5}, {2, 16.5, 8, 4.5}, {12, 16.5, 10, 4.5}};
    p.setPen(Qt::NoPen);
    for (int i = 0; i < 4; ++i) {
        p.setBrush(i == 1 ? inks.amber : i == 3 ? inks.blue : inks.ink);
        p.drawRoundedRect(rows[i], 1, 1);
    }
}

/// Beam angles that open in a flash: strobe.
void Strobe(QPainter &p, const QString &, const Inks &inks) {
    for (int i = 0; i < 8; ++i) {
        p.save();
        p.translate(12, 12);
        p.rotate(i * 45);
        p.drawLine(QPointF(0, -6.8), QPointF(0, i % 2 ? -8.4 : -10.2));
        p.restore();
    }
    p.setPen(Qt::NoPen);
    p.setBrush(inks.amber);
    p.drawEllipse(QPointF(12, 12), 4.2, 4.2);
}

}  // namespace

void AddStageSymbols(QHash<QString, DrawSymbol> &symbols) {
    symbols["lamp"] = Lamp;
    symbols["lamps"] = Lamps;
    symbols["beams"] = Beams;
    symbols["plug"] = Plug;
    symbols["fader"] = Fader;
    symbols["key"] = Key;
    symbols["mask"] = Mask;
    symbols["spread"] = Spread;
    symbols["metronome"] = Metronome;
    symbols["contact"] = Contact;
    symbols["dip-switch"] = DipSwitch;
    symbols["prism"] = Prism;
    symbols["gobo"] = Gobo;
    symbols["wheel"] = Wheel;
    symbols["iris"] = Iris;
    symbols["ray"] = Ray;
    symbols["head"] = Head;
    symbols["wedge"] = Wedge;
    symbols["mix"] = Mix;
    symbols["drop"] = Drop;
    symbols["blocks"] = Blocks;
    symbols["strobe"] = Strobe;
}
