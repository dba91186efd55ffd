/*
 * Offers the display, merge and dimmer channel controls of the current interface and one list of
 * start scenes per area. The host's traits decide once, in the constructor, which controls exist
 * for the user and how they are laid out. After that ShowOptions and ShowDefaultScenes, handed to
 * session.Follow, fill the controls from the session, while the handlers write back to it. The
 * lists of scenes hold no ids, so showing and choosing both rely on the order that MemoryOfArea
 * gives.
 */
#include "common/windows/standalone/tabs/sa_device_options_tab.h"

#include "common/base/erase_if.h"
#include "common/devices/models/device_catalogue.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kSceneListWidth = 100, kGap = 10, kCompactLabel = 160;
constexpr int kAreasInColumn = 3;
constexpr int kWirelessType = 11, kTriggerBoxType = 16;

// Wireless interfaces are refused, and trigger boxes need firmware that passes the check below.
// Without a record the button stays enabled.
bool KnowsDimmerChannels(const DeviceRef &record) {
    return !record || (record->typeCode != kWirelessType &&
                       (record->typeCode != kTriggerBoxType || IsFirmwareAtLeast(*record, 2, 1, 0, 3)));
}

// SetDefaultScene and ShowDefaultScenes must both take their scenes from here, or an entry of a
// list would stand for the wrong scene.
SaList MemoryOfArea(const CSaScenes &scenes, int area) {
    SaList list = scenes.InMemory();
    EraseIf(list, [area](const SaEntry *scene) { return scene->area != area; });
    return list;
}

}  // namespace

CSaDeviceOptionsTab::CSaDeviceOptionsTab(CSaSession &edited)
    : dimmerButton(Form::Button(Text::SelectDimmerChannels)),
      session(edited),
      displayOff(Form::CheckBox(Text::TurnOffLedDisplay)),
      merge(Form::CheckBox(Text::MergeDmxInDmxOut)) {
    const SaHost::Traits &traits = session.host.traits;
    // The parent comes first for two reasons: a control that the layout leaves out is still owned
    // by the tab, and setHidden(false) on a widget without a parent would open it as a window.
    for (QWidget *control : std::initializer_list<QWidget *>{displayOff, merge, dimmerButton}) {
        control->setParent(this);
    }
    displayOff->setHidden(traits.isCompact);
    merge->setHidden(traits.isCompact || !traits.offersMerge);
    dimmerButton->setHidden(!traits.offersDimmerChannels);

    auto *grid = new QGridLayout;
    if (traits.isCompact) {
        AddDefaultScenes(grid, 0);
        grid->addWidget(dimmerButton, 1, 1, 1, 2);
        grid->setColumnMinimumWidth(0, kCompactLabel);
        grid->setColumnStretch(1, 1);
        grid->setContentsMargins({});
        setLayout(grid);
    } else {
        grid->addWidget(displayOff, 0, 0);
        grid->addWidget(SaForm::HelpButton(Help::LedDisplay), 0, 1);
        if (traits.offersMerge) {
            grid->addWidget(merge, 1, 0);
            grid->addWidget(SaForm::HelpButton(Help::Merge), 1, 1);
        }
        grid->addWidget(dimmerButton, 2, 0, 1, 2);
        grid->setColumnMinimumWidth(2, kGap);
        AddDefaultScenes(grid, 3);
        SaForm::Centre(this, grid);
    }

    connect(displayOff, &QCheckBox::clicked, this, [this](bool on) { session.devices.Config().displayOff = on; });
    connect(merge, &QCheckBox::clicked, this, &CSaDeviceOptionsTab::SetMerge);
    session.Follow(this, [this] {
        ShowOptions();
        ShowDefaultScenes();
    });
}

