/*
 * Puts a strip of tabs into a scroll area without scroll bars, with buttons beside it instead.
 * Whether these are needed can change when the strip reports a new size, when it is folded or
 * unfolded, and when this widget is resized; each of these paths ends in UpdateScrollButtons.
 */
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"

#include <QHBoxLayout>
#include <QScrollArea>

#include "tarvik/widgets/tabs/scroll_buttons.h"

namespace {

constexpr int kHeight = 39;
constexpr int kHiddenHeight = 9;

}  // namespace

CVNTabsWnd::CVNTabsWnd(const QStringList &names, bool bandAtBottom, int lockFeature, QWidget *parent)
    : QWidget(parent),
      tabs(new CHTabsWnd(names, bandAtBottom, lockFeature, this)),
      area(new QScrollArea(this)),
      scrollButtons(new CScrollButtons(area, this)) {
    area->setWidget(tabs);
    area->setWidgetResizable(true);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    scrollButtons->hide();
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(area);
    row->addWidget(scrollButtons);
    setFixedHeight(kHeight);

    connect(tabs, &CTabStrip::sizeChanged, this, &CVNTabsWnd::UpdateScrollButtons);
    // Only a change that comes from the strip is passed on; a call of SetTabsVisible from outside
    // emits nothing here.
    connect(tabs, &CHTabsWnd::visibleChanged, this, [this](bool visible) {
        SetTabsVisible(visible);
        emit visibleChanged(visible);
    });
}

void CVNTabsWnd::SetTabsVisible(bool visible) {
    tabs->SetExpanded(visible);
    setFixedHeight(visible ? kHeight : kHiddenHeight);
    UpdateScrollButtons();
}

void CVNTabsWnd::UpdateScrollButtons() {
    // Compares with the width of the whole widget, not of the area: the area shrinks when the
    // buttons appear, and the test would then depend on its own result.
    scrollButtons->setVisible(tabs->IsExpanded() && width() < tabs->TabsWidth());
}

void CVNTabsWnd::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    UpdateScrollButtons();
}
