// Symbols of the pixel mapper: patterns and transitions as small matrices, curves, blend modes, cubes and keys.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>
#include <map>

#include "tools/pictures/drawing/hand.h"

namespace {

// Odd, so that there is a middle cell, 4. Some patterns below have numbers of their own that count
// on nine cells, such as y > 5.
constexpr int kCells = 9;
constexpr int kMiddle = kCells / 2;

double Radius(int x, int y) {
    return std::hypot(x - kMiddle, y - kMiddle);
}

// Lights a line: full up to a quarter of a cell away, dark from 1.25 cells on.
double Ridge(double distance) {
    return 1.25 - std::abs(distance);
}

// Looks random but is the same in each run. The remainder is 0 to 22, so the result is 0 to 1;
// cell (1, 0) gives 53 % 23 = 7, hence 0.32.
double Noise(int x, int y) {
    return (x * x * 37 + y * y * 17 + x * y * 29 + x * 11 + 5) % 23 / 22.0;
}

/// How bright a cell is, from 0 to 1.
using Brightness = double (*)(int x, int y);

// Results may leave the range from 0 to 1, as Pattern() cuts them off: "circles" gives 1.3 in the
// middle and "swell" goes down to -6. Those with Ridge() pass it the distance from a curve. In
// "fountain" the jets peak at y = 0, two columns from the middle, and come down to y = 4 at the
// edges.
const std::map<QString, Brightness> kPatterns = {
    {"full", [](int, int) { return 1.0; }},
    {"ramp", [](int x, int) { return x / (kCells - 1.0); }},
    {"dip", [](int x, int) { return std::abs(x - kMiddle) / double(kMiddle); }},
    {"circles", [](int x, int y) { return cos(Radius(x, y) * M_PI / 1.8) + 0.3; }},
    {"rhombus", [](int x, int y) { return 1.0 * ((std::abs(x - kMiddle) + std::abs(y - kMiddle)) % 3 == 1); }},
    {"fountain", [](int x, int y) { return x == kMiddle ? y / 4.0 : Ridge(y - pow(std::abs(x - kMiddle) - 2, 2)); }},
    {"headlight", [](int x, int y) { return cos(2 * atan2(y - kMiddle, x - kMiddle) + 1) + 0.1; }},
    {"border", [](int x, int y) { return 1.0 * (std::max(std::abs(x - kMiddle), std::abs(y - kMiddle)) % 2 == 0); }},
    {"wave", [](int x, int y) { return Ridge((y - kMiddle + 3 * sin(x * M_PI / 4)) / 1.3); }},
    {"columns", [](int x, int) { return 1.0 * (x % 2 == 0); }},
    {"rows", [](int, int y) { return 1.0 * (y % 2 == 0); }},
    {"ellipse", [](int x, int y) { return Ridge(std::hypot(x - kMiddle, (y - kMiddle) * 1.9) - 3.9); }},
    {"bubbles",
     [](int x, int y) {
         // Three discs around (2, 2), (6, 6) and (7, 1), of which the nearest decides. The number
         // after a distance grows or shrinks its disc: the one at (6, 6) is full up to 1.6 cells
         // out, the first up to 1.
         return 2 - std::min({Radius(x + 2, y + 2), Radius(x - 2, y - 2) - 0.6, Radius(x - 3, y + 3) + 1});
     }},
    {"grid", [](int x, int y) { return 1.0 * (x % 3 == 1 || y % 3 == 1); }},
    {"checks", [](int x, int y) { return 1.0 * ((x / 3 + y / 3) % 2 == 0); }},
    {"tubes", [](int x, int y) { return x % 2 ? 0 : 1 - (y + x * 2) % kCells / 5.0; }},
    {"stack", [](int x, int y) { return 1.0 * (y > 5 || (y == 5 && x < 4) || (y == 1 && x == 4)); }},
    {"curtain", [](int x, int) { return 1.0 * (std::abs(x - kMiddle) > 1); }},
    {"divisions", [](int x, int) { return 1 - x / 3 * 0.36; }},
    {"swell", [](int x, int y) { return y - kMiddle + 2.5 * sin(x * M_PI / 4) + 0.5; }},
    {"hump", [](int x, int y) { return y - kCells + 2 + 6 * sin(x * M_PI / 8); }},
    {"random", [](int x, int y) { return Noise(x, y) * 2 - 0.9; }},
    {"hyperbola", [](int x, int y) { return Ridge(std::abs(x - kMiddle) - 0.8 - pow(y - kMiddle, 2) / 5); }},
    {"dots", [](int x, int y) { return x % 3 == 1 && y % 3 == 1 ? 1.0 : 0.35 * (x % 3 == 1 || y % 3 == 1); }},
    {"holes", [](int x, int y) { return 1.0 * (x % 3 != 1 || y % 3 != 1); }},
    {"disc", [](int x, int y) { return 3.8 - Radius(x, y); }},
    {"hole", [](int x, int y) { return Radius(x, y) - 2.8; }},
};

/// In the colour of the pen; "rainbow" in all colours.
void Pattern(QPainter &p, const QString &name, const Inks &) {
    const QColor ink = p.pen().color();
    const bool rainbow = name == "rainbow";
    // An unknown name makes at() throw, so a new pattern needs its row in kPatterns.
    const Brightness brightness = kPatterns.at(rainbow ? "full" : name);
    constexpr double kPitch = 20.0 / kCells;
    p.fillRect(QRectF(1.7, 1.7, 20.6, 20.6), QColor("#141414"));
    for (int y = 0; y < kCells; ++y) {
        for (int x = 0; x < kCells; ++x) {
            // Hues from 0 to 272, so the last column doesn't come round to red again.
            QColor color = rainbow ? QColor::fromHsv(x * 34, 230, 250) : ink;
            // At least 0.1, so that dark cells still show as cells.
            color.setAlphaF(qBound(0.1, brightness(x, y), 1.0));
            p.fillRect(QRectF(2.15 + x * kPitch, 2.15 + y * kPitch, kPitch - 0.3, kPitch - 0.3), color);
        }
    }
}

/// The corners of a line as digits, x and y from 0 to 9 in turn.
void Line(QPainter &p, const QString &digits, const Inks &) {
    QPolygonF line;
    // "0099" goes from (3, 3) to (21, 21). A last digit without a partner is left out.
    for (int i = 0; i + 1 < digits.size(); i += 2) {
        line << QPointF(3 + digits[i].digitValue() * 2, 3 + digits[i + 1].digitValue() * 2);
    }
    p.drawPolyline(line);
}

/// A disc laid over a square in the QPainter::CompositionMode of that number. For a tile twice as wide as high.
void Blend(QPainter &p, const QString &mode, const Inks &) {
    // Both shapes are mixed in an image of their own, so the mode works between these two and not
    // on what the tile already holds.
    constexpr int kZoom = 6;
    QImage below(40 * kZoom, 20 * kZoom, QImage::Format_ARGB32_Premultiplied);
    below.fill(Qt::transparent);
    QImage above = below;
    const auto shape = [](QImage &image, const QRect &area, int radius, const char *top, const char *bottom) {
        // Ends with the lambda and so frees the image, which takes only one painter at a time.
        QPainter painter(&image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.scale(kZoom, kZoom);
        QLinearGradient fill(0, 0, 0, 20);
        fill.setColorAt(0, top);
        fill.setColorAt(1, bottom);
        painter.setPen(Qt::NoPen);
        painter.setBrush(fill);
        painter.drawRoundedRect(area, radius, radius);
    };
    shape(below, {2, 1, 24, 18}, 2, "#78C8F0", "#2864B4");
    shape(above, {12, 0, 26, 20}, 10, "#FFC850", "#DC5A32");
    QPainter mixer(&below);
    mixer.setCompositionMode(QPainter::CompositionMode(mode.toInt()));
    mixer.drawImage(0, 0, above);
    mixer.end();
    p.setRenderHint(QPainter::SmoothPixmapTransform);
    // 40 wide around the middle at 12, hence from -8 to 32: past the square, into the free sides
    // of the wide tile.
    p.drawImage(QRectF(-8, 2, 40, 20), below);
}

/// The frame of a dialog's button, for a tile twice as wide as high.
void Pill(QPainter &p, const QString &, const Inks &) {
    p.setPen(QPen(p.pen().color(), 1.2));
    p.drawRoundedRect(QRectF(-8.5, 2.2, 41, 19.6), 5, 5);
}

/// A cube of wire with one face lit: "l", "r", "u", "d", "f" for the front, "b" for the back.
void Cube(QPainter &p, const QString &lit, const Inks &inks) {
    // Clockwise from the top left, so two neighbours and their copies moved by depth make one of
    // the four faces between front and back.
    const QPointF front[] = {{3, 9}, {15, 9}, {15, 21}, {3, 21}};
    const QPointF depth(6, -6);
    const auto side = [&](int a, int b) { return QPolygonF({front[a], front[b], front[b] + depth, front[a] + depth}); };
    const QPolygonF near({front[0], front[1], front[2], front[3]});
    const std::map<QString, QPolygonF> faces = {{"u", side(0, 1)}, {"r", side(1, 2)}, {"d", side(2, 3)},
                                                {"l", side(3, 0)}, {"f", near},       {"b", near.translated(depth)}};
    QPainterPath face;
    face.addPolygon(faces.at(lit));
    p.fillPath(face, inks.accent);
    p.setPen(QPen(p.pen().color(), 0.9, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    // After the fill, so that the edges show on the lit face, those at the back as well.
    for (const auto &[name, outline] : faces) {
        p.drawPolygon(outline);
    }
}

/// A key of an interface, round or "square": a ring and its face, with a gap between them.
void DeviceKey(QPainter &p, const QString &form, const Inks &) {
    const bool square = form == "square";
    p.setPen(QPen(p.pen().color(), 1.2));
    // A radius of 10 on a side of 20 makes a circle, as does 8 on 16. The ring ends inside at 2.6
    // and the face starts at 4, which leaves the gap.
    p.drawRoundedRect(QRectF(2, 2, 20, 20), square ? 4 : 10, square ? 4 : 10);
    // Only now, since the ring needs the pen.
    UseFill(p);
    p.drawRoundedRect(QRectF(4, 4, 16, 16), square ? 2.5 : 8, square ? 2.5 : 8);
}

}  // namespace

// DrawnSymbols() calls this last, so a name used here replaces the same name from the other
// groups.
void AddMatrixSymbols(QHash<QString, DrawSymbol> &symbols) {
    symbols["pattern"] = Pattern;
    symbols["line"] = Line;
    symbols["blend"] = Blend;
    symbols["pill"] = Pill;
    symbols["face"] = Cube;
    symbols["device-key"] = DeviceKey;
}
