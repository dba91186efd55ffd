/*
 * Shows one DMX channel as a fader and writes what the user does with it into the show's edit
 * levels. Refresh carries state from the show to the widgets. ApplyLevel goes the other way, and
 * the slider, the number box, the 100% button, the mode button and the preset menu all end there.
 * Both directions pass through ShowLevel, which keeps slider and number box in step. The preview
 * mixes two sources: its colour comes from the levels that leave now, its picture from the level
 * on the slider.
 */
#include "tarvik/windows/levels/dmx_slider_ctrl.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <algorithm>

#include "common/profiles/profile_policy.h"
#include "common/widgets/colors/display_color.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/popup_menu.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/levels/channel_triggers.h"
#include "tarvik/windows/presets/channel/preset_preview.h"
#include "tarvik/windows/presets/edited_levels.h"

namespace {

constexpr int kTitleLength = 6;
constexpr int kTitleHeight = 18, kSpinBoxHeight = 20;
constexpr int kPictureSize = 24;

/// By Ground: the ends of the gradient.
constexpr SkinColor kGrounds[][2] = {{SkinColor::ButtonTop, SkinColor::ButtonBottom},
                                     {SkinColor::FixtureStripTop, SkinColor::FixtureStripBottom},
                                     {SkinColor::OtherFixtureStripTop, SkinColor::OtherFixtureStripBottom}};

quint8 OutputLevel(const CFixture &fixture, const CProfileChannel *channel) {
    // A fixture at address 10 and a channel of index 3 give 13. A null channel gives -1, which is
    // no address, so a colour that the head lacks counts as 0.
    const int address = channel ? fixture.Address() + channel->index : -1;
    return GetShow()->Content().IsChannel(fixture.Universe(), address)
               ? GetShow()->layers.outputLevels[size_t(fixture.Universe())][size_t(address)]
               : quint8(0);
}

// Finds the head in which the channel is a colour or the white, as its main or its fine channel,
// so both halves of a pair lead to the same light. Cell heads are searched before shared ones, and
// the first match wins. Null if no head holds it.
const ColorHead *FindColorHead(const CFixtureProfileData &profile, const CProfileChannel &channel) {
    const auto holdsIt = [&channel](const ChannelSlot &slot) {
        return slot.channel == &channel || slot.fine == &channel;
    };
    for (const Heads heads : {Heads::Cell, Heads::Shared}) {
        for (const ColorHead &head : profile.ColorHeads(heads)) {
            if (holdsIt(head.white) || std::any_of(head.color.begin(), head.color.end(), holdsIt)) {
                return &head;
            }
        }
    }
    return nullptr;
}

/// The light that the channel is part of, as it leaves now; invalid for a channel that makes no colour.
QColor GetOutputColor(const CFixture &fixture, const CProfileChannel &channel) {
    if (channel.IsColorDimmer()) {
        // A fine channel takes the level of its pair, since its own byte says little about how
        // bright the light is.
        return GetDimmerColor(channel, OutputLevel(fixture, channel.lsb ? channel.pair : &channel));
    }
    const ColorHead *head =
        channel.IsColorComponent(kDeskProfiles) ? FindColorHead(*fixture.profile, channel) : nullptr;
    if (!head) {
        return {};
    }
    Rgbw color{OutputLevel(fixture, head->color[0].channel), OutputLevel(fixture, head->color[1].channel),
               OutputLevel(fixture, head->color[2].channel), OutputLevel(fixture, head->white.channel)};
    // White isn't converted: the colour model concerns the three colours alone. This has to come
    // before DisplayColor, which takes the converted levels.
    ConvertFromModel(fixture.profile->tables.colorModel, color.red, color.green, color.blue);
    return DisplayColor(color, fixture.profile->tables.headsHaveWhite);
}

// One matching entry is enough. For OfType and OtherChannel the fixture must also have at least
// one selected cell; for the other kinds the profile channel alone decides.
bool IsDriven(const CFixture &fixture, const CProfileChannel &channel, const QVector<EffectChannels> &driven) {
    return std::any_of(driven.begin(), driven.end(), [&](const EffectChannels &channels) {
        const bool isOfSelection =
            channels.kind == EffectChannels::OfType || channels.kind == EffectChannels::OtherChannel;
        return channels.Covers(*fixture.profile, channel) && (!isOfSelection || fixture.selectedCells.contains(true));
    });
}

}  // namespace

