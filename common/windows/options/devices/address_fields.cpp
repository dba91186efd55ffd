/*
 * Shows a network configuration and gives back an edited one once it has passed the checks. The
 * last fixed addresses are kept in `shown` apart from the fields, because the fields are
 * overwritten with zeros while DHCP is ticked. ShowConfig and each click on the box refill the
 * fields from there, and CheckedConfig updates it.
 */
#include "common/windows/options/devices/address_fields.h"

#include "common/network/network_addresses.h"
#include "common/widgets/entries/address_edit.h"
#include "common/widgets/modal_boxes.h"

namespace {

bool HasAddress(const CDeviceRecord &record, const QString &address) {
    const QString own = record.IsNetwork() ? record.address.toString() : record.ipAddress;
    // The first test is needed because two empty results compare equal: without it, two texts that
    // are no addresses would count as the same one.
    return ParseIpv4(own) && ParseIpv4(own) == ParseIpv4(address);
}

}  // namespace

CAddressFields::CAddressFields()
    : dhcp(Form::CheckBox("DHCP")), ip(new CAddressEdit), mask(new CAddressEdit), gateway(new CAddressEdit) {
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->addWidget(dhcp, 0, 0, 1, 2);
    grid->addWidget(Form::Label("IP"), 0, 2);
    grid->addWidget(ip, 0, 3);
    Form::AddRow(grid, Text::NetMask, mask);
    grid->addWidget(Form::Label(Text::Gateway), 1, 2);
    grid->addWidget(gateway, 1, 3);
    // A click is what counts here: setChecked() doesn't emit clicked, so ShowConfig calls
    // ShowAddresses itself.
    connect(dhcp, &QCheckBox::clicked, this, &CAddressFields::ShowAddresses);
}

void CAddressFields::ShowConfig(const DeviceNetworkConfig &config) {
    shown = config;
    dhcp->setChecked(config.dhcp);
    ShowAddresses();
}

// Refills from `shown`, so addresses typed since the last ShowConfig or successful check are lost
// when the box is clicked.
void CAddressFields::ShowAddresses() {
    for (const auto &[field, address] : {std::pair(ip, shown.ip), {mask, shown.mask}, {gateway, shown.gateway}}) {
        const bool isShown = !dhcp->isChecked() && !address.isEmpty();
        field->setText(isShown ? address : QStringLiteral("000.000.000.000"));
        field->setEnabled(!dhcp->isChecked());
    }
}

std::optional<DeviceNetworkConfig> CAddressFields::CheckedConfig(const CDeviceManager &devices,
                                                                 const DeviceRef &owner) {
    if (!ip->Check() || !mask->Check() || !gateway->Check()) {
        return std::nullopt;
    }
    const DeviceNetworkConfig config{dhcp->isChecked(), ip->text(), mask->text(), gateway->text()};
    const QList<DeviceRef> all = devices.OpenList();
    const bool isTaken = std::any_of(all.begin(), all.end(), [&](const DeviceRef &other) {
        // The interface's own entry is left out, or it could never keep its present address.
        return other != owner && HasAddress(*other, config.ip);
    });
    // With DHCP the address in the field isn't the one that will be used, so a match means
    // nothing.
    if (!config.dhcp && isTaken) {
        ShowInformation(window(), Translate(Text::IpAddress), Translate(Text::AddressOfAnother).arg(config.ip));
        return std::nullopt;
    }
    if (!config.dhcp) {
        shown = config;  // comes back when DHCP is ticked and unticked
    }
    return config;
}
