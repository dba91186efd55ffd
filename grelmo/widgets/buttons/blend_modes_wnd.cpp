/*
 * Shows the blend modes as a grid in which the row of kBlendModes is also the button's index. The
 * constructor fills the grid through the free function, which can fill other grids too. A press
 * with any mouse button selects and reports at once.
 */
#include "grelmo/widgets/buttons/blend_modes_wnd.h"

#include <QMouseEvent>

#include "common/base/nth.h"
#include "common/widgets/frame.h"
#include "grelmo/effects/blend_modes.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kLines = 2;
constexpr ButtonGridLook kLook{{60, 30}, 10, 10};

}  // namespace

void AddBlendModeButtons(OLButtonsWnd &grid) {
    for (int row = 0; row < kBlendModeCount; ++row) {
        // Counts on from Multiply, so the pictures must stand in the same order as kBlendModes.
        grid.AddButton(CSkinManager::Picture(Nth(Icon60::Multiply, row)), kBlendModes[row].name);
    }
    // The division drops a remainder, so the number of modes has to be a multiple of kLines.
    grid.SetGrid(kLines, kBlendModeCount / kLines);
}

CBlendModesWnd::CBlendModesWnd(QWidget *parent) : OLButtonsWnd(kLook, parent) {
    AddBlendModeButtons(*this);
}

QColor CBlendModesWnd::Ground() const {
    return CSkinManager::Color(SkinColor::Dialog);
}

void CBlendModesWnd::PaintButton(QPainter &painter, int index, const QPixmap &picture) const {
    if (index == Selected()) {
        DrawBox(painter, ButtonRect(index), CSkinManager::Color(SkinColor::Selected),
                CSkinManager::Color(SkinColor::SelectionFrame));
    }
    painter.drawPixmap(ButtonRect(index), picture);
}

void CBlendModesWnd::mousePressEvent(QMouseEvent *event) {
    Choose(ButtonAt(event->pos()));
}
