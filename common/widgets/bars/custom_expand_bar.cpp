/*
 * A popup that takes over widgets from a tool bar and sizes itself by the sum of their lengths.
 * One showing runs through Clear(), an AddItem() for each widget and then ShowAt(), which needs
 * the finished sum.
 */
#include "common/widgets/bars/custom_expand_bar.h"

#include <QBoxLayout>
#include <QGridLayout>
#include <QGuiApplication>
#include <QPainter>
#include <QScreen>

#include "common/widgets/theme.h"

namespace {

constexpr int kEmptyLength = 12;
constexpr int kExpandButton = 16;

}  // namespace

CCustomExpandBar::CCustomExpandBar(bool vertical, int thickness, QWidget *parent)
    : CGrabPopup(parent), vertical(vertical), thickness(thickness), length(kEmptyLength), grid(new QGridLayout) {
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    auto *line = new QBoxLayout(vertical ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    line->setContentsMargins(0, 0, 0, 0);
    line->setSpacing(0);
    // The stretches at both ends share what the window has beyond its items, so kEmptyLength
    // becomes free room around them.
    line->addStretch();
    line->addLayout(grid);
    line->addStretch();
}

void CCustomExpandBar::Clear() {
    length = kEmptyLength;
}

void CCustomExpandBar::AddItem(QWidget *widget, int row, int column, int rowSpan, int columnSpan, int itemLength) {
    grid->addWidget(widget, row, column, rowSpan, columnSpan);
    // Items that lie beside others across the bar come with 0, so that their place counts once.
    length += itemLength;
}

void CCustomExpandBar::ShowAt(const QPoint &place) {
    QRect area(place, vertical ? QSize(thickness, length) : QSize(length, thickness));
    const QScreen *screen = QGuiApplication::screenAt(parentWidget()->mapToGlobal(QPoint()));
    if (screen && !screen->availableGeometry().contains(area)) {
        // Steps back over itself and the button. With a length of 112 and a place at 800 it covers
        // 672 to 784, and the button keeps 784 to 800.
        const int back = -length - kExpandButton;
        area.translate(vertical ? 0 : back, vertical ? back : 0);
    }
    setFixedSize(area.size());
    CGrabPopup::ShowAt(area);
}

void CCustomExpandBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::PopUp));
    if (Theme().Metric(Met::ToolBarPaint) == kFramedToolBar) {
        painter.setPen(Theme().Color(Col::Frame));
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }
}
