#pragma once

#include <QDate>
#include <array>

/// Start and end of summer time for each year that the interfaces' clocks know. Begins with the European dates, which
/// the user may change.
class CSummerDates {
public:
    struct Year {
        QDate start, end;
    };
    static constexpr int kFirstYear = 2010;
    static constexpr int kYears = 50;
    static constexpr int kYearsSent = 16;  ///< an interface takes so many at once

    CSummerDates();

    std::array<Year, kYears> years;

    /// The year at which a block for an interface begins, so that it has all its years.
    static int FirstSentYear(int wishedYear);
    const Year &Of(int year) const;
};
