#pragma once

#include "tarvik/windows/live/live_cmd_wnd.h"

class CCustomChannel;
class COnOffCtrl;
class CPresetModeCtrl;
class CSliderTriggerCtrl;
class CVWideSlider;
class QPushButton;
class CLiveNumberBox;
struct TriggerEvent;

/// The row of a custom channel. A level that is dragged, typed or triggered acts at once.
class CCustomChannelWnd : public CLiveCmdWnd {
    Q_OBJECT

public:
    /// The channel is the show's, and has to outlive the row.
    CCustomChannelWnd(CCustomChannel &channel, int command, QWidget *parent);

    /// After it was edited.
    void ShowChannel();
    void Refresh() override;
    void FireTrigger(const TriggerEvent &event);
    /// Lets go of the DMX channels that it holds live.
    void Release();
    /// Before another channel takes its place: the same for those that this one doesn't drive, whatever is edited now.
    void MakeWayFor(const CCustomChannel &next);

signals:
    void remove();
    void edit();

protected:
    QBrush Ground() const override;

private:
    void BuildLayout();
    void ApplyLevel(int level);
    void ShowLevel(int level);
    void SetActive(bool on);
    void TriggersModified();

    CCustomChannel &channel;
    int savedLevel;  ///< to come back to, while it is switched off
    CLiveNumberBox *valueBox;
    QPushButton *pictureButton;
    CVWideSlider *slider;
    COnOffCtrl *onOff;
    CPresetModeCtrl *mode;
    CSliderTriggerCtrl *triggerButton;
};
