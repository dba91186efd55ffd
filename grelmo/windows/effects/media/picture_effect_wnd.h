#pragma once

#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class QLabel;

/// Chooses a picture file, and the part of it that the matrices show.
class CPictureEffectWnd : public CEffectWnd {
public:
    CPictureEffectWnd(const CEffect *source, QWidget *parent);

    bool LacksFile() const override { return effect.file.isEmpty(); }
    void Tick(int elapsedMs) override;

private:
    class CViewer;

    void Open();
    void ShowFile();
    void OnSelectedAreaChanged();

    CPictureEffect &effect = Working<CPictureEffect>();
    QLabel *fileLabel;
    CViewer *viewer;
};
