/*
 * Copies the timing of a stand-alone trigger and stores the whole trigger in a file. Save writes
 * most inputs only where they are set, and the calendar part only with a start. For what repeats,
 * the file holds either the light values or the release flag, and Load tells by the flag which of
 * them it has. Both return to the element from which they began.
 */
#include "common/triggers/sa_time_trigger.h"

#include "common/files/vn_file.h"

void CSaTimeTrigger::CopyTime(const CSaTimeTrigger &other) {
    // The cast limits the assignment to the calendar part. Assigning the whole object would also
    // take over the button, the contact and the other inputs.
    static_cast<CalendarTimes &>(*this) = other;
    startLightSense = other.startLightSense;
    stopLightSense = other.stopLightSense;
    startLightValue = other.startLightValue;
    stopLightValue = other.stopLightValue;
}

bool CSaTimeTrigger::IsEmpty() const {
    // An end, days or light values alone don't count, as Save leaves them out without a start. The
    // contact type means nothing without a contact.
    return button < 0 && calendarButtons.isEmpty() && contact < 0 && remote == 0 && dmxInChannel == 0 &&
           dmxInLevel == 0 && !hasStart && !restart && !noRelease;
}

void CSaTimeTrigger::Load(CVNFile &file) {
    const ElementRef owner = file.CurrentElement();
    if (!file.SelectElement("VNTrigger")) {
        return;
    }
    file.ReadInt("VNTButton", button);
    file.ReadIntList("VNTCalendarBut", calendarButtons);
    file.ReadInt("VNTContact", contact);
    file.ReadByte("VNTContactType", contactType);
    file.ReadByte("VNTRemote", remote);
    file.ReadByte("VNTInChan", dmxInChannel);
    file.ReadByte("VNTInLevel", dmxInLevel);
    file.ReadBool("VNTRestart", restart);
    file.ReadBool("VNTNoRelease", noRelease);
    // Has to come before the test of repeat, which it reads.
    LoadDates(file);
    if (repeat) {
        // Only when the release flag is missing are the light values looked for; otherwise those
        // in memory stay.
        if (!file.ReadBool("VNTReleaseTime", releaseTime)) {
            file.ReadUInt16("VNTStartLSValue", startLightValue);
            file.ReadBool("VNTStartLSSens", startLightSense);
            file.ReadUInt16("VNTStopLSValue", stopLightValue);
            file.ReadBool("VNTStopLSSens", stopLightSense);
        }
        LoadDays(file);
    }
    file.GoTo(owner);
}

void CSaTimeTrigger::Save(CVNFile &file) const {
    if (IsEmpty()) {
        return;
    }
    const ElementRef owner = file.CurrentElement();
    file.AddTriggerElement();
    if (button >= 0) {
        file.WriteInt("VNTButton", button);
    }
    if (!calendarButtons.isEmpty()) {
        file.WriteIntList("VNTCalendarBut", calendarButtons);
    }
    // Contact 0 is the first input and must be stored, whereas for the remote key and the DMX
    // channel 0 means none.
    if (contact >= 0) {
        file.WriteInt("VNTContact", contact);
        file.WriteByte("VNTContactType", contactType);
    }
    if (remote != 0) {
        file.WriteByte("VNTRemote", remote);
    }
    if (dmxInChannel != 0) {
        file.WriteByte("VNTInChan", dmxInChannel);
    }
    if (dmxInLevel != 0) {
        file.WriteByte("VNTInLevel", dmxInLevel);
    }
    file.WriteBool("VNTRestart", restart);
    file.WriteBool("VNTNoRelease", noRelease);
    if (hasStart) {
        SaveDates(file);
        if (repeat) {
            SaveRepetition(file);
        }
    }
    file.GoTo(owner);
}

void CSaTimeTrigger::SaveRepetition(CVNFile &file) const {
    // One light value is enough: with 300 for the start and 0 for the stop, all four light entries
    // are written and the release flag is not. Writing the flag as well would keep Load from
    // reading them.
    if (startLightValue != 0 || stopLightValue != 0) {
        file.WriteUInt16("VNTStartLSValue", startLightValue);
        file.WriteBool("VNTStartLSSens", startLightSense);
        file.WriteUInt16("VNTStopLSValue", stopLightValue);
        file.WriteBool("VNTStopLSSens", stopLightSense);
    } else {
        file.WriteBool("VNTReleaseTime", releaseTime);
    }
    SaveDays(file);
}
