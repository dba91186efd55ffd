/*
 * Adds the desk's rows to the common page of interfaces and ties that page to the stored options.
 * A chosen network address is written to the options at once. The number of universes is written
 * by AfterScan, which can only raise it, and by Apply, which stores the selected one. The other
 * overridden methods adjust the search plan and pass events on to the main window.
 */
#include "tarvik/windows/devices/wizard_devices_wnd.h"

#include "common/devices/stored_devices.h"
#include "common/windows/devices/interface_combo.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/devices/firmware_models.h"
#include "tarvik/windows/devices/universe_count_combo.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kMostUniverses = 128;

QIcon KindPicture(int kind) {
    return CSkinManager::Picture(kind == kWiredDevice      ? Icon32::Ethernet
                                 : kind == kWirelessDevice ? Icon32::Wireless
                                                           : Icon32::Usb);
}

}  // namespace

CWizardDevicesWnd::CWizardDevicesWnd(int deviceOpenMode, const WizardSettings &wizard, CDeviceManager &devices,
                                     CMidiInManager &midiIn, CMidiOutManager &midiOut)
    : CWizardDevicesPage({devices, midiIn, midiOut, wizard, GetOptions()->localAddresses.devices,
                          GetOptions()->linkCards[Connection::Network], GetOptions()->devicesOpen, kMostUniverses,
                          DeskFirmwareProgram(), KindPicture},
                         nullptr),
      openMode(deviceOpenMode),
      universeCounts(new CUniverseCountCombo),
      devicesInterface(new CInterfaceCombo(this)),
      artNetInterface(new CInterfaceCombo) {
    AddList(CSkinManager::Picture(Icon32::Universes), universeCounts);
    if (GetBranding().ethernet) {
        AddList(CSkinManager::Picture(Icon32::NetworkOn), devicesInterface);
    } else {
        // Without Ethernet no list takes this combo, so it was given the page as its parent and is
        // hidden. It still exists, and FillNetworkCombos can fill it without asking.
        devicesInterface->hide();
    }
    AddList(CSkinManager::Picture(Icon32::ArtNetOn), artNetInterface);

    // The handlers keep a reference to these addresses, so the options must outlive the page.
    auto &addresses = GetOptions()->localAddresses;
    connect(devicesInterface, &CInterfaceCombo::addressChosen, this,
            [&addresses](const QString &address) { addresses.devices = address; });
    connect(artNetInterface, &CInterfaceCombo::addressChosen, this,
            [&addresses](const QString &address) { addresses.artNet = address; });
}

void CWizardDevicesWnd::FillNetworkCombos() {
    devicesInterface->Fill(GetOptions()->localAddresses.devices);
    artNetInterface->Fill(GetOptions()->localAddresses.artNet);
}

void CWizardDevicesWnd::CompletePlan(DeviceSearchPlan &plan) {
    plan.openMode = openMode;
    // The branding can only switch the network search off; it never turns on one that the user
    // left out.
    plan.network = plan.network && GetBranding().ethernet;
}

void CWizardDevicesWnd::NetworkTried(bool hasFailed) {
    GetMainWnd().Links().Error(Connection::Network, hasFailed);
}

void CWizardDevicesWnd::AfterScan() {
    CDeviceManager &devices = setup.devices;
    int &universes = GetOptions()->nbUniverses;
    // The stored number grows to what the devices need, up to 128, and never shrinks. With 4
    // stored and 12 needed it becomes 12; with 20 stored and 8 needed it stays 20.
    universes = std::max(universes, std::min(devices.GetNbUniverses(), kMostUniverses));
    universeCounts->ShowCount(universes);
    devices.SortDevices();
    for (const DeviceRef &record : devices.OpenList()) {
        // Stored port settings are applied just to those devices that the options list as open.
        if (GetOptions()->IsDeviceOpen(record->serialText)) {
            ApplyPortSettings(*record, GetOptions()->deviceConfigs, universes);
        }
    }
    // Comes last, because it builds on the sorted devices, their port settings and the final
    // number.
    devices.AssignUniverses(universes);
}

void CWizardDevicesWnd::UpdateSoftware() {
    GetMainWnd().UpdateSoftware();
}

void CWizardDevicesWnd::Apply() {
    CWizardDevicesPage::Apply();
    // Nothing is selected until a scan has shown a count, and then the stored number stays.
    // Otherwise the offered one is stored: 11 was shown as 12 and becomes 12.
    if (universeCounts->currentIndex() >= 0) {
        GetOptions()->nbUniverses = universeCounts->UniverseCount();
    }
}
