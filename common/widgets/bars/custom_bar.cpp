/*
 * Paints the ground of tool bars and lays out widgets in a grid at the start of a strip.
 * PaintToolBar is a free function, so that each bar hands in its own size and direction.
 * CCustomBar passes false for `continued`; CCustomToolBar, which holds such a bar and paints the
 * ground behind it, passes true.
 */
#include "common/widgets/bars/custom_bar.h"

#include <QBoxLayout>
#include <QGridLayout>
#include <QPainter>
#include <QToolButton>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/theme.h"

void PaintToolBar(QPainter &painter, const QSize &size, bool vertical, bool continued) {
    const QRect area(QPoint(), size);
    const int way = Theme().Metric(Met::ToolBarPaint);
    if (way != kGradientToolBar) {
        painter.fillRect(area, Theme().Color(Col::ToolBarTop));
    } else {
        // Shades across the bar, not along it, so that bars of different lengths look alike.
        QLinearGradient across(area.topLeft(), vertical ? area.topRight() : area.bottomLeft());
        across.setColorAt(0, Theme().Color(Col::ToolBarTop));
        across.setColorAt(1, Theme().Color(Col::ToolBarBottom));
        painter.fillRect(area, across);
    }
    if (way == kFramedToolBar) {
        // Open at the end, or at the start where it continues another bar.
        QRect frame = area.adjusted(0, 0, vertical ? -1 : 0, vertical ? 0 : -1);
        // A pen of one pixel draws a frame one pixel wider than its rectangle. In a horizontal bar
        // 100 wide the right line falls on 100, just outside; moved by -1, the left line falls on
        // -1 instead and the right one shows at 99.
        if (continued) {
            frame.translate(vertical ? QPoint(0, -1) : QPoint(-1, 0));
        }
        painter.setPen(Theme().Color(Col::Frame));
        painter.setBrush(Qt::NoBrush);
        painter.drawRect(frame);
    }
}

CCustomBar::CCustomBar(bool vertical, int thickness, QWidget *parent)
    : QWidget(parent), vertical(vertical), grid(new QGridLayout) {
    const int room = Theme().Metric(Met::ToolBarSpacing);
    grid->setContentsMargins(room, room, room, room);
    grid->setSpacing(room);
    auto *line = new QBoxLayout(vertical ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(0);
    line->addLayout(grid);
    line->addStretch();
    if (vertical) {
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Ignored);
        setFixedWidth(thickness);
    } else {
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        setFixedHeight(thickness);
    }
}

void CCustomBar::AddWidget(QWidget *widget, int row, int column, int rowSpan, int columnSpan) {
    if (qobject_cast<QToolButton *>(widget)) {
        UseToolButtonStyle(widget);
    }
    // Both spans must be positive, or both become 1: 0 by 3 gives a single cell.
    const bool spans = rowSpan > 0 && columnSpan > 0;
    grid->addWidget(widget, row, column, spans ? rowSpan : 1, spans ? columnSpan : 1);
}

void CCustomBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintToolBar(painter, size(), vertical, false);
}
