#pragma once

#include <QString>
#include <optional>

#include "common/base/connection.h"
#include "common/windows/shell/main_window_face.h"
#include "tarvik/model/forward.h"

class CArtNetManager;
class CDeskWindows;
class CDeviceManager;
class CDmxThread;
class CMidiInManager;
class CMidiOutManager;
class CRS232Manager;
struct CDeviceRecord;
class QAction;
class QAudioDeviceInfo;
class QWidget;
struct PatchNews;

/// What the owner of the desk can lock with a password. The numbers are stored.
enum LockFeature {
    kLockClose = 1,
    kLockLivePanel,
    kLockPresets,
    kLockCursors,
    kLockCommands,
    kLockFading,
    kLockTimeLine,
    kLockEditButtons,
    kLockAddButtons,
    kLockMoveButtons,
    kLockPlayButtons,
    kLockGroupOptions,
    kLockGroupTabs,
    kLockPresetPlaces,
    kLockCommandPlaces,
    kLockPlayTimeLine,
    kLockEditTimeLine
};

/// Live controls of all that plays, and of one scene. Percent run from 0 to 100. `fromWindow`: the live commands
/// window's own triggers answer, else those of the live options.
class LiveControls {
public:
    virtual ~LiveControls() = default;

    virtual void SetBlackOut(bool on, bool fromWindow = false);
    virtual void SetBeamOn(bool on, bool fromWindow = false);
    virtual void SetPause(bool on, bool fromWindow = false);
    virtual void SetDimmer(int percent, bool fromWindow = false);
    virtual void SetSpeed(int percent, bool fromWindow = false);
    virtual void SetPhasing(int percent);
    virtual void SetLiveColorOn(bool on);
    virtual void SetLiveColor(int red, int green, int blue);
    virtual void SetLiveWhite(int white);
    virtual void ResetLiveCommands();  // those of all scenes too

    virtual void SetScenePause(CScene &scene, bool on);
    virtual void SetSceneBlackOut(CScene &scene, bool on);
    virtual void SetSceneBeamOn(CScene &scene, bool on);
    virtual void SetSceneSpeed(CScene &scene, int percent);
    virtual void SetSceneDimmer(CScene &scene, int percent);
    virtual void SetScenePhasing(CScene &scene, int percent);
};

/// Lets go of what plays or is set by hand.
class Releases {
public:
    virtual ~Releases() = default;
    virtual void ReleaseScenes();
    virtual void ReleaseEffects();
    virtual void ReleaseLive();
    virtual void ReleaseCommands();
    virtual void ReleaseAll();
};

/// While a scene or an effect is edited the desk is in edit mode. What was edited is told to GetDesk().ViewsOutdated.
class DeskEditing {
public:
    virtual ~DeskEditing() = default;
    virtual void SetEditMode(bool on, bool refresh);
    virtual void ToggleDmxEnable();  // whether edited levels reach the output
    virtual void RefreshPresetControls();
    virtual void StartDmxRecording();
    virtual void StopDmxRecording();
};

class BeatClock {
public:
    virtual ~BeatClock() = default;
    virtual void OnNewBeat();
    virtual void Tap();        // a trigger taps the tempo in the beat clock's window
    virtual void PressBeat();  // a trigger gives one beat there
    virtual void ApplyBpmMode();
    virtual void ApplyBpm(bool moveSlider);
    virtual void OnThresholdChanged(qreal level);  // of the sound that counts as a beat, 0 to 1
    virtual void OnGainChanged(int gain);          // of the sound input, -9 to 9
};

class DeviceLinks {
public:
    virtual ~DeviceLinks() = default;
    virtual void StartArtNet(bool poll);
    virtual CArtNetManager *ArtNet() const;                  // null until Art-Net was first started
    virtual void ArtNetInputSwitched();                      // on or off, in the settings
    virtual void PortsChanged(const CDeviceRecord &record);  // the interface and its record have other port settings
    /// A connection failed or works again.
    virtual void Error(Connection connection, bool on);
};

/// A link to other programs that the user starts and stops: the remote-control server, the visualiser.
class SwitchedLink {
public:
    virtual ~SwitchedLink() = default;
    virtual bool IsRunning() const;
    virtual void SetRunning(bool on);  // a start may ask the user for a network interface, and may fail
};

class AudioDevices {
public:
    virtual ~AudioDevices() = default;
    virtual QString InputName() const;  // of the devices in use
    virtual QString OutputName() const;
    virtual void SetAudioInputDevice(const QAudioDeviceInfo &device);
    virtual void SetAudioOutputDevice(const QAudioDeviceInfo &device);
};

/// What leaves and enters the computer. All of it outlives the windows.
struct DeskEngine {
    CDeviceManager &devices;
    CDmxThread &dmx;
    CMidiInManager &midiIn;
    CMidiOutManager &midiOut;
    CRS232Manager &serial;
};

/// The actions that other windows offer in menus of their own.
enum class SharedAction {
    AddScene,
    AddTrigger,
    ReleaseScenes,
    ReleaseEffects,
    ReleaseLive,
    ReleaseCommands,
    ReleaseAll,
    DmxMute,
    LivePanel
};

/// The main window, as the windows in it see it: a small face for each concern.
class CMainWnd : public CMainWindowFace {
public:
    virtual LiveControls &Live();
    virtual Releases &Release();
    virtual DeskEditing &Editing();
    virtual BeatClock &Beats();
    virtual DeviceLinks &Links();
    virtual SwitchedLink &RemoteServer();
    virtual SwitchedLink &Visualiser();
    virtual AudioDevices &Audio();
    virtual std::optional<DeskEngine> Engine();  // empty until the start wizard is done
    virtual CDeskWindows &Windows();

    virtual QAction *Action(SharedAction action);  // null while there is none
    /// After fixtures came, went or changed: all windows and the visualiser hear of it.
    virtual void PatchChanged(const PatchNews &news);
    virtual void ScenesChanged();  // scenes or buttons came, went or were renamed: remote controls hear of it
    virtual void ConvertEffectToScene(CPage &page, CEffectScene &running);
    virtual void OpenManual(int index);
    virtual void UpdateSoftware();

    // The live panel has no frame: its page window draws the buttons for these.
    virtual void Close();
    virtual void Maximize();  // or back to the former size
    virtual void Minimize();
};

using CPublishedMainWnd = CPublishedWindow<CMainWnd>;

inline CMainWnd &GetMainWnd() {
    return CPublishedMainWnd::Current();
}
