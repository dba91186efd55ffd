#pragma once

#include "common/media/video_manager.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class CDurationEdit;
class CEffectVideoPlayer;
class CVideoSlider;
class QAction;
class QLabel;

/// Chooses a video file, the stretch of it that loops and the part of its picture. The matrices show what its own
/// player shows.
class CVideoEffectWnd : public CEffectWnd {
public:
    CVideoEffectWnd(const CEffect *source, QWidget *parent);

    bool LacksFile() const override { return effect.file.isEmpty(); }
    void Restart() override;
    void Complete() override;
    bool HasPicture() override { return !isOpening || video.IsOpen(); }
    void Tick(int elapsedMs) override;

protected:
    void OnLeave(bool keep) override;

private:
    void ConnectSlider();
    void Open();
    void LoadVideo();
    /// Once the player has opened the file.
    void TakeLength();
    void ShowMarkTime(int &mark, int earliest, int latest);
    void OnTimeChanged(int ms);

    CVideoEffect &effect = Working<CVideoEffect>();
    CEffectVideoPlayer *player;
    CAvVideoManager &video;
    CVideoSlider *slider;
    QLabel *fileLabel;
    CDurationEdit *timeEdit;
    QAction *timeAction;        // shows and hides it
    int *editedMark = nullptr;  // the effect's start or stop
    bool isOpening = false;
};
