/*
 * Switches edit mode on and off, passes notices of edits on to the desk windows and moves recorded
 * DMX input into the scene being recorded. A recording runs from StartDmxRecording through
 * repeated calls of Tick to StopDmxRecording. SetInputs has to come before it: isRecording becomes
 * true only with a thread set, and so the other recording methods use the thread without a test.
 */
#include "tarvik/shell/playing/edit_state.h"

#include "common/devices/device_manager.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/engine/recorded_steps.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/playing/release_commands.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/levels_window.h"

// --- Edit mode

void CEditState::SetEditMode(bool on, bool refresh) {
    DeskState &state = GetDesk().state;
    // A repeated call must not send the notices again or clear the edited scene twice.
    if (state.editMode == on) {
        return;
    }
    state.editMode = on;
    CShow &show = *GetShow();
    COptionsStore &options = *GetOptions();
    if (on) {
        windows.ForEach(&CDeskWindow::EditModeChanged, true);
        // ToggleDmxEnable keeps the value from before its flip here. If it is false, dmxEditOutput
        // stays as it is.
        if (options.dmxEditOutputPrev) {
            options.dmxEditOutput = show.playback.IsEditedSceneOutput();
        }
        if (refresh) {
            show.output.RefreshOutput();
        }
    } else {
        windows.ForEach(&CDeskWindow::EditModeChanged, false);  // they still look at the edited scene
        show.effectMarks.ResetEffectEdit();
        show.Content().editScene = nullptr;
        show.layers.ClearSceneOutput();
        state.showChanges.Add();
    }
    actions[Command::AddScene].setEnabled(!on);
    actions[Command::AddTrigger].setEnabled(!on);
    // Reads state.editMode, so it must follow the change above: in edit mode nothing can be
    // released.
    releases.UpdateReleaseActions();
}

void CEditState::ToggleDmxEnable() {
    COptionsStore &options = *GetOptions();
    options.dmxEditOutputPrev = options.dmxEditOutput;
    options.dmxEditOutput = !options.dmxEditOutput;
    GetShow()->output.RefreshOutput();
}

// --- Who hears of an edit

void CEditState::ViewsOutdated(Views views) {
    // The output is computed anew only if both kinds of values changed, and before the windows are
    // told.
    if (views.testFlag(View::PresetValues) && views.testFlag(View::ChannelValues)) {
        GetShow()->output.RefreshOutput();
    }
    windows.ForEach(&CDeskWindow::ViewsOutdated, views);
}

void CEditState::StepsEdited(int kind, const QString &name) {
    if (GetDesk().state.pagesMode == PagesMode::SceneEditor) {
        windows.ForEach(&CDeskWindow::StepsEdited, kind, name);
    }
}

void CEditState::RefreshPresetControls() {
    GetShow()->layers.ClearEffectMask();
    for (CLevelsWindow *window : windows.LevelsWindows()) {
        window->ClearEffectChannels();
    }
    // Goes straight to the windows, without a refresh of the output.
    windows.ForEach(&CDeskWindow::ViewsOutdated, View::PresetValues | View::EditMarks);
}

// --- Recording

void CEditState::StartDmxRecording() {
    if (!thread || isRecording) {
        return;
    }
    thread->Recorder().Start(MakeRecordPlan(*GetOptions(), devices->OpenList(), GetShow()->UniverseCount()));
    isRecording = true;
}

void CEditState::StopDmxRecording() {
    if (!isRecording) {
        return;
    }
    thread->Recorder().Stop();
    // Taken after the recorder has stopped, so that the last steps are included, and before the
    // windows hear that the recording is done.
    TakeRecordedSteps();
    isRecording = false;
    windows.ForEach(&CDeskWindow::DmxRecorded);
}

void CEditState::Tick() {
    if (!isRecording) {
        return;
    }
    const bool goesOn = thread->Recorder().IsRecording();
    TakeRecordedSteps();
    // The recorder ended by itself. StopDmxRecording fetches what is left, clears isRecording and
    // tells the windows.
    if (!goesOn) {
        StopDmxRecording();
    }
}

void CEditState::TakeRecordedSteps() {
    const std::vector<RecordedStep> steps = thread->Recorder().TakeSteps();
    // Without a scene to record into, the steps taken are dropped.
    if (CScene *scene = GetShow()->Content().recordScene.get()) {
        AddRecordedSteps(*scene, steps, GetOptions()->dmxRecording.timeAsFade);
    }
}
