#pragma once

#include <QDate>
#include <vector>

#include "common/windows/standalone/sa_scenes.h"

inline constexpr qint64 kDayMs = 24 * 3600 * 1000;

/// The year, month or day that the stand-alone calendar shows. A place in it is counted in milliseconds from its start;
/// in a year, every month is stretched to 31 days.
struct SaPeriod {
    enum View { Day, Month, Year };

    View view = Year;
    QDate date = QDate::currentDate();  ///< any day of it

    QDate FirstDay() const;
    qint64 Length() const;
    /// Below 0 or beyond the length for a moment outside it.
    qint64 PlaceOf(const QDate &day, qint64 msOfDay) const;
    QDate DateAt(qint64 place) const;  ///< always one of its own days

    bool operator==(const SaPeriod &other) const { return view == other.view && FirstDay() == other.FirstDay(); }
};

/// A time in which a scene plays because the calendar has started it.
struct SaBlock {
    qint64 from, to;  ///< places in the period
    const SaEntry *scene;
};

/// What the calendar of an interface will play in one area, in order. A scene ends where another starts. Of those that
/// start together, the shortest comes first, and of equal ones the last scene.
std::vector<SaBlock> SaBlocksOf(const std::vector<SaEntry> &scenes, int area, const SaPeriod &period);
