#include "sorvane/pages/device/config_wnd.h"

#include <QComboBox>
#include <QGridLayout>

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

struct Mode {
    const char *name;
    int row, column;
};

/// By NodeMode.
constexpr Mode kModes[] = {{"DMX", 0, 0}, {"ARTNET", 1, 0}, {"sACN", 1, 1}, {"NODE ARTNET", 2, 0}, {"NODE sACN", 2, 1}};

constexpr int kShortNameLength = 18, kLongNameLength = 64;
constexpr int kArtNetUniverses = 16, kLastSacnUniverse = 255;
constexpr int kNoArtNetUniverse = 255, kNoSacnUniverse = 0;

void AddArtNetNumbers(QComboBox &box) {
    for (int number = 0; number < kArtNetUniverses; ++number) {
        box.addItem("0x0" + QString::number(number, 16).toUpper(), number);
    }
}

}  // namespace

CConfigWnd::CConfigWnd(CDeviceSettings &device, QWidget *parent)
    : QWidget(parent),
      node(device.node),
      modes(new CChoice(this)),
      shortName(new CZuLineEdit(tr("Short name"), 18, this)),
      longName(new CZuLineEdit(tr("Long name"), 18, this)),
      subnet(NewComboBox(tr("Subnet"), 18, this)) {
    shortName->setMaxLength(kShortNameLength);
    longName->setMaxLength(kLongNameLength);
    AddArtNetNumbers(*subnet);
    artNetPanel = Panel(
        Column({IconRow(Icon::Person, shortName), IconRow(Icon::LongName, longName), IconRow(Icon::Subnet, subnet)},
               Margin()),
        this);
    setLayout(Column({NewModes(), artNetPanel, Row({{NewPort(0), 1}, {NewPort(1), 1}}, Margin()),
                      Row({{NewPort(2), 1}, {NewPort(3), 1}}, Margin()), kStretch},
                     Margin()));

    connect(modes, &CChoice::chosen, this, &CConfigWnd::OnMode);
    connect(shortName, &QLineEdit::textEdited, this, [this](const QString &text) { node.shortName = text; });
    connect(longName, &QLineEdit::textEdited, this, [this](const QString &text) { node.longName = text; });
    connect(subnet, qOverload<int>(&QComboBox::activated), this, [this](int index) { node.subnet = index; });
    connect(&device, &CDeviceSettings::nodeChanged, this, &CConfigWnd::LoadConfig);
    LoadConfig();
}

QLayout *CConfigWnd::NewModes() {
    auto grid = std::make_unique<QGridLayout>();
    grid->setSpacing(Margin());
    for (const Mode &mode : kModes) {
        auto *button = new CButton(Icon::White, ControlSize(), mode.name, this);
        button->SetIconSize(ControlSize() * 3 / 4);
        auto *label = new CPressLabel(mode.name, this);
        modes->Add(button, Icon::White, Icon::WhiteGreen);
        connect(label, &CPressLabel::pressed, button, &CButton::pressed);
        grid->addLayout(Row({button, {label, 1}}, Margin() / 2), mode.row, mode.column);
        grid->setColumnStretch(mode.column, 1);
    }
    return grid.release();
}

QWidget *CConfigWnd::NewPort(size_t index) {
    QComboBox *artNet = NewComboBox(tr("Art-Net universe of port %1").arg(index + 1), 18, this);
    QComboBox *sacn = NewComboBox(tr("sACN universe of port %1").arg(index + 1), 18, this);
    if (index > 0) {  // the first port can't do without
        artNet->addItem({}, kNoArtNetUniverse);
        sacn->addItem({}, kNoSacnUniverse);
    }
    AddArtNetNumbers(*artNet);
    for (int universe = 1; universe <= kLastSacnUniverse; ++universe) {
        sacn->addItem(QString::number(universe), universe);
    }
    for (QComboBox *box : {artNet, sacn}) {
        connect(box, qOverload<int>(&QComboBox::activated), this, [this, index] { ReadPort(index); });
    }
    QBoxLayout *row = IconRow(Nth(Icon::Connector1, int(index)), artNet);
    row->addWidget(sacn, 1);
    ports.push_back({Panel(row, this), artNet, sacn});
    return ports.back().panel;
}

void CConfigWnd::OnMode(int mode) {
    const bool numbersChange = (mode == kSacnNodeMode) != (node.mode == kSacnNodeMode);
    node.mode = mode;
    if (numbersChange) {
        node.subnet = mode == kSacnNodeMode ? 0 : std::max(0, subnet->currentIndex());
        for (size_t index = 0; index < ports.size(); ++index) {
            ReadPort(index);
        }
    }
    LoadConfig();
    emit reboot();
}

void CConfigWnd::ReadPort(size_t index) {
    const QComboBox &box = *(node.mode == kSacnNodeMode ? ports[index].sacn : ports[index].artNet);
    if (index < 2 || node.universes[index] >= 0) {
        node.universes[index] = box.itemData(std::max(0, box.currentIndex())).toInt();
    }
}

void CConfigWnd::LoadConfig() {
    const bool isSacn = node.mode == kSacnNodeMode, isArtNet = node.mode == kArtNetNodeMode;
    modes->Show(node.mode);
    shortName->ShowText(node.shortName);
    longName->ShowText(node.longName);
    if (!isSacn) {
        subnet->setCurrentIndex(subnet->findData(node.subnet));
    }
    artNetPanel->setVisible(isArtNet);
    for (size_t index = 0; index < ports.size(); ++index) {
        const Port &port = ports[index];
        QComboBox &box = *(isSacn ? port.sacn : port.artNet);
        const int entry = box.findData(node.universes[index]);
        box.setCurrentIndex(index == 0 ? entry : std::max(0, entry));
        port.artNet->setVisible(!isSacn);
        port.sacn->setVisible(isSacn);
        port.panel->setVisible((isSacn || isArtNet) && (index < 2 || node.universes[index] >= 0));
    }
}

}  // namespace sorvane
