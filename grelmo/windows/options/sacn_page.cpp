/*
 * Edits the stored sACN settings directly and restarts the protocol where a change needs it. Both
 * tabs are built from NewCastGrid and NewSwitch, which keep references into the options store. The
 * unicast address takes a longer way: the field is checked first, and ApplyIp stores it when
 * editing ends or the page is applied. Switching and restarting end in Refresh, which sets the
 * output button to the stored value.
 */
#include "grelmo/windows/options/sacn_page.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QHostAddress>
#include <QRadioButton>

#include "common/network/network_addresses.h"
#include "common/widgets/entries/address_edit.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/windows/options/artnet/protocol_controls.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/options/options_host.h"

namespace {

constexpr int kFieldWidth = 250;
constexpr int kInputUniverses = 16;

/// A grid whose first row chooses between unicast and multicast.
QGridLayout *NewCastGrid(bool &isMulticast, const std::function<void()> &chosen) {
    QRadioButton *unicast = Form::Radio("Unicast"), *multicast = Form::Radio("Multicast");
    (isMulticast ? multicast : unicast)->setChecked(true);
    // Connected after the first setChecked, so building the page does not call chosen, which could
    // restart sACN. The buttons exclude each other, so multicast alone reports both choices.
    QObject::connect(multicast, &QRadioButton::toggled, multicast, [&isMulticast, chosen](bool on) {
        isMulticast = on;
        chosen();
    });
    auto *grid = new QGridLayout;
    grid->addLayout(Form::Row({nullptr, unicast, nullptr, multicast, nullptr}), 0, 0, 1, 2);
    grid->setColumnMinimumWidth(1, kFieldWidth);
    grid->setColumnStretch(0, 1);
    return grid;
}

QWidget *NewTab(QGridLayout *grid, QWidget *onOff) {
    auto *tab = new QWidget;
    auto *row = new QHBoxLayout(tab);
    row->addWidget(Form::Group("", grid), 1, Qt::AlignTop);
    row->addWidget(onOff, 0, Qt::AlignTop);
    return tab;
}

}  // namespace

CsACNPage::CsACNPage(NetworkOutputs &networkOutputs)
    : CProtocolPage(GetOptions()->localAddresses.sacn),
      networks(networkOutputs),
      outputSwitch(NewSwitch(GetOptions()->dmx.sacn)),
      address(new CAddressEdit) {
    // Needs outputSwitch and address, which the initialisers have made by now.
    QWidget *output = NewOutputTab();
    SetTabs(output, NewInputTab());
    connect(this, &CProtocolPage::connectWanted, this, &CsACNPage::Restart);
}

COnOffButton *CsACNPage::NewSwitch(bool &isOn) {
    auto *button = new COnOffButton(isOn);
    connect(button, &QPushButton::clicked, this, [this, &isOn](bool on) {
        isOn = on;
        networks.Switched(Connection::Sacn, on);
        Refresh();
    });
    return button;
}

QWidget *CsACNPage::NewOutputTab() {
    SacnOutSettings &output = GetOptions()->dmx.sacnOut;
    QComboBox *priorities = Form::List(Form::Numbers(0, SacnOutSettings::kHighestPriority), output.priority);
    // The list starts at 0, so position and priority are the same number.
    Form::OnChosen(priorities, this, [&output](int priority) { output.priority = priority; });
    ShowAddress();
    // This signal also comes when the field loses the focus, so a half-typed address is passed
    // over here without a message.
    connect(address, &QLineEdit::editingFinished, this, [this] {
        if (ParseIpv4(address->text())) {  // else Apply says what is wrong
            ApplyIp();
        }
    });

    // A change of the output's mode is stored and shown in the address field, without a restart.
    QGridLayout *grid = NewCastGrid(output.multicast, [this] { ShowAddress(); });
    Form::AddRow(grid, Text::IpAddress, address);
    Form::AddRow(grid, Text::Period, NewPeriodList(output.period));
    Form::AddRow(grid, Text::Priority, priorities);
    grid->addWidget(NewOption(Text::Preview, output.preview), grid->rowCount(), 0, 1, 2, Qt::AlignRight);
    return NewTab(grid, outputSwitch);
}

QWidget *CsACNPage::NewInputTab() {
    SacnInSettings &input = GetOptions()->dmx.sacnIn;
    QComboBox *received = Form::UniverseList(kInputUniverses), *own = Form::UniverseList(kUniverses);
    received->setCurrentIndex(input.sacnUniverse);
    own->setCurrentIndex(input.universe);
    Form::OnChosen(received, this, [this, &input](int universe) {
        input.sacnUniverse = universe;
        // With unicast there is no group to join, so storing the number is enough.
        if (input.enabled && input.multicast) {
            Restart();  // joins the universe's group
        }
    });
    Form::OnChosen(own, this, [&input](int universe) { input.universe = universe; });

    QGridLayout *grid = NewCastGrid(input.multicast, [this, &input] {
        if (input.enabled) {
            Restart();
        }
    });
    Form::AddRow(
        grid, [] { return QString("sACN " + Translate(Text::DmxUniverse)); }, received);
    Form::AddRow(grid, Text::SoftwareUniverse, own);
    return NewTab(grid, NewSwitch(input.enabled));
}

void CsACNPage::ShowAddress() {
    const SacnOutSettings &output = GetOptions()->dmx.sacnOut;
    // The zeros only fill the disabled field. The stored unicast address stays as it is and
    // returns when unicast is chosen again.
    address->setText(output.multicast ? QStringLiteral("000.000.000.000") : output.unicastAddress);
    address->setEnabled(!output.multicast);
}

void CsACNPage::ApplyIp() {
    SacnOutSettings &output = GetOptions()->dmx.sacnOut;
    // Multicast is tested first, or the zeros on show could replace the stored address. Check has
    // to pass before the result of ParseIpv4 is dereferenced. A part typed as 010 is stored as 10.
    if (!output.multicast && address->Check()) {
        // Without leading zeros, which would make octal numbers.
        output.unicastAddress = QHostAddress(*ParseIpv4(address->text())).toString();
    }
}

void CsACNPage::Restart() {
    networks.RestartSacn();
    Refresh();
}

// A start may have asked for another network interface, or failed and switched the output off.
void CsACNPage::Refresh() {
    CProtocolPage::Refresh();
    outputSwitch->setChecked(GetOptions()->dmx.sacn);
}
