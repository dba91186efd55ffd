/*
 * Passes orders and pictures between the GUI thread and the drawing thread through one job, under
 * the queue's lock. Enqueue raises `posted`, the thread brings `served` up to it, and Take swaps
 * the finished picture out. Painters have to go on the drawing thread, which is why Drop queues
 * the job once more.
 */
#include "grelmo/effects/gl/gl_mailbox.h"

#include "grelmo/effects/gl/gl_queue.h"

namespace {

// A queue that isn't running serves nothing more, so nothing counts as pending and Wait returns at
// once.
bool IsPending(const GlQueue &queue, const CGlJob *job) {
    return job && job->served != job->posted && queue.state == GlQueue::State::Running;
}

}  // namespace

// Returns with the lock held: Post still has to store its order before the thread can fetch the
// job.
std::unique_lock<std::mutex> CGlMailbox::Enqueue(const QSize &size) {
    thread.Start();
    GlQueue &queue = *thread.queue;
    std::unique_lock lock(queue.mutex);
    job->size = size;
    ++job->posted;
    if (queue.state == GlQueue::State::Running) {
        queue.Add(job);
    }
    return lock;
}

void CGlMailbox::Drop() {
    if (!job) {
        return;
    }
    GlQueue &queue = *thread.queue;
    const std::lock_guard lock(queue.mutex);
    job->dropped = true;
    if (queue.state == GlQueue::State::Running) {
        queue.Add(job);
    }
    job.reset();
}

bool CGlMailbox::Take(QImage &image) {
    const std::lock_guard lock(thread.queue->mutex);
    if (!job || !std::exchange(job->hasPicture, false)) {
        return false;
    }
    image.swap(job->finished);
    return true;
}

bool CGlMailbox::IsBusy() const {
    const std::lock_guard lock(thread.queue->mutex);
    return IsPending(*thread.queue, job.get());
}

bool CGlMailbox::Wait(int timeoutMs) {
    GlQueue &queue = *thread.queue;
    std::unique_lock lock(queue.mutex);
    return queue.hasServed.wait_for(lock, std::chrono::milliseconds(timeoutMs),
                                    [&] { return !IsPending(queue, job.get()); });
}
