#pragma once

#include "tarvik/widgets/sliders/trigger_slider.h"

/// The fader of a DMX channel, 0 to 255. Reports with valueChanged instead of sliderMoved.
class CDmxSlider : public CTriggerSlider {
    Q_OBJECT

public:
    /// The channel counts from 0; -1 for a fader without a number.
    explicit CDmxSlider(int channel, QWidget *parent = nullptr);

    void SetChannel(int channel);
    /// Lets the mouse drag the fader although it was pressed elsewhere. Nothing is reported before it has moved.
    void StartDrag();
    const QString &Label() const { return label; }

signals:
    void valueChanged(int value);

protected:
    QRect TrackRect() const override;
    void NotifyMoved() override;
    void paintEvent(QPaintEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    void PaintLevel(QPainter &painter) const;

    QString label;
    bool holdBack = false;
};
