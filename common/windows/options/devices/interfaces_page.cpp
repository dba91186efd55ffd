/*
 * Lists the interfaces and shows the settings of the chosen one in tabs. Choosing an open one
 * first empties the tabs, then reads its settings in the background; the answers go into the
 * record and, if the choice still stands, into the tabs. RefreshDevices rebuilds the list whenever
 * the devices change or a tab has written, but reads again only if the choice or its open state is
 * different. During a firmware update the output is paused and the dialog locked.
 */
#include "common/windows/options/devices/interfaces_page.h"

#include <QListWidget>
#include <QTabWidget>

#include "common/dmx/output_pause.h"
#include "common/widgets/form.h"
#include "common/widgets/tables/delegates.h"
#include "common/windows/options/devices/device_dmx_tab.h"
#include "common/windows/options/devices/device_network_tab.h"

namespace {

constexpr int kLeastListHeight = 80;

/// All that the tabs show, asked for in one go.
struct Answers {
    // Each answer is optional by itself, so one failed question doesn't spoil the others.
    std::optional<std::array<quint8, 4>> version;
    std::optional<DmxTiming> timing;
    std::optional<DeviceNetworkConfig> network;
    std::optional<QString> name;
    std::optional<DeviceNodeConfig> node;
};

// Runs as the job given to AskPaused and returns plain values. It doesn't touch the record, which
// TakeAnswers fills later.
Answers ReadSettings(CDeviceLink &link, bool hasEthernet) {
    Answers answers;
    answers.version = ReadDeviceInfo(link);
    answers.timing = ReadDmxTiming(link);
    if (hasEthernet) {
        answers.network = ReadNetworkConfig(link);
        answers.name = ReadDeviceName(link);
        answers.node = ReadNodeNames(link);
    }
    return answers;
}

/// What wasn't answered stays in the record as it was.
ChosenDevice TakeAnswers(const DeviceRef &record, const Answers &answers) {
    if (answers.network) {
        KeepNetworkConfig(*record, *answers.network);
    }
    if (answers.node) {
        KeepNodeConfig(*record, *answers.node);
    }
    record->deviceName = answers.name.value_or(record->deviceName);
    // Version and timing have no place in the record, so they travel beside it.
    return {record, answers.version ? VersionText(*answers.version) : QStringLiteral("?.?.?.?"), answers.timing};
}

// Ports that do the same are put together: two outputs give "AB Out", an input and an output "A In
// B Out", and with B off only "A In" is left. Port A reads as "Out" in every mode but input.
QString PortsText(const CDeviceRecord &record) {
    // An interface with a single port is treated as if its port B were off.
    const int modeB = record.portCount > 1 ? int(record.ports[1].mode) : kPortOff;
    const QString a = record.ports[0].mode == kPortInput ? QStringLiteral("In") : QStringLiteral("Out");
    const QString b = modeB == kPortInput ? QStringLiteral("In") : QStringLiteral("Out");
    if (modeB == kPortOff) {
        return "A " + a;
    }
    return a == b ? QString("AB " + a) : QString("A " + a + " B " + b);
}

}  // namespace

CInterfacesPage::CInterfacesPage(const DeviceSetup &deviceSetup)
    : setup(deviceSetup), list(new QListWidget), tabWidget(new QTabWidget) {
    list->setItemDelegate(new CPlainSelectionDelegate(true, list));
    list->setMinimumHeight(kLeastListHeight);
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    auto *column = new QVBoxLayout(this);
    column->addWidget(list, 1);
    column->addWidget(tabWidget, 3);

    auto *dmxTab = new CDeviceDmxTab(setup);
    connect(dmxTab, &CDeviceDmxTab::firmwareWanted, this, &CInterfacesPage::UpdateFirmware);
    InsertTab(0, dmxTab, QStringLiteral("DMX"));
    if (setup.offersEthernet) {
        InsertTab(1, new CDeviceNetworkTab(setup), QStringLiteral("Ethernet"));
    }
    // Row -1, when nothing is chosen, gives a null record.
    connect(list, &QListWidget::currentRowChanged, this, [this](int row) { SelectDevice(records.value(row)); });
    connect(&setup.devices, &CDeviceManager::listChanged, this, &CInterfacesPage::RefreshDevices);
}

CInterfacesPage::~CInterfacesPage() {
    // The list is a child widget and is deleted by the base class, after `records` is gone. A
    // change of row reported at that point would run the function above on destroyed members.
    list->disconnect(this);
}

void CInterfacesPage::InsertTab(int place, CDeviceTab *tab, const QString &title) {
    tabWidget->insertTab(place, tab, title);
    tabs.push_back(tab);
    // Starts the tab in its state for no interface, before anything is chosen.
    tab->SetDevice({});
    connect(tab, &CDeviceTab::written, this, &CInterfacesPage::RefreshDevices);
}

