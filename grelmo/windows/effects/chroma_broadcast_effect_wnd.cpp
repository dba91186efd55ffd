/*
 * Gives the editor an empty stretch as its whole content and then calls Restart once.
 */
#include "grelmo/windows/effects/chroma_broadcast_effect_wnd.h"

#include "grelmo/windows/effects/parts/editor_controls.h"

CChromaBroadcastEffectWnd::CChromaBroadcastEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Broadcast, source, parent) {
    SetContent(Editor::Column({Editor::kStretch}));
    Restart();
}
