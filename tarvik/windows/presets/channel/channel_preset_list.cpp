/*
 * Draws the pictures of presets in a grid of square cells and reports presses on them by index.
 * Rows gives the number of cells in a column, and the width, the scroll range and the place of
 * each cell follow from it. A change of mode or height therefore has to go through LayoutCells,
 * which brings the width and the scroll position into line.
 */
#include "tarvik/windows/presets/channel/channel_preset_list.h"

#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <algorithm>

#include "common/profiles/profile_preset.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kMargin = 2;

}  // namespace

CChannelPresetList::CChannelPresetList(const QVector<const CProfilePreset *> &presets, const QColor &ground,
                                       QWidget *parent)
    : QWidget(parent), ground(ground) {
    for (const CProfilePreset *preset : presets) {
        cells.append({GetPresetPixmap(*preset, kCell - 2 * kMargin), preset->name});
    }
    setMouseTracking(true);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    setMinimumHeight(kCell);
    LayoutCells();
}

void CChannelPresetList::SetOneColumn(bool on) {
    isOneColumn = on;
    LayoutCells();
}

int CChannelPresetList::Rows() const {
    // At least 1, because the result is used as a divisor, also for an empty list.
    return std::max(isOneColumn ? cells.size() : height() / kCell, 1);
}

void CChannelPresetList::LayoutCells() {
    // Rounds up to whole columns: 10 cells at a height of 100 make 3 rows, so 4 columns and 128
    // pixels.
    setFixedWidth(std::max((cells.size() + Rows() - 1) / Rows(), 1) * kCell);
    // Moves nothing by itself, but brings `scrolled` back into a range that may have shrunk.
    ScrollBy(0);
}

void CChannelPresetList::ScrollBy(int cellsUp) {
    // Ten cells in one column are 320 pixels high; at a height of 100, `scrolled` can go from 0 to
    // 220.
    scrolled = std::clamp(scrolled + cellsUp * kCell, 0, std::max(Rows() * kCell - height(), 0));
    update();
}

void CChannelPresetList::SetSelection(int index) {
    if (selected != index) {
        selected = index;
        update();
    }
}

QRect CChannelPresetList::CellRect(int index) const {
    // With 3 rows and a height of 100, unscrolled, cell 4 is the second from the bottom in the
    // second column: x is 32, y is 36.
    return {index / Rows() * kCell, height() - (index % Rows() + 1) * kCell + scrolled, kCell, kCell};
}

int CChannelPresetList::CellAt(const QPoint &point) const {
    for (int i = 0; i < cells.size(); ++i) {
        if (CellRect(i).contains(point)) {
            return i;
        }
    }
    return -1;
}

void CChannelPresetList::resizeEvent(QResizeEvent *) {
    LayoutCells();
}

void CChannelPresetList::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(rect(), ground);
    for (int i = 0; i < cells.size(); ++i) {
        const QRect cell = CellRect(i);
        if (!cell.intersects(event->rect())) {
            continue;
        }
        if (i == selected) {
            DrawBox(painter, cell, CSkinManager::Color(SkinColor::ChosenPreset),
                    CSkinManager::Color(SkinColor::ChosenPresetOutline));
        }
        painter.drawPixmap(cell.adjusted(kMargin, kMargin, -kMargin, -kMargin), cells[i].picture);
    }
}

void CChannelPresetList::mousePressEvent(QMouseEvent *event) {
    const int index = CellAt(event->pos());
    if (index >= 0) {
        // Selected before the signal, so that a receiver can still take the selection back.
        SetSelection(index);
        emit presetChanged(index, event->button() == Qt::RightButton);
    }
}

void CChannelPresetList::mouseMoveEvent(QMouseEvent *event) {
    // Off the cells the index is -1 and the name empty, which hides the tip.
    QToolTip::showText(event->globalPos(), cells.value(CellAt(event->pos())).name, this);
}
