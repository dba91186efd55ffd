#include "grelmo/windows/selections/dock_blend_modes_wnd.h"

#include <QHBoxLayout>

#include "grelmo/effects/blend_modes.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/buttons/blend_modes_wnd.h"

namespace {

constexpr int kTitleIconSize = 16, kBottomMargin = 2;

}  // namespace

CDockBlendModesWnd::CDockBlendModesWnd(QWidget *parent)
    : OLDockWidget("Blending", "Blending", parent, kTitleIconSize), chooser(new CBlendModesWnd) {
    AddTitleSpacer();
    AddTitleButtons();

    auto *content = new QWidget(this);
    content->setFixedHeight(chooser->height() + kBottomMargin);
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(0, 0, 0, kBottomMargin);
    row->addWidget(chooser, 0, Qt::AlignCenter);
    setWidget(content);
    connect(chooser, &CBlendModesWnd::selChanged, this, &CDockBlendModesWnd::OnBlendModeChanged);
}

void CDockBlendModesWnd::OnBlendModeChanged(int row) {
    CCurrentChoices &choices = GetProject()->choices;
    const QPainter::CompositionMode mode = kBlendModes[row].mode;
    choices.SetBlendMode(mode == choices.BlendMode() ? QPainter::CompositionMode_SourceOver : mode);
    ShowMode();
}

void CDockBlendModesWnd::ProjectLoaded(bool) {
    ShowMode();
}

void CDockBlendModesWnd::ShowMode() {
    chooser->SetSelected(GetBlendModeRow(GetProject()->choices.BlendMode()));
}
