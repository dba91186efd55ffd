/*
 * Surrounds a set of channel cells with buttons for the universes and a bar for the pages. In the
 * bar, buttons, presses and drags all end in TurnTo, which keeps the page in range and signals
 * only real changes. The tab passes these on to the cells. Bar and cells both begin at page 0, so
 * they agree before the first signal.
 */
#include "sorvane/pages/channels/channels_grid_tab.h"

#include <QMouseEvent>
#include <QPainter>

#include "sorvane/pages/channels/channel_cells.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

constexpr int kPages = kChannels / CChannelCells::kPerPage;

}  // namespace

CChannelsScrollBar::CChannelsScrollBar(QWidget *parent) : QWidget(parent) {
    setFixedHeight(BarHeight());
    auto *back = new CButton(Icon::Left, BarHeight(), tr("Previous channels"), this);
    auto *forth = new CButton(Icon::Right, BarHeight(), tr("Next channels"), this);
    setLayout(Row({back, kStretch, forth}));
    connect(back, &CButton::pressed, this, [this] { TurnTo(page - 1); });
    connect(forth, &CButton::pressed, this, [this] { TurnTo(page + 1); });
}

QRect CChannelsScrollBar::Track() const {
    // Leaves a square at each end for the buttons, and a fifth of the height free above and below.
    return rect().adjusted(height(), height() / 5, -height(), -height() / 5);
}

void CChannelsScrollBar::TurnTo(int newPage) {
    newPage = std::clamp(newPage, 0, kPages - 1);
    // The exchange stores the new page and returns the old one, so a drag within one page, or a
    // button at either end, causes no signal.
    if (std::exchange(page, newPage) != newPage) {
        update();
        emit pageMoved(page);
    }
}

void CChannelsScrollBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRect track = Track();
    const double radius = track.height() / 2.0;
    const int length = height() * 8 / 5;
    // Divided by one less than the pages, so that the last page puts the thumb at the right end.
    // With 16 pages, a track of 800 and a thumb of 80, page 5 starts 720 * 5 / 15 = 240 from the
    // left.
    const QRect thumb(track.left() + (track.width() - length) * page / (kPages - 1), track.top(), length,
                      track.height());
    painter.setPen(Qt::NoPen);
    painter.setBrush(kBarColor);
    painter.drawRoundedRect(track, radius, radius);
    painter.setBrush(Qt::white);
    painter.drawRoundedRect(thumb, radius, radius);
    painter.setPen(kBarColor);
    painter.setFont(BoldFont(12));
    // Page 5 starts at channel 160 counted from 0, and reads "161 - 192".
    const int first = page * CChannelCells::kPerPage;
    painter.drawText(thumb, Qt::AlignCenter,
                     QStringLiteral("%1 - %2").arg(first + 1).arg(first + CChannelCells::kPerPage));
}

void CChannelsScrollBar::mousePressEvent(QMouseEvent *event) {
    mouseMoveEvent(event);
}

void CChannelsScrollBar::mouseMoveEvent(QMouseEvent *event) {
    // The track is split into equal parts: 260 into a track of 800 gives 260 * 16 / 800 = 5.
    // Points beyond its ends are left to the clamp in TurnTo.
    TurnTo((event->x() - Track().left()) * kPages / Track().width());
}

CChannelsGridTab::CChannelsGridTab(CChannelCells *cells, QWidget *parent) : QWidget(parent) {
    auto *universes = new CChoice(this);
    std::vector<LayoutItem> buttons;
    for (int i = 0; i < kUniverses; ++i) {
        buttons.emplace_back(
            universes->Add(Nth(Icon::Connector1, i), Nth(Icon::Connector1Green, i), tr("Universe %1").arg(i + 1)));
    }
    auto *pager = new CChannelsScrollBar(this);
    setLayout(Column({Row(buttons, Margin() / 2), {cells, 1}, pager}, Margin() / 2));
    connect(universes, &CChoice::chosen, cells, [cells](int index) { cells->ShowUniverse(index); });
    connect(pager, &CChannelsScrollBar::pageMoved, cells, [cells](int page) { cells->ShowPage(page); });
}

}  // namespace sorvane
