/*
 * Shows the project's transitions as a panel of buttons and carries out what is done with them.
 * The panel asks for each button by index, and the answers come straight from the project's list,
 * so no second list has to be kept in step. Two things must not be mixed up: Selected() is the
 * panel's button that commands act on, while the project's choices.Transition() is the chosen
 * transition, which PaintButton frames and SelectTransition changes.
 */
#include "grelmo/windows/transitions/transitions_wnd.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/transitions/edit_transition_dlg.h"

namespace {

constexpr QSize kCell(64, 64);
constexpr int kIconInset = 8;

OwnedList<CTransition> &Transitions() {
    return GetProject()->content.transitions;
}

}  // namespace

QPixmap TransitionIcon(const CTransition &transition) {
    return CSkinManager::Picture(TransitionTile(transition.IconNumber()));
}

CTransitionsWnd::CTransitionsWnd(QWidget *parent) : CButtonPanel(kCell, QString::fromLatin1(kDragFormat), parent) {}

// Without a project there are no buttons. The methods that take an index don't test for a project
// and rely on this 0.
int CTransitionsWnd::Count() const {
    return GetProject() ? Transitions().Count() : 0;
}

GridButton &CTransitionsWnd::PlaceOf(int index) const {
    return Transitions().At(index)->button;
}

QColor CTransitionsWnd::ColorOf(int) const {
    return CSkinManager::Color(SkinColor::Hover);
}

QString CTransitionsWnd::NameOf(int index) const {
    return Transitions().At(index)->name;
}

// Can be null, which Pressed tests for; the commands in the context menu rely on that test.
CTransition *CTransitionsWnd::GetSelectedTransition() const {
    return Transitions().At(Selected());
}

bool CTransitionsWnd::AddTransition() {
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return false;
    }
    // Count() is read before the new one is in the list: after three transitions comes "Transition
    // #4".
    Transitions().Append(std::make_unique<CTransition>(QStringLiteral("Transition #%1").arg(Count() + 1)));
    ShowAdded();
    GetMainWnd().SetModified();
    return true;
}

void CTransitionsWnd::EditTransition(int index) {
    if (!GetMainWnd().Lock().CheckLock(kLockEditButtons) || !Transitions().IsValid(index)) {
        return;
    }
    // The guard lives until the end of this if statement, so it covers the dialog but not the
    // updates below. The dialog has written to the transition by the time it returns Accepted.
    if (const CModalGuard guard; CEditTransitionDlg(*Transitions().At(index), this).exec() != QDialog::Accepted) {
        return;
    }
    // Scenes that play with it follow at once.
    const CTransition &edited = *Transitions().At(index);
    // Playing items have copies of their own, which a change in the project's list does not reach,
    // so those made from this transition are given it again.
    GetProject()->playSlots.ForEachItem([&edited](CSceneRenderer &item) {
        if (item.HasCopyOf(edited)) {
            item.SetTransition(&edited);
        }
    });
    update();
    GetMainWnd().SetModified();
    GetMainWnd().AutoSave();
}

void CTransitionsWnd::RemoveTransition() {
    QString things = NameThings({}, {GetSelectedTransition()->name});
    if (TimeLineFace *timeLine = GetMainWnd().timeLine) {
        things = (things + '\n' + timeLine->UsesOf(*GetSelectedTransition())).trimmed();
    }
    // The selection is tested again after the question, because it may have been cleared while the
    // box was open, as loading a project does.
    if (!AskToRemove(this, things) || Selected() < 0) {
        return;
    }
    // Has to come before Select(-1), which forgets the index.
    GetProject()->editing.RemoveTransition(Selected());
    Select(-1);
    Relayout();
    GetMainWnd().SetModified();
}

void CTransitionsWnd::SelectTransition(CTransition *transition) {
    GetProject()->choices.SetCurrentTransition(transition);
    update();
    // The chosen transition is also shown outside this panel, so the other windows are told.
    GetMapper().ViewsOutdated(View::Transition);
}

void CTransitionsWnd::PaintButton(QPainter &painter, int index, const QRect &rect) const {
    const CTransition &transition = *Transitions().At(index);
    if (&transition == GetProject()->choices.Transition()) {
        painter.setPen(CSkinManager::Color(SkinColor::SelectionFrame));
        painter.setBrush(CSkinManager::Color(SkinColor::Selected));
        // One pixel less each way: with a pen one pixel wide, drawRect paints a line just beyond
        // the right and bottom edges, so a body 64 wide would take 65.
        painter.drawRect(BodyOf(rect).adjusted(0, 0, -1, -1));
    }
    painter.drawPixmap(rect.topLeft() + QPoint(kIconInset, kIconInset), TransitionIcon(transition));
}

void CTransitionsWnd::Pressed(const QMouseEvent &event) {
    CTransition *transition = GetSelectedTransition();
    if (!transition) {
        return;
    }
    const Qt::KeyboardModifiers keys = event.modifiers();
    // When set, chooseTransition takes every click without Shift, with either button and before
    // Alt or Ctrl are looked at. After it the order decides too: Alt wins over the right button,
    // and that over Ctrl, Shift and a plain click.
    if (chooseTransition && !keys.testFlag(Qt::ShiftModifier)) {
        chooseTransition(Selected(), event.button());
    } else if (GetMainWnd().Triggers().EditTriggerOnAlt(transition->triggers)) {
        return;
    } else if (event.button() == Qt::RightButton) {
        ShowContextMenu(event.globalPos());
    } else if (keys.testFlag(Qt::ControlModifier)) {
        EditTransition(Selected());
    } else if (keys.testFlag(Qt::ShiftModifier)) {
        StartDrag(event.pos());
    } else {
        // A plain click on the chosen transition clears the choice.
        SelectTransition(transition == GetProject()->choices.Transition() ? nullptr : transition);
    }
}

void CTransitionsWnd::ShowContextMenu(const QPoint &globalPos) {
    // The actions ask for the selection when they run, not when the menu is built.
    QMenu &menu = *NewPopupMenu(this);
    menu.addAction(CSkinManager::Picture(Icon16::Edit), Translate(Text::Edit), this,
                   [this] { EditTransition(Selected()); });
    AddCommand(menu, Icon24::Triggers, Translate(Text::Triggers), kLockEditButtons,
               [this] { GetMainWnd().Triggers().EditTrigger(GetSelectedTransition()->triggers, this); });
    AddCommand(menu, Icon16::Remove, Translate(Text::Remove), kLockAddButtons, [this] { RemoveTransition(); });
    PopUpBeside(menu, globalPos);
}
