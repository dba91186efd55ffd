#pragma once

#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/main_wnd.h"

class CMainActions;
enum class Command;

/// Lets go of what plays or is set by hand. What there is nothing of to release is disabled in the menus.
class CReleaseCommands : public Releases {
public:
    explicit CReleaseCommands(CMainActions &actions) : actions(actions) {}

    void ReleaseScenes() override;
    void ReleaseEffects() override;
    void ReleaseLive() override;
    void ReleaseCommands() override;
    void ReleaseAll() override;

    /// Enables the five actions by what there is to release.
    void UpdateReleaseActions();
    void OnDmxMute();

private:
    void Finish(Command command, COptionsStore::Command trigger);

    CMainActions &actions;
};
