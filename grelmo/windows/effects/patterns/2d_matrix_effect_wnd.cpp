/*
 * Fits the shared pattern editor to flat patterns, by a table of the controls that each one
 * answers to and one extra check box. The base class fills the common controls first and then
 * calls ShowOwnControls, which corrects the arrows for vertical patterns and sets up the box.
 * Changes are written into the working effect, and InitPattern then applies them. The effect's
 * `vertical` has two uses: the arrows set it for patterns with four ways, and the box for some of
 * the others.
 */
#include "grelmo/windows/effects/patterns/2d_matrix_effect_wnd.h"

#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr int kColumns = 2;

using P = PatternControls;

/// In the order of FlatPattern.
constexpr PatternControls kControls[kFlatPatternCount] = {
    {false, false, P::kNoFade, P::kNoWay},           // gradient
    {true, false, P::kFadeSwitch, P::kTwoWays},      // circles
    {true, false, P::kFadeSwitch, P::kTwoWays},      // rhombus
    {true, false, P::kNoFade, P::kFourWays, 2, 2},   // fountain
    {true, false, P::kFadeSwitch, P::kTwoWays},      // headlight
    {true, true, P::kNoFade, P::kTwoWays},           // border lines
    {true, false, P::kFadeAmount, P::kFourWays},     // wave
    {true, true, P::kFadeAmount, P::kFourWays},      // lines
    {false, false, P::kFadeSwitch, P::kTwoWays, 3},  // ellipse
    {true, false, P::kFadeSwitch, P::kFourWays},     // bubbles
    {true, true, P::kNoFade, P::kTwoWays, 2, 2},     // grid
    {true, false, P::kNoFade, P::kFourWays, 4, 4},   // checkerboard
    {true, false, P::kNoFade, P::kNoWay},            // tubes
    {true, false, P::kNoFade, P::kFourWays},         // stack
    {true, true, P::kNoFade, P::kFourWays},          // curtain
    {false, false, P::kNoFade, P::kNoWay},           // divisions
    {true, false, P::kFadeSwitch, P::kTwoWays},      // rainbow
    {true, false, P::kFadeAmount, P::kTwoWays},      // wave along the patch
    {true, false, P::kNoFade, P::kNoWay},            // half wave
    {true, true, P::kNoFade, P::kNoWay},             // random
};

// A pattern without a row here gets a disabled box with no picture.
struct Option {
    FlatPattern pattern;
    Text name;
    Icon32 icon;
};

constexpr Option kOptions[] = {{FlatPattern::Headlight, Text::Multi, Icon32::MultiGradient},
                               {FlatPattern::Checkerboard, Text::Dynamic, Icon32::DynamicColors},
                               {FlatPattern::Tubes, Text::Horizontal, Icon32::HorizontalGradient}};

}  // namespace

C2DMatrixEffectWnd::C2DMatrixEffectWnd(const CEffect *source, QWidget *parent)
    : CPatternEffectWnd(EffectType::Matrix2D, source, parent), option(new CMatrixCheckBox({}, {}, this)) {
    connect(option, &CMatrixCheckBox::checked, this, [this](bool on) {
        // The box is inverted: a tick clears the field.
        OptionField() = !on;
        InitPattern(false);
    });
    std::vector<PatternButton> buttons;
    for (int type = 0; type < kFlatPatternCount; ++type) {
        buttons.push_back({C2DMatrixEffect::PatternName(type), C2DMatrixEffect::PatternIcon(type)});
    }
    // Build ends in Restart, which reaches ShowOwnControls and so needs `option`. It also calls
    // this class's overrides, which the base constructor couldn't do.
    Build(effect.pattern, buttons, kColumns, Editor::Column({Editor::BeatBox(effect), option}));
}

PatternControls C2DMatrixEffectWnd::ControlsOf(int type) const {
    return kControls[IsFlatPattern(type) ? type : 0];
}

bool &C2DMatrixEffectWnd::OptionField() {
    // Checkerboard has four ways, so its arrows already use `vertical`. It has no fade, which
    // leaves that field free for the option.
    return effect.pattern.type == int(FlatPattern::Checkerboard) ? effect.pattern.fade : effect.vertical;
}

void C2DMatrixEffectWnd::ShowOwnControls() {
    // The base class has just set Left or Right from `sens`. The arrows must be enabled as well,
    // because a pattern without ways leaves the four-way mode of the one before it in place.
    if (arrows->isEnabled() && arrows->IsFourWay() && effect.vertical) {
        arrows->SetValue(int(effect.pattern.sens ? Direction::Up : Direction::Down));
    }
    const Option *own = std::find_if(std::begin(kOptions), std::end(kOptions),
                                     [this](const Option &row) { return int(row.pattern) == effect.pattern.type; });
    const bool hasOne = own != std::end(kOptions);
    option->SetToolTip(hasOne ? Translate(own->name) : QStringLiteral("..."));
    option->SetPixmap(hasOne ? CSkinManager::Picture(own->icon) : QPixmap());
    option->SetChecked(hasOne && !OptionField());
    option->setEnabled(hasOne);
}

void C2DMatrixEffectWnd::OnDirectionChanged(Direction direction) {
    effect.pattern.sens = direction == Direction::Left || direction == Direction::Up;
    // With two ways `vertical` stays untouched, since it may hold the option, as for Headlight.
    // With four, Down stores `sens` false and `vertical` true, which ShowOwnControls turns back
    // into Down.
    if (arrows->IsFourWay()) {
        effect.vertical = direction == Direction::Up || direction == Direction::Down;
    }
    InitPattern(true);
}
