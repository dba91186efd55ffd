/*
 * Shows the Art-Net nodes that levels are sent to, and lets the user add, edit and remove them and
 * choose universes for their ports. The manager owns the nodes; the list widget mirrors them row
 * by row, and a node is fetched as a copy by the current row. Edits change that copy and hand it
 * back with SetNode. Signals of the manager refill the list, which keeps the chosen row and port.
 * The manager can be absent, in which case the tab has no nodes to show.
 */
#include "common/windows/options/artnet/artnet_output_tab.h"

#include <QAction>
#include <QListWidget>
#include <QToolBar>

#include "common/network/artnet_manager.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/tables/delegates.h"
#include "common/windows/options/artnet/artnet_port_rows.h"
#include "common/windows/options/artnet/protocol_controls.h"
#include "common/windows/options/artnet/virtual_node_dlg.h"

namespace {

constexpr QSize kToolSize(32, 32);
constexpr int kListWidth = 200;

}  // namespace

CArtNetOutputTab::CArtNetOutputTab(const ArtNetSetup &artNetSetup, QWidget *outputChoice)
    : setup(artNetSetup),
      nodeList(new QListWidget),
      shortName(Form::Display()),
      longName(Form::Display()),
      address(Form::Display()),
      subNet(Form::Display()) {
    nodeList->setItemDelegate(new CPlainSelectionDelegate(true, nodeList));
    nodeList->setFixedWidth(kListWidth);
    auto *left = new QVBoxLayout;
    left->setSpacing(0);
    left->addWidget(NewToolBar());
    left->addWidget(nodeList);
    auto *right = new QVBoxLayout;
    right->addWidget(NewNodeGroup());
    // Once the layouts are joined to the tab's own, Qt makes the tab the parent of this widget, so
    // the tab deletes it.
    right->addWidget(outputChoice);
    right->addWidget(NewOptionsGroup());
    right->addStretch();
    auto *row = new QHBoxLayout(this);
    row->addLayout(left);
    row->addLayout(right, 1);
    // Connected last, because ShowNode uses the actions and the port rows that the functions above
    // create. Another node starts at its first port.
    connect(nodeList, &QListWidget::currentRowChanged, this, [this] { ShowNode(0); });
}

QWidget *CArtNetOutputTab::NewToolBar() {
    auto *bar = new QToolBar;
    bar->setIconSize(kToolSize);
    const auto add = [this, bar](Pic picture, Text name, void (CArtNetOutputTab::*slot)()) {
        QAction *action = bar->addAction(QString(), this, slot);
        UseToolButtonStyle(bar->widgetForAction(action));
        Form::Follow(action, [action, picture, name] {
            action->setIcon(Theme().Picture(picture));
            action->setText(Translate(name));
        });
        return action;
    };
    refreshAction = add(Pic::Refresh, Text::RefreshArtNetNodes, &CArtNetOutputTab::Reconnect);
    add(Pic::Add, Text::AddVirtualNode, &CArtNetOutputTab::AddVirtualNode);
    removeAction = add(Pic::Remove, Text::Remove, &CArtNetOutputTab::RemoveCurrentNode);
    editAction = add(Pic::Edit, Text::Edit, &CArtNetOutputTab::EditCurrentNode);
    refreshAction->setEnabled(!setup.output.noRefresh);
    return bar;
}

QGroupBox *CArtNetOutputTab::NewNodeGroup() {
    auto *grid = new QGridLayout;
    Form::AddRow(grid, Text::ShortName, shortName);
    Form::AddRow(grid, Text::LongName, longName);
    Form::AddRow(grid, Text::IpAddress, address);
    Form::AddRow(grid, Text::SubNet, subNet);
    portRows = new CArtNetPortRows(setup, grid, this);
    connect(portRows, &CArtNetPortRows::universeChosen, this, &CArtNetOutputTab::OnUniverseChosen);
    return Form::Group(Text::Node, grid);
}

