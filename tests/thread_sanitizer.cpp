// Part of every program that checks its threads. Qt's own code isn't checked, so the check doesn't see how Qt hands
// data from one thread to the other, and would report each queued call as a race: here it is told. The functions that
// bear names of Qt come before the library's.

#include <dlfcn.h>

#include <QDeadlineTimer>
#include <QEvent>
#include <QThreadPool>
#include <algorithm>
#include <functional>
#include <mutex>
#include <vector>

extern "C" {
void __tsan_acquire(void *);
void __tsan_release(void *);
const char *__tsan_default_options();
const char *__tsan_default_suppressions();
}

#define INVOKE "_ZN11QMetaObject16invokeMethodImplEP7QObjectPN9QtPrivate15QSlotObjectBaseEN2Qt14ConnectionTypeEPv"
#define EMIT "_ZN11QMetaObject8activateEP7QObjectPKS_iPPv"
#define START "_ZN11QThreadPool5startESt8functionIFvvEEi"
#define WAIT "_ZN11QThreadPool11waitForDoneEi"
#define START_THREAD "_ZN7QThread5startENS_8PriorityE"
#define WAIT_FOR_THREAD "_ZN7QThread4waitE14QDeadlineTimer"
#define WAIT_FOR_THREAD_MS "_ZN7QThread4waitEm"

bool Invoke(QObject *, void *, int, void *) __asm__(INVOKE);
void Emit(QObject *, const QMetaObject *, int, void **) __asm__(EMIT);
void Start(QThreadPool *, std::function<void()>, int) __asm__(START);
bool Wait(QThreadPool *, int) __asm__(WAIT);
void StartThread(QThread *, QThread::Priority) __asm__(START_THREAD);
bool WaitForThread(QThread *, QDeadlineTimer) __asm__(WAIT_FOR_THREAD);
bool WaitForThreadMs(QThread *, unsigned long) __asm__(WAIT_FOR_THREAD_MS);

namespace {

// These stand for all signals, pools and threads, as the receiving side doesn't know which one it was.
char signalsSent, poolsWork, threadsEnd;

template <class Function>
Function *InQt(Function *, const char *name) {
    return reinterpret_cast<Function *>(dlsym(RTLD_NEXT, name));
}

/// Receivers of calls for whose end another thread waits.
class CAwaited {
public:
    void Add(QObject *receiver) {
        const std::lock_guard guard(lock);
        receivers.push_back(receiver);
    }
    bool Take(QObject *receiver) {
        const std::lock_guard guard(lock);
        const auto found = std::find(receivers.begin(), receivers.end(), receiver);
        if (found == receivers.end()) {
            return false;
        }
        receivers.erase(found);
        return true;
    }

private:
    std::mutex lock;
    std::vector<QObject *> receivers;
};

CAwaited &Awaited() {
    static CAwaited awaited;
    return awaited;
}

/// Notes that a queued call has arrived. Qt delivers it, since it counts the event loops in which it does so: what is
/// to be deleted later would go too early otherwise.
bool Arrive(void **data) {
    auto *receiver = static_cast<QObject *>(data[0]);
    auto *event = static_cast<QEvent *>(data[1]);
    if (event->type() != QEvent::MetaCall) {
        return false;
    }
    __tsan_acquire(receiver);
    __tsan_acquire(&signalsSent);
    if (!Awaited().Take(receiver)) {
        return false;
    }
    *static_cast<bool *>(data[2]) = receiver->event(event);
    __tsan_release(receiver);  // only the address counts, the object may be gone
    return true;
}

[[maybe_unused]] const bool isRegistered = QInternal::registerCallback(QInternal::EventNotifyCallback, Arrive);

}  // namespace

bool Invoke(QObject *object, void *slot, int type, void *result) {
    static const auto invoke = InQt(Invoke, INVOKE);
    __tsan_release(object);
    if (type == Qt::BlockingQueuedConnection) {
        Awaited().Add(object);
    }
    const bool isDone = invoke(object, slot, type, result);
    __tsan_acquire(object);
    return isDone;
}

void Emit(QObject *sender, const QMetaObject *meta, int signal, void **arguments) {
    static const auto send = InQt(Emit, EMIT);
    __tsan_release(&signalsSent);
    send(sender, meta, signal, arguments);
}

void Start(QThreadPool *pool, std::function<void()> work, int priority) {
    static const auto start = InQt(Start, START);
    std::function<void()> toldWork = [work = std::move(work)]() mutable {
        __tsan_acquire(&poolsWork);
        work();
        work = nullptr;
        __tsan_release(&poolsWork);
    };
    __tsan_release(&poolsWork);
    start(pool, std::move(toldWork), priority);
}

bool Wait(QThreadPool *pool, int ms) {
    static const auto wait = InQt(Wait, WAIT);
    const bool isDone = wait(pool, ms);
    __tsan_acquire(&poolsWork);
    return isDone;
}

void StartThread(QThread *thread, QThread::Priority priority) {
    static const auto start = InQt(StartThread, START_THREAD);
    // Called by the thread itself, before anybody who waits for it goes on.
    QObject::connect(thread, &QThread::finished, [] { __tsan_release(&threadsEnd); });
    start(thread, priority);
}

bool WaitForThread(QThread *thread, QDeadlineTimer deadline) {
    static const auto wait = InQt(WaitForThread, WAIT_FOR_THREAD);
    const bool isDone = wait(thread, deadline);
    __tsan_acquire(&threadsEnd);
    return isDone;
}

bool WaitForThreadMs(QThread *thread, unsigned long ms) {
    return WaitForThread(thread, QDeadlineTimer(qint64(ms)));
}

// What Qt does with memory within its own code is its own affair.
const char *__tsan_default_options() {
    return "ignore_noninstrumented_modules=1:second_deadlock_stack=1:history_size=5";
}

// A signal's arguments are copied for the other thread after it was noted that the signal is sent.
const char *__tsan_default_suppressions() {
    return "race:QtMetaTypePrivate::QMetaTypeFunctionHelper";
}
