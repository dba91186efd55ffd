#pragma once

#include <QWidget>

#include "sorvane/pages/controls/pictures.h"

namespace sorvane {

enum class SliderColor { Red, Green, Blue, Grey };

/// The track and the handle of a fader. The handle jumps to the finger.
class CSlider : public QWidget {
    Q_OBJECT

public:
    CSlider(Qt::Orientation orientation, int thickness, QWidget *parent);

    /// A lying one is always grey.
    void SetColor(SliderColor newColor);
    /// A value outside of it becomes the maximum.
    void SetRange(int lowest, int highest);
    /// Without a signal. Ignores what is out of range, and everything while a finger holds the handle.
    void SetValue(int newValue);
    /// The same as the user's doing: reports the value, changed or not.
    void Move(int newValue);
    int Value() const { return value; }
    int Middle() const { return (minimum + maximum) / 2; }

signals:
    void valueChanged(int value);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    int Length() const { return isUpright ? height() : width(); }
    /// A piece of the track, measured from the end of the minimum.
    QRect Piece(int from, int to) const;

    const bool isUpright;
    const int thickness;
    SliderColor color = SliderColor::Grey;
    int minimum = 0, maximum = 255, value = 0;
    bool isDragged = false;
};

}  // namespace sorvane
