#pragma once

#include "tarvik/document/patching/patch_entry.h"

class CPatchCopy;

/// The selected entries of a working copy, all in one universe, and their way to other addresses. A move may lay them
/// over others until it is committed or cancelled.
class CPatchSelection {
public:
    explicit CPatchSelection(const CPatchCopy &patch) : patch(patch) {}
    Q_DISABLE_COPY(CPatchSelection)

    const PatchEntries &Entries() const { return entries; }  // in the order in which they were selected
    bool IsEmpty() const { return entries.isEmpty(); }
    bool Contains(CPatchEntry *entry) const { return entries.contains(entry); }

    void Clear();
    void Add(CPatchEntry &entry);
    void Toggle(CPatchEntry &entry);
    /// With all others of its matrix that lie in its universe.
    void AddMatrixOf(CPatchEntry &entry);

    /// By so many channels from where they started, as far as the universe reaches.
    void Move(int universe, int channels);
    void MoveToUniverse(int universe);
    bool HasConflict() const;
    void CommitMove();
    /// Those that go back to another universe than the shown one aren't selected any more.
    void CancelMove(int shownUniverse);

private:
    void FindConflicts(int universe);

    const CPatchCopy &patch;
    PatchEntries entries;
    QVector<int> starts;  // the position of each before the move
};
