#pragma once

#include "common/timeline/undo.h"

/// The markers of a time line, by time, and which of them are selected. The one selected last is the current one.
class CMarkerList {
public:
    /// For whoever loads, saves or restores them: afterwards, Reset.
    TimeMarkers markers;

    /// Sorts, and selects nothing. Call it before selected markers are deleted elsewhere.
    void Reset();
    void Sort();

    /// Those of the same time keep their order.
    CTimeMarker *Add(int ms);
    /// No longer in the list; nothing is selected then.
    TimeMarkers TakeSelected();

    CTimeMarker *Current() const { return selection.isEmpty() ? nullptr : selection.last(); }
    const QVector<CTimeMarker *> &Selection() const { return selection; }
    bool IsSelected(const CTimeMarker *marker) const;
    void Select(CTimeMarker *marker, bool alone);
    void Unselect(CTimeMarker *marker) { selection.removeOne(marker); }
    void ClearSelection() { selection.clear(); }

    /// -1 for none.
    int IndexOf(const CTimeMarker *marker) const;
    /// The nearest one later than a time, or earlier; null for none.
    CTimeMarker *After(int ms) const;
    CTimeMarker *Before(int ms) const;

private:
    QVector<CTimeMarker *> selection;
};
