/*
 * Lays out, paints and scrolls a row of tabs with a button for a new one behind them. LayoutTabs
 * computes the rectangles that painting and the mouse code use, already shifted so that the tab
 * firstVisible starts at the left edge. If the row is too wide, two arrows cover its right end and
 * change firstVisible, after which Renew is called. Presses elsewhere go to the base class.
 */
#include "grelmo/widgets/tabs_wnd.h"

#include <QMouseEvent>

#include "common/widgets/frame.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kTallHeight = 49, kShortHeight = 40;
constexpr int kButtonWidth = 28;  // the one that adds a tab, and each arrow
constexpr int kIconSize = 16, kIconMargin = 6;
constexpr int kTextMargins = 22, kCloseWidth = 20;
constexpr int kCornerRadius = 7;

}  // namespace

CTabsWnd::CTabsWnd(const QStringList &names, bool tall, QWidget *parent)
    : CTabStrip(QStringLiteral("ol-tab"), parent), tall(tall) {
    setFixedHeight(tall ? kTallHeight : kShortHeight);
    SetFirstClosable(1);
    SetTabs(names);
}

QRect CTabsWnd::IconRect(int left) const {
    // About the middle of the visible part of a tab, which spans 10 to 49 in a tall strip and 0 to
    // 32 in a short one.
    return {left, tall ? 21 : 8, kIconSize, kIconSize};
}

// Places the tabs from 0 on, then moves all of them left by the scrolled width. Widths of 60, 80
// and 90 start at 0, 60 and 140; with firstVisible 1 they end up at -60, 0 and 80, and the add
// button at 170. The result is the unscrolled width with that button, here 258.
int CTabsWnd::LayoutTabs() {
    int end = 0;
    for (int index = 0; index < Count(); ++index) {
        Tab &tab = tabs[size_t(index)];
        tab.rect = {end, 0, TextWidth(tab.name) + kTextMargins + (IsClosable(index) ? kCloseWidth : 0), height()};
        end += tab.rect.width();
    }
    arrowsShown = width() < end + kButtonWidth;
    // Bounded anew each time, as tabs may have gone and mousePressEvent steps without a check.
    // Once everything fits, the row returns to its start.
    firstVisible = arrowsShown ? qBound(0, firstVisible, Count() - 1) : 0;
    const int scrolled = tabs.empty() ? 0 : TabRect(firstVisible).left();
    for (int index = 0; index < Count(); ++index) {
        Tab &tab = tabs[size_t(index)];
        tab.rect.translate(-scrolled, 0);
        // right() is the last pixel inside, hence the 1: a tab from 100 to 179 gets its icon at
        // 158, which leaves 6 pixels behind it.
        tab.closeRect = IsClosable(index) ? IconRect(tab.rect.right() + 1 - kIconMargin - kIconSize) : QRect();
    }
    addRect = {end - scrolled, 0, kButtonWidth, height()};
    return end + kButtonWidth;
}

QRect CTabsWnd::ArrowRect(Arrow arrow) const {
    return {width() - (arrow == Left ? 2 : 1) * kButtonWidth, 0, kButtonWidth, height()};
}

CTabsWnd::Arrow CTabsWnd::ArrowAt(const QPoint &point) const {
    // Tabs may lie beneath the arrows, so this has to be asked before a point is taken for a tab.
    if (!arrowsShown || point.x() < ArrowRect(Left).left()) {
        return NoArrow;
    }
    return ArrowRect(Left).contains(point) ? Left : Right;
}

// The shift of 10 down or 8 up exceeds the corner radius of 7, so the strip's edge cuts the round
// corners off. The half pixels put the thin outline on pixel centres, where it stays sharp with
// antialiasing.
void CTabsWnd::PaintShape(QPainter &painter, const QRect &place, bool selected) const {
    // Two of its corners lie beyond the edge.
    const QRectF shape = QRectF(place.translated(0, tall ? 10 : -8)).adjusted(0.5, 0.5, -0.5, -0.5);
    painter.setPen(CSkinManager::Color(SkinColor::TabOutline));
    painter.setBrush(CSkinManager::Color(selected ? SkinColor::CurrentTab : SkinColor::Tab));
    painter.drawRoundedRect(shape, kCornerRadius, kCornerRadius);
}

void CTabsWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::TabBar));
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setFont(tabFont);
    for (int index = firstVisible; index < Count(); ++index) {
        const Tab &tab = tabs[size_t(index)];
        PaintShape(painter, tab.rect, IsSelected(index));
        QRect text(tab.rect.left(), IconRect(0).top(), tab.rect.width(), kIconSize);
        if (IsClosable(index)) {
            painter.drawPixmap(tab.closeRect, CSkinManager::Picture(Icon16::CloseTab));
            // The name is centred in what the close icon leaves free.
            text.setRight(tab.closeRect.left());
        }
        painter.setPen(CSkinManager::Color(index == Current() ? SkinColor::CurrentTabText : SkinColor::TabText));
        painter.drawText(text, Qt::AlignCenter | Qt::TextDontClip, tab.name);
    }
    if (addShown) {
        PaintShape(painter, addRect, false);
        painter.drawPixmap(IconRect(addRect.left() + kIconMargin), CSkinManager::Picture(Icon16::NewTab));
    }
    if (!arrowsShown) {
        return;
    }
    // Painted last, to cover the tabs that run on beneath them.
    for (const Arrow arrow : {Left, Right}) {
        const QRect place = ArrowRect(arrow);
        DrawBox(painter, place, CSkinManager::Color(arrow == held ? SkinColor::CurrentTab : SkinColor::Tab),
                CSkinManager::Color(SkinColor::TabOutline));
        painter.drawPixmap(IconRect(place.left() + kIconMargin),
                           CSkinManager::Picture(arrow == Left ? Icon16::Left : Icon16::Right));
    }
}

void CTabsWnd::mousePressEvent(QMouseEvent *event) {
    held = ArrowAt(event->pos());
    if (held == NoArrow) {
        PressAt(event->pos());
        return;
    }
    // The right end of what is shown. Scrolling right goes on only while this reaches the arrows,
    // so the row can't be pushed away without need.
    const int end = addShown ? addRect.right() : addRect.left() - 1;
    if (held == Left) {
        // May give -1, which LayoutTabs bounds to 0.
        firstVisible--;
    } else if (end >= ArrowRect(Left).left()) {
        firstVisible++;
    }
    Renew();
}

void CTabsWnd::mouseReleaseEvent(QMouseEvent *event) {
    held = NoArrow;
    update();
    CTabStrip::mouseReleaseEvent(event);
}

void CTabsWnd::mouseDoubleClickEvent(QMouseEvent *event) {
    if (ArrowAt(event->pos()) == NoArrow) {
        CTabStrip::mouseDoubleClickEvent(event);
    } else {
        // Qt sends a double click in place of the second press, so without this every other one of
        // several quick clicks on an arrow would be lost.
        mousePressEvent(event);
    }
}
