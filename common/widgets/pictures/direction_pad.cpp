/*
 * Shows the picture that belongs to the current value and turns a press inside a zone into that
 * zone's value. The picture function is called at each paint, so it has to cope with whatever
 * SetValue() or a press can give, including 0 when toggling is on.
 */
#include "common/widgets/pictures/direction_pad.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

CDirectionPad::CDirectionPad(const QSize &size, const QVector<DirZone> &zones, std::function<QPixmap(int)> picture,
                             int value, QWidget *parent)
    : QWidget(parent), zones(zones), picture(std::move(picture)), value(value) {
    setFixedSize(size);
}

void CDirectionPad::SetZones(const QVector<DirZone> &newZones) {
    zones = newZones;
    update();
}

void CDirectionPad::SetValue(int newValue) {
    value = newValue;
    update();
}

QRect CDirectionPad::ZoneOf(int zoneValue) const {
    const auto zone =
        std::find_if(zones.begin(), zones.end(), [=](const DirZone &one) { return one.value == zoneValue; });
    return zone == zones.end() ? QRect() : zone->rect;
}

void CDirectionPad::mousePressEvent(QMouseEvent *event) {
    const auto zone =
        std::find_if(zones.begin(), zones.end(), [&](const DirZone &one) { return one.rect.contains(event->pos()); });
    if (zone == zones.end()) {
        return;
    }
    // With value at 3, a press on the zone of 3 gives 0 when toggling; otherwise it gives 3 again
    // and nothing is emitted.
    const int picked = toggles && zone->value == value ? 0 : zone->value;
    if (picked != value) {
        SetValue(picked);
        emit valuePicked(picked);
    }
}

void CDirectionPad::paintEvent(QPaintEvent *) {
    QPainter(this).drawPixmap(0, 0, picture(value));
}
