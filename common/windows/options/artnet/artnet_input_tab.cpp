/*
 * Edits the settings for receiving Art-Net: the switch, two names, the subnet, the number of ports
 * and the universe of each port. Choices in the lists are written to the settings at once and the
 * port rows are rebuilt from them. Names are different: they stay in their fields until ApplyNames
 * is called, which switching on does as well.
 */
#include "common/windows/options/artnet/artnet_input_tab.h"

#include "common/network/artnet_manager.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/windows/options/artnet/artnet_port_rows.h"

namespace {

constexpr int kFieldWidth = 300;
constexpr int kSwitchMargin = 20;

}  // namespace

CArtNetInputTab::CArtNetInputTab(const ArtNetSetup &artNetSetup)
    : setup(artNetSetup),
      shortName(new QLineEdit(setup.input.shortName)),
      longName(new QLineEdit(setup.input.longName)) {
    ArtNetInSettings &input = setup.input;
    auto *onOff = new COnOffButton(input.enabled);
    QComboBox *subNets = Form::List(ArtNetNibbleTexts(), input.subNet);
    // Index 0 stands for one port, so the count is lowered by one here and raised by one when a
    // choice comes back.
    QComboBox *portCounts = Form::List(Form::Numbers(1, ArtNetInSettings::kPorts), input.portCount - 1);

    auto *grid = new QGridLayout;
    grid->setColumnMinimumWidth(1, kFieldWidth);
    Form::AddRow(grid, Text::ShortName, shortName);
    Form::AddRow(grid, Text::LongName, longName);
    Form::AddRow(grid, Text::SubNet, subNets);
    Form::AddRow(grid, Text::Ports, portCounts);
    portRows = new CArtNetPortRows(setup, grid, this);
    auto *corner = new QVBoxLayout;
    corner->setContentsMargins(kSwitchMargin, kSwitchMargin, 0, 0);
    corner->addWidget(onOff, 0, Qt::AlignTop | Qt::AlignLeft);
    auto *row = new QHBoxLayout;
    row->addLayout(corner, 1);
    row->addLayout(grid);
    Form::Stack(this, {Form::Group(Text::Node, row)});
    // ShowPorts goes through portRows, so that has to be created first.
    ShowPorts(0);

    connect(onOff, &QPushButton::clicked, this, &CArtNetInputTab::OnArtNetOnOff);
    Form::OnChosen(subNets, this, [this](int subNet) {
        setup.input.subNet = subNet;
        // Another subnet leaves the number of ports as it was, so the current port can stay. After
        // a new count it might not exist any more, which is why that handler goes back to the
        // first.
        ShowPorts(portRows->CurrentPort());
    });
    Form::OnChosen(portCounts, this, [this](int index) {
        setup.input.portCount = index + 1;
        ShowPorts(0);
    });
    connect(portRows, &CArtNetPortRows::universeChosen, this,
            [this](int port, int universe) { setup.input.portUniverse[size_t(port)] = universe; });
}

void CArtNetInputTab::ShowPorts(int current) {
    QVector<CArtNetPort> ports;
    // Only as many ports as are set are listed. The universes of the others stay in the settings
    // and return when the count is raised again.
    for (int i = 0; i < setup.input.portCount; ++i) {
        ports += CArtNetPort(setup.input.subNet, i, setup.universeCount);
        // The stored choice replaces whatever universe the port was constructed with.
        ports.last().universe = setup.input.portUniverse[size_t(i)];
    }
    portRows->ShowPorts(ports, current);
}

void CArtNetInputTab::OnArtNetOnOff(bool on) {
    setup.input.enabled = on;
    if (on) {
        // The names are stored before inputSwitched is called, so that whatever starts there finds
        // the new ones. Switching off leaves the stored names alone.
        ApplyNames();
    }
    setup.inputSwitched();
    emit switched();
}

void CArtNetInputTab::ApplyNames() {
    setup.input.shortName = shortName->text();
    setup.input.longName = longName->text();
    // Without a manager the names are just stored; a running one is told at once.
    if (CArtNetManager *manager = setup.manager()) {
        manager->SetNodeNames(setup.input.shortName, setup.input.longName);
    }
}
