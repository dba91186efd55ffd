/*
 * Connects the desk's commands to the members that carry them out. The constructor calls
 * OfferCommands once, at its end. The lambdas keep only this and reach the member when the command
 * runs, so they may use parts that CStartRoad sets up later. A command offered with empty braces
 * gets its answer elsewhere, and a few are offered only if a condition holds at that moment.
 */
#include "common/windows/shell/program_commands.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/triggers/shortcut_lists.h"

/// Every command that the desk has is offered here, and nowhere else.
void Tarvik::OfferCommands() {
    commands.Offer(Command::New, [this] { file.New(); });
    commands.Offer(Command::Open, [this] { file.Open(); });
    // The constructor gave commands.RecentFiles() to file, so no handler is needed here.
    commands.Offer(Command::RecentFiles, {});
    commands.Offer(Command::Save, [this] { file.Save(); });
    commands.Offer(Command::SaveAs, [this] { file.SaveAs(); });
    commands.Offer(Command::ImportPatch, [this] { imports.ImportPatch(); });
    commands.Offer(Command::ImportScenes, [this] { imports.ImportScenes(); });
    commands.Offer(Command::OpenTriggers, [this] { triggerFiles.OpenTriggers(); });
    commands.Offer(Command::SaveTriggers, [this] { triggerFiles.SaveTriggers(); });
    commands.Offer(Command::ResetTriggers, [this] { triggerFiles.ResetTriggers(); });
    commands.Offer(Command::ExportPatchCsv, [this] { patchExport.ExportPatchCsv(); });
    commands.Offer(Command::ExportPatchText, [this] { patchExport.ExportPatchText(); });
    commands.Offer(Command::PrintPatch, [this] { patchExport.PrintPatch(); });
    commands.Offer(Command::Close, [this] { close(); });

    // Asked when the command runs, not when it is offered: the argument is false for a key and
    // true otherwise.
    commands.Offer(Command::AddScene, [this] { sceneAdder.AddScene(!commands.IsRunByKey()); });
    commands.Offer(Command::AddTrigger, [this] { sceneAdder.AddTrigger(); });
    commands.Offer(Command::ReleaseScenes, [this] { releases.ReleaseScenes(); });
    commands.Offer(Command::ReleaseEffects, [this] { releases.ReleaseEffects(); });
    commands.Offer(Command::ReleaseLive, [this] { releases.ReleaseLive(); });
    commands.Offer(Command::ReleaseCommands, [this] { releases.ReleaseCommands(); });
    commands.Offer(Command::ReleaseAll, [this] { releases.ReleaseAll(); });

    commands.Offer(Command::DmxMute, [this] { releases.OnDmxMute(); });
    // This action isn't offered like the others. Pressing it only ends a blackout and never begins
    // one; the ticker's links step keeps its display in line with the live state.
    connect(&commands.Blackout(), &QAction::triggered, this, [this] { Live().SetBlackOut(false); });
    commands.Offer(Command::DmxLevels, {});  // the monitor answers
    commands.Offer(Command::StandAlone, [this] { dialogs.StandAlone(commands[Command::StandAlone]); });
    commands.Offer(Command::LivePanel, [this] { panes.OnLivePanel(); });
    commands.Offer(Command::StayOnTop, [this] { panes.OnStayOnTop(); });
    commands.Offer(Command::BeatOnOff, [this] { beats.OnBpm(); });
    if (beats.makeWindow) {
        commands.Offer(Command::BeatWindow, [this] { beats.OnBPMWnd(); });
    }

    commands.Offer(Command::Options, [this] { optionsRoad.OnOptions(); });
    commands.Offer(Command::ShortCuts, [this] { ShowShortcuts(this); });
    connect(&errorIcons, &CErrorIcons::pressed, this, [this](Connection connection) {
        if (!CPaneLayout::MayLeaveLivePanel()) {  // where the icons are in everybody's reach
            return;
        }
        // For these two the missing interfaces are accepted before the options open. MIDI and
        // serial go straight to the options.
        if (connection == Connection::Usb || connection == Connection::Network) {
            lateDevices.AcceptMissing();
        }
        optionsRoad.OnErrorClicked(connection);
    });
    commands.Offer(Command::RemoteServer, [this] { remote.OnSpServer(); });
    commands.Offer(Command::Link3D, [this] { visualiser.On3DLink(); });
    commands.Offer(Command::Sorvane, [this] { StartSorvane(this); });
    commands.Offer(Command::ShowIp, [this] { ShowLocalAddresses(this, QStringLiteral("IP")); });
    // Decided once, during construction: if downloads aren't available then, the command isn't
    // offered for this run.
    if (downloads.IsAvailable()) {
        commands.Offer(Command::UpdateSoftware, [this] { dialogs.UpdateSoftware(); });
    }

    commands.Offer(Command::Manual, [this] { dialogs.OpenManual(0); });
    commands.Offer(Command::About, [this] { dialogs.About(); });
}
