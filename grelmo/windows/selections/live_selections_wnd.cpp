/*
 * Shows what plays outside the saved selections, one button per entry. Refresh copies the entries
 * from the play slots and lays the buttons out anew. Painting and presses work on those copies, so
 * a press looks the areas up in the project again before it chooses them.
 */
#include "grelmo/windows/selections/live_selections_wnd.h"

#include <QPainter>

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/selections/selection_preview.h"
#include "grelmo/windows/selections/selections_wnd.h"

namespace {

constexpr QRgb kWatermark = 0x5A5A5A;
constexpr int kWatermarkPixels = 80;

bool IsSaved(const CMatrixSelection &selection) {
    const auto &saved = GetProject()->content.selections;
    return std::any_of(saved.begin(), saved.end(), [&selection](const auto &one) { return one->IsSame(selection); });
}

}  // namespace

CLiveSelectionsWnd::CLiveSelectionsWnd(QWidget *parent) : CButtonPanel(CSelectionsWnd::kCell, {}, parent) {
    setAcceptDrops(false);
}

void CLiveSelectionsWnd::Refresh() {
    shown.clear();
    const CPlaySlots &playSlots = GetProject()->playSlots;
    for (int slot = 0; slot < playSlots.Count(); ++slot) {
        // A selection has several slots while others play between them.
        const CSceneRenderer *top = playSlots.At(slot)->Top();
        if (top && !IsSaved(top->Selection()) && playSlots.IsOnTop(*top)) {
            shown.push_back({CMatrixSelection(), ScenePicture(top->scene)});
            shown.back().selection.CopyAreas(top->Selection());
            // Without a name PaintSelectionButton leaves the whole inner height of the button to
            // the preview.
            shown.back().selection.showName = false;
        }
    }
    Relayout();
}

void CLiveSelectionsWnd::PaintGround(QPainter &painter) const {
    QFont font(QStringLiteral("Arial"), -1, QFont::ExtraBold);
    // A panel 150 wide gets letters of 50 pixels, and from a width of 240 on they stay at 80. The
    // lower bound is needed because a width below 3 gives 0, which is no valid pixel size.
    font.setPixelSize(std::clamp(width() / 3, 1, kWatermarkPixels));
    painter.setFont(font);
    painter.setPen(QColor(kWatermark));
    painter.drawText(rect(), Qt::AlignCenter, QStringLiteral("LIVE"));
}

void CLiveSelectionsWnd::PaintButton(QPainter &painter, int index, const QRect &rect) const {
    PaintSelectionButton(painter, rect, shown[size_t(index)].selection, shown[size_t(index)].picture);
}

void CLiveSelectionsWnd::Pressed(const QMouseEvent &) {
    if (Selected() < 0) {
        return;
    }
    const CProject &project = *GetProject();
    const CMatrixSelection &pressed = shown[size_t(Selected())].selection;
    // A press on the current one goes back to the whole selection, as with the saved buttons.
    if (pressed.IsSame(project.choices.Selection())) {
        ChooseWholeSelection();
    } else if (const int slot = project.playSlots.FindPlaySelection(pressed); slot >= 0) {
        ChooseAreas(*project.playSlots.At(slot)->Selection());
    } else {
        AnnounceSelection();  // it has ended since, and its button goes
    }
}
