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
    qint64 end = scene.loops > 0 ? start + scene.fadeInMs + scene.lengthMs : kEndless;
    if (trigger.repeat && trigger.releaseTime) {
        end = std::min(end, Moment(day.addDays(trigger.endTime > trigger.startTime ? 0 : 1), trigger.endTime));
    } else if (trigger.hasEnd) {
        end = std::min(
            end, trigger.repeat ? Moment(trigger.endDate.addDays(1), {}) : Moment(trigger.endDate, trigger.endTime));
    }
    return {start, end, &scene};
}

void AddOccurrences(const SaEntry &scene, const QDate &firstDay, const QDate &lastDay, std::vector<SaBlock> &blocks) {
    const CSaTimeTrigger &trigger = *scene.trigger;
    if (!trigger.repeat) {
        blocks.push_back(Occurrence(scene, trigger.startDate));
        return;
    }
    const QDate last = trigger.hasEnd ? std::min(lastDay, trigger.endDate) : lastDay;
    for (QDate day = std::max(firstDay, trigger.startDate); day <= last; day = day.addDays(1)) {
        if (trigger.IsChosenDay(day)) {
            blocks.push_back(Occurrence(scene, day));
        }
    }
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
    return ((year - date.year()) * kMonths + month - 1) * kMonthMs +
           (inMonth * kLongestMonth + day.daysInMonth() - 1) / day.daysInMonth();
}

QDate SaPeriod::DateAt(qint64 place) const {
    place = std::clamp<qint64>(place, 0, Length() - 1);
    if (view != Year) {
        return FirstDay().addDays(std::min<qint64>(place / kDayMs, date.daysInMonth() - 1));
    }
    const QDate month = FirstDay().addMonths(int(place / kMonthMs));
    return month.addDays(place % kMonthMs * month.daysInMonth() / kMonthMs);
}

std::vector<SaBlock> SaBlocksOf(const std::vector<SaEntry> &scenes, int area, const SaPeriod &period) {
    const QDate firstDay = period.FirstDay();
    const QDate dayAfter =
        period.view == SaPeriod::Year ? firstDay.addYears(1) : firstDay.addDays(period.Length() / kDayMs);
    std::vector<SaBlock> blocks;
    for (const SaEntry &scene : scenes) {
        if (scene.area == area && IsOnCalendar(scene)) {
            // What started the evening before may still play.
            AddOccurrences(scene, firstDay.addDays(-1), dayAfter.addDays(-1), blocks);
        }
    }
    std::stable_sort(blocks.begin(), blocks.end(), [](const SaBlock &a, const SaBlock &b) { return a.from < b.from; });

    const qint64 begin = Moment(firstDay, {}), end = Moment(dayAfter, {});
    qint64 nextStart = end;
    for (size_t i = blocks.size(); i-- > 0;) {
        if (i + 1 < blocks.size() && blocks[i + 1].from > blocks[i].from) {
            nextStart = std::min(blocks[i + 1].from, end);
        }
        blocks[i].to = std::min(blocks[i].to, nextStart);
    }
    EraseIf(blocks,
            [=](const SaBlock &block) { return block.from >= end || (block.from < begin && block.to <= begin); });
    for (SaBlock &block : blocks) {
        for (qint64 *moment : {&block.from, &block.to}) {
            const qint64 inside = std::max(*moment, begin);
            *moment = period.PlaceOf(QDate::fromJulianDay(inside / kDayMs), inside % kDayMs);
        }
    }
    return blocks;
}
