/*
 * Moves the calling thread up into round-robin real-time scheduling, at its lowest priority, or
 * down by a higher nice value.
 */
#include "common/platform/thread_priority.h"

#include <pthread.h>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

void RunBeforeOthers() {
    sched_param lowest = {};
    lowest.sched_priority = sched_get_priority_min(SCHED_RR);
    pthread_setschedparam(pthread_self(), SCHED_RR, &lowest);
}

void RunAfterOthers() {
    constexpr int kNice = 5;
    setpriority(PRIO_PROCESS, id_t(gettid()), kNice);  // of the thread alone
}
