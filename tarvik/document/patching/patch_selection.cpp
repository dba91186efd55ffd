#include "tarvik/document/patching/patch_selection.h"

#include <algorithm>

#include "tarvik/document/patching/patch_copy.h"

void CPatchSelection::Clear() {
    entries.clear();
    starts.clear();
}

void CPatchSelection::Add(CPatchEntry &entry) {
    if (!Contains(&entry)) {
        entries.append(&entry);
        starts.append(entry.Position());
    }
}

void CPatchSelection::Toggle(CPatchEntry &entry) {
    const int index = entries.indexOf(&entry);
    if (index < 0) {
        Add(entry);
        return;
    }
    entries.remove(index);
    starts.remove(index);
}

void CPatchSelection::AddMatrixOf(CPatchEntry &entry) {
    for (CPatchEntry *other : patch.InUniverse(entry.Universe())) {
        if (other->item == entry.item) {
            Add(*other);
        }
    }
}

void CPatchSelection::Move(int universe, int channels) {
    for (int i = 0; i < entries.size(); ++i) {
        const int start = starts[i] % kUniverseChannels;
        channels = std::max(std::min(channels, kUniverseChannels - start - entries[i]->ChannelCount()), -start);
    }
    for (int i = 0; i < entries.size(); ++i) {
        entries[i]->SetAddress(starts[i] % kUniverseChannels + channels, universe);
    }
    FindConflicts(universe);
}

void CPatchSelection::MoveToUniverse(int universe) {
    for (CPatchEntry *entry : qAsConst(entries)) {
        entry->SetAddress(entry->First(), universe);
    }
    FindConflicts(universe);
}

void CPatchSelection::FindConflicts(int universe) {
    const CPatchCopy::Channels taken = patch.TakenChannels(universe, entries);
    for (CPatchEntry *entry : qAsConst(entries)) {
        entry->conflict = !CPatchCopy::IsRangeFree(taken, entry->First(), entry->ChannelCount());
    }
}

bool CPatchSelection::HasConflict() const {
    return std::any_of(entries.begin(), entries.end(), [](const CPatchEntry *entry) { return entry->conflict; });
}

void CPatchSelection::CommitMove() {
    for (int i = 0; i < entries.size(); ++i) {
        entries[i]->conflict = false;
        starts[i] = entries[i]->Position();
    }
}

void CPatchSelection::CancelMove(int shownUniverse) {
    for (int i = entries.size() - 1; i >= 0; --i) {
        entries[i]->conflict = false;
        entries[i]->SetPosition(starts[i]);
        if (entries[i]->Universe() != shownUniverse) {
            entries.remove(i);
            starts.remove(i);
        }
    }
}
