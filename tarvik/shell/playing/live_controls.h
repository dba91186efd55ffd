/*
 * Implements the LiveControls interface with setters for the values common to all that plays and
 * for those of a single scene. It stores no live values itself, only references to the windows and
 * the remote link that hear of changes.
 */
#pragma once

#include "tarvik/windows/main_wnd.h"

class CRemoteLink;

/// The show holds the live values and applies them; this adds refresh, trigger output and remote state.
class CLiveControls : public LiveControls {
public:
    // Both references are kept and must outlive this object.
    CLiveControls(CDeskWindows &windows, CRemoteLink &remote) : windows(windows), remote(remote) {}

    // fromWindow selects which triggers answer, not what is changed.
    void SetBlackOut(bool on, bool fromWindow) override;
    void SetBeamOn(bool on, bool fromWindow) override;
    void SetPause(bool on, bool fromWindow) override;
    void SetDimmer(int percent, bool fromWindow) override;
    void SetSpeed(int percent, bool fromWindow) override;
    void SetPhasing(int percent) override;
    void SetLiveColorOn(bool on) override;
    void SetLiveColor(int red, int green, int blue) override;
    void SetLiveWhite(int white) override;
    void ResetLiveCommands() override;

    void SetScenePause(CScene &scene, bool on) override;
    void SetSceneBlackOut(CScene &scene, bool on) override;
    void SetSceneBeamOn(CScene &scene, bool on) override;
    void SetSceneSpeed(CScene &scene, int percent) override;
    void SetSceneDimmer(CScene &scene, int percent) override;
    void SetScenePhasing(CScene &scene, int percent) override;

private:
    void TellLiveChange();
    // isDimmer matters for effect scenes only.
    void TellSceneChange(CScene &scene, bool isDimmer = false);

    CDeskWindows &windows;
    CRemoteLink &remote;
};
