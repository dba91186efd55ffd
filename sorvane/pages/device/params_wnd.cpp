/*
 * Edits the address settings and the name of a device, and switches the signal that drives its
 * slaves. Address, mask and automatic addressing are written straight into remote.device.node as
 * the user changes them, with addressEdited telling the owner, while the name stays in its field
 * until TakeName is called. Reports from the device and the discovery come in through the Show
 * methods, and the field's modified flag keeps them from overwriting a name being typed.
 */
#include "sorvane/pages/device/params_wnd.h"

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

CParamsWnd::CParamsWnd(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      dhcp(new CSwitchIconCtrl(ControlSize(), Icon::Dhcp, tr("Automatic address"), this)),
      masterSwitch(new CSwitchIconCtrl(ControlSize(), Icon::Linked, tr("Master / slave"), this)),
      nameEdit(new CZuLineEdit(tr("Name"), 18, this)),
      address(new CZuLineEdit(tr("IP address"), 18, this)),
      mask(new CZuLineEdit(tr("Network mask"), 18, this)),
      picture(NewLabel({}, 12, this)) {
    setLayout(Column({dhcp->NamedRow(),
                      IconRow(Icon::Person, nameEdit),
                      IconRow(Icon::Address, address),
                      IconRow(Icon::Mask, mask),
                      masterSwitch->NamedRow(),
                      {picture, 1}},
                     Margin()));

    CDeviceSettings &device = remote.device;
    for (const auto &[edit, text] : {std::pair(address, &device.node.address), std::pair(mask, &device.node.mask)}) {
        edit->AcceptAddressesOnly();
        // textEdited stands for typing by the user; unlike textChanged it isn't emitted for
        // setText. target points to the field of the node settings that this editor fills.
        connect(edit, &QLineEdit::textEdited, this, [this, target = text](const QString &typed) {
            *target = typed;
            emit addressEdited();
        });
    }
    connect(dhcp, &CSwitchCtrl::stateChanged, this, [this](bool on) {
        remote.device.node.dhcp = on;
        // The two address fields are locked while the address is automatic, so they must follow
        // the switch.
        ShowAddress();
        emit addressEdited();
    });
    connect(masterSwitch, &CSwitchCtrl::stateChanged, this, [this](bool on) {
        ShowMasterSignal(on);
        remote.discovery.SwitchMasterSignal();
    });
    connect(&remote.discovery, &CDiscovery::peersChanged, this, [this] {
        if (!remote.discovery.IsSearching()) {  // the device has told it, or hasn't heard of the press
            ShowMasterSignal(remote.session.CurrentPeer().value_or(Peer()).signal);
        }
    });
    connect(&device, &CDeviceSettings::nodeChanged, this, &CParamsWnd::ShowAddress);
    connect(&device, &CDeviceSettings::nameReported, this, &CParamsWnd::ShowName);
    ShowAddress();
}

void CParamsWnd::ShowPeer(bool discardEdits) {
    const Peer peer = remote.session.CurrentPeer().value_or(Peer());
    if (discardEdits) {
        // Has to come before ShowName, which leaves a modified field alone.
        nameEdit->setModified(false);
    }
    ShowName(peer.name);
    masterSwitch->setEnabled(peer.isMaster);
    masterSwitch->ShowIcon(peer.isMaster ? Icon::Linked : Icon::Unlinked);
    ShowMasterSignal(peer.signal);
}

QString CParamsWnd::TakeName() {
    // From here on a reported name may replace the text again.
    nameEdit->setModified(false);
    return nameEdit->text();
}

void CParamsWnd::ShowName(const QString &name) {
    if (!nameEdit->isModified()) {
        nameEdit->ShowText(name);
    }
}

void CParamsWnd::ShowAddress() {
    const NodeSettings &node = remote.device.node;
    dhcp->SetState(node.dhcp);
    address->ShowText(node.address);
    mask->ShowText(node.mask);
    address->setEnabled(!node.dhcp);
    mask->setEnabled(!node.dhcp);
}

void CParamsWnd::ShowMasterSignal(bool signal) {
    masterSwitch->SetState(signal);
    const QPixmap drawn = Picture(signal ? "MasterSlaveOn.png" : "MasterSlaveOff.png");
    // Fits the picture into the box of OfWidth(0.5) by OfHeight(1) without distorting it: if that
    // is 400 by 300, a picture of 800 by 400 is drawn at 400 by 200.
    picture->setPixmap(Scaled(drawn, drawn.size().scaled(OfWidth(0.5), OfHeight(1), Qt::KeepAspectRatio)));
}

}  // namespace sorvane
