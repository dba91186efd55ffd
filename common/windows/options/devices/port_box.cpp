/*
 * Edits mode, universe and channel count of each port, one row per port. ShowPorts loads a record
 * and ends in Settle, which also runs after the user's choices and makes the rows obey FixedMode.
 * Ports reads the rows back into copies of the record's ports and leaves the record itself alone.
 * Without a record the box is disabled, and Ports must not be called, as it reads the record.
 */
#include "common/windows/options/devices/port_box.h"

#include "common/base/universe.h"
#include "common/devices/models/device_catalogue.h"
#include "common/dmx/universe_bank.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/tables/delegates.h"
#include "common/windows/options/devices/device_tab.h"

namespace {

constexpr int kFewestChannels = 2;
constexpr int kPortA = 0, kPortB = 1;

// The list holds "In" and "Out"; a port that is off shows neither.
void ShowMode(QComboBox *list, int mode) {
    list->setCurrentIndex(mode - kPortInput);
}

// Reverses ShowMode. It relies on the values for input and output being neighbours; an empty list,
// at index -1, gives the value just below kPortInput.
int ModeOf(const QComboBox *list) {
    return list->currentIndex() + kPortInput;
}

}  // namespace

CPortBox::CPortBox(int portCount, int universeCount, bool offersMerge)
    : applyButton(NewApplyButton()), merge(Form::CheckBox(Text::MergeDmxInDmxOut)) {
    auto *grid = new QGridLayout;
    for (int port = 0; port < portCount; ++port) {
        const PortRow row{Form::List(InOutItems()), Form::UniverseList(universeCount), new CNumberBox,
                          kUniverseChannels};
        row.universe->setObjectName(QStringLiteral("universe %1").arg(QChar('A' + port)));
        row.channels->setRange(kFewestChannels, kUniverseChannels);
        Form::AddRow(grid, QStringLiteral("DMX %1").arg(QChar('A' + port)), row.mode);
        grid->addWidget(row.universe, port, 2);
        grid->addWidget(row.channels, port, 3);
        Form::OnChosen(row.mode, this, [this](int) { Settle(); });
        Form::OnChosen(row.universe, this, [this](int) { Settle(); });
        // Connected only after setRange, which may move the value while rows has no entry for this
        // port yet. The port number is captured, not a reference to the row, because later
        // push_back calls can move the rows.
        connect(row.channels, qOverload<int>(&QSpinBox::valueChanged), this,
                [this, port](int count) { rows[size_t(port)].inputChannels = count; });
        rows.push_back(row);
    }
    grid->addWidget(applyButton, 0, 4, portCount, 1);
    grid->addWidget(merge, portCount, 1, 1, 3);
    grid->setColumnStretch(1, 1);
    grid->setColumnStretch(2, 2);
    grid->setColumnStretch(3, 1);
    Form::MakeGroup(this, "DMX", grid);
    merge->setVisible(offersMerge);
    connect(merge, &QCheckBox::clicked, this, &CPortBox::Settle);
}

void CPortBox::ShowPorts(const DeviceRef &orNone) {
    // Set before anything else, since Settle and FixedMode work from it.
    record = orNone;
    setEnabled(record != nullptr);
    const bool canMerge = record && CanMerge(*record);
    merge->setEnabled(canMerge);
    merge->setChecked(canMerge && record->merge);
    for (size_t i = 0; i < rows.size(); ++i) {
        const DevicePort port = record ? record->ports[i] : DevicePort();
        ShowMode(rows[i].mode, port.mode);
        rows[i].universe->setCurrentIndex(port.universe);
        rows[i].inputChannels = port.channelCount;
    }
    // Port B would otherwise start with an empty list, as off has no entry.
    if (record && record->mergeOnly && record->ports[kPortB].mode == kPortOff) {
        ShowMode(rows[kPortB].mode, kPortInput);
    }
    Settle();
}

// The mode that a port must have, or empty if the user may choose. Merging comes before the
// record's own rules: it makes A the output and B the input, while further ports still follow
// FixedPortMode.
std::optional<PortMode> CPortBox::FixedMode(int port) const {
    if (!record) {
        return kPortOff;
    }
    if (IsMerged() && port <= kPortB) {
        return port == kPortA ? kPortOutput : kPortInput;
    }
    return FixedPortMode(*record, port);
}

/// Makes the controls agree with each other after any change.
void CPortBox::Settle() {
    for (int port = 0; port < int(rows.size()); ++port) {
        SettleRow(port);
    }
    // Has to follow the loop, because SettleRow may enable B's universe again. As an output B
    // copies the universe of A, so index 4 there gives 4 here; as an input it gets index 0.
    if (record && record->mergeOnly) {
        const PortRow &b = rows[kPortB];
        b.universe->setEnabled(false);
        b.universe->setCurrentIndex(ModeOf(b.mode) == kPortOutput ? rows[kPortA].universe->currentIndex() : 0);
    }
}

void CPortBox::SettleRow(int port) {
    const PortRow &row = rows[size_t(port)];
    const std::optional<PortMode> fixed = FixedMode(port);
    row.mode->setEnabled(!fixed);
    if (fixed) {
        ShowMode(row.mode, *fixed);
    }
    // An empty `fixed` differs from kPortOff, so a port with a free choice keeps its universe
    // enabled.
    row.universe->setEnabled(fixed != kPortOff);
    if (fixed == kPortOff) {
        row.universe->setCurrentIndex(-1);
    }
    // Read after a fixed mode has been put into the list, so that it counts here too.
    const bool isInput = ModeOf(row.mode) == kPortInput;
    const int outputChannels = record ? int(record->channelCount) : kUniverseChannels;
    // Without the blocker, the count shown for an output would be stored as the user's input
    // count. With it, an input of 100 channels that is switched to Out and back shows 100 again.
    const QSignalBlocker nobodyTyped(row.channels);
    row.channels->setValue(isInput ? row.inputChannels : outputChannels);
    row.channels->setEnabled(isInput);
}

std::vector<DevicePort> CPortBox::Ports() const {
    std::vector<DevicePort> ports;
    for (const PortRow &row : rows) {
        // Starting from the record's port keeps the fields that this box doesn't edit, and the
        // channel count of outputs. The size is taken before the new element is added, so it is
        // the index of the current row.
        DevicePort &port = ports.emplace_back(record->ports[ports.size()]);
        port.mode = ModeOf(row.mode);
        port.universe = row.universe->currentIndex();
        if (port.mode == kPortInput) {
            port.channelCount = row.channels->value();
        }
    }
    return ports;
}
