/*
 * Adapts the common page of interfaces to this program by filling in its hooks. The base is given
 * the options, the firmware table and a function for the pictures; the overrides then add the
 * unicast addresses to a search, note a failed network and prepare the devices after a scan. A
 * status line below the table follows the ticks and is worked out afresh from the table's records
 * each time.
 */
#include "grelmo/windows/wizard/wizard_devices_wnd.h"

#include <QGroupBox>

#include "common/devices/models/device_catalogue.h"
#include "common/devices/stored_devices.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/device_table.h"
#include "common/windows/devices/interface_combo.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/wizard/firmware_models.h"

namespace {

QIcon KindPicture(int kind) {
    return CSkinManager::Picture(CDeviceRecord::IsNetworkKind(kind) ? Icon32::NetworkDevice : Icon32::UsbDevice);
}

// A lost device is reported before its version is looked at. Otherwise 0 means that there is
// nothing to say, 1 that the device needs the update, and any other result that this program does.
std::optional<Text> FirmwareAdvice(const CDeviceRecord &record) {
    if (record.lost) {
        return Text::DeviceNotResponding;
    }
    const int comparison = CompareFirmwareVersion(record);
    if (comparison == 0) {
        return {};
    }
    return comparison == 1 ? Text::FirmwareUpdateAvailable : Text::SoftwareUpdateRequired;
}

}  // namespace

CWizardDevicesWnd::CWizardDevicesWnd(const WizardSettings &wizard, CDeviceManager &devices, CMidiInManager &midiIn,
                                     CMidiOutManager &midiOut)
    : CWizardDevicesPage({devices, midiIn, midiOut, wizard, GetOptions()->localAddresses.devices,
                          GetOptions()->linkCards[Connection::Network], GetOptions()->devicesOpen, kUniverses,
                          MapperFirmwareProgram(), KindPicture},
                         nullptr),
      artNetInterface(new CInterfaceCombo),
      status(new QLabel) {
    AddList(CSkinManager::Picture(Icon32::Network), artNetInterface);
    artNetInterface->setToolTip(QStringLiteral("Art-Net"));
    connect(artNetInterface, &CInterfaceCombo::addressChosen, this,
            [](const QString &address) { GetOptions()->localAddresses.artNet = address; });

    auto *sign = new QLabel;
    sign->setPixmap(CSkinManager::Picture(Icon16::Warning));
    statusBox = Form::Group(Text::Options, Form::Row({sign, status, nullptr}));
    AddBelowTable(statusBox);
    // Connected after statusBox has been made, because RefreshStatus shows and hides it.
    connect(this, &CWizardDevicesPage::opened, this, &CWizardDevicesWnd::RefreshStatus);
    connect(&Table(), &CDeviceTable::keptChanged, this, &CWizardDevicesWnd::RefreshStatus);
}

void CWizardDevicesWnd::FillNetworkCombos() {
    artNetInterface->Fill(GetOptions()->localAddresses.artNet);
}

void CWizardDevicesWnd::CompletePlan(DeviceSearchPlan &plan) {
    // Without unicast the plan keeps the addresses it came with; with it they are replaced, not
    // added to.
    if (GetOptions()->unicast.on) {
        plan.addresses = GetOptions()->unicast.addresses;
    }
}

// The icons aren't built yet; they show the flag when they are.
void CWizardDevicesWnd::NetworkTried(bool hasFailed) {
    GetOptions()->errorFlags[Connection::Network] = hasFailed;
}

void CWizardDevicesWnd::AfterScan() {
    // The order matters: the devices are sorted and have their stored port settings before
    // universes are assigned to them.
    setup.devices.SortDevices();
    for (const DeviceRef &record : setup.devices.OpenList()) {
        ApplyPortSettings(*record, GetOptions()->deviceConfigs, kUniverses);
    }
    setup.devices.AssignUniverses(kUniverses);
}

// This edition has no address from which to fetch it.
void CWizardDevicesWnd::UpdateSoftware() {
    ShowInformation(this, setup.firmware.name, Translate(Text::SoftwareUpdateRequired));
}

/// Of the last ticked interface that needs something.
void CWizardDevicesWnd::RefreshStatus() {
    std::optional<Text> advice;
    const QList<DeviceRef> &records = Table().Records();
    // Runs upwards and stops at the first advice. If rows 1 and 3 are ticked and only row 1 is
    // lost, row 3 gives nothing and row 1 supplies the text. A row of the table is also the index
    // of its record.
    for (int row = records.size() - 1; row >= 0 && !advice; row--) {
        if (Table().IsKept(row)) {
            advice = FirmwareAdvice(*records[row]);
        }
    }
    status->setText(advice ? "- " + Translate(*advice) : QString());
    statusBox->setVisible(advice.has_value());
}
