#pragma once

#include <QDateTime>
#include <QObject>

#include "common/triggers/calendar_clock.h"

class CCommandButtons;

/// Runs the trigger buttons of all pages at the times that they are set to.
class CCalendarTriggers : public QObject {
    Q_OBJECT

public:
    CCalendarTriggers(CCommandButtons &commands, QObject *parent);

    void Start();
    /// Looks once in every minute, however often it is called.
    void Check(const QDateTime &now);
    /// The next look is like the first one: what has begun before it starts.
    void Resume() { clock = {}; }

private:
    CCommandButtons &commands;
    CCalendarClock clock;
};
