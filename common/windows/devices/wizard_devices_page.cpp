/*
 * Runs the search for interfaces, then lets the user choose among what was found. OpenDevices and
 * SearchAgain both go through Search, which makes a plan, opens the network if the plan wants it
 * and starts the scan. The scan answers through signals: its lines go to AddStatusLine, its end to
 * OnScanned, which emits opened. Apply then reads the choices from the table and the MIDI lists.
 * When the settings leave out the devices page, the stored switches choose instead, and the table
 * isn't filled. Reset undoes a search, so that another can follow.
 */
#include "common/windows/devices/wizard_devices_page.h"

#include <QComboBox>
#include <QGroupBox>

#include "common/devices/models/device_catalogue.h"
#include "common/devices/stored_devices.h"
#include "common/files/settings_values.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/device_scan.h"
#include "common/windows/devices/device_table.h"
#include "common/windows/devices/midi_ports_wnd.h"
#include "common/windows/devices/network_links.h"
#include "common/windows/shell/splash.h"

namespace {

constexpr int kGap = 10;
constexpr int kListWidth = 160;
constexpr int kListsHeight = 80, kMidiHeight = 110;

}  // namespace

// Members are initialised in the order of their declaration: setup has to stay before those that
// are built from it, and results before resultsColumn.
CWizardDevicesPage::CWizardDevicesPage(const Setup &pageSetup, QWidget *parent)
    : QWidget(parent),
      setup(pageSetup),
      card(setup.devices, setup.address, setup.card),
      scan(new CDeviceScan(setup.devices, this)),
      firmwareUpdate(new CFirmwareUpdate(setup.devices, setup.firmware, this)),
      searchBox(new QGroupBox),
      searchLabel(new QLabel),
      results(new QWidget),
      resultsColumn(new QVBoxLayout(results)),
      table(new CDeviceTable(setup.mostUniverses, setup.kindPicture)),
      midiRow(new QWidget),
      midiInputs(new CMidiPortsWnd(setup.midiIn)),
      midiOutputs(new CMidiPortsWnd(setup.midiOut)) {
    setFixedHeight(kWizardPageHeight);
    searchLabel->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    searchLabel->setWordWrap(true);
    searchBox->setLayout(new QHBoxLayout);
    searchBox->layout()->addWidget(searchLabel);

    auto *listsBox = new QGroupBox;
    listsBox->setMaximumHeight(kListsHeight);
    lists = new QHBoxLayout(listsBox);
    lists->setContentsMargins(0, kGap, 0, kGap);
    lists->setSpacing(kGap);
    lists->addStretch();

    midiRow->setLayout(Form::Row({midiInputs, midiOutputs}));
    midiRow->layout()->setContentsMargins(0, 0, 0, 0);
    midiRow->setFixedHeight(kMidiHeight);

    resultsColumn->setContentsMargins(0, 0, 0, 0);
    resultsColumn->setSpacing(kGap);
    resultsColumn->addWidget(listsBox);
    resultsColumn->addWidget(table, 1);
    resultsColumn->addWidget(midiRow);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kGap, kGap, kGap, 0);
    column->addWidget(searchBox);
    column->addWidget(results);
    ShowResults(false);
    Form::Follow(this, [this] { Retranslate(); });

    connect(scan, &CDeviceScan::line, this, &CWizardDevicesPage::AddStatusLine);
    connect(scan, &CDeviceScan::finished, this, &CWizardDevicesPage::OnScanned);
    connect(table, &CDeviceTable::updateWanted, this, &CWizardDevicesPage::OnUpdateWanted);
    connect(firmwareUpdate, &CFirmwareUpdate::started, this, &CWizardDevicesPage::lockWizard);
    connect(firmwareUpdate, &CFirmwareUpdate::ended, this, &CWizardDevicesPage::programMustEnd);
}

void CWizardDevicesPage::AddList(const QPixmap &picture, QComboBox *list) {
    auto *label = new QLabel;
    label->setPixmap(picture);
    list->setFixedWidth(kListWidth);
    lists->addWidget(label);
    lists->addWidget(list);
    // The constructor has put one stretch in front, and each list adds one behind itself. Two
    // lists thus give stretch, list, stretch, list, stretch, and are spread evenly.
    lists->addStretch();
}

void CWizardDevicesPage::AddBelowTable(QWidget *widget) {
    // Goes in directly before the MIDI row, and so beneath the widgets that were added earlier.
    resultsColumn->insertWidget(resultsColumn->indexOf(midiRow), widget);
}

void CWizardDevicesPage::ShowResults(bool show) {
    searchBox->setVisible(!show);
    results->setVisible(show);
    // The row is left out while neither list has a port; this is looked at anew with each call.
    midiRow->setVisible(midiInputs->Count() + midiOutputs->Count() > 0);
}

void CWizardDevicesPage::Retranslate() {
    searchBox->setTitle(Translate(Text::Devices));
    table->ShowHeaders();
    midiInputs->SetTitle(Translate(Text::SelectMidiInput));
    midiOutputs->SetTitle(Translate(Text::SelectMidiOutput));
}

