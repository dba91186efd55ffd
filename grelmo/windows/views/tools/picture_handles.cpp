/*
 * Converts the background picture's rectangle between pixels of the view and a place in the plane,
 * and lets handles change it. The project's rectangle is what counts: drawing, pressing and
 * dragging all work on it directly. FollowCamera compares it with the pixels of its last call to
 * find out which side has changed, so a drag needs no other notice to reach the plane.
 */
#include "grelmo/windows/views/tools/picture_handles.h"

#include <QPainter>

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/views/view_camera.h"

namespace {

constexpr int kHandle = 20;

/// By the edges that they move.
const Qt::Edges kHandles[] = {Qt::TopEdge | Qt::LeftEdge,
                              Qt::TopEdge,
                              Qt::TopEdge | Qt::RightEdge,
                              Qt::BottomEdge | Qt::LeftEdge,
                              Qt::BottomEdge,
                              Qt::BottomEdge | Qt::RightEdge,
                              Qt::LeftEdge,
                              Qt::RightEdge};

QRect &StoredRect() {
    return GetProject()->content.view.background.rect;
}

QRect HandleRect(Qt::Edges edges) {
    const QRect &rect = StoredRect();
    const QPoint middle = rect.center() - QPoint(kHandle, kHandle) / 2;
    // Handles lie within the picture: for one 200 wide from x = 100 they start at 100, 189 or 280.
    const int x = edges & Qt::LeftEdge ? rect.left() : edges & Qt::RightEdge ? rect.right() + 1 - kHandle : middle.x();
    const int y = edges & Qt::TopEdge ? rect.top() : edges & Qt::BottomEdge ? rect.bottom() - kHandle : middle.y();
    return {x, y, kHandle, kHandle};
}

}  // namespace

void CPictureHandles::Show(bool on) {
    areShown = on;
    if (on && !StoredRect().isValid()) {
        const QRect room = camera.Room();
        // The middle half of the room: 800 by 600 gives 400 by 300.
        StoredRect() = QRect(room.topLeft() + QPoint(room.width() / 4, room.height() / 4),
                             QSize(room.width() / 2, room.height() / 2));
    }
}

void CPictureHandles::FollowCamera() {
    QRect &stored = StoredRect();
    if (!stored.isValid()) {
        return;
    }
    // Unchanged pixels are renewed from the plane, which isn't rounded, so errors don't add up
    // over many camera moves. Changed ones came from a drag or from elsewhere, and set the place
    // anew.
    if (stored == pixels) {
        stored = camera.PlaneToScreen(place);
    } else {
        place = camera.ScreenToPlane(stored);
    }
    pixels = stored;
}

bool CPictureHandles::Press(const QPoint &point) {
    const auto *hit = std::find_if(std::begin(kHandles), std::end(kHandles),
                                   [&point](Qt::Edges edges) { return HandleRect(edges).contains(point); });
    // A miss or hidden handles also clear what was held. Where the handles of a small picture
    // overlap, the first in kHandles wins.
    held = areShown && hit != std::end(kHandles) ? *hit : Qt::Edges();
    return IsHeld();
}

void CPictureHandles::DragHandle(const QPoint &point, const QSize &picture) {
    QRect &rect = StoredRect();
    // The top or bottom handle alone stays free, even when a picture size is given.
    const bool keepsAspect = !picture.isEmpty() && held & (Qt::LeftEdge | Qt::RightEdge);
    // A picture of 400 by 300 in a rectangle 200 wide gives 150. The product is taken in 64 bits
    // so that large sizes don't overflow.
    const int height = keepsAspect ? int(qint64(rect.width()) * picture.height() / picture.width()) : 0;
    // No edge passes the one opposite: the picture would lose its place.
    if (held & Qt::LeftEdge) {
        // With the right edge at 299 the left one stops at 279.
        rect.setLeft(std::min(point.x(), rect.right() - kHandle));
    } else if (held & Qt::RightEdge) {
        rect.setRight(std::max(point.x(), rect.left() + kHandle));
    }
    if (held & Qt::TopEdge) {
        // The limit is applied after the aspect, so a very flat picture may become higher than its
        // aspect asks.
        rect.setTop(std::min(keepsAspect ? rect.bottom() - height : point.y(), rect.bottom() - kHandle));
    } else if (held & Qt::BottomEdge) {
        rect.setBottom(std::max(keepsAspect ? rect.top() + height : point.y(), rect.top() + kHandle));
    }
}

void CPictureHandles::DrawHandles(QPainter &painter) const {
    painter.setPen(Qt::black);
    painter.setBrush(Qt::white);
    for (const Qt::Edges edges : kHandles) {
        painter.drawRect(HandleRect(edges));
    }
    painter.setBrush(Qt::NoBrush);
}
