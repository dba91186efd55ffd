/*
 * Turns presses in the lower right corner of a view into a held key, and that key into a direction
 * and a picture. A first press on the sign opens the pad without holding a key; later ones are
 * looked up in kKeys, from which Direction also reads.
 */
#include "grelmo/windows/views/navigation_pad.h"

#include <QPainter>

#include "grelmo/widgets/skin_manager.h"

namespace {

struct Key {
    NavigationTile tile;
    QRect zone;
    QPointF direction;
};

// Zones count from the open pad's upper left corner. They overlap, and the first hit wins: (30,
// 30) lies in Up and in Left, and gives Up.
constexpr Key kKeys[] = {
    {NavigationTile::Center, {42, 42, 16, 16}, {}},    {NavigationTile::Up, {28, 0, 44, 42}, {0, 1}},
    {NavigationTile::Down, {28, 58, 44, 42}, {0, -1}}, {NavigationTile::Left, {0, 28, 42, 44}, {-1, 0}},
    {NavigationTile::Right, {58, 28, 42, 44}, {1, 0}},
};

}  // namespace

QRect CNavigationPad::Place(const QSize &view) const {
    // In a view of 800 by 600 the open pad starts at (690, 490), the sign at (764, 564).
    return (isOpen ? QRect(-110, -110, 100, 100) : QRect(-36, -36, 25, 25)).translated(view.width(), view.height());
}

bool CNavigationPad::Press(const QSize &view, const QPoint &point) {
    if (!isOpen) {
        isOpen = Place(view).contains(point);
        return isOpen;
    }
    for (const Key &key : kKeys) {
        if (key.zone.contains(point - Place(view).topLeft())) {
            held = key.tile;
            return true;
        }
    }
    isOpen = false;
    return false;
}

void CNavigationPad::Paint(QPainter &painter, const QSize &view) const {
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(Place(view), CSkinManager::Picture(held));
}

QPointF CNavigationPad::Direction() const {
    for (const Key &key : kKeys) {
        if (key.tile == held) {
            return key.direction;
        }
    }
    return {};
}
