#pragma once

#include "common/base/texts.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/live/live_cmd_wnd.h"

class CColorPicker;
class COnOffCtrl;
class CSliderTriggerCtrl;
class CVWideSlider;
class QPushButton;

// The five rows that the live commands window always has. They show what the show holds, whoever has set it.

/// The live colour and white, and their switch.
class CColorWnd : public CLiveCmdWnd {
public:
    explicit CColorWnd(QWidget *parent);
    void Refresh() override;

private:
    CColorPicker *picker;
    COnOffCtrl *onOff;
};

/// The speed or the dimmer. Its mark is on while it changes something, and puts it back.
class CLevelWnd : public CLiveCmdWnd {
public:
    /// SpeedRow or DimmerRow.
    CLevelWnd(Command row, QWidget *parent);
    void Refresh() override;

private:
    bool IsSpeed() const { return CommandId() == SpeedRow; }
    CTriggerSet &Triggers() const;

    CVWideSlider *slider;
    COnOffCtrl *onOff;
    CSliderTriggerCtrl *triggerButton;
};

/// A column of large buttons: the live commands, or the releases.
class CButtonsWnd : public CLiveCmdWnd {
public:
    /// LiveButtonsRow or ReleaseRow.
    CButtonsWnd(Command row, QWidget *parent);
    void Refresh() override;

    struct Button {
        Text text;
        COptionsStore::Command trigger;
        Icon48 icon, onIcon;
        void (*press)();
        bool (*isOn)() = nullptr;
    };

private:
    void OfferTriggers();

    const std::vector<Button> &table;
    std::vector<QPushButton *> buttons;
};
