/*
 * Paints cells and their numbers from parts that are made on first use and kept for reuse.
 * PaintCell takes a path and an outline image from GetStamp, and PaintNumber takes a font and ten
 * laid-out digits from GetDigits. Both caches are maps, whose entries stay in place, so a
 * reference to one remains good while others are added. PaintNumber leaves its font and pen set in
 * the shared painter.
 */
#include "common/windows/profiles/cell_painter.h"

#include <QPainter>

#include "common/windows/profiles/symbol_outline.h"

namespace {

// In a cell of the plain size.
constexpr int kDigitHeight = 11, kSmallDigitHeight = 8;
constexpr int kMostLargeDigits = 3;
constexpr int kTriangleDrop = 8;  // a triangle has room for a number only at its foot

}  // namespace

const CCellPainter::Stamp &CCellPainter::GetStamp(int shape, int edge, const Line &line) {
    Stamp &stamp = stamps[{shape, edge, line.color.rgb(), line.width}];
    // A null outline marks an entry that the lookup has just created.
    if (!stamp.outline.isNull()) {
        return stamp;
    }
    const qreal ratio = painter.device()->devicePixelRatioF();
    const qreal toPixels = line.width % 2 ? 0.5 : 0;  // an odd line is sharp only in the middle of a pixel
    // The outline starts one line width inside the image, so that strokes have room on both sides:
    // an edge of 20 with a line of 1 needs 23. PaintCell shifts the image back by the same width.
    const int side = edge + 2 * line.width + 1;
    stamp.path = GetCellPath(shape, edge).translated(toPixels, toPixels);
    stamp.outline = QImage(QSize(side, side) * ratio, QImage::Format_ARGB32_Premultiplied);
    stamp.outline.setDevicePixelRatio(ratio);
    stamp.outline.fill(Qt::transparent);
    QPainter outliner(&stamp.outline);
    outliner.setRenderHint(QPainter::Antialiasing);
    outliner.translate(line.width, line.width);
    outliner.strokePath(stamp.path, QPen(line.color, line.width, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    return stamp;
}

void CCellPainter::PaintCell(int shape, const QRect &cell, const QColor &fill, const Line &line) {
    const Stamp &stamp = GetStamp(shape, cell.width(), line);
    if (shape < kEllipseShape || shape > kTriangleShape) {
        painter.fillRect(cell, fill);
    } else {
        painter.fillPath(stamp.path.translated(cell.topLeft()), fill);
    }
    painter.drawImage(cell.topLeft() - QPoint(line.width, line.width), stamp.outline);
}

const CCellPainter::Digits &CCellPainter::GetDigits(int pixelSize) {
    const auto [found, isNew] = digits.try_emplace(pixelSize);
    Digits &made = found->second;
    if (isNew) {
        made.font.setFamily(QStringLiteral("Arial"));
        made.font.setPixelSize(pixelSize);
        for (size_t digit = 0; digit < made.texts.size(); ++digit) {
            made.texts[digit].setText(QString::number(digit));
            made.texts[digit].prepare({}, made.font);
        }
    }
    return made;
}

void CCellPainter::PaintNumber(int shape, const QRect &cell, int number, const QColor &color) {
    const QByteArray text = QByteArray::number(std::max(number, 0));
    const int height = text.size() > kMostLargeDigits ? kSmallDigitHeight : kDigitHeight;
    // In a cell twice as wide as kSymbolCell, 999 gets 22 pixels and 1000 gets 16. A font needs at
    // least one pixel, however small the cell.
    const Digits &set = GetDigits(std::max(height * cell.width() / kSymbolCell, 1));
    const QSizeF size = set.texts.front().size();
    const int drop = shape == kTriangleShape ? kTriangleDrop * cell.width() / kSymbolCell : 0;
    QPointF corner(cell.left() + (cell.width() + 1 - text.size() * size.width()) / 2,
                   cell.top() + (cell.height() + 1 + drop - size.height()) / 2);
    if (painter.font() != set.font) {
        painter.setFont(set.font);
    }
    painter.setPen(color);
    for (const char digit : text) {
        // Only the drawn position is rounded; the corner keeps its fraction, so errors don't add
        // up along the number.
        painter.drawStaticText(corner.toPoint(), set.texts[size_t(digit - '0')]);
        corner.rx() += size.width();
    }
}
