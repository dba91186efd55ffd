/*
 * Lets the user set the channels of one ChannelGroup and shows the levels they have. Input comes
 * from the preset list, the fader and turns from outside; the handlers bring `selected` and the
 * fader up to date, then write through ApplyValue and ApplyFine. `selected` decides what the
 * fader's level means: a percentage in a merged group with a chosen preset, otherwise a channel
 * value. The Show methods go the other way and write nothing to the show. ShowStates reads the
 * lock that ShowEffect sets, so ShowEffect has to come first.
 */
#include "tarvik/windows/presets/channel/channel_preset_ctrl.h"

#include <QAction>
#include <QBoxLayout>
#include <algorithm>

#include "common/base/texts.h"
#include "common/profiles/profile_policy.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/channel/preset_preview.h"
#include "tarvik/windows/presets/channel/scroll_preset_list.h"
#include "tarvik/windows/presets/edited_levels.h"
#include "tarvik/windows/presets/preset_fader.h"

namespace {

constexpr int kLeastWidth = 64;
constexpr int kMargin = 5;
constexpr int kIconSize = 16;
constexpr int kPreviewSize = 32;
constexpr int kMiddleFine = 127;
constexpr int kOneColumn = 1;  // PresetConfig::presetDisplayType

CPresetCtrl::Setup GetSetup(const ChannelGroup &group) {
    // The first channel stands for the whole group: its name, type and icon are the ones on the
    // control.
    const CProfileChannel &channel = *group.channels.first();
    CPresetCtrl::Setup setup;
    setup.profile = group.profile;
    setup.channelType = channel.type;
    setup.index = channel.typeIndex;
    setup.channel = &channel;
    setup.has16Bit = group.has16Bit;
    setup.isMaster = channel.multiBeam;
    setup.title = channel.multiBeam ? QStringLiteral("M.%1").arg(channel.name) : channel.name;
    setup.icon = GetFilePicture(GetChannelTypeIcon(channel.type, CSkinManager::ChannelsFolder(), kDeskProfiles));
    return setup;
}

QString GetHandleText(const CProfileChannel &channel) {
    // Indexes count from 0, the text from 1: index 0 gives "#1", or "M.1" for a multiBeam channel.
    return QString::fromLatin1(channel.multiBeam ? "M.%1" : "#%1").arg(channel.index + 1);
}

}  // namespace

CChannelPresetCtrl::CChannelPresetCtrl(const ChannelGroup &group, QWidget *parent)
    : CPresetCtrl(GetSetup(group), GetHandleText(*group.channels.first()), parent), group(group) {
    const CProfileChannel &channel = Channel();
    // One entry for each preset, in the order of group.presets, because the index that the list
    // reports is used for both.
    for (const CProfilePreset *preset : group.presets) {
        presetValues.append(DefaultValue(*preset));
    }

    // A multiBeam channel for which IsCellDimmer holds can still have triggers. With several
    // profiles there are no tables to ask, so it counts as a master.
    const bool isMaster = setup.isMaster && !(group.profile && IsCellDimmer(group.profile->tables, channel));
    const bool hasTriggers = !isMaster && channel.type != ChannelType::Undefined;
    fader = new CPresetFader(setup.title, group.has16Bit ? QStringLiteral("LSB") : QString(),
                             {channel.type, channel.typeIndex, hasTriggers}, this);
    if (channel.IsColorDimmer()) {
        fader->SetColor(channel.colorMin);
    }
    picker = new CScrollPresetList(
        group.presets, CSkinManager::Color(group.isMerged ? SkinColor::CommonControl : SkinColor::ChannelControl),
        this);
    if (!channel.lsb && (channel.IsColorDimmer() || !group.presets.isEmpty())) {
        preview = new CPresetPreview(kPreviewSize, this);
    }
    // Puts the fader, the list and the optional preview in place, so all three have to be made
    // before.
    CreateLayout();

    // Without a config the list starts with all presets in view.
    const bool isOneColumn = Config() && Config()->presetDisplayType == kOneColumn;
    picker->SetOneColumn(isOneColumn);
    QAction *displayAll = AddMenuSwitch(Translate(Text::DisplayAll));
    displayAll->setChecked(!isOneColumn);

    connect(displayAll, &QAction::triggered, this, &CChannelPresetCtrl::OnDisplayAllPreset);
    connect(&picker->List(), &CChannelPresetList::presetChanged, this, &CChannelPresetCtrl::OnPresetChanged);
    connect(fader, &CPresetFader::levelMoved, this, &CChannelPresetCtrl::OnValueChanged);
    connect(fader, &CPresetFader::fineMoved, this, &CChannelPresetCtrl::OnMValueChanged);
    connect(fader, &CPresetFader::modeChanged, this, &CChannelPresetCtrl::OnModeChanged);
    UpdateDisplay();
    UpdatePreview();
}

