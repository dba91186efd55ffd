/*
 * Fills a fixed table of years and limits every lookup to it.
 */
#include "common/standalone/summer_dates.h"

#include <algorithm>

namespace {

QDate LastSunday(int year, int month) {
    const QDate end(year, month, 31);  // March and October
    // Sunday is day 7 and goes back by 0; 31 March 2025, a Monday, goes back by 1 to the 30th.
    return end.addDays(-(end.dayOfWeek() % 7));
}

}  // namespace

CSummerDates::CSummerDates() {
    for (int i = 0; i < kYears; ++i) {
        years[size_t(i)] = {LastSunday(kFirstYear + i, 3), LastSunday(kFirstYear + i, 10)};
    }
}

int CSummerDates::FirstSentYear(int wishedYear) {
    // 2050 becomes 2044, the last year with 16 to send.
    return std::clamp(wishedYear, kFirstYear, kFirstYear + kYears - kYearsSent);
}

const CSummerDates::Year &CSummerDates::Of(int year) const {
    return years[size_t(std::clamp(year - kFirstYear, 0, kYears - 1))];
}
