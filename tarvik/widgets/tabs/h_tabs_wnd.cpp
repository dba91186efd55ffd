/*
 * Lays out and paints a row of tabs along a band at its top or bottom edge, or just a thin grip
 * when collapsed. LayoutTabs stores the rectangles in the tabs and in addRect, and painting works
 * from these. The band is painted after the tabs and covers the ends that reach into it, which
 * makes the current tab run into it. Presses on band or grip only emit visibleChanged; the look
 * changes when someone calls SetExpanded.
 */
#include "tarvik/widgets/tabs/h_tabs_wnd.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/user_lock.h"

namespace {

constexpr int kHeight = 37;
constexpr int kCollapsedHeight = 6;
constexpr int kAddWidth = 20;
constexpr int kIconWidth = 20;
constexpr int kCloseWidth = 20;
constexpr int kTextMargin = 20;
constexpr int kCloseSize = 16;
constexpr int kRadius = 7;

}  // namespace

CHTabsWnd::CHTabsWnd(const QStringList &names, bool bandAtBottom, int lockFeature, QWidget *parent)
    : CTabStrip(QStringLiteral("vn-htab"), parent), bandAtBottom(bandAtBottom), lockFeature(lockFeature) {
    setFixedHeight(kHeight);
    // With three given tabs the first closable index is 3. It is set before the tabs because
    // LayoutTabs makes closable ones wider.
    SetFirstClosable(names.size());
    SetTabs(names);
}

void CHTabsWnd::SetExpanded(bool on) {
    expanded = on;
    setFixedHeight(on ? kHeight : kCollapsedHeight);
    update();
}

bool CHTabsWnd::MayEdit() {
    return CheckLock(lockFeature);
}

QRect CHTabsWnd::BandRect() const {
    return bandAtBottom ? QRect(0, 30, width(), 7) : QRect(0, 0, width(), 8);
}

// Returns the width of the whole row, the add button included. A closable tab with an icon and a
// text of 50 pixels gets 50 + 20 + 20 + 20 = 110, and the next one starts right there.
int CHTabsWnd::LayoutTabs() {
    const int top = bandAtBottom ? 2 : 1;
    const int height = bandAtBottom ? 32 : 34;
    int x = 0;
    for (int i = 0; i < Count(); ++i) {
        Tab &tab = tabs[size_t(i)];
        const int width = TextWidth(tab.name) + kTextMargin + (IsClosable(i) ? kCloseWidth : 0) +
                          (!tab.icon.isNull() ? kIconWidth : 0);
        tab.rect = QRect(x, top, width, height);
        tab.closeRect = QRect(x + width - kCloseWidth, bandAtBottom ? 6 : 15, kCloseSize, kCloseSize);
        x += width;
    }
    // The place for the add button is counted even while addShown is false. The minimum width set
    // here is also what TabsWidth reports.
    addRect = QRect(x, top, kAddWidth, height);
    setMinimumWidth(x + kAddWidth);
    return x + kAddWidth;
}

void CHTabsWnd::mousePressEvent(QMouseEvent *event) {
    if (!expanded) {
        emit visibleChanged(true);
    } else if (!PressAt(event->pos()) && BandRect().contains(event->pos())) {
        emit visibleChanged(false);
    }
}

void CHTabsWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    if (!expanded) {
        painter.fillRect(rect(), Theme().Color(Col::TabCurrentNear));
        painter.drawPixmap(rect().center() - QPoint(8, 0), CSkinManager::Picture(CommonPicture::HorizontalGrip));
        return;
    }
    painter.fillRect(rect(), Theme().Color(Col::TabBar));
    painter.setFont(tabFont);
    PaintTabs(painter);
    PaintBand(painter);
}

void CHTabsWnd::PaintTab(QPainter &painter, const QRect &rect, bool selected) const {
    const QColor inner = Theme().Color(selected ? Col::TabCurrentNear : Col::TabNear);
    const QColor outer = Theme().Color(selected ? Col::TabCurrentFar : Col::TabFar);
    // Even beside the band, then fading towards the free edge.
    QLinearGradient ground(rect.topLeft(), rect.bottomLeft());
    ground.setColorAt(0, bandAtBottom ? outer : inner);
    // The inner colour fills the 60 percent next to the band: from 0.4 down to the end with the
    // band below, from the start to 0.6 with it above.
    ground.setColorAt(bandAtBottom ? 0.4 : 0.6, inner);
    ground.setColorAt(1, bandAtBottom ? inner : outer);
    painter.setBrush(ground);
    painter.setPen(Theme().Color(Col::TabLine));
    // Through the middle of the pixels, so that the lines are sharp.
    painter.drawRoundedRect(QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5), kRadius, kRadius);
}

void CHTabsWnd::PaintTabs(QPainter &painter) const {
    for (int i = 0; i < Count(); ++i) {
        const Tab &tab = tabs[size_t(i)];
        PaintTab(painter, tab.rect, IsSelected(i));
        // Cut at both sides below, so that the name is centred in what icon and close button leave
        // free.
        QRect text = tab.rect;
        if (IsClosable(i)) {
            painter.drawPixmap(tab.closeRect.topLeft(), Theme().Picture(Pic::CloseTab));
            text.setRight(tab.closeRect.left());
        }
        if (!tab.icon.isNull()) {
            painter.drawPixmap(tab.rect.topLeft() + QPoint(4, bandAtBottom ? 8 : 6), tab.icon);
            text.setLeft(text.left() + kIconWidth);
        }
        // The text colour follows the current tab, but the ground above follows IsSelected; the
        // two are asked separately.
        painter.setPen(Theme().Color(i == Current() ? Col::TabCurrentText : Col::TabText));
        painter.drawText(text, Qt::AlignCenter, tab.name);
    }
    if (addShown) {
        PaintTab(painter, addRect, false);
        const int y = bandAtBottom ? addRect.top() + 4 : addRect.bottom() - 19;
        painter.drawPixmap(addRect.left() + 2, y, Theme().Picture(Pic::NewTab));
    }
}

void CHTabsWnd::PaintBand(QPainter &painter) const {
    const QRect band = BandRect();
    painter.fillRect(band, Theme().Color(Col::TabCurrentNear));
    // The current tab joins the band without a line.
    const QRect open = Current() >= 0 ? tabs[size_t(Current())].rect : QRect(0, 0, 0, 0);
    const int y = bandAtBottom ? band.top() : band.bottom();
    painter.fillRect(QRect(0, y, open.left(), 1), Qt::black);
    painter.fillRect(QRect(QPoint(open.right() + 1, y), QPoint(width() - 1, y)), Qt::black);
    painter.drawPixmap(band.center() - QPoint(8, bandAtBottom ? 0 : 1),
                       CSkinManager::Picture(CommonPicture::HorizontalGrip));
}
