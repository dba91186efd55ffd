/*
 * Finds out what a calendar trigger has to do in a span of minutes or after a gap. Follow steps
 * through each minute and asks ActionAt, while Resume looks up the last run that has begun and
 * compares its end with the present minute. Both keep isOn and lastFollowed up to date, on which
 * the next call depends. Files store only lastFollowed; Load works out isOn from it.
 */
#include "common/triggers/time_trigger.h"

#include <algorithm>

#include "common/files/vn_file.h"

namespace {

constexpr qint64 kDayMinutes = 24 * 60;

}  // namespace

CTimeTrigger::Change CTimeTrigger::Follow(qint64 firstMinute, qint64 lastMinute) {
    // In steady use the first minute is lastFollowed + 1, so a larger one means that isOn is out
    // of date. A run that ends in this very minute still counts as on, or the loop below would
    // miss its release.
    if (repeat && isOn && firstMinute > lastFollowed + 1) {  // a file was opened, perhaps one from another day
        const std::optional<Run> run = LastRun(firstMinute);
        isOn = run && firstMinute <= run->end;
    }
    Change last;
    for (qint64 minute = firstMinute; hasStart && minute <= lastMinute; ++minute) {
        if (const Action action = ActionAt(minute); action != Nothing) {
            // Has to be set within the loop, as ActionAt reads it for the minutes that follow.
            // With a start at 600 and a release at 601, a span over both returns only the release.
            isOn = action == Start && IsReleased();
            last = {action, minute};
        }
    }
    lastFollowed = lastMinute;
    return last;
}

CTimeTrigger::Change CTimeTrigger::Resume(qint64 minute, bool isFirst) {
    // A time to come is from a clock that went wrong.
    const bool isKnown = lastFollowed > 0 && lastFollowed <= minute;
    // Without a usable last minute, one day back is assumed, so that a single release of the last
    // 24 hours is still made up for.
    const qint64 before = isKnown ? lastFollowed : minute - kDayMinutes;
    const bool wasOn = isOn;
    lastFollowed = minute;
    if (!hasStart || !IsReleased()) {
        return {};
    }
    const std::optional<Run> run = LastRun(minute);
    isOn = run && minute < run->end;
    if (isOn) {
        // What lasts longer than a day begins anew whenever the program starts, as on the mornings of a museum.
        const bool isAgain = wasOn && run->start <= before && run->end - run->start <= kDayMinutes;
        // While the program runs on, what was on already needs no second start.
        return wasOn && !isFirst ? Change{} : Change{Start, run->start, isAgain};
    }
    // What repeats ends only what it has started; others may play the same.
    const bool ends = wasOn || (!repeat && run && run->end > before);
    // If minute 1000 was the last one followed and it is now 1500, a single run that ended at 1200
    // is released, but one that ended at 900 was dealt with before.
    return ends ? Change{Release, run ? run->end : minute} : Change{};
}

bool CTimeTrigger::StartsOn(const QDate &date) const {
    return date >= startDate && (!hasEnd || date <= endDate) && IsChosenDay(date);
}

CTimeTrigger::Run CTimeTrigger::RunOf(const QDate &date) const {
    // From 22:00 to 02:00 ends on the next day, and equal times make a run of 24 hours.
    return {WallMinute(date, startTime), WallMinute(endTime > startTime ? date : date.addDays(1), endTime)};
}

CTimeTrigger::Action CTimeTrigger::ActionAt(qint64 minute) const {
    if (!repeat) {
        const bool ends = IsReleased() && minute == WallMinute(endDate, endTime);
        // Where start and end fall on the same minute, the start wins.
        return minute == WallMinute(startDate, startTime) ? Start : ends ? Release : Nothing;
    }
    const QDate today = DateOfMinute(minute);
    if (minute == WallMinute(today, startTime) && StartsOn(today)) {
        return Start;
    }
    // The day isn't checked here, only isOn, so that a run begun on the last chosen day can end on
    // the day after.
    return isOn && IsReleased() && minute == WallMinute(today, endTime) ? Release : Nothing;
}

std::optional<CTimeTrigger::Run> CTimeTrigger::LastRun(qint64 minute) const {
    if (!repeat) {
        const Run run{WallMinute(startDate, startTime), WallMinute(endDate, endTime)};
        return run.start <= minute ? std::optional(run) : std::nullopt;
    }
    const QDate today = DateOfMinute(minute);
    // Today comes first, as the later run counts. At 01:00 a run from 22:00 to 02:00 hasn't begun
    // today, so yesterday's is found.
    for (const QDate &date : {today, today.addDays(-1)}) {
        if (StartsOn(date) && RunOf(date).start <= minute) {
            return RunOf(date);
        }
    }
    return {};
}

void CTimeTrigger::Load(CVNFile &file) {
    const ElementRef owner = file.CurrentElement();
    if (!file.SelectElement("VNTrigger")) {
        return;
    }
    LoadDates(file);
    if (repeat) {
        file.ReadBool("VNTReleaseTime", releaseTime);
        LoadDays(file);
    }
    int minute = 0;
    file.ReadInt("VNTFollowed", minute);
    lastFollowed = minute;
    // Needs the dates, the release flag and the days, so it must stay behind their loading.
    const std::optional<Run> run = hasStart && IsReleased() ? LastRun(minute) : std::nullopt;
    isOn = run && minute < run->end;
    file.GoTo(owner);
}

void CTimeTrigger::Save(CVNFile &file) const {
    const ElementRef owner = file.CurrentElement();
    file.AddTriggerElement();
    SaveDates(file);
    if (repeat) {
        file.WriteBool("VNTReleaseTime", releaseTime);
        SaveDays(file);
    }
    if (hasStart && lastFollowed > 0) {
        // An int is wide enough for minutes up to some 4000 years after 1970.
        file.WriteInt("VNTFollowed", int(lastFollowed));
    }
    file.GoTo(owner);
}
