/*
 * Turns short texts into pictures. DrawPicture() splits a text into columns and layers and fits a
 * square of 24 units into each column. DrawLayer() then looks a layer's symbol up in
 * DrawnSymbols() first and in the icon font second. Layers go onto the same painter in order, so a
 * later one covers or cuts into the earlier ones. An unknown symbol clears a flag for the whole
 * process, which EverythingDrawn() reports.
 */
#include "tools/pictures/drawing/hand.h"

#include <QFile>
#include <QFontDatabase>
#include <QPainterPath>
#include <QRawFont>
#include <QRegularExpression>
#include <cstdio>

namespace {

// Goes from true to false and never back, so one unknown symbol marks the whole run.
bool allDrawn = true;

}  // namespace

bool EverythingDrawn() {
    return allDrawn;
}

const Inks &SkinInks(int skin) {
    static const Inks light = {"#262626", "#767676", "#1E50D2", "#0A7424", "#C01414", "#C84E00", "#1E50D2"};
    static const Inks dark = {"#EBEBEB", "#868686", "#7D96FF", "#5AD26E", "#FF5F55", "#FFC03C", "#8CAAFF"};
    // For the eyes that have to stay used to the dark: no blue, and little light.
    static const Inks night = {"#DCAFA5", "#7C6460", "#FF4632", "#8CBE64", "#FF3C32", "#FFAA32", "#FF8C78"};
    // Skins 0, 2 and 4 get the dark inks, as does any other number.
    return skin == 1 ? light : skin == 3 ? night : dark;
}

namespace {

/// The symbols of the icon font, by the names of its style sheet.
class CIconFont {
public:
    CIconFont() : font(QStringLiteral(PICTURES_FONT), 24) {
        QFile names(PICTURES_FONT_NAMES);
        // Without the list or the font, codes stays empty; Symbol() then finds nothing and each
        // icon is reported as unknown.
        if (!names.open(QIODevice::ReadOnly) || !font.isValid()) {
            return;
        }
        static const QRegularExpression row("\\.mdi-([a-z0-9-]+):before \\{\\s*content: \"\\\\([0-9A-F]+)\"");
        for (auto rows = row.globalMatch(QString::fromLatin1(names.readAll())); rows.hasNext();) {
            const auto match = rows.next();
            codes.insert(match.captured(1), match.captured(2).toUInt(nullptr, 16));
        }
    }