void CInterfacesPage::RefreshDevices() {
    records = setup.devices.OpenList();
    // If the chosen interface has left the list, the first one takes its place.
    const int row = std::max(records.indexOf(current), 0);
    {
        // Clearing and refilling would report changes of row, and each would start a new reading
        // of the settings.
        const QSignalBlocker nobodyChose(list);
        list->clear();
        for (int i = 0; i < records.size(); ++i) {
            list->addItem(RowText(i));
        }
        list->setCurrentRow(row);
    }
    // What the user has typed stays while other interfaces come and go.
    const DeviceRef record = records.value(row);
    // An interface that opens or closes while it is chosen counts as a new choice, because other
    // controls apply then.
    if (record != current || (record && record->IsOpen() != wasOpen)) {
        SelectDevice(record);
    }
}

QString CInterfacesPage::RowText(int row) const {
    const CDeviceRecord &record = *records[row];
    const QString head = Translate(Text::Device) + QStringLiteral(" #%1 : ").arg(row + 1);
    if (!record.IsOpen()) {
        return head + Translate(record.lost ? Text::NotResponding : Text::Disconnected);
    }
    QStringList parts;
    const QString address = record.IsNetwork() ? record.address.toString() : record.ipAddress;
    // Over USB the address comes from the record's text, which may still be empty; it is then left
    // out.
    if (setup.HasEthernet(record) && !address.isEmpty()) {
        parts += address;
    }
    parts += record.modelName;
    parts += PortsText(record);
    for (int port = 0; port < record.portCount; ++port) {
        // Universes are stored from 0 and shown from 1.
        parts +=
            QStringLiteral("%1 #%2").arg(Translate(Text::DmxUniverse)).arg(record.ports[size_t(port)].universe + 1);
    }
    return head + parts.join(QStringLiteral(" | "));
}

void CInterfacesPage::SelectDevice(const DeviceRef &record) {
    current = record;
    wasOpen = record && record->IsOpen();
    // Numbers the choices, so that a late answer can be recognised. If A is chosen as 1 and then B
    // as 2, the answer for A finds 2 and leaves the tabs alone. Choosing the same interface twice
    // also counts, which comparing records wouldn't notice.
    const int choice = ++choices;
    // An open interface is shown as none until its answers are there, so that nobody edits old
    // values. One that isn't open can't be asked and is shown at once.
    ShowDevice({wasOpen ? nullptr : record});
    if (!wasOpen) {
        return;
    }
    const auto read = [hasEthernet = setup.HasEthernet(*record)](CDeviceLink &link) {
        return ReadSettings(link, hasEthernet);
    };
    AskPaused(setup.devices, setup.output, record, read, [page = QPointer(this), record, choice](const Answers &told) {
        // Done even if the page is gone or shows another interface, since the record outlives
        // both.
        const ChosenDevice device = TakeAnswers(record, told);
        if (page && page->choices == choice) {
            page->ShowDevice(device);
            // This doesn't start another reading, as long as the interface is still open: the
            // choice and its state are the same as before.
            page->RefreshDevices();  // over USB its address is only known now
        }
    });
}

void CInterfacesPage::ShowDevice(const ChosenDevice &device) {
    for (CDeviceTab *tab : tabs) {
        tab->SetDevice(device);
    }
}

void CInterfacesPage::UpdateFirmware() {
    // A second request during an update is ignored, or `updated` would change under the running
    // one.
    if (firmwareUpdate && firmwareUpdate->IsBusy()) {
        return;
    }
    // Made at the first request and then used again, so the signals are connected only once.
    if (!firmwareUpdate) {
        firmwareUpdate = new CFirmwareUpdate(setup.devices, setup.firmware, window());
        connect(firmwareUpdate, &CFirmwareUpdate::started, this, [this] {
            firmwarePause = std::make_unique<COutputPause>(setup.output, updated);
            emit lockDialog(true);
        });
        // It stays chosen: after a failure it takes another try, else it comes back by itself.
        connect(firmwareUpdate, &CFirmwareUpdate::ended, this, [this] {
            // The pause that the update needed ends before the settings are read, as AskPaused
            // makes its own.
            firmwarePause.reset();
            emit lockDialog(false);
            // Reads everything anew, because the version at least may be another one now.
            SelectDevice(current);
        });
    }
    // Set before Start, because the handler of started takes the interface to pause from here.
    // `current` wouldn't do, as it can change while the update runs.
    updated = current;
    firmwareUpdate->Start(updated);
}
