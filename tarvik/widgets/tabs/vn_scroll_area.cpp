/*
 * Swaps the widget inside a scroll area.
 */
#include "tarvik/widgets/tabs/vn_scroll_area.h"

QWidget *ExchangeContent(QScrollArea &area, QWidget *widget, Qt::Alignment alignment,
                         Qt::ScrollBarPolicy horizontalBar) {
    // Has to come before setWidget, which would delete a widget that is still inside.
    QWidget *former = area.takeWidget();
    if (widget) {
        area.setAlignment(alignment);
        area.setHorizontalScrollBarPolicy(horizontalBar);
        area.setWidget(widget);
        widget->show();
    }
    return former;
}
