#pragma once

#include "tarvik/widgets/sliders/trigger_slider.h"

class CLiveNumberBox;

/// A narrow fader, 0 to 255, with step arrows, a number to type and a coloured column below its handle.
class CProSlider : public CTriggerSlider {
    Q_OBJECT

public:
    enum ColumnColor { LightBlue, Red, Green, Blue, Cyan, Magenta, Yellow, White };

    /// The caption runs down the side. With showRange the ends of the range are written.
    CProSlider(const QString &caption, bool showRange, QWidget *parent = nullptr);

    void SetRange(int minimum, int maximum) override;
    void SetCaption(const QString &text);
    void SetColumnColor(ColumnColor color);
    void SetColumnColor(const QColor &color);  ///< a plain one in place of the skin's

    /// Of a slider that stands for several things: lets each of them take an arrow's step from its own value.
    std::function<void(const std::function<void()> &step)> stepEach;

protected:
    QRect TrackRect() const override;
    void ShowValue() override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    void ApplySkin();
    int ArrowAt(const QPoint &point) const;
    void PaintBody(QPainter &painter) const;
    void PaintCaption(QPainter &painter) const;

    QString caption;
    const bool showRange;
    ColumnColor columnColor = LightBlue;
    QColor plainColor;
    CLiveNumberBox *spinBox;
    int heldArrow = 0;  // 1 the upper, -1 the lower one
};
