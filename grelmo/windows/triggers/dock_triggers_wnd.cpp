/*
 * Keeps the dock of trigger buttons in step with the project and runs at most one editor for them.
 * While `editor` is set, clicks in the scene, selection and transition panels are led into the
 * entry it shows, and file actions are off; OnEditorClosed takes all of that back. News about
 * edits, scenes and transitions matters here only to an open editor and is dropped otherwise.
 * Trigger events are matched against the buttons, and those that fit are handed to `player`.
 */
#include "grelmo/windows/triggers/dock_triggers_wnd.h"

#include <QGuiApplication>

#include "common/triggers/trigger_match.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/unattended.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/selections_wnd.h"
#include "grelmo/windows/transitions/transitions_wnd.h"
#include "grelmo/windows/triggers/edit_trigger_dlg.h"
#include "grelmo/windows/triggers/edit_trigger_tab.h"
#include "grelmo/windows/triggers/triggers_wnd.h"

namespace {

OwnedList<CTriggerButtonData> &Buttons() {
    return GetProject()->content.triggerButtons;
}

QRect &EditorPlace() {
    return GetOptions()->dialogRects[COptionsStore::ButtonEditor];
}

}  // namespace

CDockTriggersWnd::CDockTriggersWnd(const Panels &panels, QWidget *parent)
    : OLDockWidget("Triggers", Text::Triggers, parent), panels(panels), panel(new CTriggersWnd(player, this)) {
    AddTitleAction(Icon32::Add, Text::Add, [this] { AddTrigger(); });
    AddTitleAction(Icon32::Align, Text::Align, [this] {
        if (GetMainWnd().Lock().CheckLock(kLockMoveButtons)) {
            panel->ClearPositions();
        }
    });
    AddTitleLabel();
    AddTitleButtons();
    SetScrolledWidget(panel);
    panel->editTrigger = [this](int index) { OnEditTrigger(index); };
}

void CDockTriggersWnd::AddTrigger() {
    const bool wantsEditor = QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier);
    if (panel->AddTriggerButton() && wantsEditor) {
        // The new button is the last of the list: with five buttons after adding, index 4 is
        // edited.
        panel->EditTriggerButton(Buttons().Count() - 1);
    }
}

// --- The editor

void CDockTriggersWnd::OnEditTrigger(int index) {
    if (editor) {
        // Asking for the button that is being edited leaves the editor as it is. For another one
        // KeepEdits has to come first, because SetTriggerButton overwrites the name and look
        // fields as well as the backup.
        if (&editor->Edited() != Buttons().At(index)) {
            KeepEdits();
            editor->SetTriggerButton(*Buttons().At(index));
            panel->Select(index);
        }
        return;
    }
    GetMainWnd().EnableFileActions(false);
    panel->isEditing = true;
    editor = new CEditTriggerDlg(*Buttons().At(index), this);
    connect(editor, &QDialog::finished, this, &CDockTriggersWnd::OnEditorClosed);

    // The hooks below hold a reference to this tab, which lives no longer than the editor, so
    // OnEditorClosed must clear them.
    CEditTriggerTab &tab = editor->EntryTab();
    panels.scenes.chooseScene = [&tab](int scene) { tab.Choose(EntryPart::Scene, scene); };
    panels.selections.chooseSelection = [&tab](int selection) { tab.Choose(EntryPart::Selection, selection); };
    panels.transitions.chooseTransition = [&tab](int transition, Qt::MouseButton button) {
        tab.Choose(button == Qt::RightButton ? EntryPart::FadeOut : EntryPart::FadeIn, transition);
    };
    CWindowPlaces::Restore(*editor, EditorPlace());
    editor->show();
    editor->raise();
    editor->activateWindow();
}

void CDockTriggersWnd::OnEditorClosed(int result) {
    // The place and the edited button are read while `editor` is still set. The pointer is then
    // cleared at once, but the dialog itself is deleted later, since its own `finished` signal is
    // still being delivered.
    EditorPlace() = CWindowPlaces::PlaceOf(*editor);
    panel->Select(Buttons().IndexOf(&editor->Edited()));
    std::exchange(editor, nullptr)->deleteLater();
    panels.scenes.chooseScene = nullptr;
    panels.selections.chooseSelection = nullptr;
    panels.transitions.chooseTransition = nullptr;
    panel->isEditing = false;
    panel->ResolveOverlaps();
    GetMainWnd().EnableFileActions(true);
    // After Cancel nothing is marked here; what KeepEdits stored earlier has set the mark already.
    if (result == QDialog::Accepted) {
        GetMainWnd().SetModified();
        GetMainWnd().AutoSave();
    }
}

/// The button may have grown.
void CDockTriggersWnd::KeepEdits() {
    if (editor) {
        editor->Store();
        panel->Select(Buttons().IndexOf(&editor->Edited()));
        panel->ResolveOverlaps();
        GetMainWnd().SetModified();
    }
}

void CDockTriggersWnd::ProjectEdited() {
    if (editor) {
        editor->ShowEntry();
    }
}

// The backup holds its own scene pointers. Without this, Cancel would bring back one to a scene
// that has left the project.
void CDockTriggersWnd::SceneGone(CMatrixScene &scene) {
    if (editor) {
        editor->Backup().ForgetScene(scene);
    }
}

void CDockTriggersWnd::TransitionGone(CTransition &transition) {
    if (editor) {
        editor->Backup().ForgetTransition(transition);
    }
}

// Offers the selections in the backup to the caller as well, or Cancel would restore entries that
// missed the change.
void CDockTriggersWnd::ForEachSelection(const std::function<void(CMatrixSelection &)> &act) {
    if (editor) {
        for (CTriggerEntry &entry : editor->Backup().entries) {
            act(entry.selection);
        }
    }
}

// --- Following the project

void CDockTriggersWnd::ProjectClosing() {
    // Cancel writes the backup into the edited button, so it has to happen while the project's
    // buttons still exist.
    if (editor) {
        editor->reject();
    }
    // Null drops the flashes of all buttons, which point into the project too.
    player.ForgetButton(nullptr);
}

void CDockTriggersWnd::ProjectLoaded(bool) {
    if (CUnattended::IsActive()) {
        player.ResumeCalendars();
    }
    panel->Select(-1);
    panel->Relayout();
}

void CDockTriggersWnd::TriggerButtonState(int index, bool) {
    panel->update(panel->ButtonRect(index));
}

void CDockTriggersWnd::ProcessTrigger(const TriggerEvent &event) {
    // One event may fire several buttons; they start in the order of the list.
    for (int i = 0; i < Buttons().Count(); ++i) {
        if (GetTriggerState(Buttons().At(i)->triggers, event) == true) {
            player.ActivateTriggerButton(i, true);
        }
    }
}
