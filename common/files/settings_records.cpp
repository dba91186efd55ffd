/*
 * Fills a table with the last Sundays of March and October.
 */
#include "common/files/settings_records.h"

namespace {

QDate LastSunday(int year, int month) {
    const QDate last(year, month, 31);
    // Qt counts Sunday as 7, hence the % 7: no step back from a Sunday, three from a Wednesday.
    return last.addDays(-(last.dayOfWeek() % 7));
}

}  // namespace

SummerDates::SummerDates() {
    for (int i = 0; i < kYears; ++i) {
        summer[size_t(i)] = LastSunday(kFirstYear + i, 3);
        winter[size_t(i)] = LastSunday(kFirstYear + i, 10);
    }
}
