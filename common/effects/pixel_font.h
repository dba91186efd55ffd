#pragma once

#include <QtCore/QString>
#include <QtGui/QColor>
#include <QtGui/QImage>

// Texts of so few pixels that each letter is drawn by hand: what a matrix of fixtures can show. The size is the height
// of a capital; any other is taken as the nearest that exists. There are letters, digits and the usual marks; all else
// is blank.

constexpr int kSmallestPixelFont = 3;
constexpr int kLargestPixelFont = 6;

int GetPixelTextWidth(const QString &text, int size);

/// From the upper left corner on. What doesn't fit is left out; the background stays.
void DrawPixelText(QImage &image, const QString &text, int size, const QColor &color);
