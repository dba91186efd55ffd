#include "common/triggers/calendar_clock.h"

#include <algorithm>
#include <utility>

#include "common/triggers/time_trigger.h"

namespace {

constexpr int kMostLeftOut = 90;  // more than summer time
constexpr int kMostSetRight = 5;  // who turns the clock back further wants to see his triggers again
constexpr int kWinterTime = 60 + kMostSetRight;

/// What a trigger has to do, and since when.
struct Step {
    qint64 minute;
    CCalendarClock::Due due;
};

}  // namespace

std::vector<CCalendarClock::Due> CCalendarClock::Look(const QDateTime &now,
                                                      const std::vector<CTimeTrigger *> &triggers) {
    const qint64 minute = WallMinute(now.date(), now.time());
    const qint64 second = now.toSecsSinceEpoch();
    const qint64 passed = minute - lastMinute;
    const int mostRepeated = second >= lastSecond ? kWinterTime : kMostSetRight;
    if (hasLooked && passed <= 0 && passed >= -mostRepeated) {
        return {};
    }
    const bool isNear = hasLooked && passed > 0 && passed <= kMostLeftOut;

    std::vector<Step> steps;
    for (size_t i = 0; i < triggers.size(); ++i) {
        const CTimeTrigger::Change change =
            isNear ? triggers[i]->Follow(lastMinute + 1, minute) : triggers[i]->Resume(minute, !hasLooked);
        if (change.action != CTimeTrigger::Nothing) {
            steps.push_back({change.minute, {i, change.action == CTimeTrigger::Start, change.isAgain}});
        }
    }
    // What ends goes first: the scene that it stops may be the one that begins.
    std::stable_sort(steps.begin(), steps.end(), [](const Step &a, const Step &b) {
        return std::pair(a.minute, a.due.starts) < std::pair(b.minute, b.due.starts);
    });
    lastMinute = minute;
    lastSecond = second;
    hasLooked = true;

    std::vector<Due> due;
    for (const Step &step : steps) {
        due.push_back(step.due);
    }
    return due;
}