QGroupBox *CArtNetOutputTab::NewOptionsGroup() {
    ArtNetOutSettings &output = setup.output;
    QCheckBox *keep = NewOption(Text::KeepNodeConfiguration, output.noRefresh);
    // Reconnect reads noRefresh itself, so the setting has to hold the new value by the time this
    // runs. Ticking the box just stops the polling and leaves the listed nodes alone; clearing it
    // looks for nodes anew.
    connect(keep, &QCheckBox::toggled, this, [this](bool isKept) {
        refreshAction->setEnabled(!isKept);
        if (!isKept) {
            Reconnect();
        } else if (CArtNetManager *manager = setup.manager()) {
            manager->StopPolling();
        }
    });
    auto *column = new QVBoxLayout;
    column->addLayout(Form::Row({Form::Label(Text::Period), NewPeriodList(output.period), nullptr}));
    column->addWidget(NewOption(Text::BroadcastArtNetPackets, output.allUniverses));
    column->addWidget(NewOption(Text::SendManufacturerFrames, output.syncPacket));
    column->addWidget(keep);
    return Form::Group(Text::Options, column);
}

// The list

QVector<CArtNetNode> CArtNetOutputTab::Nodes() const {
    const CArtNetManager *manager = setup.manager();
    return manager ? manager->Nodes() : QVector<CArtNetNode>();
}

std::optional<CArtNetNode> CArtNetOutputTab::CurrentNode() const {
    const QVector<CArtNetNode> nodes = Nodes();
    const int row = nodeList->currentRow();
    // The row is -1 when nothing is selected, and may lie past the end if the manager's list has
    // become shorter since the widget was filled.
    return row >= 0 && row < nodes.size() ? std::optional(nodes[row]) : std::nullopt;
}

void CArtNetOutputTab::FillNodeList() {
    if (CArtNetManager *manager = setup.manager()) {
        // This function runs again for each refill. Without the unique flag the connections would
        // pile up and one signal would fill the list several times.
        connect(manager, &CArtNetManager::nodeDetected, this, &CArtNetOutputTab::OnNodeDetected, Qt::UniqueConnection);
        connect(manager, &CArtNetManager::presenceChanged, this, &CArtNetOutputTab::FillNodeList, Qt::UniqueConnection);
    }
    const QVector<CArtNetNode> nodes = Nodes();
    // Keeps the row within the new list: row 4 of a list that now has 3 nodes becomes 2, no row
    // becomes 0, and an empty list gives -1, which selects nothing.
    const int row = std::min(std::max(nodeList->currentRow(), 0), nodes.size() - 1);
    {
        // Clearing and selecting would otherwise emit currentRowChanged, and its handler would put
        // the view back to the first port.
        const QSignalBlocker nobodyChose(nodeList);
        nodeList->clear();
        for (const CArtNetNode &node : nodes) {
            auto *item = new QListWidgetItem(node.ShortName(), nodeList);
            if (node.IsAway()) {
                item->setText(node.ShortName() + " - " + Translate(Text::NotResponding));
                item->setToolTip(item->text());
            }
        }
        nodeList->setCurrentRow(row);
    }
    // As the signals were blocked, the node is shown from here, with the port that was current
    // before.
    ShowNode(portRows->CurrentPort());
    emit nodesListed(nodes.size());
}

void CArtNetOutputTab::ShowNode(int port) {
    const std::optional<CArtNetNode> current = CurrentNode();
    removeAction->setEnabled(current.has_value());
    // Nodes that were found can be removed but not edited; that is for virtual ones.
    editAction->setEnabled(current && current->isVirtual);
    // Without a current node, one made of empty values takes the same way through the fields, so
    // that nothing of the previous node remains in them.
    const CArtNetNode node = current.value_or(CArtNetNode(-1, {}, {}, {}, false));
    shortName->setText(node.ShortName());
    longName->setText(node.LongName());
    address->setText(node.address.toString());
    subNet->setText(node.subnetText);
    portRows->ShowPorts(node.ports, port);
}

void CArtNetOutputTab::OnNodeDetected() {
    // The list is brought up to date before others hear of the change. A mere change of presence
    // refills the list without calling nodesChanged.
    FillNodeList();
    setup.nodesChanged();
}

