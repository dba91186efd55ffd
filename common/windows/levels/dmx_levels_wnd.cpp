#include "common/windows/levels/dmx_levels_wnd.h"

#include <QMouseEvent>
#include <QPainter>

namespace {

const QColor kGround = Qt::white;
const QColor kLines(60, 60, 60);
const QColor kCross(255, 60, 60);
const QColor kBar(186, 166, 225);

constexpr int kStripHeight = 10;
constexpr QSize kLargeCell(16, 20);

}  // namespace

void CDMXLevelsWnd::SetRows(int count) {
    if (count >= 1 && count <= kMostRows) {
        rows = count;
        UpdateLayout();
    }
}

void CDMXLevelsWnd::SetLevels(const quint8 *newLevels) {
    QRect changed;
    for (int channel = 0; channel < kChannels; ++channel) {
        if (std::exchange(levels[size_t(channel)], newLevels[channel]) != newLevels[channel] && channel < CellCount()) {
            changed |= CellRect(channel);
        }
    }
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
    return CellRect(channel).adjusted(1, 1, 0, HasLargeCells() ? -kStripHeight : 0);
}

void CDMXLevelsWnd::mousePressEvent(QMouseEvent *event) {
    for (int channel = 0; channel < CellCount(); ++channel) {
        if (LevelRect(channel).contains(event->pos())) {
            emit channelPressed(channel);
            return;
        }
    }
}

// --- Painting

void CDMXLevelsWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.fillRect(QRect(origin, CellRect(CellCount() - 1).bottomRight() + QPoint(1, 1)), kLines);
    painter.setFont(QFont(QStringLiteral("Arial"), 6));
    painter.setPen(kLines);
    for (int channel = 0; channel < CellCount(); ++channel) {
        if (CellRect(channel).intersects(event->rect())) {
            PaintCell(painter, channel);
        }
    }
}

void CDMXLevelsWnd::PaintCell(QPainter &painter, int channel) {
    const QRect area = LevelRect(channel);
    const int level = Level(channel);
    painter.fillRect(area, kGround);
    if (level > 0) {
        painter.fillRect(area.adjusted(0, area.height() * (255 - level) / 255, 0, 0), kBar);
    }
    if (MarkOf(channel).isCrossed) {
        painter.setPen(QPen(kCross, 2));
        const QRect cross = area.adjusted(1, 1, 0, 0);
        painter.drawLine(cross.topLeft(), cross.bottomRight());
        painter.drawLine(cross.topRight(), cross.bottomLeft());
        painter.setPen(kLines);
    }
    if (!HasLargeCells()) {
        return;
    }
    if (level > 0) {
        PaintNumber(painter, area, level);
    }
    const QRect strip(area.left(), area.bottom() + 2, area.width(), kStripHeight - 1);
    painter.fillRect(strip, QColor(MarkOf(channel).strip));
    PaintNumber(painter, strip, channel + 1);
}

void CDMXLevelsWnd::PaintNumber(QPainter &painter, const QRect &area, int number) {
    QStaticText &text = numbers[size_t(number)];
    if (text.text().isEmpty()) {
        text.setTextFormat(Qt::PlainText);
        text.setText(QString::number(number));
        text.prepare(painter.transform(), painter.font());
    }
    const QSizeF room = QSizeF(area.size()) - text.size();
    painter.drawStaticText(area.topLeft() + QPointF(room.width() / 2, room.height() / 2).toPoint(), text);
}
