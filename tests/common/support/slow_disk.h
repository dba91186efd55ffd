#pragma once

#include <atomic>

/// As long as one lives, the disk takes so long for each file that it writes.
class CSlowDisk {
public:
    explicit CSlowDisk(int ms) { delayMs = ms; }
    ~CSlowDisk() { delayMs = 0; }

    static std::atomic<int> delayMs;
};
