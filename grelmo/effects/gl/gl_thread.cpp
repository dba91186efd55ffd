/*
 * Runs drawings on a thread of their own and ends that thread with the application. Serve makes a
 * context current and gives the queue to CGlServer, whose Run takes job after job, draws without
 * the lock and hands back pictures and failures under it. On the GUI side Start launches the
 * thread once, Stop ends it, and End deals with a drawing that won't finish. Painters must be
 * destroyed before the canvas and the context.
 */
#include "grelmo/effects/gl/gl_thread.h"

#include <unistd.h>

#include <QtCore/QCoreApplication>
#include <QtCore/QThread>
#include <QtGui/QOffscreenSurface>
#include <QtGui/QOpenGLContext>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <thread>

#include "common/platform/thread_priority.h"
#include "grelmo/effects/gl/gl_queue.h"

namespace {

constexpr int kClosingWaitMs = 2000;

/// The drawing thread's side of the queue, for as long as its context is current.
class CGlServer {
public:
    explicit CGlServer(GlQueue &queue) : queue(queue), lock(queue.mutex, std::defer_lock) {}

    // Painters can own OpenGL objects, so they go here, while the canvas and the context still
    // exist.
    ~CGlServer() {
        for (const std::shared_ptr<CGlJob> &job : drawn) {
            job->Release();
        }
    }

    void Run() {
        lock.lock();
        while (const std::shared_ptr<CGlJob> job = Next()) {
            if (job->dropped) {
                Release(job);
            } else {
                Draw(job);
            }
        }
        lock.unlock();
    }

private:
    std::shared_ptr<CGlJob> Next() {
        queue.hasWork.wait(lock, [this] { return !queue.jobs.empty() || queue.state != GlQueue::State::Running; });
        if (queue.state != GlQueue::State::Running) {
            return nullptr;
        }
        std::shared_ptr<CGlJob> job = std::move(queue.jobs.front());
        queue.jobs.erase(queue.jobs.begin());
        job->queued = false;
        return job;
    }

    void Release(const std::shared_ptr<CGlJob> &job) {
        lock.unlock();
        job->Release();
        drawn.erase(job);
        lock.lock();
    }

    void Draw(const std::shared_ptr<CGlJob> &job) {
        // Size, number and order are read under one lock, so they belong together. If 5 is being
        // drawn while 6 and 7 are posted, `served` becomes 5, the job stays pending, and its next
        // turn draws 7; 6 is never drawn.
        const QSize size = job->size;
        const quint64 order = job->posted;
        job->Fetch();
        lock.unlock();

        drawn.insert(job);
        const bool hasTarget = canvas.Begin(size);
        if (hasTarget) {
            job->Draw(canvas);
            canvas.ReadBack(job->drawing);
        }

        lock.lock();
        if (hasTarget) {
            // Only the buffers change hands under the lock, and the older picture's memory serves
            // a later drawing.
            job->finished.swap(job->drawing);
            job->hasPicture = true;
        }
        for (const GlFailure &failure : canvas.TakeFailures()) {
            queue.failures.push_back(failure);
        }
        // Also without a target, so that Wait ends even when no picture came.
        job->served = order;
        queue.hasServed.notify_all();
    }

