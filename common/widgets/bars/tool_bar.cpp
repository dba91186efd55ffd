/*
 * A tool bar that moves what doesn't fit into a popup. `items` remembers the cell of each widget,
 * while the widget itself lives either in `bar` or in `expandBar`. Showing and resizing call
 * HideRest(), which masks the bar after the last item that fits and shows the expand button. The
 * button calls Expand(), which moves the rest into the popup; when that closes, PutBack() returns
 * them to their cells.
 */
#include "common/widgets/bars/tool_bar.h"

#include <QBoxLayout>
#include <QPainter>
#include <QPushButton>
#include <climits>
#include <map>

#include "common/widgets/bars/custom_bar.h"
#include "common/widgets/bars/custom_expand_bar.h"
#include "common/widgets/bars/custom_separator.h"
#include "common/widgets/theme_icon.h"

namespace {

// ShowAt() of the expand bar steps back over this button by a constant of its own, so both have to
// change together.
constexpr int kExpandButton = 16;

}  // namespace

CCustomToolBar::CCustomToolBar(bool vertical, int thickness, QWidget *parent)
    : QWidget(parent),
      vertical(vertical),
      bar(new CCustomBar(vertical, thickness, this)),
      expandBar(new CCustomExpandBar(vertical, thickness, this)),
      expandButton(new QPushButton(this)) {
    ShowIcon(expandButton, vertical ? Pic::ExpandDown : Pic::ExpandRight, {kExpandButton, kExpandButton});
    expandButton->setFixedSize(vertical ? QSize(thickness, kExpandButton) : QSize(kExpandButton, thickness));
    expandButton->setAutoDefault(false);
    expandButton->setFocusPolicy(Qt::NoFocus);
    expandButton->hide();
    connect(expandButton, &QPushButton::released, this, &CCustomToolBar::Expand);
    connect(expandBar, &CCustomExpandBar::closed, this, &CCustomToolBar::PutBack);

    auto *line = new QBoxLayout(vertical ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(0);
    line->addWidget(bar);
    line->addStretch();
    line->addWidget(expandButton);
    setSizePolicy(bar->sizePolicy());
    vertical ? setFixedWidth(thickness) : setFixedHeight(thickness);
}

void CCustomToolBar::AddItem(QWidget *widget, int row, int column, int rowSpan, int columnSpan) {
    const bool spans = rowSpan > 0 && columnSpan > 0;
    items.push_back({widget, row, column, spans ? rowSpan : 1, spans ? columnSpan : 1});
    // A new widget isn't a child of the bar yet, so PutBack() also does the first placing.
    PutBack();
}

void CCustomToolBar::AddSeparator(int row, int column, int rowSpan, int columnSpan) {
    // The lines run across the bar, so a vertical bar needs horizontal ones.
    AddItem(new CCustomSeparator(vertical, 10, 4), row, column, rowSpan, columnSpan);
}

int CCustomToolBar::Place(const Item &item) const {
    return vertical ? item.row : item.column;
}

/// 0 beside the first line along the bar.
int CCustomToolBar::ItemLength(const Item &item) const {
    if ((vertical ? item.column : item.row) != 0) {
        return 0;
    }
    return vertical ? item.widget->height() : item.widget->width();
}

int CCustomToolBar::TotalLength() const {
    const int room = Theme().Metric(Met::ToolBarSpacing);
    int length = 2 * room;
    for (const Item &item : items) {
        const int itemLength = ItemLength(item);
        // An item beside the first line adds neither length nor spacing. With a spacing of 4, two
        // items of 24 give 8 + 28 + 28 = 64.
        length += itemLength > 0 ? itemLength + room : 0;
    }
    return length;
}

void CCustomToolBar::PutBack() {
    for (const Item &item : items) {
        // Adding a widget to a layout makes it a child of that layout's window part, so the parent
        // tells where it is now. Those already in the bar are left alone.
        if (item.widget->parentWidget() != bar) {
            bar->AddWidget(item.widget, item.row, item.column, item.rowSpan, item.columnSpan);
        }
    }
}

CCustomToolBar::Rest CCustomToolBar::FindRest() const {
    // Sorted by place, whatever the order in which the items were added.
    std::map<int, int> lengths;
    for (const Item &item : items) {
        lengths[Place(item)] += ItemLength(item);
    }
    const int room = Theme().Metric(Met::ToolBarSpacing);
    const int end = (vertical ? height() : width()) - kExpandButton;
    int begin = room;
    for (const auto &[place, length] : lengths) {
        // With a width of 100, a spacing of 4 and four items of 24, `end` is 84. The items begin
        // at 4, 32, 60 and 88; the third ends at exactly 84 and fits, the fourth doesn't, so the
        // result is place 3 and begin 88.
        if (begin + length > end) {
            return {place, begin};
        }
        begin += length + room;
    }
    // No place reaches INT_MAX, so Expand() would move nothing.
    return {INT_MAX, begin};
}

void CCustomToolBar::Expand() {
    expandBar->Clear();
    const int first = FindRest().place;
    for (const Item &item : items) {
        if (Place(item) < first) {
            continue;
        }
        // Shifted along the bar so that the popup's grid starts at 0: with `first` at 3, columns 3
        // and 4 become 0 and 1. The position across the bar stays.
        expandBar->AddItem(item.widget, item.row - (vertical ? first : 0), item.column - (vertical ? 0 : first),
                           item.rowSpan, item.columnSpan, ItemLength(item));
    }
    expandBar->ShowAt(mapToGlobal(vertical ? QPoint(0, height()) : QPoint(width(), 0)));
}

void CCustomToolBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // Seen behind the bar's end and where the mask cuts it off.
    PaintToolBar(painter, size(), vertical, true);
}

void CCustomToolBar::showEvent(QShowEvent *event) {
    // The bar's size policy is Ignored along its length, so the layout could squeeze it. The
    // minimum holds it at full length, and the window cuts off the end.
    vertical ? bar->setMinimumHeight(TotalLength()) : bar->setMinimumWidth(TotalLength());
    HideRest();
    QWidget::showEvent(event);
}

void CCustomToolBar::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    // Closing an open popup emits closed(), so PutBack() has returned the items before the mask is
    // set again.
    expandBar->hide();
    HideRest();
}

/// The items keep their sizes. One that isn't seen as a whole isn't seen at all, unless it is the first.
void CCustomToolBar::HideRest() {
    // Needed besides FindRest(), which leaves room for the button even when there is none. At a
    // width of 120, the four items of 24 from above have a total of 120 and all stay, though
    // FindRest() would stop at the fourth.
    const bool hasRest = (vertical ? height() : width()) < TotalLength();
    const int begin = FindRest().begin;
    expandButton->setVisible(hasRest);
    // `begin` is still the spacing when not even the first place fits. A mask would then leave
    // nothing to see, so the first item is shown cut off instead.
    if (hasRest && begin > Theme().Metric(Met::ToolBarSpacing)) {
        bar->setMask(vertical ? QRect(0, 0, width(), begin) : QRect(0, 0, begin, height()));
    } else {
        bar->clearMask();
    }
}
