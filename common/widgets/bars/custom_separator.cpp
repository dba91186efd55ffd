/*
 * Draws a dark and a light line side by side in the middle of its thickness, and takes whatever
 * length the layout gives it.
 */
#include "common/widgets/bars/custom_separator.h"

#include <QPainter>

#include "common/widgets/theme.h"

CCustomSeparator::CCustomSeparator(bool horizontalLine, int thickness, int margin, QWidget *parent)
    : QWidget(parent), horizontalLine(horizontalLine), margin(margin) {
    if (horizontalLine) {
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        setFixedHeight(thickness);
    } else {
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Ignored);
        setFixedWidth(thickness);
    }
}

void CCustomSeparator::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const int across = horizontalLine ? height() : width();
    // The end point is drawn too: 100 long with a margin of 4 gives 4 to 95, which leaves 4 pixels
    // free at each end.
    const int end = (horizontalLine ? width() : height()) - 1 - margin;
    // A thickness of 10 puts the lines at 4 and 5. An odd one leaves a pixel between them: 11
    // gives 4 and 6.
    const int first = (across - 2) / 2;
    const std::pair<int, Col> lines[] = {{first, Col::SeparatorDark}, {across - 1 - first, Col::SeparatorLight}};
    for (const auto &[place, color] : lines) {
        painter.setPen(Theme().Color(color));
        if (horizontalLine) {
            painter.drawLine(margin, place, end, place);
        } else {
            painter.drawLine(place, margin, place, end);
        }
    }
}
