/*
 * Lets the user describe a node by hand and builds a CArtNetNode from the entries. The first port
 * can be chosen in two ways, by subnet and universe or by one running number, and ShowFirstPort
 * keeps the three lists in step. Node() reads subnet and universe, not the number, so it relies on
 * that.
 */
#include "common/windows/options/artnet/virtual_node_dlg.h"

#include "common/network/network_addresses.h"
#include "common/widgets/entries/address_edit.h"
#include "common/widgets/form.h"

namespace {

constexpr int kInSubNet = 16;  // universes; there are as many subnets

}  // namespace

CVirtualNodeDlg::CVirtualNodeDlg(const std::optional<CArtNetNode> &node, QWidget *parent)
    : CEntryDlg(Translate(Text::AddVirtualNode), parent),
      name(new QLineEdit(node ? node->ShortName() : QStringLiteral("New Node"))),
      address(new CAddressEdit(node ? node->address.toString() : QStringLiteral("2.0.0.11"))),
      portCounts(Form::List(Form::Numbers(1, kInSubNet), node ? std::clamp(node->GetNbPorts(), 1, kInSubNet) - 1 : 0)),
      subNets(Form::List(ArtNetNibbleTexts())),
      universes(Form::List(ArtNetNibbleTexts())),
      numbers(Form::UniverseList(kInSubNet * kInSubNet)) {
    auto *grid = new QGridLayout;
    Form::AddRow(grid, Text::ShortName, name);
    Form::AddRow(grid, Text::IpAddress, address);
    Form::AddRow(grid, Text::Ports, portCounts);
    Form::AddRow(grid, Text::SubNet, subNets);
    Form::AddRow(grid, Text::Universe, universes);
    Form::AddRow(grid, Text::DmxUniverse, numbers);
    Content().addLayout(grid);
    Content().addStretch();

    // A subnet text that isn't in the list gives -1 and is taken as the first one.
    const int subNet = node ? std::max(subNets->findText(node->subnetText), 0) : 0;
    // A node without ports has no first port to ask, so it starts at universe 0.
    const int universe = node && node->GetNbPorts() > 0 ? node->GetPort(0).address % kInSubNet : 0;
    ShowFirstPort(subNet * kInSubNet + universe);
    for (QComboBox *part : {subNets, universes}) {
        Form::OnChosen(part, this,
                       [this](int) { ShowFirstPort(subNets->currentIndex() * kInSubNet + universes->currentIndex()); });
    }
    Form::OnChosen(numbers, this, [this](int portAddress) { ShowFirstPort(portAddress); });
}

// The number counts through all subnets, from 0 to 255: 35 is subnet 35 / 16 = 2 and universe 35 %
// 16 = 3, and 2 * 16 + 3 leads back to 35.
void CVirtualNodeDlg::ShowFirstPort(int portAddress) {
    subNets->setCurrentIndex(portAddress / kInSubNet);
    universes->setCurrentIndex(portAddress % kInSubNet);
    numbers->setCurrentIndex(portAddress);
}

void CVirtualNodeDlg::accept() {
    if (address->Check()) {
        CEntryDlg::accept();
    }
}

// Reads the controls, so the dialog must still exist. An address that can't be parsed would become
// 0, which the check in accept() is there to prevent.
CArtNetNode CVirtualNodeDlg::Node(int universeCount) const {
    const int subNet = subNets->currentIndex();
    CArtNetNode node(subNet, QHostAddress(ParseIpv4(address->text()).value_or(0)), name->text(), {}, true);
    // Index 0 of the list stands for one port, hence the <=.
    for (int i = 0; i <= portCounts->currentIndex(); ++i) {
        // Past the last universe the count starts again in the same subnet: four ports from 14 get
        // 14, 15, 0 and 1.
        node.ports += CArtNetPort(subNet, (universes->currentIndex() + i) % kInSubNet, universeCount);
    }
    return node;
}
