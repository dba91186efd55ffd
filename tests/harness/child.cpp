#include "tests/harness/child.h"

#include <sched.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

CChild::~CChild() {
    if (state() == NotRunning) {
        return;
    }
    // Asked first, so that a display takes its lock file along.
    terminate();
    if (!waitForFinished(2000)) {
        kill();
        waitForFinished();
    }
}

void CChild::setupChildProcess() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (network >= 0 && setns(network, CLONE_NEWNET) != 0) {
        _exit(126);
    }
}
