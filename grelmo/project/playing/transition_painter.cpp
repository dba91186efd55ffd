/*
 * Chooses which two pictures a blend runs between and at what progress, and leaves the drawing to
 * DrawBlend. At the ends of a transition Render skips the blend: a scene that has opened or has
 * yet to close is shown by Arrived, while one that has yet to open or has closed leaves `below`.
 */
#include "grelmo/project/playing/transition_painter.h"

#include <algorithm>

#include "grelmo/project/output/frames.h"
#include "grelmo/project/playing/transition_blends.h"
#include "grelmo/project/scenes/transition.h"

namespace {

// The edge of a slow disc would creep from pixel to pixel, so it is softened with a later frame.
constexpr int kSlowCirclesMs = 5000;
constexpr int kLaterFrameMs = 250;

}  // namespace

const QImage &CTransitionPainter::Render(const CTransition &transition, const QImage &below, const QImage &own,
                                         bool closing) {
    const float progress = transition.Progress();
    if (progress <= 0 || progress >= 1 || below.isNull()) {
        return (progress >= 1) != closing ? Arrived(below, own) : below;
    }
    // Closing runs the blend anew, from the layered scene to what lies below. With `reverse` it
    // runs the opening backwards instead, so a progress of 0.25 is drawn as 0.75.
    const bool swapped = closing && !transition.reverse, inverted = closing && transition.reverse;
    const QImage &from = swapped ? Arrived(below, own) : below, &to = swapped ? below : own;

    Blend(frame, transition, inverted ? 1 - progress : progress, from, to);
    if (transition.family == TransitionFamily::Circles && transition.duration >= kSlowCirclesMs) {
        // At 5000 of 10000 ms, this mixes the discs of 0.5 and 0.525 half and half.
        const float later = std::min(1.f, float(transition.time + kLaterFrameMs) / float(transition.duration));
        Blend(laterFrame, transition, inverted ? 1 - later : later, from, to);
        QPainter painter(&frame);
        painter.setOpacity(0.5);
        painter.drawImage(0, 0, laterFrame);
    }
    return frame;
}

const QImage &CTransitionPainter::Arrived(const QImage &below, const QImage &own) {
    if (below.isNull()) {
        return own;
    }
    CopyImage(below, layered);
    QPainter(&layered).drawImage(0, 0, own);
    return layered;
}

void CTransitionPainter::Blend(QImage &target, const CTransition &transition, float progress, const QImage &from,
                               const QImage &to) {
    FitImage(target, from.size());
    target.fill(0);
    QPainter painter(&target);
    // The blends divide the picture's sides by the number, so it must not be 0.
    const BlendFrame blend{painter,  from,      to,   transition.kind, std::max(1, transition.number),
                           progress, shapeMask, discs};
    DrawBlend(transition.family, blend);
}