// The search

void CWizardDevicesPage::OpenDevices() {
    Search([this] { return OpenNetwork(); });
}

void CWizardDevicesPage::SearchAgain() {
    Search([this] { return card.KeepOpen(); });
}

void CWizardDevicesPage::Search(const std::function<bool()> &openNetwork) {
    searchLabel->clear();
    ShowResults(false);
    setCursor(Qt::BusyCursor);

    DeviceSearchPlan plan;
    // With the start page useUsb decides; without it USB is searched even when useUsb is off.
    plan.usb = setup.wizard.useUsb || !setup.wizard.showStartPage;
    plan.network = setup.wizard.useEthernet;
    CompletePlan(plan);
    // The network is opened only if the plan still wants it after CompletePlan, as opening may put
    // a question to the user. If that fails, only the network drops out of the plan, and the scan
    // starts with the rest.
    plan.network = plan.network && openNetwork();
    if (!setup.wizard.showDevicesPage) {  // else the user chooses among all of them
        // The lambda holds a copy of the switches, so changes to the settings during the scan
        // don't alter what it looks for.
        plan.isWanted = [choices = setup.devicesOpen](const QString &serial) { return IsSwitchedOn(choices, serial); };
    }
    scan->withFirmware = IsWizardShown();
    scan->Start(plan);
}

void CWizardDevicesPage::EndSearch() {
    // Has to be read before Cancel. A scan that ended with a find has been through AfterScan in
    // OnScanned, so only one that is broken off here still needs it.
    const bool wasRunning = scan->IsRunning();
    scan->Cancel();
    if (wasRunning && InterfacesOpened()) {
        AfterScan();
    }
}

/// False when no network interface of this computer can be used and the user doesn't know one either.
bool CWizardDevicesPage::OpenNetwork() {
    // A socket that is still open is kept, without a question and without a call of NetworkTried.
    if (setup.devices.IsNetworkSocketOpen()) {
        return true;
    }
    const LinkState state =
        OpenNetworkLink(setup.address, setup.card, Translate(Text::Devices), this,
                        [this](const QString &address) { return setup.devices.OpenNetworkSocket(address); });
    // After a cancelled question the lists stay as they are and NetworkTried isn't called; the
    // search goes on without the network.
    if (state != LinkState::Cancelled) {
        FillNetworkCombos();
        NetworkTried(state == LinkState::Failed);
    }
    return state == LinkState::Open;
}

void CWizardDevicesPage::AddStatusLine(const QString &line) {
    if (!IsWizardShown()) {
        ShowSplashMessage("- " + line);
        return;
    }
    const QString before = searchLabel->text();
    // Lines are added below one another: "- A" followed by B becomes "- A" and "- B" on two lines.
    // Search and Reset empty the label.
    searchLabel->setText((before.isEmpty() ? before : before + '\n') + "- " + line);
}

void CWizardDevicesPage::OnScanned(bool found) {
    unsetCursor();
    if (found) {
        // Comes before the table is filled, since it settles the order and universes of the
        // interfaces shown there.
        AfterScan();
        if (!setup.wizard.showDevicesPage) {
            // The plan has let through only interfaces that are switched on, so each one in the
            // list is kept.
            KeepChosenDevices(setup.devices, setup.devices.OpenList(), setup.devicesOpen, [](int) { return true; });
        } else {
            table->Fill(setup.devices.OpenList(),
                        [this](const QString &serial) { return IsSwitchedOn(setup.devicesOpen, serial); });
            ShowResults(true);
        }
    }
    // Comes last, as the wizard reacts at once by showing this page or finishing, and the table
    // has to be ready by then.
    emit opened(found);
}

void CWizardDevicesPage::Reset() {
    // The scan works with the device manager, so it is stopped before the lists and the socket
    // there are cleared.
    scan->Cancel();
    unsetCursor();
    table->Fill({}, {});
    setup.devices.ClearDeviceLists();
    setup.devices.CloseNetworkSocket();
    searchLabel->clear();
    ShowResults(false);
}

// The choices

void CWizardDevicesPage::Apply() {
    // IsKept takes a row of the table, so the records have to come from the table too; the two
    // belong together by position.
    KeepChosenDevices(setup.devices, table->Records(), setup.devicesOpen,
                      [this](int row) { return table->IsKept(row); });
    ApplyMidiPorts(*midiInputs, *midiOutputs);
}

void CWizardDevicesPage::OnUpdateWanted(const DeviceRef &record) {
    // A lost interface is treated as one that needs firmware, without a look at its version. With
    // 1 the interface is updated, with 2 its firmware is the newer one and the user is asked about
    // the program instead; other results do nothing.
    const int comparison = record->lost ? 1 : CompareFirmwareVersion(*record);
    if (comparison == 1) {
        firmwareUpdate->Start(record);
    } else if (comparison == 2 &&
               AskQuestion(this, setup.firmware.name, Translate(Text::UpdateSoftware)) == QMessageBox::Yes) {
        UpdateSoftware();
    }
}
