#include "tarvik/shell/frame/options_road.h"

#include <QAction>

#include "common/widgets/modal_boxes.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/options/options_dlg.h"

namespace {

constexpr COptionsDlg::Row kErrorPages[CErrorIcons::kTypes] = {
    COptionsDlg::Devices, COptionsDlg::Network, COptionsDlg::ArtNet, COptionsDlg::Network, COptionsDlg::Network};

}  // namespace

void COptionsRoad::OnOptions() {
    ShowOptions(COptionsDlg::General);
}

void COptionsRoad::OnErrorClicked(int type) {
    ShowOptions(kErrorPages[type]);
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
    if (dialog.exec() == QDialog::Accepted) {
        dialog.ApplyAll();
    }
    place = dialog.geometry();

    // Also after Cancel: what the Apply button did stays.
    if (desk.tools) {
        desk.tools->ApplyLockToWindows();
    }
    desk.beats.RefreshWindow();
}
