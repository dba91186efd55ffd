#pragma once

#include <QtCore/QObject>
#include <QtCore/QThreadPool>
#include <atomic>
#include <functional>
#include <memory>

#include "tarvik/effects/effect.h"

class CEffectRuntime;

/// Computes effects beside the desk's own work: a long animation on a large matrix takes many ticks. An editor gets its
/// frames when they are there (CEffectRuntime::TakeComputed); whoever starts an effect waits for them and lets the desk
/// play on meanwhile (Compute).
class CEffectWorker {
public:
    using Done = std::function<void(CEffectRuntime &computed)>;

    CEffectWorker();
    ~CEffectWorker();  // waits; `done` isn't called any more
    Q_DISABLE_COPY(CEffectWorker)

    /// For a bound effect. `done` is called by the event loop of the thread that owns the worker. Another start
    /// replaces an effect that isn't ready, and whose `done` isn't called then.
    void Start(std::unique_ptr<CEffect> effect, const Done &done);
    void Cancel() { ++runs; }

    /// Generates the runtime's effect and returns when it is done. `breathe` is called all the while; without one the
    /// caller's own thread does the work.
    static void Compute(CEffectRuntime &runtime, const std::function<void()> &breathe);
    /// Takes the runtime's frames away. Even to give back the memory of many takes longer than a tick.
    static void Discard(CEffectRuntime &runtime);

private:
    QObject context;
    QThreadPool thread;
    std::atomic<int> runs{0};
};
