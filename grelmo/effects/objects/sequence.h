#pragma once

#include <QtGui/QColor>
#include <QtGui/QMatrix4x4>
#include <vector>

/// A key frame: a pose, and how long the way to it from the key frame before it takes.
struct Transformation {
    /// It scales first, then turns about z, y and x, then moves.
    QMatrix4x4 Matrix() const;

    int duration = 1000;  ///< ms
    QColor color = Qt::white;
    QVector3D size{1, 1, 1};
    QVector3D position;
    QVector3D rotation;  ///< degrees; from 0 to 360 is a whole turn
};

/// Plays key frames in a loop; the first one sets out from the last. They may be edited while it plays.
class CSequence {
public:
    /// From the first key frame on.
    void Start();
    /// It keeps its pose until Start.
    void StopCurrent() { isRunning = false; }
    /// Stops on the pose of a key frame, if there is such a one.
    void SetCurrent(int index);
    /// Starts again with those that are left.
    void RemoveTransformation(int index);
    void Update(int elapsedMs);

    bool IsRunning() const { return isRunning; }
    int Current() const { return int(current); }
    /// Without key frames it has the size 0.
    const Transformation &Pose() const { return pose; }

    std::vector<Transformation> transformations;
    float speed = 1;  ///< a factor

private:
    void ShowBetween(float share);

    size_t current = 0;
    double time = 0;  ///< ms of the current key frame, before the speed
    bool isRunning = false;
    Transformation pose{0, Qt::black, {}, {}, {}};
};
