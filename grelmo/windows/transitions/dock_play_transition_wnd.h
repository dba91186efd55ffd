#pragma once

#include "grelmo/project/playing/scene_renderer.h"
#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"

class CCustomHSlider;
class CTriggerSet;

/// Shows and drives the transition that plays on the current selection: the user stops it, moves it by hand, runs it on
/// in either direction, or lets every new one wait for him.
class CDockPlayTransitionWnd : public OLDockWidget, public CMapperWindow {
public:
    explicit CDockPlayTransitionWnd(QWidget *parent);

    void Play() { Run(true); }
    void PlayBack() { Run(false); }
    void Pause();

    void ProjectLoaded(bool isNew) override;
    void TimerTick(int elapsedMs) override;
    void ProcessTrigger(const TriggerEvent &event) override;
    void SelectionChanged() override;
    void ViewsOutdated(Views views) override;
    void ItemsRemoved() override;

private:
    QAction *AddCommand(SkinPicture picture, Text tip, CTriggerSet &triggers, void (CDockPlayTransitionWnd::*run)());
    void Run(bool toTheRight);
    void OnSliderPressed();
    void OnSliderMoved(int percent);
    void SetPaused(bool on);
    void EndHold();
    void UpdateState();
    void ApplyState(PlayItemId from, PlayItemId to, PlayItemId driven);
    void SyncSlider();
    int HandlePlace() const;
    /// Else it is a time line that fades there.
    bool HasEnds() const { return left || right; }

    CCustomHSlider *slider;
    QAction *playBackAction, *pauseAction, *playAction;
    PlayItemId left = 0, right = 0;  // what is seen at the ends; 0 is nothing
    bool isPaused = false;
    bool isReversed = false;  // the transition begins at the right, so that a scene keeps its end
};
