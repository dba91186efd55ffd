#pragma once

#include <atomic>

/// As long as one lives, whoever looks for or opens a file whose path has this part waits so long for the disk.
class CSleepingDisk {
public:
    CSleepingDisk(int ms, const char *pathPart) {
        part = pathPart;
        delayMs = ms;
    }
    ~CSleepingDisk() { delayMs = 0; }

    static std::atomic<int> delayMs;
    static std::atomic<const char *> part;
};
