/*
 * Works out from the time triggers of the scenes which stretches of a year, month or day show them
 * playing. SaBlocksOf drops what can't be on the calendar, has Occurrences spell out the starts as
 * blocks, cuts each block at the next later start and removes what lies outside the period. Up to
 * there a block counts in moments, linear milliseconds over Julian days. The last step turns
 * moments into places, for which PlaceOf stretches the months of a year to equal length; DateAt
 * leads back from a place to a date.
 */
#include "common/windows/standalone/calendar/sa_period.h"

#include <algorithm>
#include <limits>

#include "common/base/erase_if.h"

namespace {

constexpr int kLongestMonth = 31, kMonths = 12;
constexpr qint64 kMonthMs = kLongestMonth * kDayMs;
constexpr qint64 kEndless = std::numeric_limits<qint64>::max();

/// Milliseconds on a calendar without summer time, as an interface counts.
qint64 Moment(const QDate &day, const QTime &time) {
    return day.toJulianDay() * kDayMs + time.msecsSinceStartOfDay();
}

bool IsOnCalendar(const SaEntry &scene) {
    const CSaTimeTrigger &trigger = *scene.trigger;
    if (!*scene.isInMemory || !trigger.hasStart || !trigger.startDate.isValid()) {
        return false;
    }
    if (trigger.repeat) {
        return trigger.startLightValue == 0 && trigger.stopLightValue == 0;
    }
    return !trigger.hasEnd || Moment(trigger.startDate, trigger.startTime) < Moment(trigger.endDate, trigger.endTime);
}

/// In moments, not in places.
SaBlock Occurrence(const SaEntry &scene, const QDate &day) {
    const CSaTimeTrigger &trigger = *scene.trigger;
    const qint64 start = Moment(day, trigger.startTime);
    // With loops at 0 the scene has no end of its own. The cut in SaBlocksOf replaces kEndless by
    // the next start or the end of the period; until then nothing may be added to it.
    qint64 end = scene.loops > 0 ? start + scene.fadeInMs + scene.lengthMs : kEndless;
    if (trigger.repeat && trigger.releaseTime) {
        // A release time not later than the start belongs to the next day: 22:00 to 02:00 ends
        // four hours on, and equal times make a full day.
        end = std::min(end, Moment(day.addDays(trigger.endTime > trigger.startTime ? 0 : 1), trigger.endTime));
    } else if (trigger.hasEnd) {
        end = std::min(
            end, trigger.repeat ? Moment(trigger.endDate.addDays(1), {}) : Moment(trigger.endDate, trigger.endTime));
    }
    return {start, end, &scene};
}

/// In the order of their starts. Day by day, since a year of daily starts is too much to be sorted at each edit.
std::vector<SaBlock> Occurrences(SaList scenes, const QDate &firstDay, const QDate &dayAfter) {
    const auto startsEarlier = [](const SaEntry *a, const SaEntry *b) {
        return a->trigger->startTime < b->trigger->startTime;
    };
    // With the scenes sorted by time of day once, walking day by day yields blocks already in
    // order, so the repeated part needs no sort of its own.
    std::stable_sort(scenes.begin(), scenes.end(), startsEarlier);
    std::vector<SaBlock> blocks;
    for (QDate day = firstDay; day < dayAfter; day = day.addDays(1)) {
        for (const SaEntry *scene : scenes) {
            const CSaTimeTrigger &trigger = *scene->trigger;
            if (trigger.repeat && day >= trigger.startDate && (!trigger.hasEnd || day <= trigger.endDate) &&
                trigger.IsChosenDay(day)) {
                blocks.push_back(Occurrence(*scene, day));
            }
        }
    }
    const auto repeated = std::ptrdiff_t(blocks.size());
    // One-off starts are taken whatever their date, as one from weeks ago may still play.
    // SaBlocksOf drops those that don't reach the period.
    for (const SaEntry *scene : scenes) {
        if (!scene->trigger->repeat) {
            blocks.push_back(Occurrence(*scene, scene->trigger->startDate));
        }
    }
    const auto isEarlier = [](const SaBlock &a, const SaBlock &b) { return a.from < b.from; };
    std::stable_sort(blocks.begin() + repeated, blocks.end(), isEarlier);
    std::inplace_merge(blocks.begin(), blocks.begin() + repeated, blocks.end(), isEarlier);
    return blocks;
}

}  // namespace

