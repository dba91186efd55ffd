#include "tarvik/windows/devices/wizard_devices_wnd.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <QMessageBox>
#include <algorithm>

#include "common/base/texts.h"
#include "common/devices/device_catalogue.h"
#include "common/devices/stored_devices.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/device_scan.h"
#include "common/windows/devices/device_table.h"
#include "common/windows/devices/firmware_update.h"
#include "common/windows/devices/interface_combo.h"
#include "common/windows/devices/midi_ports_wnd.h"
#include "common/windows/devices/wizard_frame.h"
#include "common/windows/shell/splash.h"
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

/// With neither page wanted the wizard doesn't show at all.
bool IsWizardShown() {
    return GetOptions()->wizard.showStartPage || GetOptions()->wizard.showDevicesPage;
}

}  // namespace

CWizardDevicesWnd::CWizardDevicesWnd(int deviceOpenMode, CDeviceManager &deviceManager, CMidiInManager &midiIn,
                                     CMidiOutManager &midiOut, QWidget *parent)
    : QWidget(parent),
      openMode(deviceOpenMode),
      devices(deviceManager),
      scan(new CDeviceScan(devices, this)),
      firmwareUpdate(new CFirmwareUpdate(devices, DeskFirmwareProgram(), this)),
      searchBox(new QGroupBox),
      searchLabel(new QLabel),
      settingsRow(new QGroupBox),
      universeCounts(new CUniverseCountCombo),
      devicesInterface(new CInterfaceCombo(this)),
      artNetInterface(new CInterfaceCombo),
      table(new CDeviceTable(kMostUniverses, KindPicture)),
      midiRow(new QWidget),
      midiInputs(new CMidiPortsWnd(midiIn)),
      midiOutputs(new CMidiPortsWnd(midiOut)) {
    setFixedHeight(kWizardPageHeight);
    searchLabel->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    searchLabel->setWordWrap(true);
    auto *searchLayout = new QHBoxLayout(searchBox);
    searchLayout->addWidget(searchLabel);
    BuildSettingsRow();
    auto *midiLayout = new QHBoxLayout(midiRow);
    midiLayout->setContentsMargins(0, 0, 0, 0);
    midiLayout->setSpacing(10);
    midiLayout->addWidget(midiInputs);
    midiLayout->addWidget(midiOutputs);
    midiRow->setFixedHeight(110);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 0);
    column->setSpacing(10);
    column->addWidget(searchBox, 1);
    column->addWidget(settingsRow);
    column->addWidget(table, 1);
    column->addWidget(midiRow);

    ShowResults(false);
    Retranslate();
    connect(&Theme(), &CTheme::changed, this, &CWizardDevicesWnd::Retranslate);
    connect(scan, &CDeviceScan::line, this, &CWizardDevicesWnd::AddStatusLine);
    connect(scan, &CDeviceScan::finished, this, &CWizardDevicesWnd::OnScanned);
    connect(table, &CDeviceTable::updateWanted, this, &CWizardDevicesWnd::OnUpdateWanted);
    connect(firmwareUpdate, &CFirmwareUpdate::started, this, &CWizardDevicesWnd::lockWizard);
    connect(firmwareUpdate, &CFirmwareUpdate::ended, this, &CWizardDevicesWnd::programMustEnd);
}

void CWizardDevicesWnd::BuildSettingsRow() {
    auto *row = new QHBoxLayout(settingsRow);
    row->setContentsMargins(0, 10, 0, 10);
    row->setSpacing(10);
    row->addStretch();
    const auto addList = [row](Icon32 picture, QComboBox *list) {
        auto *label = new QLabel;
        label->setPixmap(CSkinManager::Picture(picture));
        list->setFixedWidth(160);
        row->addWidget(label);
        row->addWidget(list);
        row->addStretch();
    };
    addList(Icon32::DmxOn, universeCounts);
    if (GetBranding().ethernet) {
        addList(Icon32::NetworkOn, devicesInterface);
    }
    devicesInterface->setVisible(GetBranding().ethernet);
    addList(Icon32::ArtNetOn, artNetInterface);
    settingsRow->setFixedHeight(80);

    auto &addresses = GetOptions()->localAddresses;
    connect(devicesInterface, &CInterfaceCombo::addressChosen, this,
            [&addresses](const QString &address) { addresses.devices = address; });
    connect(artNetInterface, &CInterfaceCombo::addressChosen, this,
            [&addresses](const QString &address) { addresses.artNet = address; });
}

