#pragma once

#include <QString>
#include <array>

#include "common/triggers/calendar_times.h"

/// What a calendar trigger does, in words: the dates, the start, the end, the days of the month, the days of the week.
/// What doesn't apply is empty.
std::array<QString, 5> DescribeCalendar(const CalendarTimes &times);
