#pragma once

#include <QColor>
#include <QHash>
#include <QPainter>
#include <QString>

/// The colours that one skin's pictures are drawn with. Each says something: green runs, red ends or removes, amber is
/// lit.
struct Inks {
    QColor ink;
    QColor dim;     // switched off
    QColor accent;  // what is chosen
    QColor green;
    QColor red;
    QColor amber;
    QColor blue;
};

/// Skins 1 (light) to 4. Pictures that all skins share are drawn for dark grounds, with 0.
const Inks &SkinInks(int skin);

/// Draws what a few words say. Layers are divided by ";" and columns of a wide tile by "|":
///
///     symbol[:argument] [colour] [place]        "clock; plus green br"
///
/// Symbols are those of DrawnSymbols() and of the icon font. Colours are the inks, or "#rrggbb". Places are corners
/// ("tl", "tr", "bl", "br"), halves ("t", "b"), "s" for a small one in the middle and "xs" for a smaller one.
/// Says on stderr what it doesn't know; the build then fails.
void DrawPicture(QPainter &painter, const QRectF &tile, const QString &words, const Inks &inks);

bool EverythingDrawn();

/// Draws into a square of 24 units; the pen is set, the brush isn't.
using DrawSymbol = void (*)(QPainter &painter, const QString &argument, const Inks &inks);
/// What a lighting desk needs and no icon font has.
const QHash<QString, DrawSymbol> &DrawnSymbols();
void AddStageSymbols(QHash<QString, DrawSymbol> &symbols);
void AddMatrixSymbols(QHash<QString, DrawSymbol> &symbols);
void AddSignSymbols(QHash<QString, DrawSymbol> &symbols);
void AddStrokeSymbols(QHash<QString, DrawSymbol> &symbols);

/// Fills with the colour of the pen, without outlines.
void UseFill(QPainter &painter);
/// A bold line of text, as large as fits.
void DrawLabel(QPainter &painter, const QRectF &area, const QString &text, const QColor &color);
