/*
 * Copies levels in and out of one flat array, in which universe u starts at u * kUniverseChannels.
 * Has can run before the mutex is taken, as the array keeps its size after construction.
 */
#include "common/dmx/universe_bank.h"

#include <algorithm>
#include <cstring>

#include "common/base/universe.h"

void UniverseBank::Set(int universe, const quint8 *from, int length) {
    if (!Has(universe)) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    // A negative length copies nothing; one beyond a universe would run into the next.
    std::copy_n(from, std::clamp(length, 0, kUniverseChannels), levels.begin() + universe * kUniverseChannels);
}

void UniverseBank::Get(int universe, quint8 *to) const {
    if (!Has(universe)) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    std::copy_n(levels.begin() + universe * kUniverseChannels, kUniverseChannels, to);
}

void UniverseBank::MaxInto(int universe, const quint8 *from, int length) {
    if (!Has(universe)) {
        return;
    }
    const std::lock_guard<std::mutex> guard(lock);
    const auto to = levels.begin() + universe * kUniverseChannels;
    std::transform(from, from + std::clamp(length, 0, kUniverseChannels), to, to,
                   [](quint8 a, quint8 b) { return std::max(a, b); });
}

void UniverseBank::SetAll(const quint8 *from, int count) {
    const std::lock_guard<std::mutex> guard(lock);
    std::copy_n(from, std::clamp(count, 0, Count()) * kUniverseChannels, levels.begin());
}

void UniverseBank::CopyTo(UniverseBank &other, int count) const {
    // Going on would lock the same mutex twice, which is undefined.
    if (&other == this) {
        return;
    }
    // Takes both mutexes without deadlock, even if another thread copies the opposite way.
    const std::scoped_lock guard(lock, other.lock);
    std::copy_n(levels.begin(), std::clamp(count, 0, std::min(Count(), other.Count())) * kUniverseChannels,
                other.levels.begin());
}
