/*
 * Sets and shows the colour of one head, or of all heads of a kind, in the selected fixtures. The
 * wheel holds the coarse colour as RGB and white; the sliders hold it in the model of the
 * selection, with the fine levels. Coarse input on one is carried to the other before anything is
 * written. A chosen drawing tool then takes the colour; otherwise it goes to the show and to an
 * editor, if there is one. ShowStates relies on the locks that ShowEffect sets, so ShowEffect has
 * to come first.
 */
#include "tarvik/windows/presets/color/color_preset_ctrl.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/colors/color_preset_bar.h"
#include "common/widgets/colors/color_wheel.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/colors/saved_colors.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/color/color_sliders.h"
#include "tarvik/windows/presets/color/drawing_tools.h"
#include "tarvik/windows/presets/edited_levels.h"
#include "tarvik/windows/presets_window.h"

namespace {

constexpr int kWhite = CColorSliders::kWhite;
constexpr int kAll = CFaderRow::kAll;

const QVector<Rgbw> kFixedColors = {{255, 0, 0}, {255, 0, 255}, {0, 0, 255},     {0, 255, 255},
                                    {0, 255, 0}, {255, 255, 0}, {255, 255, 255}, {0, 0, 0}};
constexpr int kSavedInBar = 3;
constexpr ColorCellLook kSavedLook{16, 6, 3};
constexpr ColorCellLook kFixedLook{20, 5, 5};

/// By DisplayMode and SizeMode.
constexpr int kWidths[][2] = {{118, 118}, {220, 160}, {320, 260}};
constexpr int kWhiteWidth = 36;

CPresetCtrl::Setup GetSetup(const SelectionInfo &selection, const HeadChoice &choice) {
    CPresetCtrl::Setup setup;
    setup.profile = selection.profiles.value(0);
    setup.channelType = ChannelType::Red;
    setup.index = choice.RecordIndex();
    // The profile must have at least one head of the chosen kind, as `front` needs one. Without a
    // profile the channel stays null.
    setup.channel = setup.profile ? setup.profile->ColorHeads(choice.heads).front().color[0].channel : nullptr;
    setup.has16Bit = selection.anyFineColor;
    setup.isMaster = choice.heads == Heads::Shared;
    setup.title = QString::fromLatin1(setup.isMaster ? "Master Tr" : "Trichro");
    setup.icon = GetFilePicture(CSkinManager::ChannelsFolder() + QStringLiteral("RGB.png"));
    return setup;
}

// A single component of another model has no counterpart in an HSV fixture: more red can change
// hue, saturation and brightness at once. For such a mix the control writes whole colours.
bool MixesHsvWithOthers(const SelectionInfo &selection) {
    const auto isHsv = [](const CFixtureProfileData *profile) { return profile->tables.colorModel == ColorModel::Hsv; };
    return ColorModel(selection.colorMode) != ColorModel::Hsv &&
           std::any_of(selection.profiles.begin(), selection.profiles.end(), isHsv);
}

/// Null for the white of a fixture that has none.
const CProfileChannel *ChannelOf(const CFixture &fixture, const ColorHead &head, int component) {
    if (component == kWhite) {
        return fixture.profile->tables.headsHaveWhite ? head.white.channel : nullptr;
    }
    return head.color[size_t(component)].channel;
}

Rgbw ColorOf(const CFixture &fixture, const ColorHead &head, const CEditedLevels &edited) {
    const auto level = [&](int component) { return edited.Level(fixture, ChannelOf(fixture, head, component)); };
    Rgbw color{level(0), level(1), level(2), level(kWhite)};
    // Until here the three levels are in the fixture's own model, for example hue, saturation and
    // brightness. White is left as it is.
    ConvertFromModel(fixture.profile->tables.colorModel, color.red, color.green, color.blue);
    return color;
}

bool IsOfComponent(const EffectChannels &channels, int component) {
    // Besides the slider's own type, components 0 to 2 also match Cyan and the two types after it,
    // so those have to stay consecutive and in the order of the sliders.
    return channels.kind == EffectChannels::OfType &&
           (channels.number == CColorSliders::ChannelTypeOf(component) ||
            (component != kWhite && channels.number == ChannelType::Cyan + component));
}

}  // namespace

