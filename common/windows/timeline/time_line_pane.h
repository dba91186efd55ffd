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

    /// `make(track, data)` gives the block for a record that isn't a medium; null leaves it out.
    template <class Block, class Make>
    void Load(const TimeLineData<Block> &data, Make make);
    /// `fill(block, data)` writes what only the program knows of a block that isn't a medium.
    template <class Block, class Fill>
    void Store(TimeLineData<Block> &data, Fill fill);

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

private:
    enum class Picked { Blocks, Markers, Events };

    void Show(const TimeLineOptions &options, TimeLines newLines, const std::vector<CTimeMarkerData> &markers);
    QWidget *NewLinesArea();
    void Connect();
    void Pick(Picked what);
    void ChooseBar(bool markerIsNew);
    void ShowEvents(bool shown, bool floating);
    bool AreEventsFloating() const;

    CTimeEventWnd *const events;
    CTimeEventDlg *eventsWindow = nullptr;
    QSplitter *const areas;
    bool eventsShown = false;
    Picked picked = Picked::Blocks;
};

template <class Block, class Make>
void CTimeLinePane::Load(const TimeLineData<Block> &data, Make make) {
    parts.transport.StopPlaying();
    TimeLines newLines;
    for (const TrackData<Block> &track : data.tracks) {
        CTimeLine &line = *newLines.emplace_back(std::make_unique<CTimeLine>(track.name, track.kind));
        line.sound = track.sound;
        line.wave = track.wave;
        line.display = track.display;
        for (const Block &stored : track.blocks) {
            if (track.IsMedia()) {
                line.blocks.push_back(std::make_unique<CMediaTimeBlock>(stored));
            } else if (std::unique_ptr<CTimeBlock> block = make(track, stored)) {
                line.blocks.push_back(std::move(block));
            }
        }
    }
    parts.scale.SetLength(data.length);
    parts.scale.RestoreView(data.currentTime, data.viewStart, data.viewWidth);
    Show(data, std::move(newLines), data.markers);
}

template <class Block, class Fill>
void CTimeLinePane::Store(TimeLineData<Block> &data, Fill fill) {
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
        TrackData<Block> &track = data.tracks.emplace_back();
        track = {line->name, line->kind, line->display, line->sound, line->wave, {}};
        for (const auto &block : line->blocks) {
            Block &stored = track.blocks.emplace_back();
            stored.start = block->start;
            stored.stop = block->stop;
            stored.length = block->length;
            if (const CMediaTimeBlock *media = block->AsMedia()) {
                stored.media = media->media;
            } else {
                fill(*block, stored);
            }
        }
    }
    data.markers.clear();
    for (const auto &marker : parts.scale.Markers().markers) {
        data.markers.push_back(*marker);
    }
    parts.media.StoreVideoPlace();
}
