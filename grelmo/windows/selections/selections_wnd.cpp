/*
 * Manages the project's saved selections as a panel of buttons. A press is sorted out in Pressed,
 * which chooses the selection, edits it, drags it or opens the menu. The commands work on the
 * selected button, change the list in the project, mark the project as modified and then announce
 * the selection where its areas may have changed. The selected button belongs to this panel,
 * whereas the current selection belongs to the project; the two may differ.
 */
#include "grelmo/windows/selections/selections_wnd.h"

#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/selections/edit_selection_dlg.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/selections/selection_preview.h"

namespace {

OwnedList<CMatrixSelection> &Selections() {
    return GetProject()->content.selections;
}

bool IsCurrent(const CMatrixSelection &selection) {
    return selection.IsSame(GetProject()->choices.Selection());
}

QPixmap PictureOn(const CMatrixSelection &selection) {
    const std::vector<CSceneRenderer *> playing = GetProject()->playSlots.PlayingOn(selection);
    // Of several scenes the last in the list gives the picture.
    return playing.empty() ? QPixmap() : ScenePicture(playing.back()->scene);
}

}  // namespace

CSelectionsWnd::CSelectionsWnd(QWidget *parent) : CButtonPanel(kCell, QString::fromLatin1(kDragFormat), parent) {}

int CSelectionsWnd::Count() const {
    // Without a project there is no list to ask, and a count of 0 keeps the panel from asking for
    // any button.
    return GetProject() ? Selections().Count() : 0;
}

GridButton &CSelectionsWnd::PlaceOf(int index) const {
    return Selections().At(index)->button;
}

QColor CSelectionsWnd::ColorOf(int index) const {
    return Selections().At(index)->color;
}

QString CSelectionsWnd::NameOf(int index) const {
    return Selections().At(index)->name;
}

CMatrixSelection &CSelectionsWnd::SelectedSelection() const {
    return *Selections().At(Selected());
}

void CSelectionsWnd::PaintButton(QPainter &painter, int index, const QRect &rect) const {
    const CMatrixSelection &selection = *Selections().At(index);
    PaintSelectionButton(painter, rect, selection, PictureOn(selection));
}

bool CSelectionsWnd::AddSelection() {
    const CMatrixSelection &drawn = GetProject()->choices.WorkSelection();
    if (!drawn.HasArea() || !GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return false;
    }
    // The number is one more than the count before: with four saved selections the new one is #5.
    // Names needn't be unique.
    Selections()
        .Append(std::make_unique<CMatrixSelection>(QStringLiteral("Selection #%1").arg(Count() + 1)))
        ->CopyAreas(drawn);
    ShowAdded();
    GetMainWnd().SetModified();
    GetMapper().ViewsOutdated(View::Selections);
    return true;
}

void CSelectionsWnd::EditSelection(int index) {
    if (!GetMainWnd().Lock().CheckLock(kLockEditButtons) || !Selections().IsValid(index)) {
        return;
    }
    Select(index);
    ChooseUnlessCurrent();
    // The guard lives until the end of the if statement and so covers the whole run of the dialog.
    if (const CModalGuard guard; CEditSelectionDlg(SelectedSelection(), this).exec() != QDialog::Accepted) {
        return;
    }
    // The dialog may have given the button another size, so it may now cover its neighbours.
    ResolveOverlaps();
    GetMainWnd().SetModified();
    GetMainWnd().AutoSave();
}

void CSelectionsWnd::ChooseUnlessCurrent() {
    if (!IsCurrent(SelectedSelection())) {
        ChooseSelection(SelectedSelection());
    }
}

void CSelectionsWnd::SaveSelection() {
    CCurrentChoices &choices = GetProject()->choices;
    // When the user has drawn nothing, the saved selection takes over the areas of the whole one.
    const CMatrixSelection &drawn =
        choices.WorkSelection().HasArea() ? choices.WorkSelection() : choices.WholeSelection();
    if (drawn.IsSame(SelectedSelection()) || !AskToReplace(this, NameThings({}, {SelectedSelection().name})) ||
        Selected() < 0) {
        return;
    }
    SelectedSelection().CopyAreas(drawn);
    GetMainWnd().SetModified();
    AnnounceSelection();
}

void CSelectionsWnd::MergeSelection() {
    SelectedSelection().ConvertToShape(GetProject()->Layout());
    GetMainWnd().SetModified();
    // Chosen and not just announced, because the right click that led here doesn't make the
    // selection current.
    ChooseSelection(SelectedSelection());
}

void CSelectionsWnd::RemoveSelection() {
    if (!AskToRemove(this, NameThings({}, {SelectedSelection().name})) || Selected() < 0) {
        return;
    }
    // The index is needed for the removal and is given up right after, since it would then mean
    // the next selection or none.
    GetProject()->editing.RemoveSelection(Selected());
    Select(-1);
    Relayout();
    GetMainWnd().SetModified();
    AnnounceSelection();
}

void CSelectionsWnd::Pressed(const QMouseEvent &event) {
    if (Selected() < 0) {
        return;
    }
    const bool drags = event.modifiers().testFlag(Qt::ShiftModifier);
    // The order of the branches decides: Shift still drags while a chooser is set, and Alt for the
    // triggers comes before the menu and the other keys.
    if (chooseSelection && !drags) {
        chooseSelection(Selected());
    } else if (GetMainWnd().Triggers().EditTriggerOnAlt(SelectedSelection().triggers)) {
        return;
    } else if (event.button() == Qt::RightButton) {
        ShowContextMenu(event.globalPos());
    } else if (event.modifiers().testFlag(Qt::ControlModifier)) {
        EditSelection(Selected());
    } else if (drags) {
        ChooseUnlessCurrent();
        StartDrag(event.pos());
    } else if (IsCurrent(SelectedSelection())) {
        ChooseWholeSelection();
    } else {
        ChooseSelection(SelectedSelection());
    }
}

void CSelectionsWnd::ShowContextMenu(const QPoint &globalPos) {
    QMenu &menu = *NewPopupMenu(this);
    AddCommand(menu, Icon16::Save, Translate(Text::Save), kLockEditButtons, [this] { SaveSelection(); });
    // A plain action will do, as EditSelection checks the lock itself.
    menu.addAction(CSkinManager::Picture(Icon16::Edit), Translate(Text::Edit), this,
                   [this] { EditSelection(Selected()); });
    AddCommand(menu, Icon24::Triggers, Translate(Text::Triggers), kLockEditButtons,
               [this] { GetMainWnd().Triggers().EditTrigger(SelectedSelection().triggers, this); });
    // Merging makes one shape of several areas, so it is offered from two areas on, and not for a
    // selection that has a shape already.
    if (const CMatrixSelection &selection = SelectedSelection();
        selection.shape <= CMatrixSelection::kNoShape && selection.AreaCount() > 1) {
        AddCommand(menu, Icon16::Add, Translate(Text::Merge), kLockEditButtons, [this] { MergeSelection(); });
    }
    AddSizeMenu(menu);
    AddCommand(menu, Icon16::Remove, Translate(Text::Remove), kLockAddButtons, [this] { RemoveSelection(); });
    PopUpBeside(menu, globalPos);
}