CColorPresetCtrl::CColorPresetCtrl(const SelectionInfo &selection, const HeadChoice &heads, QWidget *parent)
    : CPresetCtrl(GetSetup(selection, heads), QString::fromLatin1(heads.heads == Heads::Shared ? "Master" : "Trichro"),
                  parent),
      heads(heads),
      model(ColorModel(selection.colorMode)),
      hasWhite(selection.anyWhite),
      needsWholeColors(MixesHsvWithOthers(selection)),
      sliders(new CColorSliders(model, hasWhite, setup.has16Bit, heads.index, !setup.isMaster, this)),
      wheel(new CColorWheelCtrl(kColorWheel, this)),
      autoWhite(new QCheckBox(Translate(Text::AutomaticWhite), this)) {
    // The master and a control without a profile have no drawing tools, so `drawing` may be null
    // later on. A newly chosen tool gets the current colour at once through PassToDrawing.
    if (setup.profile && !setup.isMaster) {
        drawing = new CDrawingTools(this);
        connect(drawing, &CDrawingTools::toolChosen, this, &CColorPresetCtrl::PassToDrawing);
    }
    // The bars have to exist before CreateLayout and ShowParts use them.
    CreateColorBars();
    AddFineButton();
    CreateLayout();
    ApplyWhiteMode();

    connect(sliders, &CColorSliders::moved, this, &CColorPresetCtrl::OnSliderMoved);
    connect(sliders, &CColorSliders::modeChanged, this, &CColorPresetCtrl::OnModeChanged);
    connect(wheel, &CColorWheelCtrl::colorChanged, this, &CColorPresetCtrl::OnWheelColor);
    connect(autoWhite, &QCheckBox::clicked, this, &CColorPresetCtrl::OnCheckWChanAuto);
    UpdateDisplay();
    // After the connections, so that the sliders can follow the wheel.
    wheel->SetColor({255, 255, 255}, true);
}

// Runs the other constructor with an empty selection, so there is no profile and there are no
// drawing tools, then marks the faders as driven by an effect.
CColorPresetCtrl::CColorPresetCtrl(QWidget *parent) : CColorPresetCtrl({}, {}, parent) {
    FixInPlace();
    sliders->ShowStates(QVector<PresetState>(sliders->Faders().size(), PresetState::Effect));
}

// --- Parts

void CColorPresetCtrl::CreateColorBars() {
    fixedColors = new CColorPresetBar(kFixedColors.size(), kFixedColors.size(), kFixedLook, false, false, this);
    fixedColors->setObjectName(QStringLiteral("fixed colors"));
    fixedColors->SetColors(kFixedColors);
    connect(fixedColors, &CColorPresetBar::colorPicked, this, [this](int cell) {
        Rgbw color = kFixedColors[cell];
        // The fixed colours name no white, so the one now on the wheel is kept.
        color.white = wheel->Color().white;
        OnStoredColor(color);
    });

    for (size_t bar = 0; bar < savedColors.size(); ++bar) {
        // The bars share one run of saved colours, counted from 0: cell 2 of the second bar is
        // colour 3 + 2 = 5. The lambdas copy `first`, because it is gone by the time the signals
        // come.
        const int first = int(bar) * kSavedInBar;
        savedColors[bar] = new CColorPresetBar(kSavedInBar, kSavedInBar, kSavedLook, true, hasWhite, this);
        AddToHeader(savedColors[bar]);
        connect(savedColors[bar], &CColorPresetBar::colorPicked, this,
                [this, first](int cell) { OnStoredColor(GetSavedColor(first + cell)); });
        connect(savedColors[bar], &CColorPresetBar::saveRequested, this, [this, first](int cell) {
            SaveColor(first + cell, wheel->Color());
            ShowSavedColors();
        });
    }
    ShowSavedColors();
}

void CColorPresetCtrl::ShowSavedColors() {
    for (int n = 0; n < kSavedInBar * int(savedColors.size()); ++n) {
        // Colour 4, for example, goes to cell 1 of the second bar.
        savedColors[size_t(n / kSavedInBar)]->SetColor(n % kSavedInBar, GetSavedColor(n));
    }
}

