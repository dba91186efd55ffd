/*
 * Declares the release commands behind the Releases interface, with the update of their menu
 * actions and the DMX mute.
 */
#pragma once

#include "tarvik/windows/main_wnd.h"

class CMainActions;

class CReleaseCommands : public Releases {
public:
    // Both references are kept and must outlive this object.
    CReleaseCommands(CDeskWindows &windows, CMainActions &actions) : windows(windows), actions(actions) {}

    void ReleaseScenes() override;
    void ReleaseEffects() override;
    void ReleaseLive() override;
    void ReleaseCommands() override;
    void ReleaseAll() override;

    /// Enables the five actions by what there is to release.
    void UpdateReleaseActions();
    void OnDmxMute();

private:
    CDeskWindows &windows;
    CMainActions &actions;
};
