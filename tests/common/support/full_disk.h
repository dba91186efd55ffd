#pragma once

#include <sys/resource.h>

#include <csignal>

/// Makes every file end at `bytes`, as a full disk does, as long as it lives.
class CFullDisk {
public:
    explicit CFullDisk(rlim_t bytes) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit limit = {bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~CFullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before = {};
};