void CColorPresetCtrl::CreateLayout() {
    autoWhite->setFocusPolicy(Qt::NoFocus);
    auto *column = new QVBoxLayout;
    if (drawing) {
        column->addWidget(drawing, 0, Qt::AlignHCenter);
    }
    column->addWidget(wheel, 1);
    column->addWidget(autoWhite, 0, Qt::AlignHCenter);

    auto *row = new QHBoxLayout;
    row->setContentsMargins(5, 2, 5, 2);
    row->addWidget(sliders);
    row->addLayout(column, 1);
    Body().addLayout(row, 1);
    Body().addWidget(fixedColors, 0, Qt::AlignLeft);
}

void CColorPresetCtrl::ShowParts() {
    // CursorDisplay leaves only the sliders, PresetDisplay only the wheel and what belongs to it.
    const bool hasWheel = Display() != CursorDisplay;
    sliders->setVisible(Display() != PresetDisplay);
    sliders->SetFineShown(IsFineShown());
    wheel->setVisible(hasWheel);
    wheel->SetCompact(IsSmall());
    autoWhite->setVisible(hasWheel && hasWhite);
    fixedColors->setVisible(hasWheel && !IsSmall());
    savedColors[0]->setVisible(hasWheel);
    // In the small size only DefaultDisplay keeps the second bar.
    savedColors[1]->setVisible(Display() == DefaultDisplay || (hasWheel && !IsSmall()));
    if (drawing) {
        drawing->setVisible(hasWheel && !IsSmall());
    }
}

int CColorPresetCtrl::WantedWidth() const {
    // IsSmall picks the column: the row {220, 160} with white gives 256, or 196 when small.
    return kWidths[Display()][IsSmall()] + (hasWhite ? kWhiteWidth : 0);
}

void CColorPresetCtrl::ApplyWhiteMode() {
    const bool isAutomatic = GetOptions()->whiteAuto;
    autoWhite->setChecked(isAutomatic);
    wheel->SetWhiteMode(hasWhite, isAutomatic ? int(WhiteMode::Linear) : 0);
    // Keeps kWhite from being used as an index when the control was built without white.
    if (hasWhite) {
        sliders->Faders()[kWhite]->SetSliderEnabled(!isAutomatic);
    }
}

// --- What the user does

void CColorPresetCtrl::OnStoredColor(const Rgbw &color) {
    // When EndPicking returns true, the press has only ended the picking and the colour is
    // dropped.
    if (!drawing || !drawing->EndPicking()) {
        wheel->SetColor(color, false);
    }
}

void CColorPresetCtrl::OnWheelColor(const Rgbw &color, bool isOnlyShown) {
    // Has to come first, because PassToDrawing and ApplyColor read their levels from the sliders.
    sliders->ShowColor(color);
    if (!isOnlyShown) {
        // A chosen tool takes the colour alone: the show, the editor and the feedback are all
        // passed over.
        if (PassToDrawing()) {
            return;
        }
        sliders->ShowEdited(kAll);
        ApplyColor();
        TellEditor();
    }
    sliders->SendFeedback();
}

void CColorPresetCtrl::OnSliderMoved(int component, bool fine) {
    if (!fine) {
        // The wheel has to follow before ApplyComponent, since the drawing tool and the editor get
        // their coarse colour from it. It has no fine levels, so a fine move leaves it alone.
        MoveWheel(component);
    }
    if (!ApplyComponent(component)) {
        return;
    }
    const CPresetFader &fader = *sliders->Faders()[component];
    if (fine) {
        fader.SendFine();
    } else {
        fader.SendLevel(fader.Level());
    }
}

void CColorPresetCtrl::Turn(const PresetTurn &turn) {
    for (int component = 0; component < sliders->Faders().size(); ++component) {
        CPresetFader &fader = *sliders->Faders()[component];
        // The loop goes on after a match, so a turn reaches each fader that hears it. Unlike
        // OnSliderMoved, this path sends no level back.
        if (!fader.Hears(turn)) {
            continue;
        }
        fader.ShowTurn(turn);
        if (!turn.fine) {
            MoveWheel(component);
        }
        ApplyComponent(component);
    }
}

