/*
 * Builds the window that flat and spatial patterns share and keeps its controls in step with the
 * pattern settings. Build creates the widgets, connects them and ends with Restart. From then on a
 * change of pattern or selection passes through SetupControls, which takes the limits from the
 * subclass's ControlsOf, and then through InitPattern, which starts the pattern with the new
 * settings. Smaller changes write their field and call InitPattern directly, mostly without a
 * restart.
 */
#include "grelmo/windows/effects/patterns/pattern_effect_wnd.h"

#include "grelmo/effects/2d_effect.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/parts/color_cells.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr ButtonGridLook kPatternLook{{48, 48}, 8, 8, 5};
constexpr int kMargin = 10;

}  // namespace

void CPatternEffectWnd::Build(PatternSettings &settings, const std::vector<PatternButton> &buttons, int columns,
                              QLayout *beside) {
    using namespace Editor;
    // Comes first, as the code below and the handlers read the settings through this pointer.
    pattern = &settings;
    auto *patterns = new CWidgetButtonsWnd(kPatternLook, this);
    for (const PatternButton &button : buttons) {
        patterns->buttons->AddButton(CSkinManager::Picture(button.icon), button.name);
    }
    patterns->buttons->setObjectName("patterns");
    patterns->SetGrid(int(buttons.size()) / columns, columns, true, false);
    patterns->buttons->SetSelected(pattern->type);
    connect(patterns->buttons, &OLButtonsWnd::selChanged, this, [this](int type) {
        pattern->type = type;
        // Must precede InitPattern, as it can change the number of colours.
        SetupControls();
        InitPattern(true);
    });

    arrows = new CDirectionCtrl(false, Direction::None, this);
    connect(arrows, &CDirectionPad::valuePicked, this, [this](int value) { OnDirectionChanged(Direction(value)); });

    // Only this pair of pointers is local. The widgets belong to the window, and the handlers hold
    // their own copies.
    const ColorCells colors(
        PointersTo(pattern->colors), pattern->colorCount, false, [this](int) { InitPattern(false); }, this);
    chooser = colors.chooser;
    connect(chooser, &CColorChooser::nbColorChanged, this, [this](int count) {
        pattern->colorCount = count;
        InitPattern(false);
    });

    QLayout *middle = Column({Row({arrows, beside}), {CreateSliders(), 1}});
    QLayout *right =
        Column({{Column({{chooser, 0, Qt::AlignHCenter}, {colors.picker, 1}}, kMargin, {0, kGap, kMargin, 0}), 1},
                CreateButtonBar()},
               0);
    setLayout(Row({Row({patterns, middle}, kGap, kAllAround), {right, 1}}, 0));
    // Comes last, because it touches the sliders, the arrows and the chooser.
    Restart();
}

QLayout *CPatternEffectWnd::CreateSliders() {
    using namespace Editor;
    // The ranges of size and space are placeholders until SetupControls knows the longest side.
    size = Slider(Text::Size, Icon24::Size, {1, 1}, 1, [this](int value) { OnSizeValueChanged(value); });
    space = Slider(Text::Space, Icon24::Space, {1, 1}, 1, [this](int value) {
        pattern->space = value;
        InitPattern(false);
    });
    // One slider serves both kinds of fade: 0 turns it off, and a higher value turns it on and is
    // also its amount.
    fade = Slider(Text::Fade, Icon24::Fade, {0, 1}, 0, [this](int value) {
        pattern->fade = value > 0;
        pattern->fadeSize = value;
        InitPattern(false);
    });
    // The speed belongs to the effect and not to the pattern, so its slider needs neither
    // InitPattern nor a new range.
    int &speed = Working<C2DEffect>().speed;
    return Row({size, space, fade,
                Slider(Text::Speed, Icon24::Speed, {0, C2DEffect::kHighestSpeed}, speed,
                       [&speed](int value) { speed = value; })},
               kMargin);
}

void CPatternEffectWnd::Restart() {
    // The ranges follow the size of the selection.
    CEffectWnd::Restart();
    SetupControls();
    InitPattern(true);
}

void CPatternEffectWnd::SetupControls() {
    const PatternControls controls = ControlsOf(pattern->type);
    // The clamped number is stored: going from an ellipse with 3 colours to a fountain cuts it to
    // 2, and circles chosen next keep 2.
    pattern->colorCount = std::clamp(pattern->colorCount, controls.fewestColors, controls.mostColors);
    chooser->SetRange(controls.fewestColors, controls.mostColors);
    chooser->SetNbColors(pattern->colorCount);

    // At least 1, so that the ranges below, which start at 1, are never upside down.
    const int longest = std::max(LongestSide(), 1);
    Editor::ShowValue(*size, {1, longest}, pattern->size);
    size->setEnabled(controls.size);
    Editor::ShowValue(*space, {1, controls.largestSpace > 0 ? controls.largestSpace : longest}, pattern->space);
    space->setEnabled(controls.space);
    ShowFade();
    fade->setEnabled(controls.fade != PatternControls::kNoFade);

    const bool hasWays = controls.ways != PatternControls::kNoWay;
    if (hasWays) {
        arrows->SetFourWay(controls.ways == PatternControls::kFourWays);
    }
    arrows->SetValue(int(!hasWays ? Direction::None : pattern->sens ? Direction::Left : Direction::Right));
    arrows->setEnabled(hasWays);
    // Comes last, so that a subclass can override what was just shown, such as the value of the
    // arrows.
    ShowOwnControls();
}

void CPatternEffectWnd::ShowFade() {
    if (ControlsOf(pattern->type).fade == PatternControls::kFadeAmount) {
        // The fade reaches up to half the size: 8 gives 0 to 4. A size of 1 would give 0, so the
        // top is held at 1.
        Editor::ShowValue(*fade, {0, std::max(pattern->size / 2, 1)}, pattern->fadeSize);
    } else {
        Editor::ShowValue(*fade, {0, 1}, pattern->fade);
    }
}

void CPatternEffectWnd::OnSizeValueChanged(int value) {
    pattern->size = value;
    if (ControlsOf(pattern->type).fade == PatternControls::kFadeAmount) {
        ShowFade();
        // ShowFade sends no signal, so the slider's value under the new range has to be fetched by
        // hand. Otherwise `fadeSize` could stay above half of a reduced size.
        pattern->fadeSize = fade->Value();
    }
    InitPattern(RestartsWithSize());
}
