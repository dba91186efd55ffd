/*
 * Gives the main window and its small faces default bodies, so that a subclass overrides just what
 * it really offers. The actions do nothing and the queries give a neutral answer: null, false, an
 * empty string or an empty optional. The faces come back by reference, so callers chain calls such
 * as Live().SetPause(true) without a null check. ArtNet(), Action() and Engine() are different:
 * there the empty answer is a normal result that each caller has to test for.
 */
#include "tarvik/windows/main_wnd.h"

#include "tarvik/windows/desk_windows.h"

void LiveControls::SetBlackOut(bool, bool) {}
void LiveControls::SetBeamOn(bool, bool) {}
void LiveControls::SetPause(bool, bool) {}
void LiveControls::SetDimmer(int, bool) {}
void LiveControls::SetSpeed(int, bool) {}
void LiveControls::SetPhasing(int) {}
void LiveControls::SetLiveColorOn(bool) {}
void LiveControls::SetLiveColor(int, int, int) {}
void LiveControls::SetLiveWhite(int) {}
void LiveControls::ResetLiveCommands() {}
void LiveControls::SetScenePause(CScene &, bool) {}
void LiveControls::SetSceneBlackOut(CScene &, bool) {}
void LiveControls::SetSceneBeamOn(CScene &, bool) {}
void LiveControls::SetSceneSpeed(CScene &, int) {}
void LiveControls::SetSceneDimmer(CScene &, int) {}
void LiveControls::SetScenePhasing(CScene &, int) {}

void Releases::ReleaseScenes() {}
void Releases::ReleaseEffects() {}
void Releases::ReleaseLive() {}
void Releases::ReleaseCommands() {}
void Releases::ReleaseAll() {}

void DeskEditing::SetEditMode(bool, bool) {}
void DeskEditing::ToggleDmxEnable() {}
void DeskEditing::RefreshPresetControls() {}
void DeskEditing::StartDmxRecording() {}
void DeskEditing::StopDmxRecording() {}

void BeatClock::OnNewBeat() {}
void BeatClock::Tap() {}
void BeatClock::PressBeat() {}
void BeatClock::ApplyBpmMode() {}
void BeatClock::ApplyBpm(bool) {}
void BeatClock::OnThresholdChanged(qreal) {}
void BeatClock::OnGainChanged(int) {}

void DeviceLinks::StartArtNet(bool) {}
CArtNetManager *DeviceLinks::ArtNet() const {
    return nullptr;
}
void DeviceLinks::ArtNetInputSwitched() {}
void DeviceLinks::PortsChanged(const CDeviceRecord &) {}
void DeviceLinks::Error(Connection, bool) {}

// Stays false even after SetRunning(true), which does nothing here. A caller that shows the state
// should ask again after a start instead of assuming that it worked.
bool SwitchedLink::IsRunning() const {
    return false;
}
void SwitchedLink::SetRunning(bool) {}

QString AudioDevices::InputName() const {
    return {};
}
QString AudioDevices::OutputName() const {
    return {};
}
void AudioDevices::SetAudioInputDevice(const QAudioDeviceInfo &) {}
void AudioDevices::SetAudioOutputDevice(const QAudioDeviceInfo &) {}

LiveControls &CMainWnd::Live() {
    return Silent<LiveControls>();
}
Releases &CMainWnd::Release() {
    return Silent<Releases>();
}
DeskEditing &CMainWnd::Editing() {
    return Silent<DeskEditing>();
}
BeatClock &CMainWnd::Beats() {
    return Silent<BeatClock>();
}
DeviceLinks &CMainWnd::Links() {
    return Silent<DeviceLinks>();
}
SwitchedLink &CMainWnd::RemoteServer() {
    return Silent<SwitchedLink>();
}
SwitchedLink &CMainWnd::Visualiser() {
    return Silent<SwitchedLink>();
}
AudioDevices &CMainWnd::Audio() {
    return Silent<AudioDevices>();
}
// DeskEngine consists of references and so can't be half filled. The optional is what stands for
// no engine, and it must be tested before a member is used.
std::optional<DeskEngine> CMainWnd::Engine() {
    return std::nullopt;
}
CDeskWindows &CMainWnd::Windows() {
    return Silent<CDeskWindows>();
}

// Null for each action here, so a menu that borrows one must test it before adding it.
QAction *CMainWnd::Action(SharedAction) {
    return nullptr;
}
void CMainWnd::PatchChanged(const PatchNews &) {}
void CMainWnd::ScenesChanged() {}
void CMainWnd::ConvertEffectToScene(CPage &, CEffectScene &) {}
void CMainWnd::OpenManual(int) {}
void CMainWnd::UpdateSoftware() {}
void CMainWnd::Close() {}
void CMainWnd::Maximize() {}
void CMainWnd::Minimize() {}
