#include "common/platform/thread_priority.h"

#include <pthread.h>
#include <sched.h>

void RunBeforeOthers() {
    sched_param lowest = {};
    lowest.sched_priority = sched_get_priority_min(SCHED_RR);
    pthread_setschedparam(pthread_self(), SCHED_RR, &lowest);
}
