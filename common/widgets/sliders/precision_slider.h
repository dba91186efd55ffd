#pragma once

#include <QWidget>

#include "common/widgets/sliders/endless_drag.h"

class QMouseEvent;

/// Base of the faders: the value, its range and the drag. The handle jumps to a press and follows the mouse a little
/// more slowly than it moves; with Shift it follows so slowly that single values can be picked. Subclasses paint.
class CPrecisionSlider : public QWidget {
    Q_OBJECT

public:
    /// The handle moves by fineFactor of the mouse's way while Shift is held.
    CPrecisionSlider(Qt::Orientation orientation, double fineFactor, QWidget *parent = nullptr);

    /// The value and the handle stay until the next SetValue.
    virtual void SetRange(int minimum, int maximum);
    /// Kept within the range. With notify, sliderMoved follows even if nothing changed.
    void SetValue(int value, bool notify);
    /// From 0 for the minimum to 100 for the maximum.
    void SetPercent(int percent, bool notify);
    int Value() const { return value; }
    int Minimum() const { return minimum; }
    int Maximum() const { return maximum; }

    bool IsDragging() const { return dragging; }
    /// Also ends a drag from code. The keyboard goes back to the main window.
    void EndDrag();

    /// Shown beside the pointer while it rests on the slider.
    void SetHoverText(const QString &text);

signals:
    void sliderPressed();
    void sliderReleased();
    void sliderMoved(int value);
    void editTrigger();

protected:
    /// Where the middle of the handle moves.
    virtual QRect TrackRect() const { return rect(); }
    /// The value that belongs to a pixel along the slider.
    virtual int ValueAt(int pixel) const;
    /// Asked first at each press: true when the press was for the slider's triggers, so that no drag begins.
    virtual bool AltPressed();
    /// The value has changed: time to show it elsewhere too. sliderMoved comes later.
    virtual void ShowValue() {}
    virtual void NotifyMoved() { emit sliderMoved(value); }

    bool IsVertical() const { return vertical; }
    int HandlePos() const { return handlePos; }
    void UpdateHandle();
    /// The handle goes to a point, wherever the pointer is.
    void BeginDrag(const QPoint &handle, const QPoint &pointer);

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    int PixelAlong(const QPoint &point) const { return vertical ? point.y() : point.x(); }
    QPoint HandlePoint() const;
    /// The pixels of the minimum and the maximum.
    QPair<int, int> TrackEnds() const;
    Qt::Edges EdgesAtLimit() const;
    void MoveHandleTo(int pixel);
    void DragTo(const QPoint &mouse);
    void ShowHoverText(const QPoint &mouse);

    int minimum = 0;
    int maximum = 100;
    int value = 0;
    int handlePos = 0;  // the pixel of the handle's middle along the slider
    const bool vertical;
    const double fineFactor;
    bool dragging = false;
    bool fineMode = false;
    CEndlessDrag drag;
    QString hoverText;
};
