/*
 * Delays file lookups and opens: each call waits in AwaitDisk, then goes on to the kernel. The
 * wait depends on two shared atomics, which CSleepingDisk sets. Calls whose path doesn't match go
 * on at once.
 */
#include "tests/common/support/sleeping_disk.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <cstdarg>
#include <cstring>
#include <thread>

std::atomic<int> CSleepingDisk::delayMs{0};
std::atomic<const char *> CSleepingDisk::part{""};

namespace {

void AwaitDisk(const char *path) {
    // strstr must not get a null path.
    if (CSleepingDisk::delayMs > 0 && path && std::strstr(path, CSleepingDisk::part)) {
        std::this_thread::sleep_for(std::chrono::milliseconds(CSleepingDisk::delayMs));
    }
}

}  // namespace

// They stand before those of the system, as Qt and the decoders call them.

extern "C" int open64(const char *path, int flags, ...) {
    va_list more;
    va_start(more, flags);
    const int mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, int) : 0;
    va_end(more);
    AwaitDisk(path);
    // Calling open64 here would recurse; syscall also sets errno on failure.
    return int(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}

extern "C" int statx(int folder, const char *path, int flags, unsigned mask, struct statx *found) {
    // Only the path as given is compared, not the directory behind `folder`.
    AwaitDisk(path);
    return int(syscall(SYS_statx, folder, path, flags, mask, found));
}
