/*
 * Paints a grid of 260 numbered universe cells in their colours and toggles marks on them by
 * click, inside a narrow framed panel. Painting and hit-testing share CellRect, so both follow the
 * height that the scroll area gives. The marks are a set of zero-based universe numbers, which
 * clicks and ClearMarks change and the next paint reads.
 */
#include "grelmo/windows/patch/parts/universes_clr_ctrl.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QVBoxLayout>

#include "common/widgets/frame.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kColumns = 13, kRows = 20, kColumnWidth = 34;
constexpr QRgb kGround = 0x3E3E3E, kInnerFrame = 0x555555;

}  // namespace

CUniversesClrArea::CUniversesClrArea(QWidget *parent) : QWidget(parent) {
    setFixedWidth(kColumns * kColumnWidth);
}

// Universes run down the columns, 20 to each. The pixels that the division leaves over go to the
// top rows, one each, so the cells fill the height without gaps: at height 410 the remainder is
// 10, and universe 25 (column 1, row 5) gets x 34, top 105 and height 21.
QRect CUniversesClrArea::CellRect(int universe) const {
    const auto top = [this](int row) { return row * (height() / kRows) + std::min(row, height() % kRows); };
    const int row = universe % kRows;
    return {universe / kRows * kColumnWidth, top(row), kColumnWidth, top(row + 1) - top(row)};
}

void CUniversesClrArea::ClearMarks() {
    marked.clear();
    update();
}

void CUniversesClrArea::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int universe = 0; universe < kColumns * kRows; ++universe) {
        const bool isMarked = marked.count(universe) > 0;
        const QColor ink = CSkinManager::Color(isMarked ? SkinColor::Text : SkinColor::Frame);
        DrawBox(painter, CellRect(universe),
                isMarked ? CSkinManager::Color(SkinColor::Dialog) : UniverseColor(universe), ink);
        painter.setPen(ink);
        painter.drawText(CellRect(universe), Qt::AlignCenter, QStringLiteral("#%1").arg(universe + 1));
    }
}

void CUniversesClrArea::mousePressEvent(QMouseEvent *event) {
    for (int universe = 0; universe < kColumns * kRows; ++universe) {
        if (CellRect(universe).contains(event->pos())) {
            // Nothing erased means that it was unmarked. The set changes before the signal, so a
            // slot that calls ClearMarks at once drops this mark too.
            if (marked.erase(universe) == 0) {
                marked.insert(universe);
            }
            emit universePressed(universe);
            update();
        }
    }
}

CUniversesClrCtrl::CUniversesClrCtrl(QWidget *parent) : QWidget(parent), area(new CUniversesClrArea(this)) {
    setFixedWidth(158);
    auto *scroll = new QScrollArea(this);
    // The area takes the viewport's height, while its fixed width of 442 overflows the panel and
    // scrolls.
    scroll->setWidgetResizable(true);
    scroll->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    scroll->setFocusPolicy(Qt::NoFocus);
    scroll->setWidget(area);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 52, 10, 10);
    column->addWidget(scroll);
}

void CUniversesClrCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), QColor(kGround), CSkinManager::Color(SkinColor::Frame));
    DrawFrame(painter, rect().adjusted(1, 1, -1, -1), kInnerFrame);
    painter.drawPixmap((width() - 32) / 2, 10, CSkinManager::Picture(Icon32::UniverseMark));
}
