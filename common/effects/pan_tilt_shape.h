#pragma once

#include <QtCore/QPoint>
#include <QtCore/QVector>
#include <optional>

#include "common/base/texts.h"

/// The closed path of a pan/tilt effect. x is pan, y is tilt, both 0 to 65535.
struct PanTiltShape {
    int type = 1;              // 0 Random, 1 Lines, 2 Circle, 3 Star, 4 Cross, 5 Flower, 6 Vortex, 7 V8, 8 H8
    int controlCount = 4;      // for the next generated shape; the points present count for all else
    int pointsPerControl = 2;  // path points from one control point to the next
    QVector<QPoint> controls;
    QVector<QPoint> path;  // computed from the control points
};

/// "Lines", "Circle" and so on; "Pan Tilt" for a type outside 0 to 8.
QString GetPanTiltShapeName(int type);

/// A shape that the user can choose, in the order of the buttons.
struct PanTiltShapeChoice {
    int type;
    std::optional<Text> text;  // its name; none for "V8" and "H8"
    int points;                // that are proposed
};
const QVector<PanTiltShapeChoice> &PanTiltShapeChoices();

/// Round shapes need four points at least, double ones an even number.
int AdjustPointCount(int shapeType, int points);

/// Builds and edits the control points of a shape and computes the path through them. Holds the shape that it works on,
/// but doesn't own it: attach another or null before the shape goes.
class CPanTiltShapeGenerator {
public:
    /// A shape without control points gets those of its type; then the path is computed.
    void SetShape(PanTiltShape *shape);

    /// The default control points of the shape's type, and the path. Nothing for fewer than two. Cross, flower and
    /// vortex have more points than they were asked for, and so they grow each time.
    void GenerateShape();
    void UpdatePath();

    /// After the nearest one; its index, -1 without a shape. All path points are (0, 0) until UpdatePath.
    int InsertControlPoint(const QPoint &point);
    void RemoveControlPoint(int index);  // the same holds for the path

private:
    void ResizePath();

    PanTiltShape *shape = nullptr;
};
