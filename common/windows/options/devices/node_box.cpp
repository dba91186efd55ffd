/*
 * Builds the form for an interface's network mode and, for a node, its names, subnet and
 * universes. ShowConfig loads a configuration into the controls, ShowModeRows then hides and
 * refills rows to suit the checked mode, and Config reads the controls back. `shown` holds the
 * configuration last loaded or applied. The universe lists take their selection from it, so it has
 * to be set before they are filled.
 */
#include "common/windows/options/devices/node_box.h"

#include <QButtonGroup>

#include "common/network/artnet_node.h"
#include "common/windows/options/devices/device_tab.h"

namespace {

// These values are the ids of the radio buttons and go unchanged into and out of the
// configuration's mode, so their order matters.
enum NodeMode { kDmxMode, kArtNetMode, kSacnMode, kArtNetNode, kSacnNode };
// ShowModeRows finds widgets by these numbers, so the constructor must add its rows in the same
// order.
enum GridRow { kModeRow, kShortNameRow, kLongNameRow, kSubNetRow, kUniverseRow, kRebootRow };

constexpr int kShortNameLength = 18, kLongNameLength = 64;
constexpr int kLastArtNetUniverse = 15, kNoArtNetUniverse = 255;
constexpr int kLastSacnUniverse = 255, kNoSacnUniverse = 0;

struct ModeButton {
    NodeMode mode;
    const char *name;
    int row, column;
};
constexpr ModeButton kModeButtons[] = {{kDmxMode, "DMX        ", 0, 0},
                                       {kArtNetMode, "ArtNet", 0, 1},
                                       {kSacnMode, "sACN", 0, 2},
                                       {kArtNetNode, "Node ArtNet", 1, 1},
                                       {kSacnNode, "Node sACN", 1, 2}};

QLineEdit *NewNameField(int length) {
    auto *field = new QLineEdit;
    field->setMaxLength(length);
    field->setAlignment(Qt::AlignCenter);
    return field;
}

}  // namespace

CNodeBox::CNodeBox(int portLists)
    : applyButton(NewApplyButton()),
      rebootButton(Form::Button(Text::Reboot)),
      grid(new QGridLayout),
      modes(new QButtonGroup(this)),
      shortName(NewNameField(kShortNameLength)),
      longName(NewNameField(kLongNameLength)),
      subNet(Form::List(ArtNetNibbleTexts())) {
    // One widget holds all universe lists, so that the whole row can be hidden through a single
    // grid cell.
    auto *universeRow = new QWidget;
    universeRow->setLayout(Form::Row({}));
    for (int port = 0; port < portLists; ++port) {
        universes.push_back(new QComboBox(universeRow));
        universes.back()->setToolTip(QStringLiteral("DMX %1").arg(QChar('A' + port)));
        universeRow->layout()->addWidget(universes.back());
    }
    grid->addWidget(Form::Label(Text::Mode), kModeRow, 0);
    grid->addLayout(NewModeButtons(), kModeRow, 1, Qt::AlignCenter);
    Form::AddRow(grid, Text::ShortName, shortName);
    Form::AddRow(grid, Text::LongName, longName);
    Form::AddRow(grid, Text::SubNet, subNet);
    Form::AddRow(grid, Text::DmxUniverse, universeRow);
    // The row span is kRebootRow, 5, so the button covers rows 0 to 4 and ends just above the
    // reboot button.
    grid->addWidget(applyButton, kModeRow, 2, kRebootRow, 1);
    grid->addWidget(rebootButton, kRebootRow, 0, 1, 3);
    grid->setColumnStretch(1, 1);
    Form::MakeGroup(this, Form::CCaption(Text::Node).WithColon(), grid);
    connect(modes, &QButtonGroup::idClicked, this, &CNodeBox::ShowModeRows);
    // Once applied, the values become `shown`; otherwise a later change of mode would refill the
    // lists with the universes from before.
    connect(applyButton, &QPushButton::clicked, this, [this] { shown = Config(); });
}

QLayout *CNodeBox::NewModeButtons() {
    auto *buttons = new QGridLayout;
    for (const ModeButton &entry : kModeButtons) {
        QRadioButton *button = Form::Radio(entry.name);
        modes->addButton(button, entry.mode);
        buttons->addWidget(button, entry.row, entry.column);
    }
    return buttons;
}

void CNodeBox::ShowConfig(const DeviceNodeConfig &config, int portCount) {
    shown = config;
    ports = portCount;
    // A mode without a button falls back to DMX. Checking a button from code doesn't emit
    // idClicked, hence the explicit ShowModeRows below.
    modes->button(modes->button(config.mode) ? config.mode : kDmxMode)->setChecked(true);
    shortName->setText(config.shortName);
    longName->setText(config.longName);
    subNet->setCurrentIndex(config.option < subNet->count() ? config.option : 0);
    ShowModeRows();
}

void CNodeBox::ShowModeRows() {
    const int mode = modes->checkedId();
    for (const int row : {kShortNameRow, kLongNameRow, kSubNetRow, kUniverseRow}) {
        // An ArtNet node shows all four rows, an sACN node only the universes, and the other modes
        // none.
        const bool isShown = mode == kArtNetNode || (mode == kSacnNode && row == kUniverseRow);
        for (const int column : {0, 1}) {
            // Columns 0 and 1 of these rows must hold widgets; for a layout, widget() would be
            // null.
            grid->itemAtPosition(row, column)->widget()->setVisible(isShown);
        }
    }
    for (int port = 0; port < int(universes.size()); ++port) {
        FillUniverses(port, mode);
    }
}

/// Each entry carries the number that the interface gets. The first port always has a universe.
void CNodeBox::FillUniverses(int port, int mode) {
    QComboBox *list = universes[size_t(port)];
    // In the modes that aren't a node the list stays empty, and Config then reads 0 from it.
    list->clear();
    if (mode != kArtNetNode && mode != kSacnNode) {
        return;
    }
    const bool isArtNet = mode == kArtNetNode;
    if (port > 0) {
        list->addItem({}, isArtNet ? kNoArtNetUniverse : kNoSacnUniverse);
    }
    for (int number = isArtNet ? 0 : 1; number <= (isArtNet ? kLastArtNetUniverse : kLastSacnUniverse); ++number) {
        list->addItem(isArtNet ? ArtNetNibbleText(number) : QString::number(number), number);
    }
    list->setEnabled(port < ports);
    // A number that isn't in the list selects the first entry: the blank one, or for the first
    // port its lowest universe. For the second port of an ArtNet node, 3 selects index 4, after
    // the blank entry, and 255 selects index 0. The stored values are read only for ports that the
    // interface has.
    list->setCurrentIndex(port < ports ? std::max(list->findData(shown.portValues[size_t(port)]), 0) : 0);
}

// Mode is the id of the checked button and the subnet is its list index. portValues needs room for
// each universe list, including those of ports that the interface lacks.
DeviceNodeConfig CNodeBox::Config() const {
    DeviceNodeConfig config{shortName->text(), longName->text(), modes->checkedId(), subNet->currentIndex()};
    for (size_t port = 0; port < universes.size(); ++port) {
        config.portValues[port] = universes[port]->currentData().toInt();  // 0 of an empty list
    }
    return config;
}
