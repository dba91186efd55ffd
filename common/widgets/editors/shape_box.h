#pragma once

#include <QPoint>
#include <QRect>
#include <QVector>

#include "common/widgets/editors/rect_parts.h"

/// The box around the points of a pan/tilt shape, by whose edges and corners the whole shape is scaled, and by whose
/// inside it is moved. Works on a square of kPixels pixels for positions from 0 to 65535.
class CShapeBox {
public:
    static constexpr int kPixels = 256;
    static constexpr int kMaxPosition = 65535;
    static QPoint ToPixel(const QPoint &position);

    void Fit(const QVector<QPoint> &positions);
    const QRect &Rect() const { return box; }
    /// What a press there takes hold of. A line or a single point has no height or width to scale: it is moved.
    RectPart PartAt(const QPoint &pixel) const;

    /// Drags the part at a pixel; positions is the shape from which the drag starts.
    void BeginDrag(const QPoint &pixel, const QVector<QPoint> &positions);
    /// The shape now that the mouse is at a pixel. To keep the proportions, the edge beside the dragged one follows.
    QVector<QPoint> DragTo(const QPoint &pixel, bool keepProportions);

private:
    void MoveEdges(const QPoint &pixel, bool keepProportions);
    void KeepProportions();

    QRect box;
    QRect pressBox;
    QPoint pressPixel;
    QVector<QPoint> pressPositions;
    RectPart dragged = RectPart::Outside;
};
