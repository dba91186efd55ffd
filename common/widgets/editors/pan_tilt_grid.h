#pragma once

#include <QPixmap>
#include <QWidget>

#include "common/effects/pan_tilt_shape.h"
#include "common/widgets/editors/shape_box.h"
#include "common/widgets/sliders/endless_drag.h"

/// Edits the path of a pan/tilt effect on a square: pan from left to right, tilt from bottom to top, both 0 to 65535.
/// Points are dragged more slowly than the mouse, so that a pixel can hold many positions.
class CPanTiltGrid : public QWidget {
    Q_OBJECT

public:
    enum Mode { Default, Start, Move, Add, Remove };

    /// The shape belongs to the caller and has to outlive the grid. start is the index of the path point where playing
    /// begins.
    CPanTiltGrid(PanTiltShape *shape, int start, QWidget *parent = nullptr);

    void SetMode(Mode newMode);
    Mode GetMode() const { return mode; }
    /// The control point where the effect starts.
    int StartIndex() const { return startIndex; }

    /// Of the selected control point.
    QPoint Position() const { return position; }
    void SetPosition(int pan, int tilt);
    /// 1 follows the mouse, 10 moves a tenth as far.
    void SetPrecision(int newPrecision) { precision = qBound(1, newPrecision, 10); }
    int Precision() const { return precision; }

    /// After the shape was changed elsewhere.
    void Refresh();
    /// Takes the control points that belong to the shape's type.
    void RebuildShape();

    /// While the effect plays, a mark shows where it is.
    void StartPreview();
    void StopPreview();
    void MoveCursor(int pan, int tilt);

signals:
    /// The selected point has moved, or another one was selected.
    void positionChanged(int pan, int tilt);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    int PointAt(const QPoint &pixel) const;
    void SelectPoint(int index);
    void RemovePoint(int index);
    void MoveSelected(const QPoint &newPosition);
    void DragPoint(const QPoint &mouse);
    void ShowPartCursor(const QPoint &mouse);
    void UpdateShape();
    void Redraw();
    void PaintShape(QPainter &painter) const;

    PanTiltShape *const shape;
    CPanTiltShapeGenerator generator;
    CShapeBox box;
    CEndlessDrag drag;
    Mode mode = Default;
    int selected = 0;
    int startIndex;
    QPoint position;       // pan and tilt of the selected point
    QPoint pressPosition;  // the same when its drag began
    int precision = 10;
    bool dragging = false;
    bool preview = false;
    QPoint cursor;         // of the preview
    QPixmap shapePicture;  // of the preview, so that each tick paints only the mark
};
