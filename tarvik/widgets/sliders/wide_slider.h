#pragma once

#include "tarvik/widgets/sliders/trigger_slider.h"

/// A horizontal fader whose value is already at its end while the handle is in one of the marked zones.
class CHWideSlider : public CTriggerSlider {
    Q_OBJECT

public:
    explicit CHWideSlider(QWidget *parent = nullptr);

protected:
    QRect TrackRect() const override;
    int ValueAt(int pixel) const override;
    void paintEvent(QPaintEvent *event) override;
};

/// A large vertical fader.
class CVWideSlider : public CTriggerSlider {
    Q_OBJECT

public:
    explicit CVWideSlider(QWidget *parent = nullptr);

protected:
    QRect TrackRect() const override;
    void paintEvent(QPaintEvent *event) override;
};
