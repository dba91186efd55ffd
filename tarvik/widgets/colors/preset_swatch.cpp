/*
 * Paints a small swatch of one to four colours side by side, or as a grid of two by two for four.
 * A round one is an ellipse cut into columns; three or four colours are drawn as rectangles even
 * if round is asked for.
 */
#include "tarvik/widgets/colors/preset_swatch.h"

#include "common/widgets/frame.h"

namespace {

/// Column i of n, without gaps between them.
QRect Column(const QRect &area, int i, int n) {
    // The width is the next column's left edge minus this one's, so rounding leaves no gap: a
    // width of 25 in two columns gives 12 and 13.
    const int left = area.width() * i / n;
    return QRect(area.left() + left, area.top(), area.width() * (i + 1) / n - left, area.height());
}

}  // namespace

void DrawColorPreset(QPainter &painter, const QRect &area, const QColor &frame, int type,
                     const std::array<QColor, 4> &colors, bool round) {
    const int count = type == -2 ? 2 : type;
    if (count < 1 || count > 4) {
        return;
    }
    // One pixel smaller, because the pen draws the right and bottom edge just outside the given
    // rectangle.
    const QRect outline = area.adjusted(0, 0, -1, -1);
    const int columns = count == 4 ? 2 : count;
    painter.save();
    painter.setPen(frame);
    if (round && count <= 2) {
        painter.setRenderHint(QPainter::Antialiasing);
        for (int i = 0; i < columns; ++i) {
            painter.save();
            // The whole ellipse is drawn for each colour, but clipped to its column. The inner
            // save and restore undo the clip, as the next column would otherwise be intersected
            // with this one and stay empty.
            painter.setClipRect(Column(area, i, columns), Qt::IntersectClip);
            painter.setBrush(colors[i]);
            painter.drawEllipse(outline);
            painter.restore();
        }
    } else {
        for (int i = 0; i < columns; ++i) {
            painter.fillRect(Column(area, i, columns), colors[i]);
        }
        if (count == 4) {
            const int top = area.height() / 2;
            // The first two colours already fill the full height; the other two now cover the
            // lower part. At a height of 25 that starts at 12 and is 13 high.
            painter.fillRect(Column(area, 0, 2).adjusted(0, top, 0, 0), colors[2]);
            painter.fillRect(Column(area, 1, 2).adjusted(0, top, 0, 0), colors[3]);
        }
        DrawFrame(painter, area, frame);
    }
    painter.restore();
}
