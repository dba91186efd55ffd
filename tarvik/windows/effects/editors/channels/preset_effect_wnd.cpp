/*
 * Offers the channels and presets found in the show's profiles as two icon lists and stores the
 * selection in the effect. The vectors `channels` and `presets` run parallel to the rows of their
 * lists, so a row number leads back to its entry; both must be filled in step. Choosing a preset
 * first deselects those that share a channel with it. The limits exist twice, in percent and in
 * DMX, and only the pair that the effect uses is shown and enabled.
 */
#include "tarvik/windows/effects/editors/channels/preset_effect_wnd.h"

#include <QButtonGroup>
#include <QListWidget>

#include "common/profiles/channel_types.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/bars/custom_separator.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/tables/delegates.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/effects/controls/effect_layout.h"

namespace {

using ChannelEntry = CPresetEffect::ChannelEntry;
using PresetEntry = CPresetEffect::PresetEntry;

constexpr int kIconSize = 48, kIconSpacing = 5, kLimitWidth = 70;
constexpr int kValueWithoutCursor = 50;

// The first test relies on the order of the channel type values: everything from RollerX to Smoke
// counts.
bool IsOffered(int channelType) {
    return (channelType >= ChannelType::RollerX && channelType <= ChannelType::Smoke) ||
           channelType == ChannelType::ColorDimmer;
}

// The index is that of the channel, so the same preset on a second channel of its type becomes an
// entry of its own.
PresetEntry EntryOf(const CProfilePreset &preset, const CProfileChannel &channel) {
    return {preset.type, preset.effectType, channel.typeIndex};
}

// Name and picture don't count, so equal presets of different profiles share one row, with the
// looks of the first one found.
bool IsSame(const PresetEntry &a, const PresetEntry &b) {
    return a.kind == b.kind && a.effectType == b.effectType && a.index == b.index;
}

// Channels of the same type can occur many times here, and the callers sort out the repeats. The
// pointers belong to the profiles and are used only for the moment.
std::vector<const CProfileChannel *> ChannelsOfShow() {
    std::vector<const CProfileChannel *> channels;
    for (const auto &profile : GetShow()->Content().profiles) {
        for (int i = 0; i < profile->GetChannelCount(); ++i) {
            channels.push_back(profile->GetChannel(i));
        }
    }
    return channels;
}

QListWidget *NewList(QWidget *parent) {
    auto *list = new QListWidget(parent);
    list->setViewMode(QListView::IconMode);
    list->setMovement(QListView::Static);
    list->setResizeMode(QListView::Adjust);
    list->setIconSize({kIconSize, kIconSize});
    list->setSpacing(kIconSpacing);
    // A view doesn't take ownership of its delegate, so the list is made its parent.
    list->setItemDelegate(new CFrameDelegate(list));
    list->setSelectionMode(QAbstractItemView::MultiSelection);
    list->setSelectionRectVisible(false);
    list->setFocusPolicy(Qt::NoFocus);
    Form::Follow(list, [list] { list->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::List)); });
    return list;
}

void InsertItem(QListWidget &list, int row, const QString &picture, const QString &name, int occurrence,
                bool selected) {
    auto *item = new QListWidgetItem;
    // The item has to be in the list before it is selected below, as a selection is kept by the
    // view and not by the item.
    list.insertItem(row, item);
    const QPixmap icon = GetFilePicture(picture);
    item->setIcon(icon);
    // The name is written out only where there is no picture; otherwise the tool tip tells it.
    item->setText(icon.isNull() ? name : QString());
    // Occurrences count from 0, so index 1 is shown as "#2" and the first one goes without a
    // number.
    item->setToolTip(occurrence > 0 ? QStringLiteral("%1 #%2").arg(name).arg(occurrence + 1) : name);
    item->setSelected(selected);
}

QLabel *NewCaption(Text text) {
    auto *label = new QLabel;
    label->setAlignment(Qt::AlignCenter);
    label->setWordWrap(true);
    Form::Follow(label, [label, text] { label->setText(Translate(text)); });
    return label;
}

}  // namespace

