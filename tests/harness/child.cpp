#include "tests/harness/child.h"

#include <sched.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

CChild::~CChild() {
    if (state() == NotRunning) {
        return;
    }
    kill();
    waitForFinished();
}

void CChild::setupChildProcess() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (network >= 0 && setns(network, CLONE_NEWNET) != 0) {
        _exit(126);
    }
}
