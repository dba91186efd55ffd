#include "tarvik/shell/frame/options_road.h"

#include <QAction>

#include "common/widgets/modal_boxes.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/options/options_dlg.h"

void COptionsRoad::OnOptions() {
    ShowOptions(COptionsDlg::General);
}

void COptionsRoad::OnErrorClicked(Connection connection) {
    ShowOptions(connection == Connection::Usb      ? COptionsDlg::Devices
                : connection == Connection::ArtNet ? COptionsDlg::ArtNet
                : connection == Connection::Midi   ? COptionsDlg::AudioMidi
                                                   : COptionsDlg::Network);
}

void COptionsRoad::ShowOptions(int row) {
    const std::optional<DeskEngine> engine = desk.Engine();
    if (!engine) {
        return;
    }
    const CModalGuard guard;
    COptionsDlg dialog(*engine, row, &desk);
    // The action is toggled before the beats are.
    QObject::connect(&desk.commands[Command::BeatOnOff], &QAction::triggered, &dialog, &COptionsDlg::RefreshBpmButton);
    QObject::connect(&dialog, &COptionsDlg::applied, &desk, [this] { FollowAddresses(); });
    if (place.isValid()) {
        dialog.setGeometry(place);
    }
    dialog.exec();
    place = dialog.geometry();

    // Also after Cancel: what the Apply button did stays.
    if (desk.tools) {
        desk.tools->ApplyLockToWindows();
    }
    desk.beats.RefreshWindow();
}

/// What runs goes to the addresses that are chosen now.
void COptionsRoad::FollowAddresses() {
    desk.links.network.FollowChoices();
    if (GetOptions()->restart3DLink && desk.visualiser.IsRunning()) {
        desk.visualiser.SetRunning(false);  // the program at the other end learns its address when it starts
        desk.visualiser.SetRunning(true);
    }
}
