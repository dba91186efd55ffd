#pragma once

#include <QtGui/QImage>
#include <algorithm>

/// The pixels of an image of 32 bits, for painting them one by one. Valid until the image is copied or replaced.
struct Pixels {
    explicit Pixels(QImage &image)
        : data(reinterpret_cast<QRgb *>(image.bits())), width(image.width()), height(image.height()) {}

    QRgb *Row(int y) const { return data + qsizetype(y) * width; }
    qsizetype Count() const { return qsizetype(width) * height; }
    void Fill(QRgb color) const { std::fill_n(data, Count(), color); }

    /// Whatever of it lies inside.
    void Fill(int left, int top, int columns, int rows, QRgb color) const {
        const int first = std::max(left, 0);
        const int count = std::min(left + columns, width) - first;
        for (int y = std::max(top, 0); y < std::min(top + rows, height) && count > 0; ++y) {
            std::fill_n(Row(y) + first, count, color);
        }
    }

    /// Moves all by one pixel, right or down unless `backwards`. What the edge that they leave holds is of no use.
    void Shift(bool vertical, bool backwards) const;

    /// Gives each pixel the colour colorAt(x, y).
    template <class ColorAt>
    void Paint(const ColorAt &colorAt) const {
        const int columns = width;
        for (int y = 0; y < height; ++y) {
            QRgb *row = Row(y);
            for (int x = 0; x < columns; ++x) {
                row[x] = colorAt(x, y);
            }
        }
    }

    QRgb *data;
    int width;
    int height;
};

/// Copies into the memory that `to` has, when size and format agree. Sharing would cost a new image at the next
/// painting.
void CopyPixels(const QImage &from, QImage &to);

/// Draws `previous` over the image, and `next` over that with an opacity of 0 to 1.
void CrossFade(QImage &image, const QImage &previous, const QImage &next, float opacity);
