/*
 * Redirects the pages' references to markers whenever the marker objects are removed, replaced or
 * stored. While markers are being replaced, the scale still gives the old ones and the signal
 * brings the new ones, so references can be moved from one set to the other.
 */
#include "tarvik/windows/timeline/marker_links.h"

#include "common/windows/timeline/time_line_parts.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"

CMarkerLinks::CMarkerLinks(TimeLineParts &parts) : parts(parts) {
    connect(&parts.editor, &CLineEditor::replacing, this, &CMarkerLinks::OnReplacing);
    connect(&parts.scale, &CTimeScaleCtrl::markersRemoved, this, [](const QVector<CTimeMarker *> &removed) {
        for (const CTimeMarker *marker : removed) {
            GetShow()->pages.ReplaceTimeLineRefs(*marker, nullptr);
        }
    });
}

void CMarkerLinks::Number(int timeLine) {
    int index = 0;
    // Numbers count from 0 in the scale's order, the same way in which OnReplacing counts them
    // when the time line is shown again.
    for (const auto &marker : parts.scale.Markers().markers) {
        GetShow()->pages.SetTimeLineLinks(*marker, timeLine, index++, false);
    }
}

void CMarkerLinks::OnReplacing(const TimeMarkers &newMarkers) {
    CPages &pages = GetShow()->pages;
    // Taking the number out makes Expect count for one replacement. The next one without it is
    // treated as undo.
    if (const std::optional<int> timeLine = std::exchange(expected, std::nullopt)) {
        pages.UnlinkMarkers();
        int index = 0;
        for (const auto &marker : newMarkers) {
            pages.SetTimeLineLinks(*marker, *timeLine, index++, true);
        }
        return;
    }
    // Undo: the order may have been another one then.
    for (const auto &marker : parts.scale.Markers().markers) {
        const auto copy = std::find_if(newMarkers.begin(), newMarkers.end(),
                                       [&marker](const auto &other) { return other->IsSame(*marker); });
        // A marker with no match in the new set loses its references.
        pages.ReplaceTimeLineRefs(*marker, copy == newMarkers.end() ? nullptr : copy->get());
    }
    for (const auto &marker : newMarkers) {
        pages.BringBackTimeLineRefs(*marker, GetShow()->Content().timeLineSet.currentTab);
    }
}
