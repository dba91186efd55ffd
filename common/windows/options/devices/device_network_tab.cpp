/*
 * Edits addresses, name and node settings of an interface with Ethernet, and can reboot it.
 * ShowDevice fills all controls from the record, or empties and disables the tab. Each button
 * collects its own entries and passes two functions to Write: one that sends them, and one that
 * puts them into the record afterwards. Both capture values only, since they may run on another
 * thread or after the tab is gone. The update methods need a chosen interface, which holds because
 * the tab is disabled without one.
 */
#include "common/windows/options/devices/device_network_tab.h"

#include "common/devices/device_manager.h"
#include "common/windows/options/devices/address_fields.h"
#include "common/windows/options/devices/node_box.h"

namespace {

constexpr int kNameLength = 64;

}  // namespace

CDeviceNetworkTab::CDeviceNetworkTab(const DeviceSetup &deviceSetup)
    : CDeviceTab(deviceSetup),
      addresses(new CAddressFields),
      name(new QLineEdit),
      node(new CNodeBox(setup.devices.Options().maxPorts)) {
    name->setAlignment(Qt::AlignCenter);
    name->setMaxLength(kNameLength);
    QPushButton *applyAddresses = NewApplyButton(), *applyName = NewApplyButton();
    auto *grid = new QGridLayout;
    grid->addWidget(addresses, 0, 0, 1, 2);
    grid->addWidget(applyAddresses, 0, 2);
    Form::AddRow(grid, Text::Name, name);
    grid->addWidget(applyName, 1, 2);
    Form::Stack(this, {Form::Group(Form::CCaption(Text::NetworkConfig).WithColon(), grid), node});

    connect(applyAddresses, &QPushButton::clicked, this, &CDeviceNetworkTab::UpdateNetworkConfig);
    connect(applyName, &QPushButton::clicked, this, &CDeviceNetworkTab::UpdateDeviceName);
    connect(node->applyButton, &QPushButton::clicked, this, &CDeviceNetworkTab::UpdateNodeConfig);
    // A reboot changes no settings, so there is nothing to keep in the record.
    connect(node->rebootButton, &QPushButton::clicked, this, [this] {
        Write(RebootDevice,
              {Translate(Text::RebootDevice), Translate(Text::WritingFailed).arg(Translate(Text::RebootDevice))});
    });
}

void CDeviceNetworkTab::ShowDevice() {
    // An interface that is closed or has no Ethernet is treated like none at all.
    const CDeviceRecord *record = device.IsOpen() && setup.HasEthernet(*device.record) ? device.record.get() : nullptr;
    // SetDevice has just enabled the tab, so it has to be disabled again here if there is nothing
    // to edit.
    setEnabled(record != nullptr);
    addresses->ShowConfig(record ? NetworkConfigOf(*record) : DeviceNetworkConfig());
    name->setText(record ? record->deviceName : QString());
    node->ShowConfig(record ? NodeConfigOf(*record) : DeviceNodeConfig(), record ? int(record->portCount) : 0);
}

// Nothing is sent if the check fails; CheckedConfig has then dealt with the message. The record
// gets the new addresses only after a successful write, so until then the list of interfaces shows
// the old one.
void CDeviceNetworkTab::UpdateNetworkConfig() {
    const std::optional<DeviceNetworkConfig> config = addresses->CheckedConfig(setup.devices, device.record);
    if (config) {
        Write([config](CDeviceLink &link) { return WriteNetworkConfig(link, *config); },
              {Translate(Text::ConfigOf).arg(Translate(Text::Infrastructure)),
               Translate(Text::WritingFailed).arg(Translate(Text::NetworkConfig))},
              [config](CDeviceRecord &record) { KeepNetworkConfig(record, *config); });
    }
}

void CDeviceNetworkTab::UpdateDeviceName() {
    const QString text = name->text().remove(' ');  // as the interface keeps it
    // The field shows what is really sent: "My Node 1" becomes "MyNode1".
    name->setText(text);
    Write([text](CDeviceLink &link) { return WriteDeviceName(link, text); }, ConfigFailure(Translate(Text::DeviceName)),
          [text](CDeviceRecord &record) { record.deviceName = text; });
}

void CDeviceNetworkTab::UpdateNodeConfig() {
    const DeviceNodeConfig config = node->Config();
    // The number of ports is read here, before the write starts, so that the function on the
    // interface's thread needn't touch the record.
    Write([config,
           ports = int(device.record->portCount)](CDeviceLink &link) { return WriteNodeNames(link, config, ports); },
          ConfigFailure(Translate(Text::Node)), [config](CDeviceRecord &record) { KeepNodeConfig(record, config); });
}