// --- Parts

void CChannelPresetCtrl::CreateLayout() {
    if (!setup.icon.isNull()) {
        Handle().SetPixmap(setup.icon.scaled(kIconSize, kIconSize, Qt::KeepAspectRatio, Qt::SmoothTransformation));
    }
    Handle().setToolTip(setup.title);
    fader->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);

    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(picker);
    row->addWidget(fader);
    row->addStretch();
    auto *column = new QVBoxLayout;
    column->setContentsMargins(kMargin, 2, kMargin, kMargin);
    column->setSpacing(kMargin);
    if (preview) {
        column->addWidget(preview);
    }
    column->addLayout(row, 1);
    Body().addLayout(column, 1);
}

void CChannelPresetCtrl::ShowParts() {
    // The fader gives way to the list only where there are presets to pick from, so one of the two
    // is visible in each display mode.
    const bool hasPicker = Display() != CursorDisplay && !group.presets.isEmpty();
    picker->setVisible(hasPicker);
    fader->setVisible(!hasPicker || Display() == DefaultDisplay);
    fader->SetFineShown(IsFineShown());
    if (preview) {
        preview->setVisible(!IsSmall());
    }
}

int CChannelPresetCtrl::WantedWidth() const {
    return kLeastWidth;
}

void CChannelPresetCtrl::OnDisplayAllPreset(bool on) {
    // Without a config the list still switches, but the choice is not kept.
    if (PresetConfig *config = Config()) {
        config->presetDisplayType = on ? 0 : kOneColumn;
        GetDesk().state.showChanges.Add();
    }
    picker->SetOneColumn(!on);
}

void CChannelPresetCtrl::UpdatePreview() {
    if (!preview) {
        return;
    }
    if (Channel().IsColorDimmer()) {
        preview->SetColor(GetDimmerColor(Channel(), fader->Level()));
    } else {
        // A percentage cannot be looked up among channel values, so in that case the chosen preset
        // is taken directly.
        preview->SetPreset(IsInPercent() ? SelectedPreset() : Channel().FindPresetByValue(fader->Level()));
    }
}

// --- Values

/// On the fader, while the preset is chosen.
int CChannelPresetCtrl::DefaultValue(const CProfilePreset &preset) const {
    if (!group.isMerged) {
        return preset.dmxDefault;
    }
    // The place of the default within the range: a preset from 100 to 150 with default 125 gives
    // 50 percent. A range of a single value gives 0, which also avoids a division by zero.
    const int range = preset.dmxEnd - preset.dmxStart;
    return range > 0 ? qRound((preset.dmxDefault - preset.dmxStart) * 100.0 / range) : 0;
}

/// From 0 to 255.
int CChannelPresetCtrl::Value() const {
    // Whole-number division rounds down: 50 percent gives 127, 100 percent gives 255.
    return IsInPercent() ? fader->Level() * 255 / 100 : fader->Level();
}

