#include "common/triggers/time_trigger.h"

#include "common/files/vn_file.h"

namespace {

bool IsSameMinute(const QTime &a, const QTime &b) {
    return a.isValid() && b.isValid() && a.hour() == b.hour() && a.minute() == b.minute();
}

}  // namespace

CTimeTrigger::Action CTimeTrigger::Check(const QDate &date, const QTime &time) {
    if (!hasStart) {
        return Nothing;
    }
    if (!repeat) {
        if (date == startDate && IsSameMinute(time, startTime)) {
            return Start;
        }
        return hasEnd && date == endDate && IsSameMinute(time, endTime) ? Release : Nothing;
    }
    if (date < startDate || (hasEnd && date > endDate)) {
        return Nothing;
    }
    if (IsSameMinute(time, startTime)) {
        if (!IsChosenDay(date)) {
            return Nothing;
        }
        fired = true;
        return Start;
    }
    if (!releaseTime || !fired || !IsSameMinute(time, endTime)) {
        return Nothing;
    }
    fired = false;
    return Release;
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
    bool hasStarted = false;  // kept as what plays is kept
    file.ReadBool("VNTStarted", hasStarted);
    fired = hasStarted;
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
    if (fired) {
        file.WriteBool("VNTStarted", true);
    }
    file.GoTo(owner);
}
