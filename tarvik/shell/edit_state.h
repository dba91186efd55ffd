/*
 * Declares the edit mode side of the desk: it overrides the editing calls of DeskEditing and adds
 * the ones that spread edits to the windows. It owns none of the windows, actions or release
 * commands, which must outlive it.
 */
#pragma once

#include "tarvik/model/desk.h"
#include "tarvik/windows/main_wnd.h"

class CMainActions;
class CReleaseCommands;

/// Edit mode, and who is refreshed after which edit.
class CEditState : public DeskEditing {
public:
    CEditState(CDeskWindows &windows, CMainActions &actions, CReleaseCommands &releases)
        : windows(windows), actions(actions), releases(releases) {}

    void SetEditMode(bool on, bool refresh) override;
    void ToggleDmxEnable() override;
    void RefreshPresetControls() override;
    void StartDmxRecording() override;
    void StopDmxRecording() override;

    void ViewsOutdated(Views views);
    void StepsEdited(int kind, const QString &name);
    void RefreshAfterLoad();

private:
    CDeskWindows &windows;
    CMainActions &actions;
    CReleaseCommands &releases;
};
