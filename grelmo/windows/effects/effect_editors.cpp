/*
 * Finds the editor for an effect type by searching one table, in which each row pairs a type with
 * a function that creates its editor. The functions come from one template, so different editor
 * classes fit behind the same pointer type. A type without a row gives null, and the caller has to
 * be ready for that.
 */
#include "grelmo/windows/effects/effect_editors.h"

#include "grelmo/windows/effects/chroma_broadcast_effect_wnd.h"
#include "grelmo/windows/effects/color_effect_wnd.h"
#include "grelmo/windows/effects/drawn/3d_object_effect_wnd.h"
#include "grelmo/windows/effects/drawn/particles_effect_wnd.h"
#include "grelmo/windows/effects/drawn/shader_effect_wnd.h"
#include "grelmo/windows/effects/gradient_effect_wnd.h"
#include "grelmo/windows/effects/media/gif_effect_wnd.h"
#include "grelmo/windows/effects/media/picture_effect_wnd.h"
#include "grelmo/windows/effects/media/video_effect_wnd.h"
#include "grelmo/windows/effects/patterns/2d_matrix_effect_wnd.h"
#include "grelmo/windows/effects/patterns/3d_matrix_effect_wnd.h"
#include "grelmo/windows/effects/steps/step_effect_wnd.h"
#include "grelmo/windows/effects/text_effect_wnd.h"

namespace {

template <class Editor>
CEffectWnd *New(const CEffect *source, QWidget *parent) {
    // C++ gives constructors no address, so this function stands in for one and its pointer can be
    // kept in the table.
    return new Editor(source, parent);
}

constexpr struct {
    EffectType type;
    CEffectWnd *(*make)(const CEffect *, QWidget *);
} kEditors[] = {
    {EffectType::Color, New<CColorEffectWnd>},       {EffectType::Picture, New<CPictureEffectWnd>},
    {EffectType::Gif, New<CGifEffectWnd>},           {EffectType::Video, New<CVideoEffectWnd>},
    {EffectType::Text, New<CTextEffectWnd>},         {EffectType::Matrix2D, New<C2DMatrixEffectWnd>},
    {EffectType::Shader, New<CShaderEffectWnd>},     {EffectType::Particles, New<CParticlesEffectWnd>},
    {EffectType::Object3D, New<C3DObjectEffectWnd>}, {EffectType::Matrix3D, New<C3DMatrixEffectWnd>},
    {EffectType::Steps, New<CStepEffectWnd>},        {EffectType::Broadcast, New<CChromaBroadcastEffectWnd>},
    {EffectType::Gradient, New<CGradientEffectWnd>},
};
// BlackOut is named here because it has no row above; looking it up ends in null.
static_assert(HasEachEffectType(kEditors, {EffectType::BlackOut}));

}  // namespace

// The source has to be of the given type: the editor clones it and may then cast the clone to its
// own kind without a check.
CEffectWnd *NewEffectEditor(EffectType type, const CEffect *source, QWidget *parent) {
    for (const auto &editor : kEditors) {
        if (editor.type == type) {
            return editor.make(source, parent);
        }
    }
    return nullptr;
}
