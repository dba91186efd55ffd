/*
 * Puts the panel of transition buttons into a dock and passes commands, project news and triggers
 * on to it. The dock keeps no choice of its own: ProcessTrigger compares with the project's chosen
 * transition and changes it through the panel.
 */
#include "grelmo/windows/transitions/dock_transitions_wnd.h"

#include <QGuiApplication>

#include "common/triggers/trigger_match.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/transitions/transitions_wnd.h"

CDockTransitionsWnd::CDockTransitionsWnd(QWidget *parent)
    : OLDockWidget("Transitions", Text::Transitions, parent), panel(new CTransitionsWnd(this)) {
    AddTitleAction(Icon32::Add, Text::Add, [this] { AddTransition(); });
    AddTitleAction(Icon32::Align, Text::Align, [this] {
        // Adding has no such test here because the panel's AddTransition makes its own.
        if (GetMainWnd().Lock().CheckLock(kLockMoveButtons)) {
            panel->ClearPositions();
        }
    });
    AddTitleLabel();
    AddTitleButtons();
    SetScrolledWidget(panel);
}

void CDockTransitionsWnd::AddTransition() {
    const bool wantsEditor = QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier);
    if (panel->AddTransition() && wantsEditor) {
        // A new transition is appended, so it is the last: of four, index 3.
        panel->EditTransition(GetProject()->content.transitions.Count() - 1);
    }
}

void CDockTransitionsWnd::ProjectLoaded(bool) {
    panel->Select(-1);
    panel->Relayout();
}

void CDockTransitionsWnd::SelectionChanged() {
    panel->update();
}

void CDockTransitionsWnd::ProcessTrigger(const TriggerEvent &event) {
    const CProject &project = *GetProject();
    const bool canLetGo = event.kind == TriggerEvent::Midi || event.kind == TriggerEvent::DmxInput;
    for (const auto &transition : project.content.transitions) {
        // Has three outcomes: on, off, or empty when the event says nothing about this trigger.
        // Empty equals neither true nor false below, so the choice stays.
        const std::optional<bool> on = GetTriggerState(transition->triggers, event);
        const bool isCurrent = transition.get() == project.choices.Transition();
        if (on == true) {
            // A key press on the current transition clears the choice; from other sources "on"
            // just chooses it again.
            panel->SelectTransition(isCurrent && event.kind == TriggerEvent::KeyPress ? nullptr : transition.get());
        } else if (on == false && canLetGo && isCurrent) {  // several may share the way of one fader
            panel->SelectTransition(nullptr);
        }
    }
}
