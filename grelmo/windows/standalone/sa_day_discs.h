/*
 * A day picker that ignores the days it is told to show.
 */
#pragma once

#include "common/windows/standalone/scenes/sa_day_picker.h"

class CSaDayDiscs : public CSaDayPicker {
public:
    void ShowDays(const CalendarTimes *) override {}
};
