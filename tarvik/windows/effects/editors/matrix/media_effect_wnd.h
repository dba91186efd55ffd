#pragma once

#include "tarvik/windows/effects/editors/matrix/picture_effect_wnd.h"

class CMatrixMediaEffect;

/// The editor of a picture, an animated picture, or the pictures that the user records from a video.
class CMediaEffectWnd : public CPictureEffectWnd {
public:
    explicit CMediaEffectWnd(std::unique_ptr<CEffect> edited);

    int Tick(int elapsedMs) override;
    EffectTools Tools() const override;
    void UseTool(EffectTool tool) override;
    void Finish() override;

private:
    /// Times in ms.
    struct Recording {
        int time = 0, sinceFrame = 0;
    };

    void OpenFile() override;
    void LoadMedia();
    void StartRecording();
    void Record(int elapsedMs);
    bool IsRecordingComplete() const;
    void VideoChanged();

    CMatrixMediaEffect &effect;
    CEffectSlider *speed;
    std::optional<Recording> recording;
};