    QPainterPath Symbol(const QString &name) const {
        if (!codes.contains(name)) {
            return {};
        }
        const uint code = codes.value(name);
        const auto glyphs = font.glyphIndexesForString(QString::fromUcs4(&code, 1));
        // Glyph paths have their baseline at y = 0 and rise to negative y; the shift by the ascent
        // brings them down into the square.
        return glyphs.isEmpty() ? QPainterPath() : font.pathForGlyph(glyphs.first()).translated(0, font.ascent());
    }

private:
    QRawFont font;
    QHash<QString, uint> codes;
};

const QHash<QString, QRectF> &Places() {
    static const QHash<QString, QRectF> places = {
        {"tl", {-1, -1, 15, 15}}, {"tr", {10, -1, 15, 15}}, {"bl", {-1, 10, 15, 15}}, {"br", {10, 10, 15, 15}},
        {"t", {5, -1, 14, 14}},   {"b", {5, 11, 14, 14}},   {"s", {4, 4, 16, 16}},    {"xs", {7, 7, 10, 10}}};
    return places;
}

QColor Ink(const QString &name, const Inks &inks) {
    const QHash<QString, QColor> named = {{"ink", inks.ink},     {"dim", inks.dim}, {"accent", inks.accent},
                                          {"green", inks.green}, {"red", inks.red}, {"amber", inks.amber},
                                          {"blue", inks.blue}};
    return named.contains(name) ? named.value(name) : QColor(name);
}

void DrawLayer(QPainter &painter, const QString &words, const Inks &inks) {
    static const CIconFont font;
    QStringList parts = words.split(' ', Qt::SkipEmptyParts);
    if (parts.isEmpty()) {
        return;
    }
    const QString name = parts.takeFirst();
    QColor color = inks.ink;
    // Without a place, a symbol gets 26 units and reaches one unit past the square on each side.
    QRectF place(-1, -1, 26, 26);
    for (const QString &part : qAsConst(parts)) {
        if (Places().contains(part)) {
            place = Places().value(part);
        } else {
            color = Ink(part, inks);
        }
    }
    // Only the four corners are 15 wide, so the width tells them from the other places.
    const bool corner = place.width() == 15;
    painter.save();
    painter.translate(place.topLeft());
    painter.scale(place.width() / 24, place.height() / 24);
    const int colon = name.indexOf(':');
    const QString symbol = name.left(colon);
    const QString argument = colon < 0 ? QString() : name.mid(colon + 1);
    const auto drawn = DrawnSymbols().find(symbol);
    const QPainterPath path = drawn == DrawnSymbols().end() ? font.Symbol(symbol) : QPainterPath();
    if (corner) {
        // A gap sets the corner off from what lies behind it.
        QPainterPath ground = path;
        // A symbol drawn by a function has no path to widen, so a rounded square is cut out for
        // it.
        if (path.isEmpty()) {
            ground.addRoundedRect(QRectF(1, 1, 22, 22), 4, 4);
        }
        // Takes away what earlier layers painted; only the alpha of the black counts. The pen adds
        // 2.5 units around the shape, about 1.6 in the tile at a scale of 15 / 24.
        painter.setCompositionMode(QPainter::CompositionMode_DestinationOut);
        painter.setPen(QPen(Qt::black, 5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.setBrush(Qt::black);
        painter.drawPath(ground);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
    }
    painter.setPen(QPen(color, corner ? 3 : 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(Qt::NoBrush);
    if (!path.isEmpty()) {
        painter.fillPath(path, color);
    } else if (drawn != DrawnSymbols().end()) {
        drawn.value()(painter, argument, inks);
    } else {
        fprintf(stderr, "No symbol \"%s\"\n", qPrintable(symbol));
        allDrawn = false;
    }
    // Also undoes what the symbol's function did to pen, brush, clip and transform.
    painter.restore();
}

}  // namespace

void DrawPicture(QPainter &painter, const QRectF &tile, const QString &words, const Inks &inks) {
    const QStringList columns = words.split('|');
    const double width = tile.width() / columns.size();
    // A column of 40 by 20 gets a square of 20 in its middle. Nothing clips to that square, so
    // wide symbols may use coordinates below 0 and above 24.
    const double side = qMin(width, tile.height());
    for (int i = 0; i < columns.size(); ++i) {
        painter.save();
        painter.translate(tile.left() + i * width + (width - side) / 2, tile.top() + (tile.height() - side) / 2);
        painter.scale(side / 24, side / 24);
        for (const QString &layer : columns[i].split(';')) {
            DrawLayer(painter, layer, inks);
        }
        painter.restore();
    }
}

const QHash<QString, DrawSymbol> &DrawnSymbols() {
    // Filled at first use and then unchanged, so iterators from separate calls can be compared.
    static const auto all = [] {
        QHash<QString, DrawSymbol> symbols;
        AddStageSymbols(symbols);
        AddSignSymbols(symbols);
        AddStrokeSymbols(symbols);
        AddMatrixSymbols(symbols);
        return symbols;
    }();
    return all;
}

void UseFill(QPainter &painter) {
    // The colour has to be read first: setting NoPen resets the pen to black.
    painter.setBrush(painter.pen().color());
    painter.setPen(Qt::NoPen);
}

void DrawLabel(QPainter &painter, const QRectF &area, const QString &text, const QColor &color) {
    QFont font("Liberation Sans");
    font.setBold(true);
    font.setPixelSize(100);
    QPainterPath path;
    path.addText(0, 0, font, text);
    const QRectF box = path.boundingRect();
    const double scale = qMin(area.width() / box.width(), area.height() / box.height());
    painter.save();
    // These work on the path from the last to the first: its centre goes to the origin, is scaled,
    // then moves to the middle of the area. A box of 110 by 70 in an area of 22 by 14 is scaled by
    // 0.2.
    painter.translate(area.center());
    painter.scale(scale, scale);
    painter.translate(-box.center());
    painter.fillPath(path, color);
    painter.restore();
}
