/*
 * Shows up to four colours as squares in two rows of two and keeps the index of the marked one.
 * SetCurrentColor writes to that index. SetCount changes how many squares are painted but leaves
 * the colours alone, so a hidden colour is back when the count grows again.
 */
#include "tarvik/windows/presets/lists/multi_color_select.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kSide = 58;
constexpr int kSquare = 24;

// The step is 58 - 1 - 24 = 33, so index 2 lies at (0, 33) and index 3 at (33, 33).
QRect SquareRect(int index) {
    constexpr int kStep = kSide - 1 - kSquare;
    return {index % 2 * kStep, index / 2 * kStep, kSquare, kSquare};
}

}  // namespace

// Changes the painter's pen and brush without restoring them, so callers draw the mark last.
void DrawCurrentMark(QPainter &painter, const QRect &area) {
    painter.setPen(QPen(Qt::black, 2, Qt::DashLine));
    painter.setBrush(Qt::NoBrush);
    // The pen is two pixels wide and straddles the outline; moving in by one pixel keeps the
    // dashes inside the area.
    painter.drawRect(area.adjusted(1, 1, -1, -1));
}

CMultiColorSelect::CMultiColorSelect(QWidget *parent) : QWidget(parent) {
    setFixedSize(kSide, kSide);
}

void CMultiColorSelect::SetCount(int colorCount) {
    count = colorCount;
    // With the fourth square marked, going down to two colours moves the mark to the first.
    current = current < count ? current : 0;
    update();
}

void CMultiColorSelect::SetCurrentColor(const QColor &color) {
    colors[size_t(current)] = color;
    update();
}

void CMultiColorSelect::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int i = 0; i < count; ++i) {
        DrawBox(painter, SquareRect(i), colors[size_t(i)], CSkinManager::Color(SkinColor::Frame));
    }
    DrawCurrentMark(painter, SquareRect(current));
}

void CMultiColorSelect::mousePressEvent(QMouseEvent *event) {
    for (int i = 0; i < int(colors.size()); ++i) {
        if (SquareRect(i).contains(event->pos())) {
            current = i;
            update();
        }
    }
}
