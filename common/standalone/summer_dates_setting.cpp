/*
 * Stores each year as its start and end with a semicolon between them, and reads such pairs over
 * the dates already there.
 */
#include "common/standalone/summer_dates_setting.h"

#include "common/files/settings_values.h"
#include "common/standalone/summer_dates.h"

void ReadValue(const QString &value, CSummerDates &dates) {
    ReadArray(dates.years, value, [](CSummerDates::Year &year, const QString &element) {
        const QStringList days = element.split(';');
        // A date without a semicolon gives one part and changes nothing.
        if (days.size() < 2 || !ToDate(days[0]).isValid()) {
            return;
        }
        year.start = ToDate(days[0]);
        // An empty end keeps the year's present one, though the start is replaced.
        if (!days[1].isEmpty()) {
            year.end = ToDate(days[1]);
        }
    });
}

QString ValueText(const CSummerDates &dates) {
    return ArrayText(dates.years, [](const CSummerDates::Year &year) {
        return QString(DateText(year.start) + ';' + DateText(year.end));
    });
}
