#include "tarvik/windows/options/options_dlg.h"

#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/options/desk_artnet_page.h"
#include "tarvik/windows/options/device_page.h"
#include "tarvik/windows/options/general_page.h"
#include "tarvik/windows/options/midi_page.h"
#include "tarvik/windows/options/network_page.h"
#include "tarvik/windows/options/table_pages.h"

COptionsDlg::COptionsDlg(const DeskEngine &engine, int firstRow, QWidget *parent) : COptionsFrame(parent) {
    const auto add = [this](OptionsIcon icon, const Form::CCaption &title, std::function<COptionPage *()> build) {
        AddPage(CSkinManager::Picture(icon), title, std::move(build));
    };
    add(OptionsIcon::General, Text::General, [] { return new CGeneralPage; });
    add(OptionsIcon::Devices, Text::Device, [engine] { return new CDevicePage(engine); });
    add(OptionsIcon::AudioMidi, "Audio / Midi", [engine] { return new CMidiPage(engine); });
    add(OptionsIcon::ArtNet, "Art-Net", NewArtNetPage);
    add(OptionsIcon::Network, Text::Network, [engine] { return new CNetworkPage(engine); });
    add(OptionsIcon::Commands, Text::Commands, NewCommandsPage);
    add(OptionsIcon::Lock, Text::Lock, NewLockPage);
    ShowPage(firstRow);
}

void COptionsDlg::RefreshBpmButton() {
    if (COptionPage *page = BuiltPage(AudioMidi)) {
        page->Refresh();
    }
}
