#pragma once

#include <QtGui/QColor>
#include <QtGui/QVector3D>
#include <array>

#include "grelmo/project/forward.h"

constexpr int kEffectColorCount = 10;

/// The colours of a pattern or of particles. A count beside them says how many are in use.
using EffectColors = std::array<QColor, kEffectColorCount>;

const EffectColors &DefaultEffectColors();

/// Reads the list below the current element into the first colours; returns how many it held.
int LoadEffectColors(CProjectXml &file, EffectColors &colors);
void SaveEffectColors(CProjectXml &file, const EffectColors &colors, int count);

/// Opaque; black for an invalid colour.
inline QRgb PixelOf(const QColor &color) {
    return color.isValid() ? color.rgb() : qRgb(0, 0, 0);
}

/// Red, green and blue from 0 to 1, as OpenGL takes them.
inline QVector3D VectorOf(const QColor &color) {
    const QRgb pixel = PixelOf(color);
    return QVector3D(float(qRed(pixel)), float(qGreen(pixel)), float(qBlue(pixel))) / 255;
}

/// An opaque mixture: `share` 1 gives a, 0 gives b. Fractions are dropped.
inline QRgb MixPixels(float share, QRgb a, QRgb b) {
    const auto mix = [share](int first, int second) { return int(float(second) + share * float(first - second)); };
    return qRgb(mix(qRed(a), qRed(b)), mix(qGreen(a), qGreen(b)), mix(qBlue(a), qBlue(b)));
}
