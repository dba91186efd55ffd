/*
 * Holds the markers by time, and beside them the selection as plain pointers in the order of
 * selecting. Sorting moves only the owning pointers, so the selection stays valid through it. Once
 * markers are deleted or handed over, it has to be cleared.
 */
#include "common/widgets/ruler/marker_list.h"

#include <algorithm>

void CMarkerList::Reset() {
    // Only drops the pointers without following them, so the markers they meant may already be
    // gone.
    selection.clear();
    Sort();
}

void CMarkerList::Sort() {
    std::stable_sort(markers.begin(), markers.end(), [](const auto &a, const auto &b) { return a->time < b->time; });
}

CTimeMarker *CMarkerList::Add(int ms) {
    markers.push_back(std::make_unique<CTimeMarker>(ms));
    // Taken before sorting, as afterwards the last one may be another marker.
    CTimeMarker *marker = markers.back().get();
    Sort();
    return marker;
}

TimeMarkers CMarkerList::TakeSelected() {
    const auto firstSelected =
        std::stable_partition(markers.begin(), markers.end(), [this](const auto &m) { return !IsSelected(m.get()); });
    TimeMarkers taken(std::make_move_iterator(firstSelected), std::make_move_iterator(markers.end()));
    // What is erased here are emptied pointers; the markers themselves live on in `taken`.
    markers.erase(firstSelected, markers.end());
    selection.clear();
    return taken;
}

bool CMarkerList::IsSelected(const CTimeMarker *marker) const {
    return std::find(selection.begin(), selection.end(), marker) != selection.end();
}

int CMarkerList::IndexOf(const CTimeMarker *marker) const {
    const auto found =
        std::find_if(markers.begin(), markers.end(), [marker](const auto &m) { return m.get() == marker; });
    return found == markers.end() ? -1 : int(found - markers.begin());
}

void CMarkerList::Select(CTimeMarker *marker, bool alone) {
    if (alone) {
        selection.clear();
    }
    // Moves one that is already selected to the end: with A, B selected, adding A gives B, A, and
    // A is current.
    selection.removeOne(marker);
    selection.append(marker);
}

// Not by their order: a marker whose time is being typed may stand in the wrong place.

CTimeMarker *CMarkerList::After(int ms) const {
    CTimeMarker *found = nullptr;
    for (const auto &marker : markers) {
        // Strictly later, so a marker at `ms` itself doesn't count.
        if (marker->time > ms && (!found || marker->time < found->time)) {
            found = marker.get();
        }
    }
    return found;
}

CTimeMarker *CMarkerList::Before(int ms) const {
    CTimeMarker *found = nullptr;
    for (const auto &marker : markers) {
        if (marker->time < ms && (!found || marker->time > found->time)) {
            found = marker.get();
        }
    }
    return found;
}
