#pragma once

#include <atomic>

/// As long as one lives, the disk takes so long for each file that it writes.
class CSlowDisk {
public:
    /// Without a folder, each of them.
    explicit CSlowDisk(int ms, const char *slowFolder = "") {
        folder = slowFolder;
        delayMs = ms;
    }
    ~CSlowDisk() { delayMs = 0; }

    static std::atomic<int> delayMs;
    static std::atomic<const char *> folder;
};
