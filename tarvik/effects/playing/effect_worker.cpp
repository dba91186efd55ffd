#include "tarvik/effects/playing/effect_worker.h"

#include <QtCore/QMetaObject>
#include <chrono>
#include <future>

#include "tarvik/effects/playing/effect_runtime.h"

CEffectWorker::CEffectWorker() {
    thread.setMaxThreadCount(1);
}

CEffectWorker::~CEffectWorker() {
    Cancel();
    thread.waitForDone();
}

void CEffectWorker::Start(std::unique_ptr<CEffect> effect, const Done &done) {
    auto runtime = std::make_shared<CEffectRuntime>();
    runtime->SetEffect(std::move(effect));
    thread.start([this, runtime, done, run = ++runs] {
        if (run == runs) {
            runtime->Generate();
        }
        // An overtaken one goes back as well: effects die on the thread that made them.
        QMetaObject::invokeMethod(
            &context,
            [this, runtime, done, run] {
                if (run == runs && done) {
                    done(*runtime);
                }
                Discard(*runtime);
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