CDmxSliderCtrl::CDmxSliderCtrl(int universe, int address, QWidget *parent)
    : QWidget(parent),
      universe(universe),
      address(address),
      title(new QLabel(this)),
      spinBox(new CLiveNumberBox(this)),
      preview(new CPresetPreview(kPictureSize, this)),
      slider(new CDmxSlider(address, this)),
      triggerButton(new CSliderTriggerCtrl(this)),
      mode(new CPresetModeCtrl(this)) {
    setFixedWidth(kWidth);
    title->setAlignment(Qt::AlignCenter);
    // A QLabel guesses the format by default, and a channel name that looks like markup would be
    // rendered instead of shown as it is.
    title->setTextFormat(Qt::PlainText);
    title->setFont(QFont(QStringLiteral("Arial"), 8));
    title->setFixedSize(kWidth, kTitleHeight);
    spinBox->setRange(0, 255);
    spinBox->setAlignment(Qt::AlignCenter);
    spinBox->setButtonSymbols(QAbstractSpinBox::NoButtons);
    spinBox->setFixedSize(kWidth, kSpinBoxHeight);
    // The box takes the focus by a click, not by Tab or the wheel.
    spinBox->setFocusPolicy(Qt::ClickFocus);
    auto *fullButton = new CVNButton(QStringLiteral("100%"), this);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    for (QWidget *widget : std::initializer_list<QWidget *>{title, spinBox, preview, fullButton}) {
        column->addWidget(widget);
    }
    auto *sliderRow = new QHBoxLayout;
    sliderRow->setContentsMargins(0, 4, 0, 3);
    sliderRow->addWidget(slider);
    column->addLayout(sliderRow, 1);
    column->addWidget(triggerButton);
    column->addWidget(mode);

    connect(slider, &CDmxSlider::valueChanged, this, &CDmxSliderCtrl::ApplyLevel);
    connect(spinBox, QOverload<int>::of(&QSpinBox::valueChanged), this, &CDmxSliderCtrl::ApplyLevel);
    connect(fullButton, &CVNButton::pressed, this, [this] { ApplyLevel(255); });
    connect(preview, &CPresetPreview::pressed, this, &CDmxSliderCtrl::OfferPresets);
    // Inside the constructor the plain names are its parameters. Through this-> the members are
    // read at the time of the press, so the right channel is edited after SetChannel too.
    const auto editTriggers = [this] { EditChannelTriggers(this->universe, this->address, window()); };
    connect(triggerButton, &CSliderTriggerCtrl::pressed, this, editTriggers);
    connect(slider, &CDmxSlider::editTrigger, this, editTriggers);
    connect(mode, &CPresetModeCtrl::modeChanged, this, &CDmxSliderCtrl::OnModeChanged);
}

// Title, level, mode and triggers still show the former channel afterwards, so a Refresh has to
// follow.
void CDmxSliderCtrl::SetChannel(int newUniverse, int newAddress) {
    universe = newUniverse;
    address = newAddress;
    slider->SetChannel(address);
    preview->SetPreset(nullptr);
}

CFixture *CDmxSliderCtrl::Fixture() const {
    // Neither index is checked here: universe and address must lie within the show's tables.
    return GetShow()->Content().addressFixtures[size_t(universe)][size_t(address)];
}

const CProfileChannel *CDmxSliderCtrl::Channel() const {
    // Asking for the fixture first means that a channel never comes without one. The other methods
    // rely on this: they test Channel() and then dereference Fixture().
    return Fixture() ? GetShow()->Content().addressChannels[size_t(universe)][size_t(address)] : nullptr;
}

// --- Showing

void CDmxSliderCtrl::Refresh(const CEditedLevels &edited, const QVector<EffectChannels> &driven,
                             const CTriggerSet *triggers, Ground newGround) {
    const CProfileChannel *channel = Channel();
    const bool isDriven = channel && IsDriven(*Fixture(), *channel, driven);
    setEnabled(!isDriven);
    // Addresses count from 0 but are shown from 1: unpatched address 0 reads "1".
    title->setText(channel ? channel->name.left(kTitleLength) : QString::number(address + 1));
    title->setToolTip(channel ? channel->name : QString());  // several can begin with the same letters
    mode->SetState(isDriven ? PresetState::Effect : edited.State(universe, address));
    ShowLevel(isDriven ? 0 : edited.Level(universe, address));
    // Must follow ShowLevel, because the preset picture is looked up by the slider's value.
    ShowPreview();
    if (triggers) {
        triggerButton->ShowTriggers(*triggers);
    } else {
        triggerButton->ShowMarks(false, false);
    }
    // The exchange stores the new ground and returns the old one, so the background is painted
    // again only when it differs.
    if (std::exchange(ground, newGround) != newGround) {
        update();
    }
}

