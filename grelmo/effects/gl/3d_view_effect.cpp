/*
 * Play advances the effect, orders its new moment and takes whatever picture is finished by then,
 * while FetchPicture waits a short time for the order. hasPicture tells whether a picture has come
 * since Init made the image black. The preview runs through the same Render with its own mailbox,
 * so neither size displaces the other's orders.
 */
#include "grelmo/effects/gl/3d_view_effect.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

namespace {

constexpr float kDepth = 100;

}  // namespace

void C3DViewEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    image.fill(Qt::black);
    // A picture ordered before this would otherwise arrive later and replace the black.
    imageMailbox.Drop();
    hasPicture = false;
}

void C3DViewEffect::Play(int elapsedMs) {
    // PlayAhead has already moved this tick on, so the next Play only clears the flag.
    if (!std::exchange(hasPlayedAhead, false)) {
        Advance(elapsedMs);
        hasPicture |= Render(imageMailbox, image.size(), image);
    }
}

void C3DViewEffect::PlayAhead(int elapsedMs) {
    Play(elapsedMs);
    hasPlayedAhead = true;
}

bool C3DViewEffect::FetchPicture() {
    if (!imageMailbox.Wait(kShortWaitMs)) {
        return false;
    }
    hasPicture |= imageMailbox.Take(image);
    return true;
}

bool C3DViewEffect::HasPicture() {
    hasPicture |= imageMailbox.Take(image);
    return hasPicture;
}

bool C3DViewEffect::Render(CGlMailbox &from, const QSize &size, QImage &picture) {
    if (size.isEmpty()) {
        return false;
    }
    Order(from, size);
    while (const std::optional<GlFailure> failure = CGlThread::ForEffects().TakeFailure()) {
        GetMapper().EffectFailed(failure->title, failure->text);
    }
    return from.Take(picture);
}

QSizeF FlatExtent(const QSize &size, float half) {
    // For 200 x 100 and a half of 2 the factor is 0.02, which gives 4 x 2. The 1 keeps an empty
    // size from dividing by zero.
    return QSizeF(size) * (half / std::max(std::min(size.width(), size.height()), 1));
}

QMatrix4x4 FlatProjection(const QSize &size, float half) {
    const QSizeF extent = FlatExtent(size, half);
    const float x = float(extent.width());
    const float y = float(extent.height());
    QMatrix4x4 projection;
    projection.ortho(-x, x, -y, y, -kDepth, kDepth);
    return projection;
}
