#pragma once

#include "grelmo/effects/objects/3d_object_effect.h"
#include "grelmo/windows/effects/drawn/view_effect_wnd.h"

class CKeyFrameTable;
class QAction;

/// Edits a grid of solids and their key frames. While it is paused it shows the key frame that is selected.
class C3DObjectEffectWnd : public CViewEffectWnd {
public:
    C3DObjectEffectWnd(const CEffect *source, QWidget *parent);

    void Restart() override;

private:
    QLayout *CreateTopRow();
    QLayout *CreateObjectButtons();
    QLayout *CreateSliders();
    void AddTransfo();
    void RemoveTransfo();
    void PlayPause();
    void OnAnimChanged(int animation);
    /// From the first key frame, unless it is paused.
    void StartAgain();

    C3DObjectEffect &effect = Working<C3DObjectEffect>();
    CSequence &sequence = effect.sequence;
    bool playing = true;
    CKeyFrameTable *table;
    QAction *playAction;
};
