/*
 * Takes the settings of a wireless interface, as access point or as member of a network, and
 * writes them to the device. AddWay builds both ways as rows of the same shape, and EnableControls
 * derives from the choices which fields can be edited. A write first copies the entries into the
 * stored options, then checks them, and only then sends them. A refused entry therefore stays in
 * the options although the device never got it.
 */
#include "tarvik/windows/options/device_wifi_tab.h"

#include <QRegularExpressionValidator>

#include "common/widgets/modal_boxes.h"
#include "common/windows/options/devices/address_fields.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"

namespace {

// These numbers are what the options store. A stored mode other than 0 is shown as the network.
enum Mode { kAccessPointMode = 0, kNetworkMode = 2 };
// The list of securities has no entry for kOpen, so its index is the value less kWep: WEP is 0 and
// WPA is 1. A stored kOpen gives -1, which means nothing is chosen.
enum Security : quint8 { kOpen, kWep, kWpa };

// The exact length asked of an access point's key and of a WEP password before a write.
constexpr int kKeyLength = 10;
constexpr int kKeys = 4;
constexpr int kLongestText = 99;
constexpr int kPasswordWidth = 160;

QString NetworkTitle() {
    return Translate(Text::ConfigOf).arg(Translate(Text::Infrastructure));
}

QLineEdit *NewField() {
    auto *field = new QLineEdit;
    field->setAlignment(Qt::AlignCenter);
    field->setMaxLength(kLongestText);
    return field;
}

}  // namespace

// Key numbers are stored from 1 but listed from 0, and the clamp keeps odd stored values in the
// list: 0 shows key 1 at index 0, and 7 shows key 4 at index 3.
CDeviceWifiTab::CDeviceWifiTab(const DeviceSetup &deviceSetup)
    : CDeviceTab(deviceSetup),
      securities(Form::List({"WEP", "WPA"}, GetOptions()->wireless.security - kWep)),
      keyIndexes(Form::List(Form::Numbers(1, kKeys), std::clamp<int>(GetOptions()->wireless.keyType, 1, kKeys) - 1)),
      addresses(new CAddressFields) {
    auto *grid = new QGridLayout;
    accessPoint = AddWay(grid, 0, Text::AccessPoint, "access point");
    network = AddWay(grid, 1, Text::WirelessNetwork, "network");
    Form::AddRow(grid, Text::Type, securities);
    grid->addWidget(Form::Label(Text::KeyIndex), 2, 2);
    grid->addWidget(keyIndexes, 2, 3);
    QPushButton *apply = NewApplyButton();
    grid->addWidget(addresses, 3, 0, 1, 3);
    grid->addWidget(apply, 3, 3);
    Form::Stack(this, {Form::Group(Text::NetworkConfig, grid)});

    auto &stored = GetOptions()->wireless;
    (stored.mode == kAccessPointMode ? accessPoint : network).choice->setChecked(true);
    accessPoint.name->setText(stored.apSsid);
    accessPoint.hasPassword->setChecked(stored.apKeyOn);
    accessPoint.password->setText(stored.apKey);
    // Shorter keys must pass here or nobody could type one; WriteAccessPoint asks for the full
    // length.
    accessPoint.password->setValidator(
        new QRegularExpressionValidator(QRegularExpression(QStringLiteral("[0-9A-Fa-f]{0,%1}").arg(kKeyLength)), this));
    network.name->setText(stored.ssid);
    network.hasPassword->setChecked(stored.security != kOpen);
    network.password->setText(stored.password);
    addresses->ShowConfig({stored.dhcp, stored.address, stored.mask, stored.gateway});

    // Connected after the stored values are shown, so showing them writes nothing back. `stored`
    // refers to the options themselves, not to a local, so the handlers may use it after the
    // constructor ends.
    connect(network.choice, &QRadioButton::toggled, this,
            [&stored](bool joins) { stored.mode = joins ? kNetworkMode : kAccessPointMode; });
    connect(accessPoint.hasPassword, &QCheckBox::toggled, this, [&stored](bool isOn) { stored.apKeyOn = isOn; });
    Form::OnChosen(securities, this, [this](int) { EnableControls(); });
    connect(apply, &QPushButton::clicked, this,
            [this] { network.choice->isChecked() ? WriteNetwork() : WriteAccessPoint(); });
}

