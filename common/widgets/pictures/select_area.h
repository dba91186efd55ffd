#pragma once

#include <QWidget>

#include "common/effects/picture_area.h"
#include "common/widgets/editors/rect_parts.h"

/// Marks one area on the picture that a subclass paints, as large as fits and centred. The area is in pixels of the
/// widget, and stays on the same part of the picture when the size changes.
class CSelectAreaCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CSelectAreaCtrl(QWidget *parent = nullptr);

    /// While it is on, the area is shown and can be dragged. The first one is the middle of the picture; switching off
    /// keeps it.
    void SetSelecting(bool on);
    /// An area that was marked in a frame of another size; selecting is on then, unless the frame is empty.
    void SetArea(const QRect &area, const QRect &frame);
    bool IsSelecting() const { return selecting; }
    const QRect &Area() const { return area; }
    /// What the area is a part of.
    QRect Bounds() const { return rect(); }
    /// All three, as an effect keeps them.
    PictureArea Part() const { return {selecting, area, Bounds()}; }

signals:
    /// The mouse was released, whether or not anything moved.
    void areaChanged();

protected:
    /// Each time that the picture may have changed its size. An empty one fills the widget.
    void SetPictureSize(const QSize &size);
    QRect PicturePlace() const { return PictureIn(rect()); }
    /// For subclasses to call over their picture.
    void PaintArea(QPainter &painter) const;

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    QPoint Bounded(const QPoint &point) const;
    QRect PictureIn(const QRect &frame) const;
    void Mark(const QRect &newArea);
    void FitArea();

    QRect area;
    QRect marked, markedFrame;  // the area as it was made, and the widget then
    QSize pictureSize;
    bool selecting = false;
    bool dragging = false;
    RectPart part = RectPart::Outside;
    QPoint pressPoint, lastPoint;
};
