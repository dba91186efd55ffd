/*
 * The release commands, the update of their actions and the DMX mute have empty bodies.
 */
#include "tarvik/shell/release_commands.h"

void CReleaseCommands::ReleaseScenes() {}
void CReleaseCommands::ReleaseEffects() {}
void CReleaseCommands::ReleaseLive() {}
void CReleaseCommands::ReleaseCommands() {}
void CReleaseCommands::ReleaseAll() {}
void CReleaseCommands::UpdateReleaseActions() {}
void CReleaseCommands::OnDmxMute() {}
