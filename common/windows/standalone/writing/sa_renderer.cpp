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
    step = 0;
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
        if (!receiver.isReady() || !RenderStep() || slice.hasExpired()) {
            return;
        }
    }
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
    receiver.take(scene, step, *times, *source);
    if (++step >= plan->show.scenes[scene].stepCount) {
        source.reset();
        scene++;
        step = 0;
    }
    return true;
}
