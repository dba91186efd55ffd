#pragma once

#include "common/windows/profiles/card_list.h"

class CProfileChannel;
class CProfileChannelsWnd;
class QCheckBox;
class QLineEdit;
class QPushButton;

/// The card of one channel in the strip. Each program lays its controls out, and may add its own.
class CProfileChannelCtrl : public CCard {
public:
    const CProfileChannel &Channel() const;

protected:
    explicit CProfileChannelCtrl(CProfileChannelsWnd &strip);

    int ChannelIndex() const;
    CProfileChannel &ChannelForChange();
    void Load() override;
    void paintEvent(QPaintEvent *event) override;

    CProfileChannelsWnd &strip;
    QLineEdit *nameEdit;
    QCheckBox *sixteenBitBox;
    QPushButton *deleteButton;
    // Room for what the card paints.
    QWidget *indexArea, *iconArea;

private:
    void PaintIcon(QPainter &painter) const;
};