    GlQueue &queue;
    std::unique_lock<std::mutex> lock;
    CGlCanvas canvas;
    std::set<std::shared_ptr<CGlJob>> drawn;  ///< those that have a painter
};

void Serve(GlQueue &queue, QOffscreenSurface &surface) {
    // Without a graphics card it draws on all processors, and the windows would wait for their screen.
    RunAfterOthers();
    std::unique_lock tidying(queue.tidying, std::defer_lock);
    QOpenGLContext context;
    if (context.create() && context.makeCurrent(&surface) &&
        context.functions()->hasOpenGLFeature(QOpenGLFunctions::Framebuffers)) {
        CGlServer server(queue);
        server.Run();
        // Held while the server and then the context are destroyed, since `tidying` was declared
        // before them. After LeaveBehind the thread stops here and destroys nothing.
        tidying.lock();
        return;
    }
    const std::lock_guard lock(queue.mutex);
    queue.state = GlQueue::State::Unavailable;
    queue.jobs.clear();
    queue.failures.push_back({QStringLiteral("OpenGL"), CGlThread::UnavailableText()});
    queue.hasServed.notify_all();
}

/// The driver tidies up when the process exits, and would take away what a drawing that still runs needs.
void ExitWithoutTidyingUp(int status, void *) {
    std::fflush(nullptr);
    _exit(status);
}

/// What the program had to save is saved by now.
void End(CGlThread &thread) {
    if (thread.Stop()) {
        return;
    }
    // Exit handlers run in reverse order of registration, so this one cuts off those registered
    // before it.
    on_exit(ExitWithoutTidyingUp, nullptr);
    // Closing the screen can wait for the drawing, while that one waits for the screen.
    std::thread([] {
        std::this_thread::sleep_for(std::chrono::milliseconds(kClosingWaitMs));
        ExitWithoutTidyingUp(EXIT_SUCCESS, nullptr);
    }).detach();
    thread.LeaveBehind();
}

/// A thread that is stopped while the windowing system is still there.
template <int number>
CGlThread &ProgramThread() {
    static CGlThread thread;
    // Static, so the routine is added once for each number, at first use. It runs when the
    // application object is destroyed.
    [[maybe_unused]] static const bool endsWithApplication = (qAddPostRoutine([] { End(thread); }), true);
    return thread;
}

}  // namespace

CGlThread &CGlThread::ForEffects() {
    return ProgramThread<0>();
}

CGlThread &CGlThread::ForViews() {
    return ProgramThread<1>();
}

CGlThread::CGlThread() : queue(std::make_shared<GlQueue>()) {}

CGlThread::~CGlThread() {
    Stop();
}

void CGlThread::Start() {
    if (std::exchange(started, true)) {
        return;
    }
    surface = std::make_unique<QOffscreenSurface>();
    surface->create();
    // The thread holds its own reference to the queue, since it can outlive this object. The
    // surface is only borrowed, so Stop must keep it alive along with a thread that still runs.
    thread.reset(QThread::create([queue = queue, surface = surface.get()] { Serve(*queue, *surface); }));
    thread->setObjectName(QStringLiteral("OpenGL"));
    thread->start();
}

bool CGlThread::Stop() {
    // Keeps a later Start from creating a thread.
    started = true;
    {
        const std::lock_guard lock(queue->mutex);
        queue->state = GlQueue::State::Stopped;
        queue->hasWork.notify_one();
    }
    const bool hasEnded = !thread || thread->wait(kClosingWaitMs);
    if (!hasEnded) {
        // A drawing can't be interrupted, and it still needs both.
        static auto &leftBehind = *new std::vector<QObject *>;
        // Destroying a QThread that still runs aborts the program, so both are kept, in a vector
        // that is never destroyed either.
        leftBehind.push_back(thread.release());
        leftBehind.push_back(surface.release());
    }
    thread.reset();
    surface.reset();
    return hasEnded;
}

void CGlThread::LeaveBehind() {
    // Never unlocked. If the thread is already destroying its context, this waits until that is
    // done.
    queue->tidying.lock();
}

bool CGlThread::IsUnavailable() const {
    const std::lock_guard lock(queue->mutex);
    return queue->state == GlQueue::State::Unavailable;
}

QString CGlThread::UnavailableText() {
    return QStringLiteral("OpenGL is not available.");
}

std::optional<GlFailure> CGlThread::TakeFailure() {
    const std::lock_guard lock(queue->mutex);
    if (queue->failures.empty()) {
        return std::nullopt;
    }
    GlFailure failure = queue->failures.front();
    queue->failures.erase(queue->failures.begin());
    return failure;
}
