#pragma once

#include <QtGui/QMatrix4x4>

#include "grelmo/effects/awaited_effect.h"
#include "grelmo/effects/effect.h"
#include "grelmo/effects/gl/gl_mailbox.h"

/// An effect that is drawn with OpenGL. Play moves it on and orders its picture, which comes a tick later; until then,
/// and without OpenGL, it is opaque black.
class C3DViewEffect : public CEffect, public CAwaitedEffect {
public:
    /// Starts the thread of the effects, so that the first scene doesn't wait for the driver.
    explicit C3DViewEffect(EffectType type) : CEffect(type) { CGlThread::ForEffects().Start(); }

    bool IsView() const override { return true; }
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    void PlayAhead(int elapsedMs) override;
    bool FetchPicture() override;
    bool HasPicture() override;

    /// The present moment at another size, for an editor. True when `preview` has become a newer picture.
    bool RenderPreview(const QSize &size, QImage &preview) { return Render(previewMailbox, size, preview); }

protected:
    virtual void Advance(int elapsedMs) = 0;
    /// Posts the drawing of the present moment.
    virtual void Order(CGlMailbox &mailbox, const QSize &size) const = 0;

private:
    bool Render(CGlMailbox &from, const QSize &size, QImage &picture);

    CGlMailbox imageMailbox;
    CGlMailbox previewMailbox;
    bool hasPlayedAhead = false;
    bool hasPicture = false;
};

/// Half the width and height that a picture shows when its shorter side spans `half` to either side of the origin.
QSizeF FlatExtent(const QSize &size, float half);
/// The projection without perspective that shows this.
QMatrix4x4 FlatProjection(const QSize &size, float half);
