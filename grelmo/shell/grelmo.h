#pragma once

#include <QMainWindow>

#include "common/devices/late_devices.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/midi/midi_watch.h"
#include "common/serial/rs232_manager.h"
#include "common/windows/files/open_file.h"
#include "common/windows/shell/trigger_output.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/effect_services.h"
#include "grelmo/shell/files/filed_project.h"
#include "grelmo/shell/files/project_imports.h"
#include "grelmo/shell/frame/layout_store.h"
#include "grelmo/shell/frame/main_actions.h"
#include "grelmo/shell/frame/tool_windows.h"
#include "grelmo/shell/frame/user_lock.h"
#include "grelmo/shell/links/network_outputs.h"
#include "grelmo/shell/links/remote_link.h"
#include "grelmo/shell/links/status_icons.h"
#include "grelmo/shell/start_road.h"
#include "grelmo/shell/tick_runner.h"
#include "grelmo/shell/triggers/trigger_editing.h"
#include "grelmo/shell/triggers/trigger_inputs.h"
#include "grelmo/windows/main_wnd.h"

class CDmxThread;

/// The main window of the mapper. It owns the project, the settings, the managers and an object for each concern, and
/// only hands on: what the project tells, what the windows ask for, and the keys.
///
/// The constructor starts no thread, timer or socket; CStartRoad does, once the user has chosen the interfaces.
class Grelmo : public QMainWindow, public CMapper, public CMainWnd {
    Q_OBJECT

public:
    explicit Grelmo(const QString &fileToOpen = {});
    ~Grelmo() override;

    /// Another start of the program sends a project file, or a key: "-F5".
    void HandleMessage(const QString &text);

    bool isStarted = false;  // from the end of the start road until it closes

    // Each member only uses those above it when it is built.
    CProject project;
    COptionsStore options;
    CSettingsKeeper settingsKeeper;

private:
    CPublished published{project, *this};
    CPublishedOptions publishedOptions{options};
    CPublishedMainWnd publishedWindow{*this};

public:
    CDeviceManager devices;
    CLateDevices lateDevices{devices,
                             {options.localAddresses.devices, options.linkCards[Connection::Network],
                              options.devicesOpen, options.deviceConfigs, options.devicesInUse}};
    MidiPortChoices midiInChoices, midiOutChoices;
    CMidiInManager midiIn{midiInChoices};
    CMidiOutManager midiOut{midiOutChoices};
    CMidiWatch midiWatch{midiIn, midiOut};
    CRS232Manager serial;

    CMainActions commands{*this};
    CLayoutStore layouts{*this, commands};
    CUserLock lock{*this};
    CStatusIcons statusIcons{devices};
    CNetworkOutputs networks{*this, statusIcons};
    CTriggerOutput feedback{midiIn, midiOut, serial, CTriggerOutput::FaderRange::Whole};
    CTriggerEditing triggerEditing{*this};
    CTriggerInputs triggerInputs{*this, triggerEditing};
    CRemoteLink remote{networks.links, commands, statusIcons};
    CEffectServices effectServices;
    CTickRunner ticker{*this};
    CFiledProject filedProject{*this, isStarted, commands, ticker, lock};
    COpenFile file{*this,
                   filedProject,
                   commands.RecentFiles(),
                   {"ol4", {"ol4", "ol5"}, "Project.ol4"},  // also the backups on cards
                   {options.autoSave, options.lastShow.path, options.lastShow.recent}};
    CProjectImports imports{*this, file};
    CToolWindows tools{*this};
    CStartRoad startRoad;
    std::unique_ptr<CDmxThread> dmxThread;     // from the start road on
    MatrixCommands *matrixCommands = nullptr;  // likewise; not owned

    // What the project tells
    void SceneState(CMatrixScene &scene, bool on) override;
    void TriggerOutput(const CTriggerSet &triggers, bool on) override { feedback.SendTriggerOutput(triggers, on); }
    void ViewsOutdated(Views views) override;
    void ItemsRemoved() override;
    void SceneGone(CMatrixScene &scene) override;
    void TransitionGone(CTransition &transition) override;
    void MatrixGone(int index) override;
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act) override;
    void LayoutChanged(const LayoutChange &change) override;
    void EffectFailed(const QString &title, const QString &text) override { effectServices.Report(title, text); }
    void NeedSound() override { effectServices.StartSound(); }
    void NeedBroadcast() override { effectServices.StartBroadcast(); }
    void StoreViews() override;

    // What windows ask for
    UserLock &Lock() override { return lock; }
    TriggerEditing &Triggers() override { return triggerEditing; }
    ::TriggerOutput &Feedback() override { return feedback; }
    MatrixCommands *Matrices() override { return matrixCommands; }
    void AutoSave() override { file.SaveByItself(); }
    void EnableFileActions(bool on) override;
    bool IsEditorOpen() const override { return openEditors > 0; }
    void ShowOptions() override { tools.OnOptions(); }
    void StartManual() override { tools.StartManual(); }

signals:
    void closed();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    int openEditors = 0;
};
