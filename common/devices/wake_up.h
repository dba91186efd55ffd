#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

/// What a thread sleeps on: it wakes at once when another one has something for it, also when that came before the
/// sleep.
class CWakeUp {
public:
    void Notify() {
        {
            const std::lock_guard<std::mutex> guard(lock);
            pending = true;
        }
        condition.notify_all();
    }

    void Wait(std::chrono::steady_clock::duration atMost) {
        std::unique_lock<std::mutex> guard(lock);
        condition.wait_for(guard, atMost, [this] { return pending; });
        pending = false;
    }

private:
    std::mutex lock;
    std::condition_variable condition;
    bool pending = false;
};
