#pragma once

#include <QObject>
#include <optional>

#include "common/timeline/undo.h"

struct TimeLineParts;

/// Keeps the trigger buttons that go to a marker on that marker. They hold those of the shown time line by address, and
/// all others by the numbers of time line and marker. What the removal of a marker took from them, undo gives back.
class CMarkerLinks : public QObject {
    Q_OBJECT

public:
    explicit CMarkerLinks(TimeLineParts &parts);

    /// The next markers that come are those of this time line, in their stored order.
    void Expect(int timeLine) { expected = timeLine; }
    /// The markers are being stored as they stand now.
    void Number(int timeLine);

private:
    void OnReplacing(const TimeMarkers &newMarkers);

    TimeLineParts &parts;
    std::optional<int> expected;
};
