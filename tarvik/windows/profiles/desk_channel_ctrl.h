#pragma once

#include "common/windows/profiles/channels/profile_channel_ctrl.h"

/// A channel's card in the desk: it also opens the channel's presets, and has a footer with its target, its beams and
/// the number of its presets.
class CDeskChannelCtrl : public CProfileChannelCtrl {
public:
    explicit CDeskChannelCtrl(CProfileChannelsWnd &strip);

protected:
    void Load() override;
    void paintEvent(QPaintEvent *event) override;

private:
    void EditColors();
    void EditPresets();
    void EditTarget();

    QPushButton *editButton;
    QWidget *footerArea;
    QPushButton *targetButton;
};
