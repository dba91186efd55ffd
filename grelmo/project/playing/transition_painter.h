#pragma once

#include <QtGui/QImage>

#include "grelmo/project/forward.h"

/// Draws the frames of transitions between what lies below a scene and the scene's own picture. It keeps its images
/// from frame to frame, so there is one painter for each area.
class CTransitionPainter {
public:
    /// cut: the own picture is transparent around a shape. mask: that shape at the picture's size, if it is one of the
    /// project's list; discs are then cut by it too.
    void SetShape(bool cut, const QImage &mask);

    /// The frame at the transition's time; both pictures have one size. The result is one of the two or an image of the
    /// painter, valid until the next call.
    const QImage &Render(const CTransition &transition, const QImage &below, const QImage &own, bool closing);

private:
    /// The own picture as it is seen when the transition is over.
    const QImage &Arrived(const QImage &below, const QImage &own);
    void Blend(QImage &target, const CTransition &transition, float progress, const QImage &from, const QImage &to);

    bool isCut = false;
    QImage shapeMask;
    QImage frame, laterFrame, layered, discs;
};
