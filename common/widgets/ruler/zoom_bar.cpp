/*
 * Translates mouse positions on the bar into changes of the view. Press decides which part is
 * held, Move passes the position to the matching setter of the view, and Release lets go. The view
 * does the limiting, so Paint and the next Press read the thumb back from it.
 */
#include "common/widgets/ruler/zoom_bar.h"

#include <QPainter>
#include <QWidget>

#include "common/widgets/theme.h"

namespace {

constexpr int kThumbEnd = 20;  // pixels that the mouse takes to change the zoom

}  // namespace

void CZoomBar::Press(int x) {
    const int left = view.ThumbLeft(), right = view.ThumbRight();
    if (x < left || x > right) {
        return;
    }
    grip = x - left;
    // With a thumb of at least 60 pixels, the two ends of 20 leave 20 or more in the middle for
    // scrolling.
    held = x < left + kThumbEnd ? Part::Left : x > right - kThumbEnd ? Part::Right : Part::Thumb;
    ruler.setCursor(held == Part::Thumb ? Qt::SizeHorCursor : Qt::SplitHCursor);
}

bool CZoomBar::Move(int x) {
    if (held == Part::Thumb) {
        // Without the grip, the thumb's left end would jump to the pointer.
        view.MoveThumb(x - grip);
    } else if (held == Part::Left) {
        view.SetThumbLeft(x);
    } else if (held == Part::Right) {
        view.SetThumbRight(x);
    }
    return held != Part::None;
}

bool CZoomBar::Release() {
    const Part ended = std::exchange(held, Part::None);
    ruler.setCursor(Qt::ArrowCursor);
    return ended == Part::Left || ended == Part::Right;
}

void CZoomBar::Paint(QPainter &painter) const {
    const CTheme &theme = Theme();
    const QRect thumb(view.ThumbLeft(), 0, view.ThumbRight() - view.ThumbLeft() + 1, kHeight);
    painter.drawPixmap(QRect(0, 0, ruler.width(), kHeight), theme.Picture(Pic::RulerTrack));
    painter.drawPixmap(thumb.topLeft(), theme.Picture(Pic::RulerThumbLeft));
    painter.drawPixmap(thumb.adjusted(kThumbEnd, 0, -kThumbEnd, 0), theme.Picture(Pic::RulerThumbMiddle));
    painter.drawPixmap(thumb.right() + 1 - kThumbEnd, 0, theme.Picture(Pic::RulerThumbRight));
}