QDate SaPeriod::FirstDay() const {
    return view == Day ? date : QDate(date.year(), view == Month ? date.month() : 1, 1);
}

qint64 SaPeriod::Length() const {
    return view == Day ? kDayMs : view == Month ? kMonthMs : kMonths * kMonthMs;
}

qint64 SaPeriod::PlaceOf(const QDate &day, qint64 msOfDay) const {
    if (view != Year) {
        return FirstDay().daysTo(day) * kDayMs + msOfDay;
    }
    int year = 0, month = 0, dayOfMonth = 0;
    day.getDate(&year, &month, &dayOfMonth);
    const qint64 inMonth = (dayOfMonth - 1) * kDayMs + msOfDay;
    // Rounded up, since DateAt rounds down: in a 28-day February the 2nd begins 95,657,142.86 ms
    // into the month, and 95,657,142 would be read back as the 1st.
    return ((year - date.year()) * kMonths + month - 1) * kMonthMs +
           (inMonth * kLongestMonth + day.daysInMonth() - 1) / day.daysInMonth();
}

QDate SaPeriod::DateAt(qint64 place) const {
    place = std::clamp<qint64>(place, 0, Length() - 1);
    if (view != Year) {
        // The month view is 31 days long whatever the month, so a place in the last three days of
        // a 28-day February counts as the 28th.
        return FirstDay().addDays(std::min<qint64>(place / kDayMs, date.daysInMonth() - 1));
    }
    const QDate month = FirstDay().addMonths(int(place / kMonthMs));
    return month.addDays(place % kMonthMs * month.daysInMonth() / kMonthMs);
}

std::vector<SaBlock> SaBlocksOf(const std::vector<SaEntry> &scenes, int area, const SaPeriod &period) {
    const QDate firstDay = period.FirstDay();
    const QDate dayAfter =
        period.view == SaPeriod::Year ? firstDay.addYears(1) : firstDay.addDays(period.Length() / kDayMs);
    SaList shown;
    for (const SaEntry &scene : scenes) {
        if (scene.area == area && IsOnCalendar(scene)) {
            shown.push_back(&scene);
        }
    }
    // What started the evening before may still play.
    std::vector<SaBlock> blocks = Occurrences(shown, firstDay.addDays(-1), dayAfter);

    const qint64 begin = Moment(firstDay, {}), end = Moment(dayAfter, {});
    qint64 nextStart = end;
    // From the back, so that nextStart is the nearest later start. Blocks with the same start
    // share it: with starts at 8, 8 and 9 o'clock, both of the first two may last until 9, and
    // neither cuts the other to nothing.
    for (size_t i = blocks.size(); i-- > 0;) {
        if (i + 1 < blocks.size() && blocks[i + 1].from > blocks[i].from) {
            nextStart = std::min(blocks[i + 1].from, end);
        }
        blocks[i].to = std::min(blocks[i].to, nextStart);
    }
    EraseIf(blocks,
            [=](const SaBlock &block) { return block.from >= end || (block.from < begin && block.to <= begin); });
    // The scene pointers lead into one vector and are swapped here, which puts the later entry
    // first where the ends are equal.
    const auto isBefore = [](const SaBlock &a, const SaBlock &b) {
        return std::pair(a.to, b.scene) < std::pair(b.to, a.scene);
    };
    for (auto first = blocks.begin(), last = first; first != blocks.end(); first = last) {
        last = std::find_if(first, blocks.end(), [first](const SaBlock &block) { return block.from != first->from; });
        std::sort(first, last, isBefore);
    }

    std::vector<qint64> midnights;
    // Goes one midnight beyond dayAfter, because a block that ends exactly with the period has
    // dayAfter as its day and still reads the entry behind it.
    for (QDate day = firstDay; day <= dayAfter.addDays(1); day = day.addDays(1)) {
        midnights.push_back(period.PlaceOf(day, 0));
    }
    for (SaBlock &block : blocks) {
        for (qint64 *moment : {&block.from, &block.to}) {
            const qint64 inside = std::max(*moment, begin) - begin;
            const size_t day = size_t(inside / kDayMs);
            *moment = midnights[day] + (midnights[day + 1] - midnights[day]) * (inside % kDayMs) / kDayMs;
        }
    }
    return blocks;
}