void CColorPresetCtrl::MoveWheel(int component) {
    const int level = sliders->Faders()[component]->Level();
    if (component == kWhite || model != ColorModel::Hsv) {
        // The wheel works in RGB, so a CMY level is turned round: cyan 255 becomes red 0. White
        // means the same in each model and is passed on unchanged. While the wheel is pressed, its
        // own position wins.
        const bool isInverted = component != kWhite && model == ColorModel::Cmy;
        if (!wheel->IsPressed()) {
            wheel->SetComponent(CColorWheelCtrl::Component(component), isInverted ? 255 - level : level);
        }
    } else if (component == 0) {
        // Spreads 0 to 255 over the full circle: level 128 gives 180 degrees.
        wheel->SetHue(level * 360 / 255);
    } else if (component == 1) {
        wheel->SetSaturation(level);
    } else {
        wheel->SetBrightness(level);
    }
}

void CColorPresetCtrl::OnCheckWChanAuto(bool on) {
    // Stored first, because ApplyWhiteMode reads the option back. Other colour controls take it
    // over at their next SelectionChanged.
    GetOptions()->whiteAuto = on;
    ApplyWhiteMode();
    if (editor) {
        editor->WhiteModeChanged(on ? int(WhiteMode::Linear) : 0);
    }
}

void CColorPresetCtrl::OnModeChanged(int component, bool on) {
    CColorEdit &colors = GetShow()->colors;
    if (!on && heads.setsAll) {
        // A release passes the component on as it comes, even where writing needs whole colours.
        colors.ReleaseColorChannel(component, heads.heads);
    } else if (!on) {
        colors.ReleaseHeadColorChannel(heads.index, component, heads.heads);
    } else if (component == kAll || (needsWholeColors && component != kWhite)) {
        // This case has to come before the next one, which uses the component as the index of a
        // fader; kAll stands for no single fader.
        ApplyColor();
    } else if (const CPresetFader &fader = *sliders->Faders()[component]; heads.setsAll) {
        // The `fader` declared in this condition is still in scope in the last branch.
        colors.RecordColorChannel(component, fader.Level(), fader.Fine(), heads.heads);
    } else {
        colors.RecordHeadColorChannel(heads.index, component, fader.Level(), fader.Fine(), heads.heads);
    }
}

// --- Where a colour goes

/// False while no tool is chosen.
bool CColorPresetCtrl::PassToDrawing() {
    if (!drawing || drawing->Mode() == DrawMode::None) {
        return false;
    }
    const Rgbw rgb = wheel->Color();
    const HeadColor shown = sliders->Color();
    // The coarse levels come from the wheel, so they are RGB whatever the sliders' model; the fine
    // ones exist only on the sliders.
    drawing->SetDrawColor(
        {rgb.red, shown.c1Fine, rgb.green, shown.c2Fine, rgb.blue, shown.c3Fine, rgb.white, shown.whiteFine});
    return true;
}

/// False when it only went to a drawing tool.
bool CColorPresetCtrl::ApplyComponent(int component) {
    if (PassToDrawing()) {
        return false;
    }
    sliders->ShowEdited(component);
    CColorEdit &colors = GetShow()->colors;
    const CPresetFader &fader = *sliders->Faders()[component];
    if (needsWholeColors && component != kWhite) {
        // The other components go along as the sliders show them.
        ApplyColor();
    } else if (heads.setsAll) {
        colors.SetColorChannel(component, fader.Level(), fader.Fine(), heads.heads);
    } else {
        colors.SetHeadColorChannel(heads.index, component, fader.Level(), fader.Fine(), heads.heads);
    }
    TellEditor();
    return true;
}

void CColorPresetCtrl::ApplyColor() {
    if (heads.setsAll) {
        GetShow()->colors.SetColor(sliders->Color(), heads.heads);
    } else {
        // Without setsAll only the head at heads.index is written.
        GetShow()->colors.SetHeadColor(heads.index, sliders->Color(), heads.heads);
    }
}

void CColorPresetCtrl::TellEditor() {
    if (editor) {
        editor->EffectColorChanged(wheel->Color());
    }
}

// --- What comes from elsewhere

void CColorPresetCtrl::ShowColor(const Rgbw &color) {
    if (!drawing || !drawing->EndPicking()) {
        wheel->SetColor(color, true);
    }
}

void CColorPresetCtrl::OnColorPicked(const HeadColor &color) {
    // The wheel cannot carry fine levels, so they go straight to the sliders.
    sliders->ShowFine(color);
    wheel->SetColor({color.c1, color.c2, color.c3, color.white}, true);
}

void CColorPresetCtrl::ClearDrawMode() {
    if (drawing) {
        drawing->ClearDrawMode();
    }
}

