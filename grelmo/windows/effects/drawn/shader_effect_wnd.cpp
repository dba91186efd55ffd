/*
 * Lets the user pick a shader and adjusts the controls to what it supports. A choice in the pages
 * goes through OnEffectChanged, which loads the shader's own colours into the effect;
 * UpdateShaderControls then shows the effect's state. The sliders and colour cells write straight
 * into the effect.
 */
#include "grelmo/windows/effects/drawn/shader_effect_wnd.h"

#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/effects/drawn/shader_pages.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

namespace {

constexpr Editor::Range kPercent{1, 100};

}  // namespace

CShaderEffectWnd::CShaderEffectWnd(const CEffect *source, QWidget *parent)
    : CViewEffectWnd(EffectType::Shader, source, parent),
      colors(new CColorChooser(2, 2, false, true, this)),
      soundButton(new CPushButton(Icon32::NoSound, this)) {
    using namespace Editor;
    soundButton->setObjectName("sound");
    soundButton->setToolTip(Translate(Text::Sound));
    auto *pages = new CShaderPages(effect.shaderNumber, this);
    CVSliderCtrl *speed =
        Slider(Text::Speed, Icon24::Speed, kPercent, effect.speed, [this](int value) { effect.speed = value; });
    size = Slider(Text::Size, Icon24::Size, kPercent, effect.size, [this](int value) { effect.size = value; });
    QLayout *look = Column({kStretch, view, kStretch, Row({kStretch, colors, soundButton, kStretch}), kStretch});
    QLayout *settings = Row({kStretch, look, kStretch, speed, size}, kGap, {0, kGap, kGap, 0});
    setLayout(Row({Row({pages}, 0, {kGap, kGap, 0, kGap}), {Column({{settings, 1}, CreateButtonBar()}, 0), 1}}));

    connect(pages, &CShaderPages::shaderChosen, this, &CShaderEffectWnd::OnEffectChanged);
    connect(colors, &CColorChooser::colorChanged, this,
            [this](int cell, const QColor &color) { (cell == 0 ? effect.color1 : effect.color2) = color; });
    connect(soundButton, &QPushButton::pressed, this, [this] {
        effect.SetSound(!effect.UsesSound());
        UpdateShaderControls();
    });
    // Uses the size slider and the sound button, so it can run only once those controls exist.
    UpdateShaderControls();
    Restart();
}

void CShaderEffectWnd::OnEffectChanged(int shader) {
    // Goes first, while the old shader number is still set, so the new shader begins with sound
    // off.
    effect.SetSound(false);
    effect.shaderNumber = shader;
    effect.color1 = GetShaderTraits(shader).color1;
    effect.color2 = GetShaderTraits(shader).color2;
    UpdateShaderControls();
}

void CShaderEffectWnd::UpdateShaderControls() {
    const ShaderTraits &traits = GetShaderTraits(effect.shaderNumber);
    colors->SetColor(0, effect.color1);
    colors->SetColor(1, effect.color2);
    // The flags add up to the number of cells shown: 0, 1 or 2.
    colors->SetNbColors(traits.usesColor1 + traits.usesColor2);
    // A shader that doesn't use sound gets the NoSound picture whatever the effect says; the
    // others show whether it is on.
    soundButton->SetSkinPixmap(!traits.usesSound    ? Icon32::NoSound
                               : effect.UsesSound() ? Icon32::SoundOn
                                                    : Icon32::SoundOff);
    soundButton->setEnabled(traits.usesSound);
    size->setEnabled(traits.usesSize);
}
