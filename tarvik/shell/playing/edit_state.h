#pragma once

#include "tarvik/model/desk.h"
#include "tarvik/windows/main_wnd.h"

class CDeviceManager;
class CDmxThread;
class CMainActions;
class CReleaseCommands;

/// Edit mode, the recording of DMX input, and who hears of which edit.
class CEditState : public DeskEditing {
public:
    CEditState(CDeskWindows &windows, CMainActions &actions, CReleaseCommands &releases)
        : windows(windows), actions(actions), releases(releases) {}

    /// Before anything can be recorded.
    void SetInputs(CDmxThread &dmxThread, const CDeviceManager &interfaces) {
        thread = &dmxThread;
        devices = &interfaces;
    }

    void SetEditMode(bool on, bool refresh) override;
    void ToggleDmxEnable() override;
    void RefreshPresetControls() override;
    void StartDmxRecording() override;
    void StopDmxRecording() override;

    void ViewsOutdated(Views views);
    void StepsEdited(int kind, const QString &name);
    void Tick();  // takes what was recorded; a recording may end by itself

private:
    void TakeRecordedSteps();

    CDeskWindows &windows;
    CMainActions &actions;
    CReleaseCommands &releases;
    CDmxThread *thread = nullptr;
    const CDeviceManager *devices = nullptr;
    bool isRecording = false;
};
