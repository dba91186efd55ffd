/*
 * Shows a grid with a row for each channel, in which the user ticks the beams that it drives. The
 * ticks live in lists of the grid's own, where an empty list stands for all beams. Clicks change
 * these lists and repaint; a profile is written only by CAssignBeamDlg::Apply. The grid holds a
 * reference to the profile, which must outlive it and keep its channels meanwhile, since rows and
 * channels are matched by index.
 */
#include "tarvik/windows/profiles/assign_beam_dlg.h"

#include <QBoxLayout>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QStyle>

#include "common/base/texts.h"
#include "common/profiles/profile.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kCell = 20, kNameWidth = 300, kTicksLeft = kCell + kNameWidth;
constexpr QSize kLargestView(590, 360);

}  // namespace

CAssignBeamWnd::CAssignBeamWnd(const CProfile &shown, QWidget *parent) : QWidget(parent), profile(shown) {
    // Beam numbers that the profile does not have are left out: with 4 beams, {1, 7} becomes {1}.
    // As `opening` is copied afterwards, this does not count as a change.
    for (const auto &channel : *profile.Mode()) {
        std::copy_if(channel->beams.begin(), channel->beams.end(), std::back_inserter(beams.emplace_back()),
                     [this](int beam) { return beam < int(profile.beams.size()); });
    }
    opening = beams;
    setFixedSize(kTicksLeft + kCell * (profile.GetBeamCount() + 1) + 1, kCell * (profile.GetChannelCount() + 1) + 1);
}

QRect CAssignBeamWnd::CellRect(int channel, int column) const {
    // Cells lie 20 apart but are 21 wide, so that neighbours share a border line. Channel 0,
    // column 1 starts at x 340, y 20.
    return {kTicksLeft + kCell * column, kCell * (channel + 1), kCell + 1, kCell + 1};
}

void CAssignBeamWnd::paintEvent(QPaintEvent *event) {
    const QRect area = event->rect();
    QPainter painter(this);
    painter.fillRect(area, CSkinManager::Color(SkinColor::PanelLight));
    painter.fillRect(0, 0, width(), kCell, CSkinManager::Color(SkinColor::PanelDark));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    // The 1 taken off brings in the cell to the left when only the shared line is outdated: at x
    // 340 column 0 is painted too. The first row is found in the same way.
    const int firstColumn = std::max(0, (area.left() - kTicksLeft - 1) / kCell);
    const int lastColumn = std::min(profile.GetBeamCount(), (area.right() - kTicksLeft) / kCell);
    for (int row = (area.top() - 1) / kCell - 1; row < std::min(int(beams.size()), area.bottom() / kCell); ++row) {
        PaintRow(painter, row, firstColumn, lastColumn);
    }
}

void CAssignBeamWnd::PaintRow(QPainter &painter, int row, int firstColumn, int lastColumn) const {
    const QColor lines = CSkinManager::Color(SkinColor::Frame);
    const bool isHeader = row < 0;
    const QRect number = CellRect(row, 0).translated(-kTicksLeft, 0);
    const QRect name(number.topRight(), CellRect(row, 0).bottomLeft());
    painter.drawText(number, Qt::AlignCenter, isHeader ? QStringLiteral("#") : QString::number(row + 1));
    painter.drawText(name.adjusted(5, 0, -5, 0), isHeader ? Qt::AlignCenter : Qt::AlignVCenter,
                     isHeader ? Translate(Text::Channels) : profile.GetChannel(row)->name);
    DrawFrame(painter, number, lines);
    DrawFrame(painter, name, lines);
    for (int column = firstColumn; column <= lastColumn; ++column) {
        const QRect cell = CellRect(row, column);
        DrawFrame(painter, cell, lines);
        if (isHeader) {
            painter.drawText(cell, Qt::AlignCenter, column == 0 ? QStringLiteral("All") : QString::number(column));
            continue;
        }
        const std::vector<int> &driven = BeamsOf(row);
        // Column 0 is ticked for an empty list; column 3 stands for beam 2.
        if (column == 0 ? driven.empty() : std::count(driven.begin(), driven.end(), column - 1) > 0) {
            painter.drawPixmap(cell.topLeft() + QPoint(2, 2), CSkinManager::Picture(Icon16::Tick));
        }
    }
}

void CAssignBeamWnd::mousePressEvent(QMouseEvent *event) {
    const int row = event->y() / kCell - 1;
    const int beam = (event->x() - kTicksLeft) / kCell - 1;
    // The header gives row -1 and the bottom line a row past the last; both rely on GetChannel
    // answering null.
    const CProfileChannel *channel = profile.GetChannel(row);
    // The division rounds towards zero, so without the test of x a click just left of the ticks
    // would count as column 0.
    if (!channel || event->x() < kTicksLeft || beam >= profile.GetBeamCount()) {
        return;
    }
    std::vector<int> &driven = beams[size_t(row)];
    if (beam < 0) {
        driven.clear();
    } else if (const auto found = std::find(driven.begin(), driven.end(), beam); found != driven.end()) {
        driven.erase(found);
    } else {
        driven.push_back(beam);
    }
    // Both channels of a pair drive the same beams.
    if (channel->pair) {
        beams[size_t(channel->pairIndex)] = driven;
    }
    update();
}

CAssignBeamDlg::CAssignBeamDlg(const CProfile &profile, QWidget *parent)
    : CEntryDlg(Translate(Text::Assign), parent), grid(new CAssignBeamWnd(profile, this)) {
    auto *area = new QScrollArea(this);
    area->setAlignment(Qt::AlignCenter);
    area->setWidget(grid);
    // Leaves room for a scroll bar and the frame, so that a small grid fits without scrolling.
    const int border = style()->pixelMetric(QStyle::PM_ScrollBarExtent) + 2 * area->frameWidth();
    area->setFixedSize((grid->size() + QSize(border, border)).boundedTo(kLargestView));
    Content().addWidget(area);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

// Writes by index, so this profile must not have more channels than the grid was made for.
void CAssignBeamDlg::Apply(CProfile &profile) const {
    for (int index = 0; index < profile.GetChannelCount(); ++index) {
        profile.GetChannel(index)->beams = grid->BeamsOf(index);
    }
}
