#pragma once

#include "tarvik/windows/effects/editors/matrix/picture_effect_wnd.h"

class CMatrixVideoEffect;

/// The editor of a video on a matrix. The matrix shows the picture that the editor shows.
class CVideoEffectWnd : public CPictureEffectWnd {
public:
    explicit CVideoEffectWnd(std::unique_ptr<CEffect> edited);

    int GetFrame() const override { return -1; }
    int GetOffset() const override { return -1; }
    int Tick(int elapsedMs) override;
    EffectTools Tools() const override;
    void UseTool(EffectTool tool) override;
    void Finish() override;

private:
    void Computed(CEffectRuntime &computed) override;
    void OpenFile() override;
    void LoadVideo();
    void WritePicture();

    CMatrixVideoEffect &effect;
};