// Three areas stand in the first column, the other two below the help button.
void CSaDeviceOptionsTab::AddDefaultScenes(QGridLayout *grid, int firstColumn) {
    // A compact host gets a single list, even if it uses areas.
    const bool hasAreas = session.host.UsesAreas() && !session.host.traits.isCompact;
    for (int area = 0; area < (hasAreas ? kSaAreas : 1); ++area) {
        const auto caption = [area, hasAreas] {
            // Only the first area carries the words. With areas the captions read "words #1", then
            // " #2", which trimmed() turns into "#2".
            const QString words = area == 0 ? Translate(Text::DefaultStartScene) : QString();
            return hasAreas ? QStringLiteral("%1 #%2").arg(words).arg(area + 1).trimmed() : words;
        };
        const bool isFirstColumn = area < kAreasInColumn;
        // Area 3, the first of the second column, goes to row 3 - 3 + 1 = 1, because row 0 of that
        // column belongs to the help button.
        const int row = isFirstColumn ? area : area - kAreasInColumn + 1;
        const int column = firstColumn + (isFirstColumn ? 0 : 2);
        QComboBox *list = defaultScenes.emplace_back(new QComboBox);
        list->setMinimumWidth(kSceneListWidth);
        list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        Form::OnChosen(list, this, [this, area](int entry) { SetDefaultScene(area, entry); });
        grid->addWidget(Form::Label(caption), row, column);
        grid->addWidget(list, row, column + 1);
    }
    grid->addWidget(SaForm::HelpButton(Help::DefaultStartScene), 0, firstColumn + 2);
}

void CSaDeviceOptionsTab::SetMerge(bool on) {
    CSaDevices &devices = session.devices;
    // With a single line a click changes nothing in the configuration.
    if (devices.LineCount() > 1) {
        devices.Config().mergeInOut = on;
        // Merging needs the input, so switching it on forces that mode. Switching it off leaves
        // the mode alone, except on an interface that can use its input for merging only: that one
        // returns to a single output.
        if (on || devices.IsMergeOnly()) {
            devices.SetIoMode(on ? CSaDevices::kOutputAndInput : CSaDevices::kOneOutput);
        }
        devices.OutdateScenes();
        session.SetModified();
    }
}

void CSaDeviceOptionsTab::SetDefaultScene(int area, int entry) {
    const SaList scenes = MemoryOfArea(session.scenes, area);
    // Entry 0 is the empty name and clears the default; entry 1 is scenes[0]. An entry beyond the
    // list also counts as none.
    const bool isScene = entry > 0 && entry <= int(scenes.size());
    session.host.SetDefaultScene(area, isScene ? scenes[size_t(entry - 1)]->id : nullptr);
    if (isScene) {
        session.devices.OutdateScenes();
    }
    session.SetModified();
}

void CSaDeviceOptionsTab::ShowOptions() {
    CSaDevices &devices = session.devices;
    const CSaConfig &config = devices.Config();
    // The merge box is offered to a merge-only interface in any mode, or else it could never be
    // switched on there.
    const bool hasInput = config.ioMode == CSaDevices::kOutputAndInput || devices.IsMergeOnly();
    SaForm::Show(displayOff, devices.HasSettings(), config.displayOff);
    SaForm::Show(merge, devices.HasSettings() && hasInput, config.mergeInOut);
    dimmerButton->setEnabled(KnowsDimmerChannels(devices.Current()));
}

void CSaDeviceOptionsTab::ShowDefaultScenes() {
    const size_t areaCount = session.host.AreaEnds().size();
    for (size_t area = 0; area < defaultScenes.size(); ++area) {
        const SaEntry *chosen = session.scenes.DefaultScene(int(area));
        QStringList names{QString()};
        int entry = 0;
        for (const SaEntry *scene : MemoryOfArea(session.scenes, int(area))) {
            // The size is read before the name is added, so it is the row the scene is about to
            // get: 1 for the first, after the empty name. If the default isn't among these scenes,
            // row 0 stays chosen.
            entry = scene == chosen ? names.size() : entry;
            names += scene->name;
        }
        SaForm::Fill(defaultScenes[area], names);
        // There may be more lists than the host now has areas; those left over are not offered.
        SaForm::Show(defaultScenes[area], area < areaCount, entry);
    }
}
