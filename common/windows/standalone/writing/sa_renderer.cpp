/*
 * Feeds the steps or frames of a plan to a receiver, in order of scenes, from a timer that leaves
 * the event loop free between slices. Start sets the position to the first step, and RenderSlice
 * then moves it on until all scenes are through, the receiver is stopped, or the slice is used up.
 */
#include "common/windows/standalone/writing/sa_renderer.h"

#include <QDeadlineTimer>

namespace {

constexpr int kSliceMs = 4, kRestMs = 1;

}  // namespace

CSaRenderer::CSaRenderer(SaHost &program) : host(program) {
    timer.setInterval(kRestMs);
    connect(&timer, &QTimer::timeout, this, &CSaRenderer::RenderSlice);
}

void CSaRenderer::Start(std::shared_ptr<const SaPlan> toRender, Receiver to) {
    plan = std::move(toRender);
    receiver = std::move(to);
    scene = 0;
    step = spareMs = 0;
    timer.start();
}

void CSaRenderer::Stop() {
    timer.stop();
    source.reset();
    plan.reset();
    receiver = {};
}

void CSaRenderer::RenderSlice() {
    const QDeadlineTimer slice(kSliceMs, Qt::PreciseTimer);
    while (scene < plan->scenes.size()) {
        // The time is checked last, so a slice with a ready receiver tries at least one step. If
        // the receiver or the source isn't ready, the position stays and the next tick tries
        // again.
        if (!receiver.isReady() || !RenderStep() || slice.hasExpired()) {
            return;
        }
    }
    // Copied because Stop empties the receiver, and called last so that it may start another plan.
    const std::function<void()> done = receiver.done;
    Stop();
    done();
}

bool CSaRenderer::RenderStep() {
    if (!source) {
        source = host.Render(plan->scenes[scene], plan->HasFrames());
    }
    const std::optional<SaLevelSource::Times> times = source->Next();
    if (!times) {
        return false;
    }
    const int fade = WholeTicks(times->fadeMs);  // before the wait
    receiver.take(scene, step, {fade, WholeTicks(times->waitMs)}, *source);
    if (++step >= plan->show.scenes[scene].stepCount) {
        source.reset();
        scene++;
        step = spareMs = 0;
    }
    return true;
}

/// What is left over goes to the next time, so that a scene lasts as long as it does here.
int CSaRenderer::WholeTicks(int ms) {
    spareMs += ms;
    // If a tick were 20 ms, two times of 30 ms would give 1 tick with 10 ms spare, then 2 ticks
    // with none.
    const int ticks = spareMs / kSaTickMs;
    spareMs %= kSaTickMs;
    return ticks;
}
