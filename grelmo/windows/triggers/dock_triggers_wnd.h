#pragma once

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/triggers/trigger_button_player.h"

class CEditTriggerDlg;
class CScenesWnd;
class CSelectionsWnd;
class CTransitionsWnd;
class CTriggersWnd;

/// The dock of the trigger buttons, their editor, and the way in for all that fires them.
class CDockTriggersWnd : public OLDockWidget, public CMapperWindow {
public:
    /// While the editor is open, clicks in these fill its entry.
    struct Panels {
        CScenesWnd &scenes;
        CSelectionsWnd &selections;
        CTransitionsWnd &transitions;
    };

    CDockTriggersWnd(const Panels &panels, QWidget *parent);

    CTriggersWnd &Panel() const { return *panel; }

    void ProjectClosing() override;
    void ProjectLoaded(bool isNew) override;
    void ProjectEdited() override;
    void KeepEdits() override;
    void AdvanceTime(int elapsedMs) override { player.AdvanceTime(elapsedMs); }
    void ProcessTrigger(const TriggerEvent &event) override;
    void TriggerButtonState(int index, bool on) override;
    void SceneGone(CMatrixScene &scene) override;
    void TransitionGone(CTransition &transition) override;
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act) override;

    CTriggerButtonPlayer player;

private:
    void AddTrigger();
    void OnEditTrigger(int index);
    void OnEditorClosed(int result);

    const Panels panels;
    CTriggersWnd *panel;
    CEditTriggerDlg *editor = nullptr;  // a child, while it is open
};
