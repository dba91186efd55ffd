#pragma once

#include <QWidget>

#include "common/widgets/colors/hue_wheel.h"
#include "common/widgets/sliders/endless_drag.h"
#include "grelmo/windows/scenes/custom_slider.h"

/// The face of a colour control, laid over its button in the scenes panel: a wheel with an intensity slider, a field
/// with a hue slider, or three sliders. Presses that aren't for these go on to the panel, which switches the scene.
class CCustomColorButton : public QWidget {
    Q_OBJECT

public:
    CCustomColorButton(const QColor &start, QWidget *panel);

    QColor GetColor() const { return color.Color(); }
    /// Without a signal.
    void SetColor(const QColor &newColor);
    bool ShowsPalette() const { return showsPalette; }
    /// Between wheel and field; colour windows that open later follow.
    void SwitchColorDisplay();

    /// While it says yes, all presses go to the panel.
    std::function<bool()> panelTakesPresses;

signals:
    void colorChanged(const QColor &color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    static constexpr int kNothing = -2, kPicker = -1;  // what is dragged, beside the sliders

    QRect Content() const;
    QRect OptionsRect() const;
    QRect Field() const;
    std::vector<CustomSlider> Sliders() const;
    int PartAt(const QPoint &point) const;
    QPoint Handle() const;
    void DragTo(const QPointF &point);

    CHueWheel color;
    bool showsPalette;
    bool showsSliders = false;
    int dragged = kNothing;
    bool isFine = false;
    CEndlessDrag drag{Qt::Horizontal | Qt::Vertical};
};
