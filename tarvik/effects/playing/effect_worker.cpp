/*
 * Runs CEffectRuntime::Generate away from the caller's thread. Start queues a run on a pool of one
 * thread and sends the runtime back through the event loop of context; the counter runs tells
 * whether a later Start or Cancel has overtaken it. Compute instead returns only when the frames
 * are there.
 */
#include "tarvik/effects/playing/effect_worker.h"

#include <QtCore/QMetaObject>
#include <chrono>
#include <future>

#include "tarvik/effects/playing/effect_runtime.h"

CEffectWorker::CEffectWorker() {
    thread.setMaxThreadCount(1);
}

CEffectWorker::~CEffectWorker() {
    // Runs still queued then skip Generate. They use this object, so the wait must follow.
    Cancel();
    thread.waitForDone();
}

void CEffectWorker::Start(std::unique_ptr<CEffect> effect, const Done &done) {
    auto runtime = std::make_shared<CEffectRuntime>();
    runtime->SetEffect(std::move(effect));
    thread.start([this, runtime = std::move(runtime), done, run = ++runs]() mutable {
        if (run == runs) {
            runtime->Generate();
        }
        // An overtaken one goes back as well: effects die on the thread that made them. So nothing here may still
        // hold the runtime once that thread has it.
        QMetaObject::invokeMethod(
            &context,
            [this, runtime = std::move(runtime), done, run]() mutable {
                const std::shared_ptr<CEffectRuntime> computed = std::move(runtime);
                // Asked again, since a Start or Cancel may have come while this call was queued.
                if (run == runs && done) {
                    done(*computed);
                }
                Discard(*computed);
            },
            Qt::QueuedConnection);
    });
}

void CEffectWorker::Compute(CEffectRuntime &runtime, const std::function<void()> &breathe) {
    if (!breathe) {
        runtime.Generate();
        return;
    }
    constexpr std::chrono::milliseconds kPause(2);
    std::future<void> done = std::async(std::launch::async, [&runtime] { runtime.Generate(); });
    while (done.wait_for(kPause) != std::future_status::ready) {
        // On the caller's thread, while the other one writes the runtime: it must leave that
        // alone.
        breathe();
    }
    done.get();
}

void CEffectWorker::Discard(CEffectRuntime &runtime) {
    auto cells = std::make_shared<decltype(runtime.TakeCells())>(runtime.TakeCells());
    QThreadPool::globalInstance()->start([cells = std::move(cells)] {
        cells->first.clear();
        cells->second.clear();
    });
}
