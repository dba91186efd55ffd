#pragma once

#include <chrono>
#include <future>
#include <optional>
#include <thread>
#include <type_traits>
#include <utility>

/// For a disk that may hang, as one behind a network, when there is no time to wait for it: nothing comes back after
/// 3 s. The task goes on by itself then, so it owns all that it uses.
template <class Task>
auto InTime(Task task) {
    using Result = std::invoke_result_t<Task>;
    std::packaged_task<Result()> work(std::move(task));
    std::future<Result> result = work.get_future();
    std::thread(std::move(work)).detach();
    const bool isDone = result.wait_for(std::chrono::seconds(3)) == std::future_status::ready;
    return isDone ? std::optional(result.get()) : std::nullopt;
}
