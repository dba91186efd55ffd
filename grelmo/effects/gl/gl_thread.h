#pragma once

#include <QtGui/QImage>
#include <memory>
#include <optional>

#include "grelmo/effects/gl/gl_canvas.h"

struct GlQueue;
class QOffscreenSurface;
class QThread;

/// Draws with OpenGL off screen, so that no shader and no view can hold up the tick. It owns one context with all that
/// lives in it, and serves its mailboxes (CGlMailbox) in turn. All calls come from the GUI thread.
class CGlThread {
public:
    /// The two of the program share nothing. Both end with the application.
    static CGlThread &ForEffects();
    static CGlThread &ForViews();

    CGlThread();
    ~CGlThread();

    /// The first drawing does it too. Loading the driver takes a moment, which is better spent outside the tick.
    void Start();
    /// For good. False when a drawing didn't end within two seconds: the thread is left behind with it.
    bool Stop();
    /// For a thread that couldn't be stopped, when its screen goes with the program: from now on it tidies nothing up.
    void LeaveBehind();

    /// True once it is known that this machine has no OpenGL; nothing is drawn then.
    bool IsUnavailable() const;
    static QString UnavailableText();
    /// What the user has not been told yet. Each failure comes once.
    std::optional<GlFailure> TakeFailure();

private:
    friend class CGlMailbox;

    std::shared_ptr<GlQueue> queue;  ///< outlives this object when the thread is left behind
    std::unique_ptr<QOffscreenSurface> surface;
    std::unique_ptr<QThread> thread;
    bool started = false;
};