CDeviceWifiTab::Way CDeviceWifiTab::AddWay(QGridLayout *grid, int row, Text title, const QString &name) {
    const Way way{Form::Radio(Form::CCaption(title).WithColon()), NewField(),
                  Form::CheckBox(Form::CCaption(Text::WirelessPassword).WithColon()), NewField()};
    way.name->setObjectName(name + " name");
    way.hasPassword->setObjectName(name + " has password");
    way.password->setObjectName(name + " password");
    way.password->setEchoMode(QLineEdit::Password);
    way.password->setFixedWidth(kPasswordWidth);
    grid->addWidget(way.choice, row, 0);
    grid->addWidget(way.name, row, 1);
    grid->addWidget(way.hasPassword, row, 2);
    grid->addWidget(way.password, row, 3);
    // `clicked` ignores the setChecked calls of the constructor; for restored values ShowDevice
    // brings the fields into line.
    connect(way.choice, &QRadioButton::clicked, this, &CDeviceWifiTab::EnableControls);
    connect(way.hasPassword, &QCheckBox::clicked, this, &CDeviceWifiTab::EnableControls);
    return way;
}

void CDeviceWifiTab::ShowDevice() {
    // The record is only read once the device is known to be open. Children of a disabled tab stay
    // disabled in Qt, so the EnableControls call below can't open them by itself.
    setEnabled(device.IsOpen() && device.record->kind == kWirelessDevice);
    EnableControls();
}

void CDeviceWifiTab::EnableControls() {
    for (const Way &way : {accessPoint, network}) {
        const bool isChosen = way.choice->isChecked();
        way.name->setEnabled(isChosen);
        way.hasPassword->setEnabled(isChosen);
        way.password->setEnabled(isChosen && way.hasPassword->isChecked());
    }
    const bool isSecured = network.choice->isChecked() && network.hasPassword->isChecked();
    securities->setEnabled(isSecured);
    // Only WEP uses a key number: index 0 gives 0 + 1 = kWep, WPA gives 2, and no choice gives 0.
    keyIndexes->setEnabled(isSecured && securities->currentIndex() + kWep == kWep);
    addresses->setEnabled(network.choice->isChecked());
}

void CDeviceWifiTab::WriteAccessPoint() {
    auto &stored = GetOptions()->wireless;
    stored.apSsid = accessPoint.name->text();
    stored.apKey = accessPoint.password->text();
    // `apKeyOn` is already up to date, as the check box writes it at each toggle. Without a
    // password the length of the key doesn't matter.
    if (stored.apKeyOn && stored.apKey.size() != kKeyLength) {
        ShowInformation(window(), Translate(Text::ConfigOf).arg(Translate(Text::AccessPoint)),
                        Translate(Text::WrongWepKey));
        return;
    }
    // Captures a copy of the settings, so later typing can't change what this write sends.
    Write(
        [stored](CDeviceLink &link) { return WriteWifiAccessPoint(link, stored.apSsid, stored.apKeyOn, stored.apKey); },
        {Translate(Text::AccessPoint), ConfigFailure(Translate(Text::AccessPoint)).text});
}

void CDeviceWifiTab::WriteNetwork() {
    auto &stored = GetOptions()->wireless;
    stored.ssid = network.name->text();
    stored.password = network.password->text();
    const bool isSecured = network.hasPassword->isChecked();
    // Without this stop, -1 + kWep would be 0, and a network meant to have a password would be
    // stored as open.
    if (isSecured && securities->currentIndex() < 0) {
        ShowInformation(window(), NetworkTitle(), Translate(Text::ChooseSecurity));
        return;
    }
    stored.security = quint8(isSecured ? securities->currentIndex() + kWep : kOpen);
    stored.keyType = quint8(keyIndexes->currentIndex() + 1);

    // If no address comes back, nothing is sent, but name, password, security and key number are
    // already stored.
    const std::optional<DeviceNetworkConfig> address = addresses->CheckedConfig(setup.devices, device.record);
    if (!address) {
        return;
    }
    stored.dhcp = address->dhcp;
    // With DHCP the old fixed address, mask and gateway stay in the options.
    if (!stored.dhcp) {
        stored.address = address->ip;
        stored.mask = address->mask;
        stored.gateway = address->gateway;
    }
    // Only WEP has a fixed length here; a WPA password passes whatever its size.
    if (stored.security == kWep && stored.password.size() != kKeyLength) {
        ShowInformation(window(), NetworkTitle(), Translate(Text::WrongWepKey));
        return;
    }
    const WifiClientConfig config{stored.ssid, stored.password, stored.security, stored.keyType, *address};
    Write([config](CDeviceLink &link) { return WriteWifiConfig(link, config); },
          ConfigFailure(Translate(Text::Infrastructure)));
}