void CWizardDevicesWnd::ShowResults(bool show) {
    searchBox->setVisible(!show);
    settingsRow->setVisible(show);
    table->setVisible(show);
    midiRow->setVisible(show && midiInputs->Count() + midiOutputs->Count() > 0);
}

void CWizardDevicesWnd::Retranslate() {
    searchBox->setTitle(Translate(Text::Devices));
    table->ShowHeaders();
    midiInputs->SetTitle(Translate(Text::SelectMidiInput));
    midiOutputs->SetTitle(Translate(Text::SelectMidiOutput));
}

void CWizardDevicesWnd::FillNetworkCombos() {
    devicesInterface->Fill(GetOptions()->localAddresses.devices);
    artNetInterface->Fill(GetOptions()->localAddresses.artNet);
}

// The search

void CWizardDevicesWnd::OpenDevices() {
    interfacesOpened = false;
    searchLabel->clear();
    ShowResults(false);
    setCursor(Qt::BusyCursor);
    const auto &wizard = GetOptions()->wizard;
    DeviceSearchPlan plan;
    plan.openMode = openMode;
    plan.usb = wizard.useUsb || !wizard.showStartPage;
    plan.network = wizard.useEthernet && GetBranding().ethernet && OpenNetwork();
    scan->withFirmware = IsWizardShown();
    scan->Start(plan);
}

/// False when no network interface of this computer can be used and the user doesn't know one either.
bool CWizardDevicesWnd::OpenNetwork() {
    if (devices.IsNetworkSocketOpen()) {
        return true;
    }
    QString &address = GetOptions()->localAddresses.devices;
    DeviceLinks &links = GetMainWnd().Links();
    if (!devices.OpenNetworkSocket(address)) {
        const QString chosen = links.ChooseNetworkInterface(Translate(Text::Devices), this);
        if (chosen.isEmpty()) {
            return false;
        }
        address = chosen;
        FillNetworkCombos();
        devices.OpenNetworkSocket(address);
    }
    const bool isOpen = devices.IsNetworkSocketOpen();
    links.Error(Connection::Network, !isOpen);
    return isOpen;
}

void CWizardDevicesWnd::AddStatusLine(const QString &line) {
    if (!IsWizardShown()) {
        ShowSplashMessage("- " + line);
        return;
    }
    const QString before = searchLabel->text();
    searchLabel->setText((before.isEmpty() ? before : before + '\n') + "- " + line);
}

void CWizardDevicesWnd::OnScanned(bool found) {
    unsetCursor();
    interfacesOpened = found;
    if (found) {
        AfterScan();
        if (GetOptions()->wizard.showDevicesPage) {
            table->Fill(devices.OpenList(), [](const QString &serial) { return GetOptions()->IsDeviceOpen(serial); });
            ShowResults(true);
        }
    } else {
        CloseSplash();  // it would hide the warning
    }
    emit opened(found);
}

void CWizardDevicesWnd::AfterScan() {
    int &universes = GetOptions()->nbUniverses;
    universes = std::max(universes, std::min(devices.GetNbUniverses(), kMostUniverses));
    universeCounts->ShowCount(universes);
    devices.SortDevices();
    devices.AssignUniverses(universes);
    for (const DeviceRef &record : devices.OpenList()) {
        if (GetOptions()->IsDeviceOpen(record->serialText)) {
            ApplyPortSettings(*record, GetOptions()->deviceConfigs, universes);
        }
    }
}

void CWizardDevicesWnd::Reset() {
    scan->Cancel();
    unsetCursor();
    interfacesOpened = false;
    table->Fill({}, {});
    devices.ClearDeviceLists();
    devices.CloseNetworkSocket();
    searchLabel->clear();
    ShowResults(false);
}

// The choices

void CWizardDevicesWnd::Apply() {
    StoreDeviceSelection();
    ApplyMidiPorts(*midiInputs, *midiOutputs);
    if (universeCounts->currentIndex() >= 0) {
        GetOptions()->nbUniverses = universeCounts->UniverseCount();
    }
}

void CWizardDevicesWnd::StoreDeviceSelection() {
    GetOptions()->devicesOpen =
        KeepChosenDevices(devices, table->Records(), [this](int row) { return table->IsKept(row); });
}

void CWizardDevicesWnd::OnUpdateWanted(const DeviceRef &record) {
    const int comparison = record->lost ? 1 : CompareFirmwareVersion(*record);
    if (comparison == 1) {
        firmwareUpdate->Start(record);
    } else if (comparison == 2 &&
               AskQuestion(this, GetBranding().displayName, Translate(Text::UpdateSoftware)) == QMessageBox::Yes) {
        GetMainWnd().UpdateSoftware();
    }
}
