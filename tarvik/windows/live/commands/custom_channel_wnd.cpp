/*
 * Runs one custom channel as a row with a number box, a fader, a mark and triggers. Input from the
 * box, the fader, the picture or a trigger ends in ApplyLevel, which stores the level in the
 * channel, shows it, and passes it to the DMX addresses or the scenes. Switching off is different
 * for a DMX channel: its addresses are released and not set to a level. Release and MakeWayFor let
 * go of the light when something else takes over.
 */
#include "tarvik/windows/live/commands/custom_channel_wnd.h"

#include <algorithm>

#include "common/triggers/trigger_match.h"
#include "common/widgets/form.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/pictures/file_pictures.h"
#include "common/widgets/readable_color.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/custom_channel.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/presets/edited_levels.h"

namespace {

constexpr int kNeutralPercent = 50;

Icon16 IconOf(const CCustomChannel &channel) {
    switch (channel.type) {
        case CCustomChannel::Scaling:
            return Icon16::DynamicChannel;
        case CCustomChannel::Speed:
            return Icon16::Speed;
        case CCustomChannel::Dimmer:
            return Icon16::Dimmer;
        default:
            return Icon16::DmxChannel;
    }
}

QPushButton *NewFlatButton(int iconSize, QWidget *parent) {
    auto *button = new QPushButton(parent);
    button->setFlat(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setIconSize({iconSize, iconSize});
    button->setFixedSize(iconSize + 6, iconSize + 6);
    return button;
}

/// Calls use(universe, address) for those that the show has. Allocates nothing: the marks ask with every tick.
template <class Use>
void ForEachAddress(const CCustomChannel &channel, Use use) {
    for (const CCustomChannel::Addresses &entry : channel.universes) {
        for (const int address : entry.addresses) {
            if (GetShow()->Content().IsChannel(entry.universe, address)) {
                use(entry.universe, address);
            }
        }
    }
}

// Looks only at the channel's own list and doesn't ask whether the show has the address, unlike
// ForEachAddress. A channel of another type drives no address, even if it lists some.
bool Drives(const CCustomChannel &channel, int universe, int address) {
    return channel.type == CCustomChannel::Dmx &&
           std::any_of(channel.universes.begin(), channel.universes.end(), [=](const auto &entry) {
               return entry.universe == universe && entry.addresses.contains(address);
           });
}

void SetDmxLevels(const CCustomChannel &channel) {
    CShow &show = *GetShow();
    // The cast keeps eight bits, so a value must lie within 0 to 255 to arrive unchanged.
    const quint8 level = quint8(channel.value);
    // While something other than the live layer is edited, the levels go there, and all addresses
    // together make one deed.
    if (show.edit.Target() != EditLayer::Live) {
        return show.edit.AsOneDeed([&] {
            ForEachAddress(channel,
                           [&](int universe, int address) { show.edit.SetChannelLevel(universe, address, level); });
        });
    }
    // Each whole edit computes the output anew; live, the last one can do that for all.
    std::pair last(-1, -1);
    ForEachAddress(channel, [&](int universe, int address) {
        show.edit.SetLevel(EditLayer::Live, universe, address, level);
        show.Content().universeUsed[size_t(universe)] = 1;
        last = {universe, address};
    });
    show.edit.SetChannelLevel(last.first, last.second, level);
}

/// A scene starts or stops when the level passes its threshold.
void DriveScenes(const CCustomChannel &channel, int formerLevel) {
    LiveControls &live = GetMainWnd().Live();
    for (const CCustomChannel::SceneTarget &target : channel.scenes) {
        // Both pointers are used below, so a target that lacks its page or scene is passed over.
        if (!target.page || !target.scene) {
            continue;
        }
        // The speed or dimmer follows each change of level, whether or not the threshold is
        // crossed.
        channel.type == CCustomChannel::Speed ? live.SetSceneSpeed(*target.scene, channel.value)
                                              : live.SetSceneDimmer(*target.scene, channel.value);
        // The threshold itself counts as above. With a threshold of 30, going from 20 to 30 starts
        // the scene, from 30 to 60 toggles nothing, and from 60 to 29 stops it. The target's start
        // and stop flags can rule out either direction.
        const bool isAbove = channel.value >= target.level;
        if (isAbove != (formerLevel >= target.level) && (isAbove ? target.start : target.stop)) {
            target.page->ToggleScene(*target.scene, isAbove, !isAbove);
        }
    }
}

}  // namespace

// The row works on the caller's channel itself, so that channel must outlive it. The level found
// at the start is also the first one that switching on can return to.
CCustomChannelWnd::CCustomChannelWnd(CCustomChannel &shown, int command, QWidget *parent)
    : CLiveCmdWnd(command, parent),
      channel(shown),
      savedLevel(shown.value),
      valueBox(new CLiveNumberBox(this)),
      pictureButton(NewFlatButton(32, this)),
      slider(new CVWideSlider(this)),
      onOff(new COnOffCtrl(this)),
      mode(new CPresetModeCtrl(this)),
      triggerButton(new CSliderTriggerCtrl(this)) {
    setFixedWidth(kNarrowWidth);
    valueBox->setAlignment(Qt::AlignCenter);
    valueBox->setButtonSymbols(QSpinBox::NoButtons);
    valueBox->setFocusPolicy(Qt::ClickFocus);  // while it has the focus, keys start no scene
    mode->setFixedHeight(20);
    slider->SetTriggers(&channel.triggers);
    BuildLayout();

    connect(valueBox, qOverload<int>(&QSpinBox::valueChanged), this, &CCustomChannelWnd::ApplyLevel);
    connect(slider, &CVWideSlider::sliderMoved, this, &CCustomChannelWnd::ApplyLevel);
    connect(slider, &CVWideSlider::triggerModified, this, &CCustomChannelWnd::TriggersModified);
    // Goes by way of the slider, so that the maximum is applied like a level set by hand.
    connect(pictureButton, &QPushButton::pressed, this, [this] { slider->SetValue(channel.maximum, true); });
    connect(onOff, &COnOffCtrl::stateChanged, this, &CCustomChannelWnd::SetActive);
    connect(mode, &CPresetModeCtrl::modeChanged, this, &CCustomChannelWnd::SetActive);
    connect(triggerButton, &CSliderTriggerCtrl::pressed, this, [this] {
        // Only an edit that reports a change is counted as a change of the show.
        if (GetMainWnd().Triggers().EditTrigger(channel.triggers, this)) {
            TriggersModified();
        }
    });
    Form::Follow(this, [this] { ShowChannel(); });
}

void CCustomChannelWnd::BuildLayout() {
    QPushButton *removeButton = NewFlatButton(16, this), *editButton = NewFlatButton(16, this);
    connect(removeButton, &QPushButton::clicked, this, &CCustomChannelWnd::remove);
    connect(editButton, &QPushButton::clicked, this, &CCustomChannelWnd::edit);
    Form::Follow(this, [removeButton, editButton] {
        removeButton->setIcon(CSkinManager::Picture(Icon16::CloseTab));
        removeButton->setToolTip(Translate(Text::Remove));
        editButton->setIcon(CSkinManager::Picture(Icon16::EditCustomChannel));
        editButton->setToolTip(Translate(Text::Edit));
    });
    QVBoxLayout &column = CreateColumn();
    column.addLayout(Form::Row({removeButton, nullptr, valueBox, nullptr, editButton}));
    column.addSpacing(4);
    column.addWidget(pictureButton, 0, Qt::AlignHCenter);
    column.addSpacing(10);
    auto *middle = new QHBoxLayout;
    middle->addWidget(slider);
    column.addLayout(middle, 1);
    column.addSpacing(10);
    column.addWidget(onOff);
    column.addWidget(mode);
    column.addWidget(triggerButton);
}

// --- What it shows

void CCustomChannelWnd::ShowChannel() {
    SetTitle(channel.name, CSkinManager::Picture(IconOf(channel)));
    // A fresh channel of the same type supplies the picture that stands in for the channel's own.
    pictureButton->setIcon(GetFilePicture(channel.picture, CCustomChannel(channel.type).picture));
    // The channel may have any colour, so the text colour is chosen to be readable on it.
    valueBox->setStyleSheet(
        QStringLiteral("QSpinBox { border-style: outset; background: transparent; color: %1; font: 11px }")
            .arg(ReadableOn(Ground().color(), CSkinManager::Color(SkinColor::Text)).name()));
    // One of the two is visible at a time: a DMX channel shows the state of its addresses, the
    // others a plain mark.
    mode->setVisible(channel.type == CCustomChannel::Dmx);
    onOff->setVisible(channel.type != CCustomChannel::Dmx);
    // A new range can force the box to another value, and its signal would then run ApplyLevel.
    // With a value of 200 and a new maximum of 100, merely showing the channel would set 100. The
    // blocker has to come before setRange and lasts to the end of the method.
    const QSignalBlocker quiet(valueBox);
    valueBox->setRange(channel.minimum, channel.maximum);
    slider->SetRange(channel.minimum, channel.maximum);
    ShowLevel(channel.value);
    triggerButton->ShowTriggers(channel.triggers);
    Refresh();
    update();
}

// A channel without a valid colour takes the skin's.
QBrush CCustomChannelWnd::Ground() const {
    return channel.color.isValid() ? channel.color : CSkinManager::Color(SkinColor::NewCustomChannel);
}

void CCustomChannelWnd::ShowLevel(int level) {
    valueBox->ShowValue(level);
    // During a drag the slider stays with the user's hand. Otherwise it follows with false, so
    // that showing a level doesn't apply it again.
    if (!slider->IsDragging()) {
        slider->SetValue(level, false);
    }
}

void CCustomChannelWnd::Refresh() {
    onOff->SetState(channel.value != kNeutralPercent);
    if (channel.type != CCustomChannel::Dmx) {
        return;
    }
    const CEditedLevels edited;
    CCommonState state;
    // Sums up the states of all the addresses into the one that the mark shows.
    ForEachAddress(channel, [&](int universe, int address) { state.Add(edited.State(universe, address)); });
    mode->SetState(state.Get());
}

void CCustomChannelWnd::TriggersModified() {
    triggerButton->ShowTriggers(channel.triggers);
    GetDesk().state.showChanges.Add();
}

// --- What it does

void CCustomChannelWnd::ApplyLevel(int level) {
    // The new level is stored first, because the functions below read it from the channel. The
    // former one is kept for DriveScenes, which needs both to see whether a threshold was crossed.
    const int formerLevel = std::exchange(channel.value, level);
    ShowLevel(level);
    if (channel.DrivesScenes()) {
        DriveScenes(channel, formerLevel);
    } else if (channel.type == CCustomChannel::Dmx) {
        SetDmxLevels(channel);
    }
    // Comes after the levels are written, since the mark of a DMX channel is read back from them.
    Refresh();
    GetMainWnd().Feedback().SendTriggerValue(channel.triggers, level, channel.minimum, channel.maximum);
    GetDesk().state.showChanges.AddPassing();
}

void CCustomChannelWnd::SetActive(bool on) {
    if (on) {
        // Its light may have been released from elsewhere, while the fader stands where it stood.
        const bool hasLevel = channel.type == CCustomChannel::Dmx && channel.value != channel.minimum;
        return slider->SetValue(hasLevel ? channel.value : savedLevel, true);
    }
    // Has to be read before the slider moves below, or switching on would return to the neutral or
    // lowest level.
    savedLevel = slider->Value();
    if (channel.type != CCustomChannel::Dmx) {
        return slider->SetValue(kNeutralPercent, true);
    }
    // The level is shown without going through ApplyLevel, which would write the minimum to the
    // addresses, where they are to be released instead.
    ShowLevel(channel.value = channel.minimum);
    ForEachAddress(channel, [](int universe, int address) { GetShow()->edit.ReleaseChannel(universe, address); });
    GetShow()->edit.FinishRecording();
    GetDesk().ViewsOutdated(View::PresetValues);
    Refresh();
}

void CCustomChannelWnd::Release() {
    // What the mark shows while a scene or a mask is edited belongs to that one.
    if (channel.type != CCustomChannel::Dmx || GetShow()->edit.Target() != EditLayer::Live) {
        return;
    }
    // Brings the mark up to date first, because the next test relies on it. Either sign is enough:
    // light that is still held, or a fader left above its minimum after the light has gone.
    Refresh();
    if (mode->State() != PresetState::Off || channel.value != channel.minimum) {
        SetActive(false);
    }
}

// Releases the live levels that this channel set, except where the next channel drives the same
// address or another channel still holds it. If this one stands at 200 on addresses 1 to 3 and the
// next drives 3, then 1 and 2 are released if they are at 200 and nobody else holds them. An
// address at 90 is left alone.
void CCustomChannelWnd::MakeWayFor(const CCustomChannel &next) {
    if (channel.type != CCustomChannel::Dmx) {
        return;
    }
    CShow &show = *GetShow();
    const auto &all = show.Content().customChannels;
    ForEachAddress(channel, [&](int universe, int address) {
        const int level = show.layers.liveLevels[size_t(universe)][size_t(address)];
        // Another channel holds the address if it drives it and stands at just this level. One at
        // its minimum counts as switched off and holds nothing.
        const auto holds = [&](const auto &other) {
            return other.get() != &channel && other->value == level && level != other->minimum &&
                   Drives(*other, universe, address);
        };
        // Another level is that of another hand.
        if (level == channel.value && !Drives(next, universe, address) && std::none_of(all.begin(), all.end(), holds)) {
            show.edit.ReleaseLiveLevel(universe, address);
        }
    });
    GetDesk().state.levelsChanged = true;
    // The output is computed once, after all the releases.
    show.output.RefreshOutput();
    GetDesk().ViewsOutdated(View::PresetValues | View::EditMarks);
}

void CCustomChannelWnd::FireTrigger(const TriggerEvent &event) {
    // The span is passed as the scale, so levels are counted from 0 and not from the channel's
    // minimum. The current level is given as unknown, since the toggling of keys is done below.
    const std::optional<int> level =
        GetLevel(channel.triggers, event, kUnknownLevel, KeyLevel::Sets, channel.maximum - channel.minimum);
    if (!level) {
        return;
    }
    // With a range of 50 to 150, a level of 30 sets 80.
    if (IsLevel(event)) {
        return slider->SetValue(channel.minimum + *level, true);
    }
    // A key's level is on the channel's own scale and is cut to its range. Pressing again returns
    // to the minimum: for a key at 200 in a range of 0 to 255, the fader goes from 0 to 200, and
    // from 200 back to 0.
    const int wanted = qBound(channel.minimum, *level, channel.maximum);
    slider->SetValue(slider->Value() == wanted ? channel.minimum : wanted, true);
}
