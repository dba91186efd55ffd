#pragma once

#include <QWidget>

#include "tarvik/document/fading/cross_fade.h"
#include "tarvik/windows/fading_window.h"

class CFadingButtonsWnd;
class CFadingColumn;
class CHWideSlider;
class CSkinButton;
class CTimeWidget;
class QBoxLayout;

/// The cross-fade desk: the scenes that fade out on the left, those that fade in on the right, and between them what
/// starts, holds and moves the fade, above the buttons that store which scenes are checked.
class CFadingWnd : public QWidget, public CFadingWindow {
public:
    explicit CFadingWnd(QWidget *parent = nullptr);

    void AddScene(CScene &scene, const FadeSide &side) override;

    void ShowClosing() override;
    void ShowLoaded() override;
    void TimerTick(int elapsedMs) override;
    void FireTrigger(const TriggerEvent &event) override;
    void SceneStarted(CPage &, CScene &scene) override {
        fade.SceneStarted(scene);
        ShowPlaying(scene);
    }
    void SceneEnded(CPage &, CScene &scene) override { ShowPlaying(scene); }
    void ViewsOutdated(Views views) override;
    void EditModeChanged(bool on) override;
    void SceneRenamed(CScene &scene) override;
    void SceneGone(CScene &scene) override;
    QString WhyNotEdited(const CScene &scene) const override;

    QSize minimumSizeHint() const override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *NewToolBar();
    void RefreshLists();
    void ListsEdited();
    void ShowPlaying(const CScene &scene);
    /// After whatever may have begun or ended the fade.
    void FollowFade();
    void ShowControls();

    void PlayStop();
    void PlayFade();
    void SetPaused(bool on);
    void SelectFadingButton(int index, bool play);
    void OnSliderPressed();
    void OnSliderMoved(int value);
    void OnSliderReleased();

    void FirePlay(const TriggerEvent &event);
    void FireSlider(const TriggerEvent &event);
    void FireButtons(const TriggerEvent &event);

    CCrossFade fade;
    bool showsFade = false;
    bool isSliderGrabbed = false;
    bool isNewFade = false;  // the hand that holds the slider has started it
    bool isFaderUp = false;  // after a fade it has to come back to 0 before it starts the next one

    QBoxLayout *panes;
    CFadingColumn *outColumn, *inColumn;
    CFadingButtonsWnd *buttons;
    CHWideSlider *slider;
    CTimeWidget *time;
    CSkinButton *playButton, *pauseButton, *endButton, *addButton, *invertButton;
};
