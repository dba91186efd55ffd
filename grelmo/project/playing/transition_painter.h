#pragma once

#include <QtGui/QImage>

#include "grelmo/project/forward.h"

/// Draws the frames of transitions between what lies below a scene and the scene's own picture. It keeps its images
/// from frame to frame, so there is one painter for each area.
class CTransitionPainter {
public:
    /// One of the project's shapes at the pictures' size: discs are cut by it too. Null for none.
    void SetShape(const QImage &mask) { shapeMask = mask; }

    /// The frame at the transition's time; both pictures have one size, and `own` may be transparent in places. The
    /// result is `below` or an image of the painter, valid until the next call.
    const QImage &Render(const CTransition &transition, const QImage &below, const QImage &own, bool closing);

private:
    /// The own picture as it is seen when the transition is over.
    const QImage &Arrived(const QImage &below, const QImage &own);
    void Blend(QImage &target, const CTransition &transition, float progress, const QImage &from, const QImage &to);

    QImage shapeMask;
    QImage frame, laterFrame, layered, discs;
};
