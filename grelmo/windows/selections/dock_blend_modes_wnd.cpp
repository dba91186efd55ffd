/*
 * Keeps a grid of blend modes in step with the project's current choice and fits it to the dock's
 * width. Clicks go to the project first, and the grid is then set from what the project holds.
 */
#include "grelmo/windows/selections/dock_blend_modes_wnd.h"

#include <QHBoxLayout>

#include "grelmo/effects/blend_modes.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/buttons/blend_modes_wnd.h"

namespace {

constexpr int kTitleIconSize = 16, kBottomMargin = 2;
constexpr int kWideRows = 2, kNarrowRows = 3;

}  // namespace

CDockBlendModesWnd::CDockBlendModesWnd(QWidget *parent)
    : OLDockWidget("Blending", Text::Blending, parent, kTitleIconSize), chooser(new CBlendModesWnd) {
    AddTitleSpacer();
    AddTitleButtons();

    setWidget(new QWidget(this));
    widget()->setPalette(QPalette(CSkinManager::Color(SkinColor::Dialog)));  // the chooser's own ground
    widget()->setAutoFillBackground(true);
    auto *row = new QHBoxLayout(widget());
    row->setContentsMargins(0, 0, 0, kBottomMargin);
    row->setSizeConstraint(QLayout::SetNoConstraint);
    row->addWidget(chooser, 0, Qt::AlignCenter);
    // Measured before SetRows makes the grid narrower. The minimum width below is taken after it,
    // so the dock can shrink to three rows.
    wideWidth = chooser->width();
    SetRows(kNarrowRows);
    widget()->setMinimumWidth(chooser->width());
    connect(chooser, &CBlendModesWnd::selChanged, this, &CDockBlendModesWnd::OnBlendModeChanged);
}

void CDockBlendModesWnd::resizeEvent(QResizeEvent *event) {
    OLDockWidget::resizeEvent(event);
    SetRows(widget()->width() >= wideWidth ? kWideRows : kNarrowRows);
}

void CDockBlendModesWnd::SetRows(int rows) {
    // Every mode has a cell only if the count divides by both 2 and 3: 12 modes would give 6 or 4
    // columns.
    chooser->SetGrid(rows, kBlendModeCount / rows);
    widget()->setFixedHeight(chooser->height() + kBottomMargin);
}

void CDockBlendModesWnd::OnBlendModeChanged(int row) {
    CCurrentChoices &choices = GetProject()->choices;
    const QPainter::CompositionMode mode = kBlendModes[row].mode;
    // Choosing the current mode again switches back to plain SourceOver.
    choices.SetBlendMode(mode == choices.BlendMode() ? QPainter::CompositionMode_SourceOver : mode);
    ShowMode();
}

void CDockBlendModesWnd::ProjectLoaded(bool) {
    ShowMode();
}

void CDockBlendModesWnd::ShowMode() {
    chooser->SetSelected(GetBlendModeRow(GetProject()->choices.BlendMode()));
}