// A widget that already has the level is left alone. When the user types 80, the number box isn't
// touched while it is being edited, and just the slider follows.
void CDmxSliderCtrl::ShowLevel(int level) {
    if (slider->Value() != level) {
        slider->SetValue(level, false);
    }
    if (spinBox->value() != level) {
        spinBox->ShowValue(level);
    }
}

void CDmxSliderCtrl::ShowPreview() {
    const CProfileChannel *channel = Channel();
    if (!channel) {
        preview->SetColor(Qt::transparent);
        preview->SetPreset(nullptr);
        return;
    }
    const QColor light = GetOutputColor(*Fixture(), *channel);
    // A channel that makes light shows its colour instead of a picture. Pan and tilt get neither,
    // just the plain button colour.
    const bool hasPicture = !light.isValid() && channel->type != ChannelType::Pan && channel->type != ChannelType::Tilt;
    preview->SetColor(light.isValid() ? light : CSkinManager::Color(SkinColor::ButtonBottom));
    preview->SetPreset(hasPicture ? channel->FindPresetByValue(slider->Value()) : nullptr);
}

void CDmxSliderCtrl::paintEvent(QPaintEvent *) {
    QLinearGradient gradient(rect().topLeft(), rect().bottomRight());
    // The ground serves as an index, so the rows of kGrounds must stay in the order of the enum.
    gradient.setColorAt(0, CSkinManager::Color(kGrounds[int(ground)][0]));
    gradient.setColorAt(1, CSkinManager::Color(kGrounds[int(ground)][1]));
    QPainter(this).fillRect(rect(), gradient);
}

// --- What the user does

void CDmxSliderCtrl::ApplyLevel(int level) {
    ShowLevel(level);
    CEditLevels &edit = GetShow()->edit;
    if (const CProfileChannel *channel = Channel()) {
        // Moving the coarse half of a pair must not lose the fine half, so its edited level is
        // read and passed along. With a pair at 100 and 37, a move to 120 hands over 120 and 37. A
        // channel that isn't the coarse half has no fine level to look up, hence the null.
        const quint8 fine = CEditedLevels().Level(*Fixture(), channel->msb ? channel->pair : nullptr);
        edit.SetFixtureChannelLevel(*Fixture(), *channel, quint8(level), fine);
    } else {
        edit.SetChannelLevel(universe, address, quint8(level));
    }
}

void CDmxSliderCtrl::OnModeChanged(bool on) {
    if (on) {
        // Switching the mode on takes the level that the slider shows into the edit, without
        // moving anything.
        ApplyLevel(slider->Value());
        return;
    }
    CEditLevels &edit = GetShow()->edit;
    edit.ReleaseChannel(universe, address);
    // A pair is released as a whole, otherwise its other half would stay in the edit. The index of
    // the pair counts from the start of the fixture, hence the sum.
    if (Channel() && Channel()->pair) {
        edit.ReleaseChannel(universe, Fixture()->Address() + Channel()->pair->index);
    }
    edit.FinishRecording();
    GetDesk().ViewsOutdated(View::PresetValues);
}

void CDmxSliderCtrl::OfferPresets() {
    const CProfileChannel *channel = Channel();
    // Unpatched channels and channels without presets open no menu.
    if (!channel || channel->presets.IsEmpty()) {
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    // Runs backwards, so the last preset of the profile stands at the top of the menu: three
    // presets are added as 2, 1, 0.
    for (int i = channel->presets.Count() - 1; i >= 0; i--) {
        const CProfilePreset &preset = *channel->presets.At(i);
        // Qt takes a single & in a menu text as the mark of a shortcut key, so it is doubled. The
        // level is copied into the action, which therefore doesn't need the preset when it is
        // chosen.
        menu->addAction(GetPresetPixmap(preset, kPictureSize), QString(preset.name).replace('&', QLatin1String("&&")),
                        this, [this, level = preset.dmxDefault] { ApplyLevel(level); });
    }
    PopUpBeside(*menu, QCursor::pos());
}
