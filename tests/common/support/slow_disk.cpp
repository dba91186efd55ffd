#include "tests/common/support/slow_disk.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <thread>

std::atomic<int> CSlowDisk::delayMs{0};
std::atomic<const char *> CSlowDisk::folder{""};

/// Stands before that of the system. Whoever writes a file safely waits here for the disk.
extern "C" int fsync(int file) {
    char path[4096] = {};
    (void)!readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path - 1);
    if (std::string(path).find(CSlowDisk::folder) != std::string::npos) {
        std::this_thread::sleep_for(std::chrono::milliseconds(CSlowDisk::delayMs));
    }
    return int(syscall(SYS_fsync, file));
}
