#pragma once

#include <QWidget>

#include "common/windows/timeline/editing/block_commands.h"
#include "common/windows/timeline/playing/outside_commands.h"
#include "common/windows/timeline/time_line_parts.h"

class CBlockBar;
class CMarkerBar;
class CTimeEventDlg;
class CTimeEventWnd;
class CTimeLineCtrl;
class CTimeLineHeader;
class CTransportBar;
class QSplitter;

/// One time line as the user sees it: bars, ruler, lines and the list of recorded events. It works on a copy of a
/// stored time line, from Load to Store. A program gives it a host, its own kinds of blocks and a look, which all
/// outlive it.
class CTimeLinePane : public QWidget {
    Q_OBJECT

public:
    CTimeLinePane(TimeLineHost &host, TimeLineBlocks &blocks, const TimeLineLook &look, QWidget *parent = nullptr);
    ~CTimeLinePane() override;

    /// The functions are the program's, made with those of common/timeline/tracks.h.
    template <class Record>
    void Load(const TimeLineData<Record> &data, std::unique_ptr<CTimeLine> (*makeLine)(const TrackData<Record> &));
    template <class Record>
    void Store(TimeLineData<Record> &data, TrackData<Record> (*makeTrack)(const CTimeLine &));

    /// Locks blocks and markers if the user lock asks for that; `release`: it doesn't any more.
    void SetLock(bool release);
    /// Blocks, markers or a time event, whichever was picked last.
    void DeleteSelection();
    /// At the play position while it runs, else under the mouse.
    void AddMarkerByKey();
    void Retranslate();

    TimeLineParts parts;
    CBlockCommands commands{parts, *this};
    COutsideCommands outside{parts};
    CTransportBar *const transportBar;
    CBlockBar *const blockBar;
    CMarkerBar *const markerBar;
    CTimeLineHeader *const header;
    CTimeLineCtrl *const lines;

protected:
    void resizeEvent(QResizeEvent *) override;

private:
    enum class Picked { Blocks, Markers, Events };

    void PrepareLoad();
    void Show(const TimeLineOptions &options, TimeLines newLines, const std::vector<CTimeMarkerData> &markers);
    QWidget *NewLinesArea();
    void Connect();
    void ChooseBar(bool markerIsNew);
    void ShowEvents(bool shown, bool floating);
    bool AreEventsFloating() const;

    CTimeEventWnd *const events;
    CTimeEventDlg *eventsWindow = nullptr;
    QSplitter *const bars, *const areas;
    bool eventsShown = false, areBarsMoved = false;  // by the user
    Picked picked = Picked::Blocks;
};

template <class Record>
void CTimeLinePane::Load(const TimeLineData<Record> &data,
                         std::unique_ptr<CTimeLine> (*makeLine)(const TrackData<Record> &)) {
    PrepareLoad();
    TimeLines newLines;
    for (const TrackData<Record> &track : data.tracks) {
        newLines.push_back(makeLine(track));
    }
    parts.scale.SetLength(data.length);
    parts.scale.RestoreView(data.currentTime, data.viewStart, data.viewWidth);
    Show(data, std::move(newLines), data.markers);
}

template <class Record>
void CTimeLinePane::Store(TimeLineData<Record> &data, TrackData<Record> (*makeTrack)(const CTimeLine &)) {
    const CTimeView &view = parts.scale.View();
    static_cast<TimeLineOptions &>(data) = parts.editor.options;
    data.length = view.Length();
    data.currentTime = parts.scale.Pos();
    if (view.Width() > 0) {  // it has been on the screen
        data.viewStart = view.StartShare();
        data.viewWidth = view.WidthShare();
    }
    data.tracks.clear();
    for (const auto &line : parts.editor.Lines()) {
        data.tracks.push_back(makeTrack(*line));
    }
    data.markers.clear();
    for (const auto &marker : parts.scale.Markers().markers) {
        data.markers.push_back(*marker);
    }
    parts.media.StoreVideoPlace();
}
