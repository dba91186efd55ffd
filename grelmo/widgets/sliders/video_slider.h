#pragma once

#include "grelmo/widgets/sliders/round_slider.h"

/// A position in a video, in milliseconds, with two marks for the part that plays. While a mark is dragged,
/// sliderMoved carries the mark's time.
class CVideoSlider : public CHorizontalSlider {
    Q_OBJECT

public:
    explicit CVideoSlider(QWidget *parent = nullptr);

    /// Puts the marks at the ends.
    void SetRange(int minimum, int maximum) override;
    void SetStartMark(int time) { SetMark(kStart, time); }
    void SetStopMark(int time) { SetMark(kStop, time); }

signals:
    // When the mark is let go.
    void startChanged(int time);
    void stopChanged(int time);

protected:
    QRect TrackRect() const override;
    QLineF Groove() const override;
    void PaintGroove(QPainter &painter) const override;
    bool AltPressed() override { return false; }
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum Mark { kStart, kStop, kNone };

    void SetMark(Mark mark, int time);
    int PixelOf(Mark mark) const;
    QRect BoxOf(Mark mark) const;
    void PaintTimes(QPainter &painter) const;

    int times[2] = {0, 0};
    Mark selected = kNone;
    bool dragsMark = false;
};
