/*
 * Offers the symbols of each fixture type on a tab of its own and reports the user's choice as a
 * type and a symbol. The index of a tab is the fixture type and the row in its list is the symbol,
 * so no other mapping is kept. ShowSymbol sets both from outside without emitting chosen; a change
 * of tab goes through it too, then emits once.
 */
#include "tarvik/windows/profiles/look/symbol_tabs.h"

#include <QListWidget>
#include <QTabBar>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/form.h"
#include "common/widgets/tables/delegates.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

/// By fixture type.
constexpr struct {
    // The order is that of the fixture type numbers, as the position here becomes the index of the
    // tab.
    Text title;
    int symbols;
} kTypes[] = {{Text::Led, 7},        {Text::Traditional, 4}, {Text::Scanner, 3},
              {Text::MovingHead, 8}, {Text::Laser, 1},       {Text::Other, 6}};
// Symbols are numbered in blocks of 8 per type, even where a type has fewer: type 2, row 1 is
// symbol 2 * 8 + 1 = 17. No entry of kTypes may exceed 8, or it would run into the next block.
constexpr int kSymbolsPerType = 8, kSymbolSize = 48;
constexpr QSize kSize(410, 90);

}  // namespace

QListWidget *NewIconList(int entries, int iconSize, QWidget *parent) {
    auto *list = new QListWidget(parent);
    list->setViewMode(QListView::IconMode);
    list->setMovement(QListView::Static);
    list->setResizeMode(QListView::Adjust);
    list->setIconSize({iconSize, iconSize});
    list->setItemDelegate(new CFrameDelegate(list));
    list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    list->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    list->setFocusPolicy(Qt::NoFocus);
    for (int row = 0; row < entries; ++row) {
        auto *item = new QListWidgetItem(list);
        item->setSizeHint({iconSize + 2, iconSize + 4});
    }
    return list;
}

CSymbolTabs::CSymbolTabs(QWidget *parent) : QTabWidget(parent) {
    setFixedSize(kSize);
    for (const auto &type : kTypes) {
        QListWidget *list = NewIconList(type.symbols, kSymbolSize, this);
        addTab(list, {});
        connect(list, &QListWidget::currentRowChanged, this, [this](int row) { emit chosen(currentIndex(), row); });
    }
    // Connected after the tabs have been added, since adding the first one already changes the
    // current tab. ShowSymbol keeps the list's row change from emitting chosen, so the line after
    // it emits the only one.
    connect(this, &QTabWidget::currentChanged, this, [this](int type) {
        ShowSymbol(type, 0);
        emit chosen(type, 0);
    });
    Form::Follow(this, [this] { ShowLook(); });
}

QListWidget &CSymbolTabs::List(int fixtureType) const {
    return *static_cast<QListWidget *>(widget(fixtureType));
}

void CSymbolTabs::ShowLook() {
    for (int type = 0; type < count(); ++type) {
        setTabText(type, Translate(kTypes[type].title));
    }
    // After the titles are set, because their length in the current language decides how wide the
    // tab bar wants to be.
    setFixedWidth(std::max(kSize.width(), tabBar()->sizeHint().width()));
    for (int type = 0; type < count(); ++type) {
        for (int row = 0; row < List(type).count(); ++row) {
            List(type).item(row)->setIcon(CSkinManager::FixtureSymbol(type * kSymbolsPerType + row));
        }
    }
}

void CSymbolTabs::ShowSymbol(int fixtureType, int symbol) {
    // Blocks the signals of this widget, not those of the lists: their row changes still reach the
    // lambda, but its chosen goes nowhere.
    const QSignalBlocker blocker(this);
    setCurrentIndex(fixtureType);
    // Goes by the current tab, which stays as it was if the given type has no tab, so there is a
    // list in either case.
    List(currentIndex()).setCurrentRow(symbol);
}
