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
    PutBack();
}

void CCustomToolBar::AddSeparator(int row, int column, int rowSpan, int columnSpan) {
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
        length += itemLength > 0 ? itemLength + room : 0;
    }
    return length;
}

void CCustomToolBar::PutBack() {
    for (const Item &item : items) {
        if (item.widget->parentWidget() != bar) {
            bar->AddWidget(item.widget, item.row, item.column, item.rowSpan, item.columnSpan);
        }
    }
}

/// The first place along the bar whose item has no room beside the expand button; behind all others if there is none.
int CCustomToolBar::FirstHiddenPlace() const {
    std::map<int, int> lengths;
    for (const Item &item : items) {
        lengths[Place(item)] += ItemLength(item);
    }
    const int room = Theme().Metric(Met::ToolBarSpacing);
    int free = (vertical ? height() : width()) - kExpandButton - room;
    for (const auto &[place, length] : lengths) {
        free -= length;
        if (free < 0) {
            return place;
        }
        free -= room;
    }
    return INT_MAX;
}

void CCustomToolBar::Expand() {
    expandBar->Clear();
    const int first = FirstHiddenPlace();
    for (const Item &item : items) {
        if (Place(item) < first) {
            continue;
        }
        expandBar->AddItem(item.widget, item.row - (vertical ? first : 0), item.column - (vertical ? 0 : first),
                           item.rowSpan, item.columnSpan, ItemLength(item));
    }
    expandBar->ShowAt(mapToGlobal(vertical ? QPoint(0, height()) : QPoint(width(), 0)));
}

void CCustomToolBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    PaintToolBar(painter, size(), vertical, true);
}

void CCustomToolBar::showEvent(QShowEvent *event) {
    // The items keep their sizes; what has no room is cut off instead.
    vertical ? bar->setMinimumHeight(TotalLength()) : bar->setMinimumWidth(TotalLength());
    QWidget::showEvent(event);
}

void CCustomToolBar::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    expandBar->hide();
    expandButton->setVisible((vertical ? height() : width()) < TotalLength());
}