CPresetEffectWnd::CPresetEffectWnd(std::unique_ptr<CEffect> edited)
    : CEffectWnd(std::move(edited)),
      effect(static_cast<CPresetEffect &>(Effect())),
      channelList(NewList(this)),
      presetList(NewList(this)) {
    // Filled before the signals are connected: selecting the stored entries would otherwise write
    // half-filled lists back into the effect and mark it as modified.
    FillChannels();
    FillPresets();
    channelList->setObjectName("channels");
    presetList->setObjectName("presets");
    connect(channelList, &QListWidget::itemSelectionChanged, this, &CPresetEffectWnd::TakeChannels);
    connect(presetList, &QListWidget::itemSelectionChanged, this, &CPresetEffectWnd::TakePresets);

    QCheckBox *hasCursor = Form::CheckBox(Text::Cursor, effect.hasCursor);
    connect(hasCursor, &QCheckBox::toggled, this, [this](bool on) {
        effect.hasCursor = on;
        // Without a cursor the value is fixed at 50. Switching the cursor on again keeps that
        // value, not an earlier one.
        effect.value = on ? effect.value : kValueWithoutCursor;
        effect.modified = true;
    });
    // Percent has to come first, because NewLimitsBox and ShowLimits know it by its place in
    // `limits`.
    QWidget *percent = NewLimitsBox(Text::Percent, "%", 100, effect.percentMin, effect.percentMax);
    QWidget *dmx = NewLimitsBox("DMX", "DMX", 255, effect.dmxMin, effect.dmxMax);
    // The radio buttons sit in different boxes, and buttons exclude each other by themselves only
    // within one parent. The group joins them.
    auto *units = new QButtonGroup(this);
    for (const Limits &unit : limits) {
        units->addButton(unit.radio);
    }
    ShowLimits();

    QWidget *lists = NewEffectPane(NewEffectColumn(
        {NewCaption(Text::SelectButtonChannels), channelList, NewCaption(Text::SelectButtonPresets), presetList}));
    QBoxLayout *row = NewEffectRow(
        {lists, NewEffectPane(NewEffectColumn({nullptr, percent, nullptr, dmx, nullptr, hasCursor, nullptr}))}, 0);
    row->setStretchFactor(lists, 1);
    SetPane(row);
}

// --- Channels and presets

void CPresetEffectWnd::FillChannels() {
    for (const CProfileChannel *channel : ChannelsOfShow()) {
        const bool isKnown = std::any_of(channels.begin(), channels.end(), [channel](const ChannelEntry &entry) {
            return entry.type == channel->type && entry.index == channel->typeIndex;
        });
        if (isKnown || !IsOffered(channel->type)) {
            continue;
        }
        // Keeps the rows sorted by type, with equal types in the order found: between types 3 and
        // 5, a 4 goes to row 1.
        const auto place = std::find_if(channels.begin(), channels.end(),
                                        [channel](const ChannelEntry &entry) { return entry.type > channel->type; });
        // The row is taken from `place` before the vector grows, as the insertion below makes the
        // iterator invalid.
        InsertItem(*channelList, int(place - channels.begin()),
                   GetChannelTypeIcon(channel->type, CSkinManager::ChannelsFolder(), kDeskProfiles), channel->name,
                   channel->typeIndex, effect.HasChannelEntry(*channel));
        channels.insert(place, {channel->type, channel->typeIndex});
    }
}

void CPresetEffectWnd::FillPresets() {
    for (const CProfileChannel *channel : ChannelsOfShow()) {
        for (const auto &preset : channel->presets) {
            const PresetEntry added = EntryOf(*preset, *channel);
            // Presets without a defined kind are left out, as are those that already have a row.
            if (added.kind == PresetType::Undefined ||
                std::any_of(presets.begin(), presets.end(), [&](const auto &entry) { return IsSame(entry, added); })) {
                continue;
            }
            // Sorted by kind in the same way, and the list gets its item at the place the entry
            // will have in the vector.
            const auto place = std::find_if(presets.begin(), presets.end(),
                                            [&added](const PresetEntry &entry) { return entry.kind > added.kind; });
            InsertItem(*presetList, int(place - presets.begin()), preset->picture, preset->name, added.index,
                       effect.HasPresetEntry(*preset, added.index));
            presets.insert(place, added);
        }
    }
}

void CPresetEffectWnd::MarkChannels() {
    for (const ChannelEntry &entry : effect.channels) {
        MarkChannelType(entry.type);
    }
}

void CPresetEffectWnd::TakeChannels() {
    effect.channels.clear();
    for (const QListWidgetItem *item : channelList->selectedItems()) {
        effect.channels.push_back(channels[size_t(channelList->row(item))]);
    }
    effect.modified = true;
    emit channelsChanged();
}

