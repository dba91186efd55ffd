#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <string>

/// What a benchmark promises. A benchmark is a file bench/NAME_bench.cpp, built by itself, that names
/// the floor which it measures in a line of its own:
///
///     // floor: tarvik_core
///     static void TickOfFullShow(benchmark::State &state) {
///         for (auto _ : state) show.Tick(25);
///         LimitTime(state, 2.0);
///     }
///     BENCHMARK(TickOfFullShow);
///
/// Each call makes one line of the table that `./run bench` prints, named after the function: "Tick of full show". Give
/// arguments a name with `ArgName`.

/// One pass of the loop takes at most this long.
inline void LimitTime(benchmark::State &state, double milliseconds) {
    state.counters["limit"] = milliseconds;
}

/// A figure of another kind (bytes, the slowest pass, a ratio) and the most that it may be.
inline void LimitFigure(benchmark::State &state, const std::string &name, double value, double most) {
    state.counters["figure " + name] = value;
    state.counters["limit " + name] = most;
}

/// How long all threads of this program have worked. Waiting for a busy machine doesn't count.
inline std::chrono::nanoseconds WorkedTime() {
    timespec worked{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &worked);
    return std::chrono::seconds(worked.tv_sec) + std::chrono::nanoseconds(worked.tv_nsec);
}

/// Runs both in turn, each as often before the other as behind it, so that the machine's mood and its warm caches meet
/// both alike, and promises that the first works at most `most` times as long as the second.
template <class First, class Second>
void CompareTimes(benchmark::State &state, First first, Second second, double most) {
    std::chrono::nanoseconds firstTime{}, secondTime{};
    const auto measure = [](auto &work, std::chrono::nanoseconds &time) {
        const auto start = WorkedTime();
        work();
        time += WorkedTime() - start;
    };
    bool isFirstAhead = false;
    for (auto _ : state) {
        isFirstAhead = !isFirstAhead;
        if (isFirstAhead) {
            measure(first, firstTime);
        }
        measure(second, secondTime);
        if (!isFirstAhead) {
            measure(first, firstTime);
        }
    }
    LimitFigure(state, "times as long as its yardstick", double(firstTime.count()) / double(secondTime.count()), most);
}
