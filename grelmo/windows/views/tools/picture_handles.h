#pragma once

#include <QRect>

class QPainter;
struct ViewCamera;

/// Keeps the background picture at its place in the plane, and lets the user size it by eight handles. The project
/// holds that place in pixels of the view.
class CPictureHandles {
public:
    explicit CPictureHandles(const ViewCamera &camera) : camera(camera) {}

    /// A picture without a place gets the middle of the view.
    void Show(bool on);
    bool AreShown() const { return areShown; }
    /// Renews the project's pixels; where somebody else has changed them, they hold.
    void FollowCamera();
    void ForgetPlace() { pixels = {}; }

    /// True when the point is on a handle, which is held from then on.
    bool Press(const QPoint &point);
    bool IsHeld() const { return bool(held); }
    /// With the picture's size a corner keeps its aspect.
    void DragHandle(const QPoint &point, const QSize &picture = {});
    void Release() { held = {}; }

    void DrawHandles(QPainter &painter) const;

private:
    const ViewCamera &camera;
    QRectF place;  // in the plane
    QRect pixels;  // as the project had them last
    bool areShown = false;
    Qt::Edges held;
};
