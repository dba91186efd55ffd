#pragma once

#include "common/windows/timeline/bars/time_line_bar.h"
#include "common/windows/timeline/time_line_host.h"

class CTransport;
class CTriggerSummary;
class QComboBox;

/// The list of markers, the time and the triggers of the current one, and what can be done with markers.
class CMarkerBar : public CTimeLineBar {
    Q_OBJECT

public:
    explicit CMarkerBar(TimeLineParts &parts);

    void RemoveMarkers();

protected:
    void ShowState() override;

private:
    QToolButton *AddJump(int column, LinePic picture, std::optional<Text> tip, TimeLineCommand command,
                         void (CTransport::*jump)());
    void AddMarker();
    /// `change` says whether it changed the current marker.
    void EditMarker(const std::function<bool(CTimeMarker &)> &change);
    bool Rename(CTimeMarker &marker);
    void SetTime(int ms);
    void FillList();

    QToolButton *remove, *lock, *moveBlocks, *pause, *triggers, *rename;
    QComboBox *list;
    CHMSMsTimeEdit *time;
    CTriggerSummary *summary;
};
