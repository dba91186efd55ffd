#include "tests/common/support/slow_disk.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <thread>

std::atomic<int> CSlowDisk::delayMs{0};

/// Stands before that of the system. Whoever writes a file safely waits here for the disk.
extern "C" int fsync(int file) {
    std::this_thread::sleep_for(std::chrono::milliseconds(CSlowDisk::delayMs));
    return int(syscall(SYS_fsync, file));
}
