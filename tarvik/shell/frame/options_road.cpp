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
    QObject::connect(&desk.commands[Command::BeatOnOff], &QAction::toggled, &dialog, &COptionsDlg::RefreshBpmButton);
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
