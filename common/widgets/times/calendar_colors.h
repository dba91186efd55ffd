#pragma once

class QCalendarWidget;

/// A red for Saturdays and Sundays that can be read on the calendar's ground; Qt's own is too dark for a dark one. The
/// month loses the sign of its menu, which Qt draws half under the name.
void MakeCalendarReadable(QCalendarWidget &calendar);
