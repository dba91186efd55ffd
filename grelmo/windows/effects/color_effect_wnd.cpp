#include "grelmo/windows/effects/color_effect_wnd.h"

#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

CColorEffectWnd::CColorEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Color, source, parent) {
    using namespace Editor;
    auto &effect = Working<CColorEffect>();
    auto *picker = new CColorPicker(this);
    picker->SetColor(effect.color);
    connect(picker, &CColorPicker::colorChanged, this, [&effect](const QColor &color) {
        effect.color = color;
        effect.FillImage();
    });
    // The picker has a margin of its own; with both, it wouldn't fit beside the view on a small screen.
    SetContent(Row({kStretch, picker, kStretch}, kGap, {kGap, 0, kGap, 0}));
    Restart();
}