void CChannelPresetCtrl::ApplyValue() {
    CPresetEdit &edit = GetShow()->presets;
    if (group.isMerged) {
        // SelectedPreset is null while none is chosen, since `value` returns a null pointer for
        // index -1. The last argument tells the coarse level from the fine one that ApplyFine
        // writes.
        edit.SetCommonPresetValue(Channel(), SelectedPreset(), quint8(Value()), group.matchesOrdinal, false);
    } else {
        edit.SetChannelPresetValue(Channel(), fader->Level());
    }
    fader->ShowEdited();
    UpdatePreview();
}

void CChannelPresetCtrl::ApplyFine() {
    if (!group.has16Bit) {
        return;
    }
    CPresetEdit &edit = GetShow()->presets;
    if (group.isMerged) {
        edit.SetCommonPresetValue(Channel(), SelectedPreset(), fader->Fine(), group.matchesOrdinal, true);
    } else {
        // GetSingle sets has16Bit only when there is a pair, so the pointer is not null here.
        edit.SetChannelPresetValue(*Channel().pair, fader->Fine());
    }
    fader->ShowEdited();
}

void CChannelPresetCtrl::ShowWithoutPreset(int level) {
    // Reset before UpdatePreview, which in a merged group would otherwise still show the old
    // preset.
    selected = -1;
    picker->List().SetSelection(-1);
    fader->ShowLevel(level);
    UpdatePreview();
}

void CChannelPresetCtrl::ClearPreset() {
    ShowWithoutPreset(0);
    fader->ShowFine(0);
}

// --- What the user does

void CChannelPresetCtrl::OnPresetChanged(int index, bool rightButton) {
    // A second press on the chosen preset lets it go, except in edit mode. The list has already
    // marked the cell by then; OnModeChanged takes the mark away through ClearPreset.
    if (index == selected && !GetDesk().state.editMode) {
        fader->ShowState(PresetState::Off);
        OnModeChanged(false);
        return;
    }

    const CProfilePreset &preset = *group.presets[index];
    // Read before `selected` changes, as the old choice decides whether the level is a percentage.
    // If it is, 0 keeps it from being compared with channel values.
    const int level = IsInPercent() ? 0 : fader->Level();
    const bool isHeld = fader->State() != PresetState::Off;
    // A held level that is already inside the range drops to 0: with the fader at 120, a press on
    // a preset from 100 to 150 gives 0. Otherwise the right button gives the default, and other
    // buttons the level last used with this preset.
    const bool isInside = isHeld && level != 0 && level >= preset.dmxStart && level <= preset.dmxEnd;
    const int value = isInside ? 0 : rightButton ? DefaultValue(preset) : presetValues[index];
    selected = index;
    if (group.isMerged) {
        fader->ShowLevel(value, 0, 100);
    } else {
        fader->ShowLevel(value, preset.dmxStart, preset.dmxEnd);
    }
    // Comes after ShowLevel, because it remembers and writes whatever the fader stands at.
    OnValueChanged();
    fader->ShowFine(kMiddleFine);
    OnMValueChanged();
}

void CChannelPresetCtrl::OnValueChanged() {
    // A zero is not remembered, so a later press on the preset can bring back the last level above
    // it.
    if (selected >= 0 && fader->Level() > 0) {
        presetValues[selected] = fader->Level();
    }
    ApplyValue();
    fader->SendLevel(Value());
}

void CChannelPresetCtrl::OnMValueChanged() {
    ApplyFine();
    fader->SendFine();
}

void CChannelPresetCtrl::OnModeChanged(bool on) {
    if (on) {
        ApplyValue();
        ApplyFine();
    } else {
        // Cleared before the end of the method, so that Value no longer reads a percentage and the
        // device is sent the cleared levels.
        ClearPreset();
        if (group.isMerged) {
            GetShow()->edit.ReleaseSameChannels(Channel(), group.matchesOrdinal);
        } else {
            GetShow()->edit.ReleaseChannelOfSelection(Channel());
        }
    }
    fader->SendLevel(Value());
    fader->SendFine();
}

