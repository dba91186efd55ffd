#pragma once

#include <condition_variable>
#include <mutex>
#include <vector>

#include "grelmo/effects/gl/gl_mailbox.h"

/// What a CGlThread, its mailboxes and the drawing thread share.
struct GlQueue {
    enum class State { Running, Unavailable, Stopped };

    /// Unless it waits there already; under the lock.
    void Add(const std::shared_ptr<CGlJob> &job) {
        if (!std::exchange(job->queued, true)) {
            jobs.push_back(job);
        }
        hasWork.notify_one();
    }

    std::mutex mutex;
    std::condition_variable hasWork;
    std::condition_variable hasServed;
    State state = State::Running;
    std::vector<std::shared_ptr<CGlJob>> jobs;  ///< in the order in which they are served
    std::vector<GlFailure> failures;

    std::mutex tidying;  ///< the thread has it while it destroys its context and what lives there
};
