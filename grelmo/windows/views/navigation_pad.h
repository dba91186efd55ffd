#pragma once

#include "grelmo/widgets/skin_pictures.h"

class QPainter;

/// The keys in the lower right corner of a view: a small sign until it is clicked.
class CNavigationPad {
public:
    /// True when the press was for the pad; `held` then names the key, if it hit one. Any other press closes it.
    bool Press(const QSize &view, const QPoint &point);
    void Paint(QPainter &painter, const QSize &view) const;
    /// Where the held key points, with y upwards.
    QPointF Direction() const;

    NavigationTile held = NavigationTile::None;

private:
    QRect Place(const QSize &view) const;

    bool isOpen = false;
};
