#pragma once

#include <QWidget>

#include "common/widgets/sliders/endless_drag.h"

/// The field in which the user drags a position: pan to the right, tilt upwards, both from 0 to kMaximum. The mark
/// moves more slowly than the mouse, and more slowly still with Shift. The right button brings it to the pointer.
class CPanTiltGridCtrl : public QWidget {
    Q_OBJECT

public:
    static constexpr int kMaximum = 65535;

    explicit CPanTiltGridCtrl(QWidget *parent = nullptr);

    /// x is pan, y is tilt.
    QPoint Values() const { return values; }
    void SetValues(const QPoint &newValues);  ///< without a signal
    /// An effect drives these axes: they stay at 0.
    void SetHeld(Qt::Orientations axes);
    void SetSmall(bool on);
    void SetPrecise(bool on) { isPrecise = on; }

signals:
    void moved();
    /// During a drag.
    void shiftPressed(bool pressed);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    QPointF Mark() const;
    QPoint MarkPixel() const;
    Qt::Edges EdgesAtLimit() const;
    void SetShift(bool pressed);
    void MoveMarkTo(const QPointF &point);

    QPoint values;
    Qt::Orientations held;
    bool isSmall = false, isPrecise = false;

    CEndlessDrag drag{Qt::Horizontal | Qt::Vertical};
    bool isDragging = false, isShiftPressed = false;
    QPointF fraction;  // of the mark beyond the pixel where the drag was anchored
};
