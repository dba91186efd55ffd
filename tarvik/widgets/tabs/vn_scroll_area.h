#pragma once

#include <QScrollArea>
#include <QWheelEvent>

/// Leaves the mouse wheel to what lies around it: over a desk full of faders a turn of the wheel must not move them
/// away.
class CVNScrollArea : public QScrollArea {
    Q_OBJECT

public:
    using QScrollArea::QScrollArea;

protected:
    void wheelEvent(QWheelEvent *event) override { event->ignore(); }
};

/// Replaces what the area shows by a widget, or by nothing, and returns the former one, which isn't deleted.
QWidget *ExchangeContent(QScrollArea &area, QWidget *widget, Qt::Alignment alignment = {},
                         Qt::ScrollBarPolicy horizontalBar = Qt::ScrollBarAsNeeded);
