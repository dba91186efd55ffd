/*
 * Paints channel levels as a grid of bars and reports which cell was pressed. Cell size and origin
 * are worked out when the widget is resized or its row count changes, and painting and hit testing
 * both derive their rectangles from these two. New levels repaint the area around the cells that
 * changed, new marks the whole widget. Texts for numbers are laid out once and shared between
 * levels and channel numbers.
 */
#include "common/windows/levels/dmx_levels_wnd.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/program/program_palette.h"
#include "common/widgets/readable_color.h"

namespace {

const QColor kCross(255, 60, 60);
const QColor kBar(186, 166, 225);

constexpr int kStripHeight = 10, kHalfLevel = 128;
constexpr QSize kLargeCell(16, 20);

}  // namespace

void CDMXLevelsWnd::SetRows(int count) {
    // The lower limit matters to UpdateLayout, which divides by the row count.
    if (count >= 1 && count <= kMostRows) {
        rows = count;
        UpdateLayout();
    }
}

void CDMXLevelsWnd::SetLevels(const quint8 *newLevels) {
    QRect changed;
    for (int channel = 0; channel < kChannels; ++channel) {
        // The new level is stored before the cell count is tested, so channels in hidden rows stay
        // up to date and are right when more rows are shown.
        if (std::exchange(levels[size_t(channel)], newLevels[channel]) != newLevels[channel] && channel < CellCount()) {
            changed |= CellRect(channel);
        }
    }
    // This is one rectangle around the changed cells, so those between them are painted too. If
    // nothing changed it is empty and causes no painting.
    update(changed);
}

void CDMXLevelsWnd::SetMarks(const Marks &newMarks) {
    if (marks != newMarks) {
        marks = newMarks;
        update();
    }
}

// --- Geometry

void CDMXLevelsWnd::UpdateLayout() {
    // Cells have whole pixels and the rest becomes margin. At a width of 600, a cell gets 598 / 32
    // = 18 pixels, the grid takes 576, and it starts at (600 - 576 - 1) / 2 = 11. The extra 1 is
    // for the line that closes the grid at its right and bottom.
    cell = QSize((width() - 2) / kColumns, (height() - 2) / rows);
    origin = QPoint((width() - kColumns * cell.width() - 1) / 2, (height() - rows * cell.height() - 1) / 2);
    update();
}

void CDMXLevelsWnd::resizeEvent(QResizeEvent *) {
    UpdateLayout();
}

bool CDMXLevelsWnd::HasLargeCells() const {
    return cell.width() >= kLargeCell.width() && cell.height() >= kLargeCell.height();
}

/// With the lines at its left and its top.
QRect CDMXLevelsWnd::CellRect(int channel) const {
    return {origin + QPoint(channel % kColumns * cell.width(), channel / kColumns * cell.height()), cell};
}

QRect CDMXLevelsWnd::LevelRect(int channel) const {
    // Leaves out the line at the left and top, and in large cells the strip at the bottom.
    return CellRect(channel).adjusted(1, 1, 0, HasLargeCells() ? -kStripHeight : 0);
}

void CDMXLevelsWnd::mousePressEvent(QMouseEvent *event) {
    for (int channel = 0; channel < CellCount(); ++channel) {
        // A press on a line or on a channel's strip hits no bar and is ignored.
        if (LevelRect(channel).contains(event->pos())) {
            emit channelPressed(channel);
            return;
        }
    }
}

// --- Painting

void CDMXLevelsWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    // The whole grid is filled with the line colour first. The cells then cover all but their left
    // and top pixels, which remain as lines; the added point makes room for the closing ones.
    painter.fillRect(QRect(origin, CellRect(CellCount() - 1).bottomRight() + QPoint(1, 1)),
                     ColorBetween(palette().color(QPalette::Base), palette().color(QPalette::Text)));
    painter.setFont(QFont(QStringLiteral("Arial"), 6));
    for (int channel = 0; channel < CellCount(); ++channel) {
        if (CellRect(channel).intersects(event->rect())) {
            PaintCell(painter, channel);
        }
    }
}

void CDMXLevelsWnd::PaintCell(QPainter &painter, int channel) {
    const QRect area = LevelRect(channel);
    const int level = Level(channel);
    const QColor ground = palette().color(QPalette::Base);
    painter.fillRect(area, ground);
    if (level > 0) {
        // The top edge moves down by the missing share: in an area 20 high, level 51 moves it by
        // 20 * 204 / 255 = 16 and leaves 4. As the division rounds down, even level 1 leaves a
        // pixel.
        painter.fillRect(area.adjusted(0, area.height() * (255 - level) / 255, 0, 0), kBar);
    }
    if (MarkOf(channel).isCrossed) {
        painter.setPen(QPen(kCross, 2));
        const QRect cross = area.adjusted(1, 1, 0, 0);
        painter.drawLine(cross.topLeft(), cross.bottomRight());
        painter.drawLine(cross.topRight(), cross.bottomLeft());
    }
    if (!HasLargeCells()) {
        return;
    }
    if (level > 0) {
        // The number stands in the middle, so above half the bar is what lies behind it, and its
        // colour has to be readable on that.
        PaintNumber(painter, area, level, level > kHalfLevel ? kBar : ground);
    }
    // In a cell 20 high the bar's area covers pixels 1 to 9 and the strip 11 to 19, with a line
    // left at 10.
    const QRect strip(area.left(), area.bottom() + 2, area.width(), kStripHeight - 1);
    const QRgb mark = MarkOf(channel).strip;
    const QColor stripGround = mark ? QColor(mark) : palette().color(QPalette::AlternateBase);
    painter.fillRect(strip, stripGround);
    PaintNumber(painter, strip, channel + 1, stripGround);
}

void CDMXLevelsWnd::PaintNumber(QPainter &painter, const QRect &area, int number, const QColor &ground) {
    painter.setPen(ReadableOn(ground, palette().color(QPalette::Text)));
    // The index is the number itself. Channel numbers go up to kChannels, hence the one extra
    // place in the array.
    QStaticText &text = numbers[size_t(number)];
    // The layout is made for the painter's font at first use and kept. Both kinds of number must
    // therefore be drawn in the same font.
    if (text.text().isEmpty()) {
        text.setTextFormat(Qt::PlainText);
        text.setText(QString::number(number));
        text.prepare(painter.transform(), painter.font());
    }
    const QSizeF room = QSizeF(area.size()) - text.size();
    painter.drawStaticText(area.topLeft() + QPointF(room.width() / 2, room.height() / 2).toPoint(), text);
}
