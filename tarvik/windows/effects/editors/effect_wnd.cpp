/*
 * Holds what the effect editors share: the arrangement of their panes, their sliders, and the
 * computing of frames in the background. Bind attaches the effect to its target and drops the old
 * frames, Recompute starts the worker on a copy, and the result reaches the subclass through
 * Computed. At most one computation runs at a time; later changes only set a flag that starts one
 * more run.
 */
#include "tarvik/windows/effects/editors/effect_wnd.h"

#include <QPainter>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/effects/controls/effect_cursor.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"
#include "tarvik/windows/levels_window.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kLeastSecondWidth = 360;
constexpr int kLeastWidthForFiveTiles = 520;

}  // namespace

// The reference is taken before the pointer moves into the runtime; the effect itself stays at the
// same place, so the reference remains good.
CEffectWnd::CEffectWnd(std::unique_ptr<CEffect> effect)
    : runtime(GetShow()->effectRuntime), edited(*effect), panes(NewEffectColumn({}, 0)) {
    runtime.SetEffect(std::move(effect));
    setLayout(panes);
}

// Defaults for editors that have no use for these calls.
void CEffectWnd::SetPosition(int, int) {}
void CEffectWnd::UseTool(EffectTool) {}
void CEffectWnd::LimitLength(int) {}
void CEffectWnd::PlaceTiles() {}
void CEffectWnd::Computed(CEffectRuntime &) {}

int CEffectWnd::Tick(int) {
    return -1;
}

// --- Its parts

void CEffectWnd::SetPane(QLayout *content) {
    panes->addLayout(content);
}

void CEffectWnd::SetPanes(QWidget *first, QWidget *second) {
    panes->addWidget(first);
    panes->addWidget(second, 1);
}

void CEffectWnd::ArrangeFor(int width) {
    // PlaceTiles is called only when the width crosses the limit. Since `narrow` begins as false,
    // a subclass has to lay out its tiles for a wide window at first.
    if (narrow != (width < kLeastWidthForFiveTiles)) {
        narrow = !narrow;
        PlaceTiles();
    }
    if (panes->count() < 2) {
        return;
    }
    // If the first pane needs 300 and the second 200, the second still counts as 360: from a width
    // of 660 on they stand side by side.
    const int needed =
        panes->itemAt(0)->minimumSize().width() + std::max(panes->itemAt(1)->minimumSize().width(), kLeastSecondWidth);
    panes->setDirection(needed <= width ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
}

CEffectCursor *CEffectWnd::Cursor() {
    if (!cursorBox) {
        cursorBox = new CEffectCursor(this);
    }
    return cursorBox;
}

CEffectSlider *CEffectWnd::NewSlider(const Form::CCaption &label, Icon32 icon, std::pair<int, int> range, int value,
                                     const std::function<void(int)> &change) {
    auto *tile = new CEffectSlider(label, icon, this);
    tile->SetRange(range.first, range.second);
    tile->SetValue(value, false);
    Cursor()->Serve(*tile);
    // Connected after the value is set, so the opening value never reaches `change` as if the user
    // had chosen it.
    connect(tile, &CEffectSlider::valueChanged, this, change);
    return tile;
}

void CEffectWnd::paintEvent(QPaintEvent *) {
    QPainter(this).fillRect(rect(), CSkinManager::Color(SkinColor::PanelLight));
}

// --- Its frames

void CEffectWnd::Bind(CMatrix *matrix) {
    // A result for the former target must not arrive after the new binding.
    StopComputing();
    CEffectWorker::Discard(runtime);
    edited.SetMatrix(matrix);
    GetShow()->effectBinding.BindEffect(edited);
}

void CEffectWnd::Recompute() {
    // Three changes during one run set the same flag and so cost one further run, not three.
    isOutdated = computing;
    if (computing) {
        return;
    }
    computing = true;
    worker.Start(CloneEffect(&edited), [this](CEffectRuntime &computed) {
        // Cleared before Computed, so that a Recompute called from there starts at once instead of
        // just setting the flag.
        computing = false;
        Computed(computed);
        if (isOutdated) {
            Recompute();
        }
    });
}

void CEffectWnd::StopComputing() {
    worker.Cancel();
    computing = isOutdated = false;
}

void CEffectWnd::DropFrames() {
    CEffectWorker::Discard(runtime);
    runtime.RebuildCells();
}

void CEffectWnd::Finish() {
    // Frames still being computed mean that those in the runtime belong to older settings, so they
    // are dropped rather than kept.
    if (computing) {
        StopComputing();
        DropFrames();
    }
}

// --- Its channels

void CEffectWnd::ShowEffectChannels(const EffectChannels &channels) {
    for (CLevelsWindow *window : GetMainWnd().Windows().LevelsWindows()) {
        window->ShowEffectChannels(channels);
    }
}

void CEffectWnd::MarkChannelType(int channelType) {
    GetShow()->effectMarks.SelectEffectChannelType(channelType);
    ShowEffectChannels({EffectChannels::OfType, channelType});
}