void CPresetEffectWnd::TakePresets() {
    // Deselecting rivals changes the selection again and would call this method from within
    // itself.
    const QSignalBlocker silent(presetList);
    for (const QListWidgetItem *item : presetList->selectedItems()) {
        const PresetEntry &entry = presets[size_t(presetList->row(item))];
        // The effect still holds the previous selection, so an entry it lacks was chosen just now.
        // If it has A and the user adds B on the same channel, B is new and A gives way. Clearing
        // the effect's presets earlier would make all selected ones look new.
        if (!effect.HasPresetEntry(entry.kind, entry.effectType, entry.index)) {
            DeselectRivalsOf(entry);
        }
    }
    effect.presets.clear();
    // Asked for anew, because the loop above may have deselected some items.
    for (const QListWidgetItem *item : presetList->selectedItems()) {
        effect.presets.push_back(presets[size_t(presetList->row(item))]);
    }
    effect.modified = true;
}

/// A channel shows one preset at a time: on each that has the chosen one, it takes the place of the others.
void CPresetEffectWnd::DeselectRivalsOf(const PresetEntry &chosen) {
    for (const CProfileChannel *channel : ChannelsOfShow()) {
        // The channel index is left out of the comparison, so the preset counts as chosen on
        // channels of any index.
        const auto isChosen = [&chosen](const auto &preset) {
            return preset->type == chosen.kind && preset->effectType == chosen.effectType;
        };
        if (std::none_of(channel->presets.begin(), channel->presets.end(), isChosen)) {
            continue;
        }
        for (const auto &preset : channel->presets) {
            // The condition on the preset skips the search altogether for the chosen one, so it
            // never deselects itself.
            for (size_t row = 0; row < presets.size() && !isChosen(preset); ++row) {
                if (IsSame(presets[row], EntryOf(*preset, *channel))) {
                    presetList->item(int(row))->setSelected(false);
                }
            }
        }
    }
}

// --- The limits

QWidget *CPresetEffectWnd::NewLimitsBox(const Form::CCaption &name, const char *unit, int largest, int &minimum,
                                        int &maximum) {
    // The numbers start at 0, so the index in the list is also the value, which ShowLimits relies
    // on.
    const QStringList numbers = Form::Numbers(0, largest);
    const Limits own{Form::Radio(name), Form::List(numbers), Form::List(numbers), minimum, maximum};
    // `isPercent` is fixed while `limits` is still empty or not, so it must be captured before
    // this box is added below. The clicked signal comes only from the user, not from setChecked in
    // ShowLimits.
    connect(own.radio, &QRadioButton::clicked, this, [this, isPercent = limits.empty()] {
        effect.inPercent = isPercent;
        effect.modified = true;
        ShowLimits();
    });
    limits.push_back(own);
    Form::OnChosen(own.least, this, [this, own](int value) {
        own.minimum = value;
        // A minimum above the maximum pulls it along: with 30 to 60, a new minimum of 80 gives 80
        // to 80. The copy of `own` still writes to the effect, as its limits are references.
        own.maximum = std::max(own.maximum, value);
        effect.modified = true;
        ShowLimits();
    });
    Form::OnChosen(own.most, this, [this, own](int value) {
        own.maximum = value;
        // The same the other way round: with 30 to 60, a new maximum of 20 gives 20 to 20.
        own.minimum = std::min(own.minimum, value);
        effect.modified = true;
        ShowLimits();
    });

    auto *box = new QGroupBox(this);
    auto *grid = new QGridLayout(box);
    grid->setContentsMargins(kEffectMargin, kEffectMargin, kEffectMargin, kEffectMargin);
    grid->addWidget(own.radio, 0, 0, 1, 2);
    grid->addWidget(new CCustomSeparator(true, 2, 0, box), 1, 0, 1, 2);
    const auto caption = [unit](Text limit) { return [=] { return QString(unit) + ' ' + Translate(limit); }; };
    Form::AddRow(grid, caption(Text::Max), own.most);
    Form::AddRow(grid, caption(Text::Min), own.least);
    own.most->setFixedWidth(kLimitWidth);
    own.least->setFixedWidth(kLimitWidth);
    return box;
}

void CPresetEffectWnd::ShowLimits() {
    for (const Limits &unit : limits) {
        // True for the first unit when the effect is in percent and for the other one when it is
        // not. The address decides, so the loop has to run over references.
        const bool holds = effect.inPercent == (&unit == &limits.front());
        unit.radio->setChecked(holds);
        // Index -1 empties the display of the unused unit, while its limits stay stored in the
        // effect.
        unit.least->setCurrentIndex(holds ? unit.minimum : -1);
        unit.most->setCurrentIndex(holds ? unit.maximum : -1);
        unit.least->setEnabled(holds);
        unit.most->setEnabled(holds);
    }
}