void CColorPresetCtrl::SelectionChanged() {
    // Other controls share these settings.
    ShowSavedColors();
    ApplyWhiteMode();
    if (drawing) {
        drawing->UpdateImportButton();
    }
}

const ColorHead *CColorPresetCtrl::HeadOf(const CFixture &fixture) const {
    const std::vector<ColorHead> &all = fixture.profile->ColorHeads(heads.heads);
    // With setsAll the first used head stands for all of them. A negative index would become a
    // huge size_t, fail the test below like one past the end, and give null.
    const size_t index = size_t(heads.setsAll ? fixture.FirstUsedColorHead(heads.heads) : heads.index);
    return index < all.size() ? &all[index] : nullptr;
}

bool CColorPresetCtrl::ShowLevels(const CFixture &fixture, const CEditedLevels &edited) {
    const ColorHead *head = HeadOf(fixture);
    // An editor, or any tool but Pick, keeps the levels out. In Pick mode they go on to ShowColor,
    // which asks the tool to end the picking.
    if (!head || editor || (drawing && drawing->Mode() != DrawMode::None && drawing->Mode() != DrawMode::Pick)) {
        return false;
    }
    ShowColor(ColorOf(fixture, *head, edited));
    return true;
}

void CColorPresetCtrl::ShowLight(const CFixture &fixture, const CEditedLevels &edited) {
    const ColorHead *head = HeadOf(fixture);
    // Stricter than ShowLevels: Pick mode and a pressed wheel also keep the light from being
    // shown.
    const bool isBusy = editor || wheel->IsPressed() || (drawing && drawing->Mode() != DrawMode::None);
    // A missing channel counts as held, so it cannot keep the display following the light when the
    // channels that exist are all held. White is not asked.
    const auto isHeld = [&](const ChannelSlot &slot) { return !slot.channel || edited.Holds(fixture, *slot.channel); };
    if (!head || isBusy || std::all_of(head->color.begin(), head->color.end(), isHeld)) {
        return;
    }
    const Rgbw color = ColorOf(fixture, *head, edited);
    // The second half is what the wheel gave back last time, which may differ from the colour it
    // was given. If only the colour was compared, a wheel moved since then would go unnoticed; now
    // the light is shown again.
    if (shownLight != std::pair(color, wheel->Color())) {
        // With the wheel's signals blocked OnWheelColor does not run, so the sliders are set
        // directly and no feedback is sent.
        const QSignalBlocker quiet(wheel);
        wheel->SetColor(color, true);
        sliders->ShowColor(color);
        shownLight = {color, wheel->Color()};
    }
}

void CColorPresetCtrl::ShowStates(const QVector<CFixture *> &fixtures, const CEditedLevels &edited) {
    const int count = sliders->Faders().size();
    std::array<CCommonState, kWhite + 1> common;
    for (const CFixture *fixture : fixtures) {
        const ColorHead *head = HeadOf(*fixture);
        for (int component = 0; head && component < count; ++component) {
            const CProfileChannel *channel = ChannelOf(*fixture, *head, component);
            // A fixture that has the head but not this channel counts as Off; one without the head
            // adds nothing.
            common[size_t(component)].Add(channel ? edited.State(*fixture, *channel) : PresetState::Off);
        }
    }

    QVector<PresetState> states;
    for (int component = 0; component < count; ++component) {
        // An effect on the colours as a whole marks each fader, an effect on one component only
        // its own.
        const bool isEffect = isDriven || sliders->Faders()[component]->IsLocked();
        states.append(isEffect ? PresetState::Effect : common[size_t(component)].Get());
    }
    sliders->ShowStates(states);
}

void CColorPresetCtrl::ShowEffect(const QVector<EffectChannels> &driven) {
    // This flag only changes the states that ShowStates gives; the locks below come from effects
    // on single components.
    isDriven = driven.contains({EffectChannels::Colors});
    for (int component = 0; component < sliders->Faders().size(); ++component) {
        const bool isLocked = std::any_of(driven.begin(), driven.end(), [component](const EffectChannels &channels) {
            return IsOfComponent(channels, component);
        });
        // Set on each call, also to false, so a component that is no longer driven is unlocked
        // here.
        sliders->Faders()[component]->SetLocked(isLocked);
        wheel->SetLocked(CColorWheelCtrl::Component(component), isLocked);
    }
}