void CChannelPresetCtrl::Turn(const PresetTurn &turn) {
    if (!fader->Hears(turn)) {
        return;
    }
    fader->ShowTurn(turn);
    if (turn.fine) {
        ApplyFine();
    } else {
        // A coarse turn ends the choice of a preset, so ApplyValue writes the level as a plain
        // channel value. Unlike OnValueChanged, this path does not call SendLevel.
        ShowWithoutPreset(fader->Level());
        ApplyValue();
    }
}

// --- What comes from the show

/// The first of the control's channels that the fixture has and uses; else the first that it has.
const CProfileChannel *CChannelPresetCtrl::ChannelOf(const CFixture &fixture) const {
    const CProfileChannel *unused = nullptr;
    for (const CProfileChannel *channel : group.channels) {
        // Compares pointers, since the same index in another profile is a different channel.
        if (fixture.profile->GetChannel(channel->index) != channel) {
            continue;
        }
        if (fixture.UsesChannel(*channel)) {
            return channel;
        }
        unused = unused ? unused : channel;
    }
    // If the fixture has no channel of the group, the result may belong to another profile.
    return unused ? unused : &Channel();
}

bool CChannelPresetCtrl::ShowLevels(const CFixture &fixture, const CEditedLevels &edited) {
    const CProfileChannel &channel = *ChannelOf(fixture);
    const int level = edited.Level(fixture, &channel);
    ShowWithoutPreset(level);
    // The pair is shown as the fine level only if this channel is the coarse one of the two.
    fader->ShowFine(edited.Level(fixture, channel.msb ? channel.pair : nullptr));
    if (level != 0) {
        fader->SendBoth();
    }
    return true;
}

void CChannelPresetCtrl::ShowLight(const CFixture &fixture, const CEditedLevels &edited) {
    const CProfileChannel &channel = *ChannelOf(fixture);
    if (edited.Holds(fixture, channel)) {
        return;
    }
    const int level = edited.Level(fixture, &channel);
    // A level that is already on the fader is left alone, but a chosen preset is dropped even
    // then, because the channel is no longer held.
    if (selected >= 0 || fader->Level() != level) {
        ShowWithoutPreset(level);
    }
    fader->ShowFine(edited.Level(fixture, channel.msb ? channel.pair : nullptr));
}

void CChannelPresetCtrl::ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) {
    CCommonState common;
    for (const CFixture *fixture : fixtures) {
        if (!group.isMerged) {
            common.Add(edited.State(*fixture, Channel()));
            continue;
        }
        const int beams = fixture->profile->GetBeamCount();
        // A merged control speaks for all channels of its kind that the fixture uses, so their
        // states are combined, whether or not they are in group.channels.
        for (const ChannelSlot &slot : fixture->profile->tables.others) {
            if (slot.channel->IsSameChannel(Channel(), group.matchesOrdinal, beams) &&
                fixture->UsesChannel(*slot.channel)) {
                common.Add(edited.State(*fixture, *slot.channel));
            }
        }
    }
    // A lock wins over the state of the edited levels.
    fader->ShowState(fader->IsLocked() ? PresetState::Effect : common.Get());
    fader->ShowTriggerMarks();
    if (fader->IsLocked() || common.Get() == PresetState::Off) {
        ClearPreset();
    }
}

void CChannelPresetCtrl::ShowEffect(const QVector<EffectChannels> &driven) {
    const auto drivesIt = [this](const EffectChannels &channels) { return channels.Covers(*group.profile, Channel()); };
    // The order of the tests matters: group.profile is null for channels of several profiles, and
    // such groups are always merged, so drivesIt does not run for them.
    const bool isDriven = !group.isMerged && std::any_of(driven.begin(), driven.end(), drivesIt);
    fader->SetLocked(isDriven);
    picker->setEnabled(!isDriven);
}
