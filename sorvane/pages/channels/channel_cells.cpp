/*
 * Paints one page of a universe as a grid of cells and finds the channel under a point. The base
 * class asks FaceOf for what a cell shows, and both painting and hit testing go through CellRect,
 * so they agree on the borders. CChannelsWnd supplies faces from its selection and changes that
 * selection by strokes: the press settles the value, and the moves spread it.
 */
#include "sorvane/pages/channels/channel_cells.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/readable_color.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

CChannelCells::CChannelCells(QWidget *parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CChannelCells::ShowUniverse(int index) {
    universe = index;
    update();
}

void CChannelCells::ShowPage(int page) {
    firstChannel = page * kPerPage;
    update();
}

QRect CChannelCells::CellRect(int channel) const {
    // Both edges are scaled from the full size, so rounding leaves no gaps. With a width of 100,
    // column 0 spans 0 to 11 and column 1 spans 12 to 24; the -1 is there because QRect includes
    // both corners.
    const auto [row, column] = std::div(channel - firstChannel, kColumns);
    return {QPoint(column * width() / kColumns, row * height() / kRows),
            QPoint((column + 1) * width() / kColumns - 1, (row + 1) * height() / kRows - 1)};
}

int CChannelCells::ChannelAt(const QPoint &point) const {
    for (int channel = firstChannel; channel < firstChannel + kPerPage; ++channel) {
        if (CellRect(channel).contains(point)) {
            return channel;
        }
    }
    return -1;
}

void CChannelCells::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setFont(BoldFont(13));
    const int radius = Fitted(8), inset = Fitted(6);
    for (int channel = firstChannel; channel < firstChannel + kPerPage; ++channel) {
        const Face face = FaceOf(channel);
        const QRect cell = CellRect(channel).marginsRemoved(QMargins() + Fitted(2));
        painter.setPen(Qt::NoPen);
        painter.setBrush(kBarColor);
        painter.drawRoundedRect(cell, radius, radius);

        const auto write = [&](const QColor &numberColor, const QColor &textColor) {
            const QRect text = cell.adjusted(0, inset, 0, -inset);
            painter.setPen(numberColor);
            painter.drawText(text, Qt::AlignHCenter | Qt::AlignTop, QStringLiteral("#%1").arg(channel + 1));
            painter.setPen(textColor);
            painter.drawText(text, Qt::AlignHCenter | Qt::AlignBottom, face.text);
        };
        // Written twice, here for the bare cell and below in the clip for the part on the bar.
        write(face.numberColor, Qt::white);
        // The bar may end in the middle of a text.
        painter.setClipRect(cell.adjusted(0, cell.height() - cell.height() * face.level / 255, 0, 0));
        // A cell 100 high at level 128 keeps its lower 100 * 128 / 255 = 50 rows. The whole cell
        // is drawn, so the clip alone cuts the bar and the corners stay those of the cell.
        painter.setPen(Qt::NoPen);
        painter.setBrush(kLevelColor);
        painter.drawRoundedRect(cell, radius, radius);
        const QColor onBar = ReadableOn(kLevelColor, Qt::white);
        write(onBar, onBar);
        painter.setClipping(false);
    }
}

CChannelCells::Face CChannelsWnd::FaceOf(int channel) const {
    return {selection[size_t(Universe())][size_t(channel)] ? 255 : 0, {}, Qt::white};
}

void CChannelsWnd::mousePressEvent(QMouseEvent *event) {
    if (const int channel = ChannelAt(event->pos()); channel >= 0) {
        // The first cell is toggled, and its new state is what the rest of the stroke gives.
        selects = !selection[size_t(Universe())][size_t(channel)];
        mouseMoveEvent(event);
    }
}

void CChannelsWnd::mouseMoveEvent(QMouseEvent *event) {
    if (const int channel = ChannelAt(event->pos()); channel >= 0) {
        selection[size_t(Universe())][size_t(channel)] = selects;
        update();
    }
}

}  // namespace sorvane
