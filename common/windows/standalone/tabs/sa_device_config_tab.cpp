/*
 * Edits which universes and how many channels the DMX lines of the current interface carry, what
 * its second line does and which ArtNet range it has. The choices go straight into the CSaConfig
 * or through CSaDevices, and ShowConfig, registered through Follow, sets the controls from there.
 * The controls are made once for the host's line count and laid out in full; a compact host then
 * keeps the first line in sight and hides the rest, so ShowConfig needs no second version.
 */
#include "common/windows/standalone/tabs/sa_device_config_tab.h"

#include "common/base/universe.h"
#include "common/widgets/numbers/number_box.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kWideList = 160, kNarrowList = 60, kCompactLabel = 160;
constexpr int kLeastInputChannels = 2;

}  // namespace

CSaDeviceConfigTab::CSaDeviceConfigTab(CSaSession &edited)
    : session(edited),
      ioMode(Form::List({"DMX 1 Out", "DMX 1 Out / DMX 2 Out", "DMX 1 Out / DMX 2 In"})),
      artNetFirst(NewUniverseList()),
      artNetLast(NewUniverseList()),
      inputChannels(new CNumberBox) {
    CSaDevices &devices = session.devices;
    // The lines must exist before the layouts and ShowConfig use them. ShowConfig reaches for
    // lines[1] without asking, so the host has to have at least two, even in the compact form.
    while (int(lines.size()) < session.host.traits.lineCount) {
        AddLine();
    }
    Form::OnChosen(ioMode, this, [&devices](int mode) { devices.SetIoMode(mode); });
    for (const auto &[list, field] :
         {std::pair(artNetFirst, &CSaConfig::artNetFirst), std::pair(artNetLast, &CSaConfig::artNetLast)}) {
        // A lambda can't capture a structured binding by its plain name in C++17, hence the copy
        // field = field.
        Form::OnChosen(list, this, [&devices, field = field](int universe) {
            devices.Config().*field = universe;
            devices.OutdateScenes();
        });
    }
    inputChannels->setRange(kLeastInputChannels, kUniverseChannels);
    // Writes the same count as the channel list of line B, since that line is either an output or
    // the input.
    connect(inputChannels, qOverload<int>(&QSpinBox::valueChanged), this,
            [&devices](int count) { devices.Config().channelCounts[1] = count; });

    LayOutFull();
    if (session.host.traits.isCompact) {
        LayOutCompact();
    }
    session.Follow(this, [this] { ShowConfig(); });
}

QComboBox *CSaDeviceConfigTab::NewUniverseList() const {
    QStringList names = Form::Numbers(1, session.host.UniverseCount());
    for (QString &name : names) {
        name.prepend('U');
    }
    return Form::List(names);
}

// The callbacks keep the index and not the reference to the line, which need not outlast the next
// one added.
void CSaDeviceConfigTab::AddLine() {
    CSaDevices &devices = session.devices;
    const size_t index = lines.size();
    const Line &line = lines.emplace_back(Line{NewUniverseList(), new QComboBox});
    Form::OnChosen(line.universe, this, [&devices, index](int universe) { devices.SetUniverse(int(index), universe); });
    Form::OnChosen(line.channels, this, [&devices, index](int choice) {
        // The list reports a position, which is looked up in the same offer that ShowConfig filled
        // it from. A position outside the offer gives 0.
        devices.Config().channelCounts[index] = OfferedChannelCounts(devices.Config()).value(choice);
        devices.OutdateScenes();
    });
}

// Lines A and B stand one below the other, C and D beside them.
void CSaDeviceConfigTab::LayOutFull() {
    const bool hasTwo = lines.size() == 2;
    auto *grid = new QGridLayout;
    grid->addWidget(Form::Label(Text::InOutConfig), 0, 0);
    grid->addWidget(ioMode, 0, 1, 1, 3);
    for (int i = 0; i < int(lines.size()); ++i) {
        const int row = 1 + i % 2, column = i / 2 * 4;
        const auto caption = [i, hasTwo] {
            return hasTwo ? QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(i + 1)
                          : QStringLiteral("DMX %1").arg(QChar('A' + i));
        };
        grid->addWidget(Form::Label(caption), row, column);
        grid->addWidget(lines[size_t(i)].universe, row, column + 1);
        grid->addWidget(Form::Label(Text::Channels), row, column + 2);
        grid->addWidget(lines[size_t(i)].channels, row, column + 3);
    }
    // Shares its cell with the channel list of line B; ShowConfig makes one of the two visible and
    // hides the other.
    grid->addWidget(inputChannels, 2, 3);
    grid->addWidget(Form::Label("ArtNet"), 3, 0);
    grid->addWidget(artNetFirst, 3, 1);
    grid->addWidget(new QLabel(QStringLiteral("<===>")), 3, 2, Qt::AlignCenter);
    grid->addWidget(artNetLast, 3, 3);
    // The odd columns are those with the lists; the even ones hold captions.
    for (int column = 1; column < grid->columnCount(); column += 2) {
        grid->setColumnMinimumWidth(column, hasTwo ? kWideList : kNarrowList);
    }
    SaForm::Centre(this, grid);
}

// Only the first line comes out of the full form, which stays out of sight.
void CSaDeviceConfigTab::LayOutCompact() {
    // A widget can have one layout, so the full one is moved to a hidden child before the new grid
    // is made. Adding the first line's lists to that grid brings them back into sight, while the
    // others live on under the hidden child and can still be set.
    auto *unused = new QWidget(this);
    unused->setLayout(layout());
    unused->hide();
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    Form::AddRow(grid, Text::DmxUniverse, lines[0].universe);
    Form::AddRow(grid, Text::Channels, lines[0].channels);
    grid->setColumnMinimumWidth(0, kCompactLabel);
    grid->setColumnStretch(1, 1);
}

void CSaDeviceConfigTab::ShowConfig() {
    CSaDevices &devices = session.devices;
    const CSaConfig &config = devices.Config();
    const bool hasMoreLines = devices.HasSettings() && devices.LineCount() > 1;
    // With a single line or no settings the mode is shown as one output, whatever the config
    // holds.
    const int mode = hasMoreLines ? config.ioMode : CSaDevices::kOneOutput;
    ioMode->setCurrentIndex(mode);
    ioMode->setEnabled(hasMoreLines && !devices.IsMergeOnly());

    const QVector<int> counts = OfferedChannelCounts(config);
    QStringList countTexts;
    for (const int count : counts) {
        countTexts += QString::number(count);
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        // Line A can be set whenever the interface is editable, line B only as a second output,
        // and the rest if the interface has that many lines. With an input on B its universe is
        // therefore disabled.
        const bool isOutput = i == 0   ? devices.IsEditable()
                              : i == 1 ? mode == CSaDevices::kTwoOutputs
                                       : hasMoreLines && int(i) < devices.LineCount();
        // The entries must be in place before a position among them is chosen. A stored count that
        // is not on offer gives position -1.
        SaForm::Fill(lines[i].channels, countTexts);
        SaForm::Show(lines[i].universe, isOutput, config.universes[i]);
        SaForm::Show(lines[i].channels, isOutput, counts.indexOf(config.channelCounts[i]));
    }
    const bool hasInput = mode == CSaDevices::kOutputAndInput;
    SaForm::Show(inputChannels, hasInput, config.channelCounts[1]);
    inputChannels->setVisible(hasInput);
    lines[1].channels->setVisible(!hasInput);
    SaForm::Show(artNetFirst, hasMoreLines, config.artNetFirst);
    SaForm::Show(artNetLast, hasMoreLines, config.artNetLast);
}
