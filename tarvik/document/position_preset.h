#pragma once

#include <QtCore/QSet>
#include <vector>

#include "tarvik/model/forward.h"

/// A pan/tilt position for each of some fixtures, which the user stores and calls up again. Owns no fixture.
class CPositionPreset {
public:
    /// Coarse value times 256 plus fine value.
    struct Position {
        int pan = 0, tilt = 0;

        PanTilt Split() const;
    };
    struct Entry {
        CFixture *fixture = nullptr;
        Position position;
    };

    std::vector<Entry> entries;  // each fixture once

    const Entry *Find(const CFixture *fixture) const;  // null when the fixture has no position here
    void StorePosition(CFixture &fixture);             // where the fixture's first pan/tilt head points now
    void RemoveFixtures(const QSet<const CFixture *> &leaving);
};
