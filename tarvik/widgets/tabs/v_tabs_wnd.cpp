/*
 * Draws a vertical strip of tabs and turns the mouse into two signals, tabChanged and tabDetached.
 * UpdateLayout gives the visible tabs their rectangles, on which hit tests, tips and painting
 * rely. The members pressed and detaching carry a drag from the press through the first move to
 * the release. Tearing a tab off changes nothing in the list of tabs: that is left to whoever
 * receives the signal.
 */
#include "tarvik/widgets/tabs/v_tabs_wnd.h"

#include <QHelpEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kTabHeight = 40;
constexpr int kBandWidth = 5;
constexpr int kRadius = 7;

/// Touch screens get larger targets and plain pictures.
bool IsTouchSkin() {
    return CSkinManager::Skin() == 2;
}

}  // namespace

CVTabsWnd::CVTabsWnd(QWidget *parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    UpdateLayout();
    connect(&Theme(), &CTheme::changed, this, &CVTabsWnd::UpdateLayout);
}

void CVTabsWnd::AddTab(SkinPicture icon, SkinPicture inactiveIcon, const QString &toolTip) {
    // The rectangle is empty until UpdateLayout fills it. As current starts at 0, the first tab
    // added is the current one without a tabChanged.
    tabs.push_back({icon, inactiveIcon, toolTip, true, {}});
    UpdateLayout();
}

void CVTabsWnd::SetTabToolTip(int index, const QString &toolTip) {
    if (Has(index)) {
        tabs[size_t(index)].toolTip = toolTip;
    }
}

void CVTabsWnd::SetTabVisible(int index, bool visible) {
    if (!Has(index)) {
        return;
    }
    tabs[size_t(index)].visible = visible;
    UpdateLayout();
    // With tab 2 current, hiding tab 2 gives -1, while hiding tab 1 keeps 2. UpdateLayout has only
    // scheduled the repaint, so that will see the value set here.
    current = visible ? index : current == index ? -1 : current;
}

void CVTabsWnd::LeaveAll() {
    current = -1;
    update();
}

void CVTabsWnd::EndDetach() {
    unsetCursor();
    pressed = false;
    detaching = false;
}

// Hidden tabs need no test, since an empty rectangle contains no point. The result is -1 below the
// last tab and in the two free pixels at the left.
int CVTabsWnd::TabAt(const QPoint &point) const {
    for (size_t i = 0; i < tabs.size(); ++i) {
        if (tabs[i].rect.contains(point)) {
            return int(i);
        }
    }
    return -1;
}

void CVTabsWnd::UpdateLayout() {
    // Comes first, because the rectangles below are made from width().
    setFixedWidth(IsTouchSkin() ? 54 : 47);
    int y = 0;
    for (Tab &tab : tabs) {
        // Hidden tabs take no room but keep their index: if only tabs 0 and 2 are visible, they
        // start at 0 and 40.
        tab.rect = tab.visible ? QRect(2, y, width() - 2, kTabHeight) : QRect();
        y += tab.visible ? kTabHeight : 0;
    }
    update();
}

void CVTabsWnd::Select(int index) {
    current = index;
    update();
    // Emitted last, so that a slot finds the new tab in Current() and can still take the choice
    // back, for example with LeaveAll.
    emit tabChanged(index);
}

bool CVTabsWnd::event(QEvent *event) {
    if (event->type() != QEvent::ToolTip) {
        return QWidget::event(event);
    }
    auto *help = static_cast<QHelpEvent *>(event);
    const int index = TabAt(help->pos());
    if (index >= 0) {
        // With the tab's rectangle given, the tip goes away as soon as the mouse leaves this tab.
        QToolTip::showText(help->globalPos(), tabs[size_t(index)].toolTip, this, tabs[size_t(index)].rect);
    } else {
        QToolTip::hideText();
    }
    return true;
}

void CVTabsWnd::mousePressEvent(QMouseEvent *event) {
    const int index = TabAt(event->pos());
    if (index < 0) {
        return;
    }
    // Must be read before Select changes current.
    const bool wasCurrent = index == current;
    if (!wasCurrent) {
        Select(index);
    }
    if (current != index) {
        return;  // nobody knew its password
    }
    if (event->button() == Qt::RightButton) {
        ShowMenu(event->globalPos());
    } else {
        // Only a press on the tab that was already current can start a drag; the click that
        // chooses a tab does no more than that.
        pressed = wasCurrent;
    }
}

