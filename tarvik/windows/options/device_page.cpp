/*
 * Extends the shared interfaces page with a Wifi tab and a check box for triggers. The check box
 * is the one value written by this class's Apply, and so the only part WaitingParts names.
 */
#include "tarvik/windows/options/device_page.h"

#include "common/widgets/form.h"
#include "tarvik/document/show.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/devices/firmware_models.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/options/device_wifi_tab.h"

namespace {

// The type codes of the interfaces with an Ethernet socket.
constexpr int kPlainEthernetType = 9, kStandAloneEthernetType = 15;

// Runs twice for a page, once for the base class and once for the Wifi tab, and reads the universe
// count each time.
DeviceSetup DeskSetup(const DeskEngine &engine) {
    return {engine.devices,
            engine.dmx,
            GetShow()->UniverseCount(),
            DeskFirmwareProgram(),
            [](const CDeviceRecord &record) { GetMainWnd().Links().PortsChanged(record); },
            {kPlainEthernetType, kStandAloneEthernetType},
            GetBranding().ethernet};
}

}  // namespace

CDevicePage::CDevicePage(const DeskEngine &engine)
    : CInterfacesPage(DeskSetup(engine)),
      takesTriggers(Form::CheckBox(Text::GetStandAloneTriggers, GetOptions()->saTriggers)) {
    InsertTab(1, new CDeviceWifiTab(DeskSetup(engine)), QStringLiteral("Wifi"));
    // Relies on the base constructor having set a layout; without one, layout() would be null
    // here.
    layout()->addWidget(takesTriggers);
}

void CDevicePage::Apply() {
    GetOptions()->saTriggers = takesTriggers->isChecked();
}

std::vector<const QWidget *> CDevicePage::WaitingParts() const {
    return {takesTriggers};
}
