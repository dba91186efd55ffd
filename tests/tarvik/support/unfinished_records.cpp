/*
 * Weak constructors for channel and marker records; a custom channel starts at 50 of 100, and
 * ForgetScene changes nothing.
 */
#include "common/timeline/blocks.h"
#include "tarvik/model/custom_channel.h"
#include "tarvik/model/time_line_set.h"

// See unfinished_pages.cpp.

#define STAND_IN __attribute__((weak))

STAND_IN CCustomChannel::CCustomChannel(int type) : type(type), maximum(100), value(50) {}
STAND_IN CTimeMarker::CTimeMarker(int time, int x) : x(x) {
    this->time = time;
}
STAND_IN void CTimeLineSet::ForgetScene(const CScene &) {}
