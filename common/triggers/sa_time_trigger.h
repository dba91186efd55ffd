#pragma once

#include <QVector>

#include "common/triggers/calendar_times.h"

/// The calendar and input trigger of a scene in a stand-alone device. The program only edits and stores it; the device
/// acts on it.
class CSaTimeTrigger : public CalendarTimes {
public:
    /// The button of the device, -1 for none.
    int button = -1;
    /// The buttons that the device's calendar uses.
    QVector<int> calendarButtons;
    /// The contact input, counted from 0; -1 for none.
    int contact = -1;
    /// 1 on, 2 on and off, 3 plays while the contact is closed, 4 restarts.
    quint8 contactType = 1;
    /// The key of the remote control, 0 for none.
    quint8 remote = 0;
    /// The channel and level of the DMX input, 0 for none.
    quint8 dmxInChannel = 0;
    quint8 dmxInLevel = 0;
    /// The scene goes on after a power cut.
    bool restart = false;
    /// While the scene plays, only buttons and the calendar start another.
    bool noRelease = false;

    // Where one of the light values is set, the light decides about start and end instead of the release time.
    bool startLightSense = false;
    bool stopLightSense = true;
    quint16 startLightValue = 0;
    quint16 stopLightValue = 0;

    /// Takes over when the other trigger fires: its dates, times, days and light values.
    void CopyTime(const CSaTimeTrigger &other);
    /// Nothing starts the scene or is set for it, so there is nothing to store.
    bool IsEmpty() const;

    // The trigger is a child "VNTrigger" of the file's current element, which is the same afterwards.

    /// Without such a child, the trigger stays as it is.
    void Load(CVNFile &file);
    /// Writes nothing when the trigger is empty.
    void Save(CVNFile &file) const;

private:
    void SaveRepetition(CVNFile &file) const;
};
