#pragma once

#include <QtCore/QPoint>
#include <QtCore/QString>
#include <QtCore/QVector>

#include "tarvik/model/forward.h"

class CPatchItem;

/// A channel counted through all universes, from 0.
constexpr int ChannelPosition(int universe, int address) {
    return universe * kUniverseChannels + address;
}

/// One fixture in the working copy of the patch. It always lies within one universe.
class CPatchEntry {
public:
    CPatchEntry(CFixtureProfileData &profile, int position);
    explicit CPatchEntry(CFixture &fixture);

    int Universe() const { return universe; }
    int First() const { return first; }
    int Last() const { return first + ChannelCount() - 1; }
    int Position() const { return ChannelPosition(universe, first); }
    int ChannelCount() const;
    /// One that would reach past the end of the universe is pushed back.
    void SetAddress(int address, int universe);
    void SetPosition(int position) { SetAddress(position % kUniverseChannels, position / kUniverseChannels); }
    void SetNameFromBase(const QString &base);
    /// True for one that is still to be made.
    bool DiffersFromFixture() const;

    QString name;
    int id = -1;
    bool invertPan = false, invertTilt = false;
    bool conflict = false;                   // it is being moved, and lies over another
    CFixture *fixture = nullptr;             // of the show; null for one that is still to be made
    CFixtureProfileData *profile = nullptr;  // of the show, or of the working copy
    CPatchItem *item = nullptr;              // its matrix
    QPoint place;                            // column and row there

private:
    int universe = 0, first = 0;
};

using PatchEntries = QVector<CPatchEntry *>;

/// One matrix in the working copy of the patch. It has at least one entry, and they all have the same profile.
class CPatchItem {
public:
    CFixtureProfileData &Profile() const { return *entries.first()->profile; }
    int FirstPosition() const;
    int EndPosition() const;  // behind its last channel

    int columns = 0, rows = 0;
    bool modified = false;
    CMatrix *matrix = nullptr;  // of the show; null for one that is still to be made
    PatchEntries entries;
};

/// Where the fixtures of a matrix are to lie, on its grid and in the universes.
struct MatrixPlan {
    struct Cell {
        QPoint place;  // column and row
        int position = 0;
        CPatchEntry *entry = nullptr;  // null for a new fixture

        bool operator==(const Cell &other) const {
            return place == other.place && position == other.position && entry == other.entry;
        }
    };
    int columns = 0, rows = 0;
    int start = 0;  // the position from which its fixtures are numbered
    std::vector<Cell> cells;
};
