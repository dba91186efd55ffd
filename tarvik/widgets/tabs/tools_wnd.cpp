/*
 * Lays out the tab strip with a button below it on the left and the scroll area for the tool on
 * the right. The panel connects no signal of the tabs itself. SetContent and TakeContent hand the
 * former tool back, and the caller then has to keep or delete it.
 */
#include "tarvik/widgets/tabs/tools_wnd.h"

#include <QBoxLayout>
#include <QPushButton>

#include "common/widgets/theme.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/vn_scroll_area.h"

namespace {

constexpr int kContentWidth = 462;  // all live commands, in two lines
constexpr int kLeastHeight = 244;   // all tabs and the button below them

}  // namespace

CToolsWnd::CToolsWnd(QWidget *parent)
    : QWidget(parent), tabs(new CVTabsWnd(this)), button(new QPushButton(this)), content(new CVNScrollArea(this)) {
    OfferTip(button, Text::Add);
    button->setFlat(true);
    button->setIconSize({32, 32});
    button->setFocusPolicy(Qt::NoFocus);
    content->setWidgetResizable(true);
    content->setMinimumWidth(kContentWidth);
    setMinimumHeight(kLeastHeight);

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    auto *column = new QVBoxLayout;
    column->setSpacing(0);
    column->addWidget(tabs, 1);
    column->addWidget(button);
    row->addLayout(column);
    row->addWidget(content);

    // The strip's width depends on the skin, so the button is resized together with its icon. The
    // strip connected itself to the same signal in its constructor, thus earlier, and slots run in
    // the order of connection: its new width is already set here.
    const auto showSkin = [this] {
        button->setIcon(CSkinManager::Picture(Icon32::Add));
        button->setFixedSize(tabs->width(), 39);
    };
    showSkin();
    connect(&Theme(), &CTheme::changed, this, showSkin);
}

QWidget *CToolsWnd::SetContent(QWidget *tool, Qt::Alignment alignment, Qt::ScrollBarPolicy horizontalBar) {
    return ExchangeContent(*content, tool, alignment, horizontalBar);
}

QWidget *CToolsWnd::TakeContent() {
    return ExchangeContent(*content, nullptr);
}