void CArtNetOutputTab::Reconnect() {
    // Found nodes are dropped before the connection is made anew, unless the user keeps the
    // configuration. Then they stay, with their universes.
    if (CArtNetManager *manager = setup.manager(); manager && !setup.output.noRefresh) {
        manager->RemoveDetectedNodes();
    }
    setup.reconnect();
    emit started();
}

// Edits

void CArtNetOutputTab::OnUniverseChosen(int port, int universe) {
    std::optional<CArtNetNode> node = CurrentNode();
    if (!node || port >= node->GetNbPorts()) {
        return;
    }
    for (CArtNetPort &other : node->ports) {
        // Ports with one address can't have different universes. If the first and third port share
        // an address, choosing universe 5 for the first sets it for the third too.
        if (other.address == node->GetPort(port).address) {
            other.universe = universe;  // they get the same frames
        }
    }
    // The manager isn't checked again: a current node can only have come from it.
    setup.manager()->SetNode(nodeList->currentRow(), *node);
    setup.nodesChanged();
    // Reads the node back from the manager, so that other ports changed above are shown correctly
    // too.
    ShowNode(port);
}

void CArtNetOutputTab::AddVirtualNode() {
    const CModalGuard guard;
    // The dialog starts from the shown node only if the setup asks for that, and from nothing
    // otherwise.
    CVirtualNodeDlg dialog(setup.addsLikeShownNode ? CurrentNode() : std::nullopt, this);
    if (dialog.exec() != QDialog::Accepted) {
        return;
    }
    // A node can be entered before Art-Net is open. This tries to open it, and as that may fail,
    // the manager is asked for again below.
    if (!setup.manager()) {
        Reconnect();
    }
    const CArtNetNode node = dialog.Node(setup.universeCount);
    // The new node has no row yet, so -1 lets it be compared with every node in the list.
    if (setup.manager() && !RefuseDouble(node, -1)) {
        setup.manager()->AddNode(node);
        // New nodes join at the end, so the last row is the one to select.
        nodeList->setCurrentRow(nodeList->count() - 1);
    }
}

void CArtNetOutputTab::EditCurrentNode() {
    const int row = nodeList->currentRow();  // nodes that answer meanwhile join at the end
    const std::optional<CArtNetNode> before = CurrentNode();
    if (!before || !before->isVirtual) {
        return;
    }
    const CModalGuard guard;
    CVirtualNodeDlg dialog(before, this);
    if (dialog.exec() != QDialog::Accepted) {
        return;
    }
    CArtNetNode node = dialog.Node(setup.universeCount);
    // The short name comes from the dialog, while the long name is carried over from the node as
    // it was.
    node.SetNames(node.ShortName(), before->LongName());
    for (CArtNetPort &port : node.ports) {
        for (const CArtNetPort &old : before->ports) {
            // Universes follow the address, not the position. If the ports had addresses 1 and 2
            // and now have 2 and 3, address 2 keeps its universe and 3 has the one the dialog's
            // node came with.
            if (old.address == port.address) {
                port.universe = old.universe;
            }
        }
    }
    // The node's own row is left out of the comparison, or an edit that keeps a port address would
    // clash with the node's former self.
    if (!RefuseDouble(node, row)) {
        setup.manager()->SetNode(row, node);
        OnNodeDetected();
    }
}

bool CArtNetOutputTab::RefuseDouble(const CArtNetNode &node, int ownRow) {
    const QVector<CArtNetNode> nodes = Nodes();
    for (int row = 0; row < nodes.size(); ++row) {
        // Sharing a single port is enough to refuse. The user is warned here, so callers just give
        // up when this returns true.
        if (row != ownRow && nodes[row].SharesPort(node)) {
            ShowWarning(this, Translate(Text::Warning), Translate(Text::SameNodeExists));
            return true;
        }
    }
    return false;
}

void CArtNetOutputTab::RemoveCurrentNode() {
    // A current node proves both that the manager exists and that the row is one of its own, which
    // the call below relies on.
    if (!CurrentNode()) {
        return;
    }
    setup.manager()->RemoveNode(nodeList->currentRow());
}
