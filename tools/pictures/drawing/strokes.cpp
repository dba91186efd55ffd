// Plain shapes by their coordinates, for a picture that is needed once. "/" divides several of a kind.
#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"

namespace {

// Calls draw once for each part between slashes: "1,2/3,4" gives two calls with two numbers each.
// Text that isn't a number counts as 0.
template <class Draw>
void ForEachShape(const QString &argument, Draw draw) {
    for (const QString &shape : argument.split('/')) {
        QVector<double> numbers;
        for (const QString &number : shape.split(',')) {
            numbers << number.toDouble();
        }
        draw(numbers);
    }
}

// Takes the numbers in pairs. An odd one at the end is dropped, so 1,2,3 gives the single point
// (1, 2).
QPolygonF Points(const QVector<double> &numbers) {
    QPolygonF points;
    for (int i = 0; i + 1 < numbers.size(); i += 2) {
        points << QPointF(numbers[i], numbers[i + 1]);
    }
    return points;
}

/// x,y,x,y...
void Stroke(QPainter &p, const QString &argument, const Inks &) {
    ForEachShape(argument, [&p](const QVector<double> &numbers) { p.drawPolyline(Points(numbers)); });
}

/// The same, closed and filled.
void Solid(QPainter &p, const QString &argument, const Inks &) {
    // The brush has to take the pen's colour before the pen is replaced. The new pen is then made
    // from that brush, so fill and outline match, and the outline rounds the corners by half a
    // unit.
    p.setBrush(p.pen().color());
    p.setPen(QPen(p.brush(), 1, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    ForEachShape(argument, [&p](const QVector<double> &numbers) { p.drawPolygon(Points(numbers)); });
}

/// x,y,radius
void Ring(QPainter &p, const QString &argument, const Inks &) {
    ForEachShape(argument, [&p](const QVector<double> &n) {
        // value() gives 0 for a number that is left out, where an index would run past the end.
        p.drawEllipse(QPointF(n.value(0), n.value(1)), n.value(2), n.value(2));
    });
}

/// The same, filled.
void Dot(QPainter &p, const QString &argument, const Inks &inks) {
    // Ring sets neither pen nor brush itself, so what is set here holds for its circles.
    UseFill(p);
    Ring(p, argument, inks);
}

/// x,y,width,height,radius of the corners
void Box(QPainter &p, const QString &argument, const Inks &) {
    UseFill(p);
    ForEachShape(argument, [&p](const QVector<double> &n) {
        p.drawRoundedRect(QRectF(n.value(0), n.value(1), n.value(2), n.value(3)), n.value(4), n.value(4));
    });
}

}  // namespace

// Puts the functions under the names that pictures use. A symbol already stored under one of these
// names is replaced.
void AddStrokeSymbols(QHash<QString, DrawSymbol> &symbols) {
    symbols["stroke"] = Stroke;
    symbols["solid"] = Solid;
    symbols["ring"] = Ring;
    symbols["dot"] = Dot;
    symbols["box"] = Box;
}
