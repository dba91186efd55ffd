/*
 * Switches the desk in and out of edit mode, passes news of edits to the windows and runs DMX
 * recordings. Entering and leaving edit mode changes shared state in the desk, show and options,
 * and the windows are told along the way. A recording is planned from the options, handed to the
 * DMX thread's recorder and ended either by StopDmxRecording() or by Tick() once the recorder has
 * stopped by itself.
 */
#include "tarvik/shell/edit_state.h"

#include <algorithm>

#include "common/devices/device_manager.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/options_store.h"
#include "tarvik/shell/main_actions.h"
#include "tarvik/shell/release_commands.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"

// --- Edit mode

void CEditState::SetEditMode(bool on, bool refresh) {
    DeskState &state = GetDesk().state;
    if (state.editMode == on) {
        return;
    }
    // Set before the windows are told, so their handlers see the new mode and a nested call with
    // the same value returns at once.
    state.editMode = on;
    CShow &show = *GetShow();
    COptionsStore &options = *GetOptions();
    if (on) {
        windows.ForEach(&CDeskWindow::EditModeChanged, true);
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
        state.showModified = true;
    }
    actions[Command::AddScene].setEnabled(!on);
    actions[Command::AddTrigger].setEnabled(!on);
    releases.UpdateReleaseActions();
}

void CEditState::ToggleDmxEnable() {
    COptionsStore &options = *GetOptions();
    // SetEditMode() tests this old value. Switching the output off stores true, so the next start
    // of editing asks the playback again; switching it on stores false, and the setting is then
    // left alone.
    options.dmxEditOutputPrev = options.dmxEditOutput;
    options.dmxEditOutput = !options.dmxEditOutput;
    GetShow()->output.RefreshOutput();
}

// --- Who hears of an edit

void CEditState::ViewsOutdated(Views views) {
    // Both flags are needed: news of just one kind of value goes to the windows without refreshing
    // the output.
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
    windows.ForEach(&CDeskWindow::ViewsOutdated, View::PresetValues | View::EditMarks);
}

void CEditState::RefreshAfterLoad() {
    windows.ForEach(&CDeskWindow::ShowLoaded);
    releases.UpdateReleaseActions();
}

// --- Recording

/// Those that bring input: over Art-Net when that is on, else from the interfaces.
static QVector<int> InputUniverses(const ArtNetInSettings &artNet, const CDeviceManager &devices) {
    QVector<int> universes;
    const auto add = [&universes](int universe) {
        // Drops universes outside the show and repeats: ports on 2, 0, 2 and -1 give the list 2,
        // 0.
        if (universe >= 0 && universe < GetShow()->UniverseCount() && !universes.contains(universe)) {
            universes.append(universe);
        }
    };
    if (artNet.enabled) {
        for (int port = 0; port < std::min(artNet.portCount, ArtNetInSettings::kPorts); port++) {
            add(artNet.portUniverse[size_t(port)]);
        }
        // With Art-Net on, the interfaces aren't consulted, even if the list is empty.
        return universes;
    }
    const QList<DeviceRef> open = devices.OpenList();
    for (const DeviceRef &record : open) {
        for (const DevicePort &port : record->ports) {
            if (port.mode == kPortInput) {
                add(port.universe);
            }
        }
    }
    return universes;
}

void CEditState::StartDmxRecording() {
    if (!thread || isRecording) {
        return;
    }
    const COptionsStore &options = *GetOptions();
    const auto &wanted = options.dmxRecording;
    RecordPlan plan;
    const QVector<int> universes = InputUniverses(options.artNetIn, *devices);
    for (const int universe : universes) {
        const CAppSettings::ChannelRange &channels = options.recordedChannels[size_t(universe)];
        plan.ranges.push_back({universe, channels.first, channels.last});
    }
    plan.resolutionMs = wanted.period;
    plan.waitForChange = wanted.waitFirstChange;
    // A limit that is switched off is passed as 0; 90 seconds become 90000 ms.
    plan.stopAfterMs = wanted.stopAfterTime ? wanted.seconds * 1000 : 0;
    plan.stopAfterSteps = wanted.stopAfterCount ? wanted.count : 0;
    thread->Recorder().Start(plan);
    isRecording = true;
}

void CEditState::StopDmxRecording() {
    if (!isRecording) {
        return;
    }
    thread->Recorder().Stop();
    // Cleared before the windows hear of it, so a handler can already start the next recording.
    isRecording = false;
    windows.ForEach(&CDeskWindow::DmxRecorded);
}

void CEditState::Tick() {
    // Catches a recorder that reached its own end, so the windows are told then too. The thread
    // needs no null check, as isRecording is set only after StartDmxRecording() has made one.
    if (isRecording && !thread->Recorder().IsRecording()) {
        StopDmxRecording();
    }
}