void CVTabsWnd::ShowMenu(const QPoint &place) {
    QMenu menu(this);
    // The index is copied when the menu opens, so the signal names that tab even if current
    // changes meanwhile.
    menu.addAction(Translate(Text::Detach), this, [this, tab = current] { emit tabDetached(tab); });
    menu.exec(place + QPoint(5, 5));
}

void CVTabsWnd::mouseMoveEvent(QMouseEvent *) {
    // The second test lets the cursor be set once for each drag, not at every move.
    if (!pressed || detaching) {
        return;
    }
    detaching = true;
    const QPixmap picture = Theme().Picture(Pic::DraggedTab);
    setCursor(picture.isNull() ? QCursor(Qt::ClosedHandCursor) : QCursor(picture));
}

void CVTabsWnd::mouseReleaseEvent(QMouseEvent *event) {
    // Read before EndDetach clears the drag. The drag is cleared before the signal, so a slot that
    // opens a box leaves no half-finished one behind. A release inside the strip cancels it.
    const bool outside = detaching && !rect().contains(event->pos());
    EndDetach();
    if (outside) {
        emit tabDetached(current);
    }
}

void CVTabsWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::TabBar));
    if (IsTouchSkin()) {
        PaintPictures(painter);
    } else {
        PaintTabs(painter);
    }
}

void CVTabsWnd::PaintPictures(QPainter &painter) const {
    for (size_t i = 0; i < tabs.size(); ++i) {
        const Tab &tab = tabs[i];
        if (!tab.visible) {
            continue;
        }
        const bool selected = int(i) == current;
        if (selected) {
            painter.fillRect(tab.rect, Theme().Color(Col::TabCurrentFar));
        }
        painter.drawPixmap(tab.rect.topLeft() + QPoint(10, 4),
                           CSkinManager::Picture(selected ? tab.icon : tab.inactiveIcon));
    }
}

void CVTabsWnd::PaintTabs(QPainter &painter) const {
    const QColor line = Theme().Color(Col::TabLine);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(line);
    for (size_t i = 0; i < tabs.size(); ++i) {
        const Tab &tab = tabs[i];
        if (!tab.visible) {
            continue;
        }
        const bool selected = int(i) == current;
        const QColor inner = Theme().Color(selected ? Col::TabCurrentNear : Col::TabNear);
        // The colours blend over the first 40 percent only: in a tab 45 pixels wide the inner
        // colour is reached after about 18.
        QLinearGradient ground(tab.rect.topLeft(), tab.rect.topRight());
        ground.setColorAt(0, Theme().Color(selected ? Col::TabCurrentFar : Col::TabFar));
        ground.setColorAt(0.4, inner);
        ground.setColorAt(1, inner);
        painter.setBrush(ground);
        // Half a pixel inwards puts the thin outline on the centres of pixels, which keeps it
        // sharp with antialiasing.
        painter.drawRoundedRect(QRectF(tab.rect).adjusted(0.5, 0.5, -0.5, -0.5), kRadius, kRadius);
        painter.drawPixmap(tab.rect.topLeft() + QPoint(4, 4), CSkinManager::Picture(tab.icon));
    }

    // The band at the right, which the current tab joins without a line.
    const int x = width() - kBandWidth;
    painter.fillRect(0, height() - 1, width(), 1, line);
    // Painted after the tabs, to cover their right ends.
    painter.fillRect(x, 0, kBandWidth, height(), Theme().Color(Col::TabCurrentNear));
    // The line beside the band is drawn in two pieces that leave out the current tab: with tab 1
    // at 40 to 79 they are 0 to 39 and 80 to the bottom. An empty QRect has top 0 and bottom -1,
    // so without a current tab the first piece has no height and the second runs all the way.
    const QRect open = Has(current) ? tabs[size_t(current)].rect : QRect();
    painter.fillRect(x, 0, 1, open.top(), line);
    painter.fillRect(x, open.bottom() + 1, 1, height() - open.bottom() - 1, line);
}
