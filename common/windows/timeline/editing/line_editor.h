#pragma once

#include <QObject>
#include <QTimer>
#include <functional>

#include "common/timeline/free_place.h"
#include "common/windows/timeline/editing/block_selection.h"
#include "common/windows/timeline/events/time_event_list.h"

class CTimeScaleCtrl;
class TimeLineHost;

/// Owns the lines and blocks of a shown time line, their selection, the clipboard, the time events and the undo points.
/// It asks the user nothing and checks no lock. An edit is one or more changes, and then Commit.
class CLineEditor : public QObject {
    Q_OBJECT

public:
    CLineEditor(CTimeScaleCtrl &scale, TimeLineHost &host);

    /// Another time line: its history begins here. The scale has its length already.
    void Load(const TimeLineOptions &newOptions, TimeLines newLines, TimeMarkers markers);

    const TimeLines &Lines() const { return lines; }
    /// The first of a TrackKind; null for none.
    CTimeLine *LineOfKind(int kind) const;
    /// Where the last block ends, at most at the end of the time line.
    int ContentEnd() const;
    /// For blocks whose scene changed or goes: those of the clipboard and of the undo points too. Refresh afterwards.
    void ForEachCopy(const std::function<void(CTimeBlock &)> &change);
    /// Natural lengths or colours have changed.
    void Refresh();

    // --- Lines. An index outside the list means its end.

    CTimeLine &InsertLine(int index, std::unique_ptr<CTimeLine> line);
    CTimeLine &InsertSceneLine(int index);
    /// The last one stays.
    void RemoveLine(int index);
    void MoveLine(int from, int to);
    /// For a recording: a scene line on which all is over by then, if possible one whose last block `suits`; a new one
    /// when there is none.
    CTimeLine &FreeSceneLine(int ms, const std::function<bool(const CTimeBlock &)> &suits);

    // --- Blocks

    CTimeBlock &AddBlock(CTimeLine &line, std::unique_ptr<CTimeBlock> block);
    /// A tenth of what is in view.
    int NewBlockLength() const;
    /// The new block gets the times of the old one, which is deleted.
    void ReplaceBlock(CTimeLine &line, CTimeBlock &old, std::unique_ptr<CTimeBlock> block);
    void MoveCurrentBlock(CTimeLine &to);
    /// By how much blocks have to give way, all together, so that the user sees each block that is there.
    int ShiftToSee(const std::vector<MovingBlock> &moving) const;
    void RemoveBlocks(const std::function<bool(const CTimeBlock &)> &goes);
    /// After starts or lengths were changed.
    void UpdateLine(CTimeLine &line);

    const CBlockSelection &Selection() const { return selection; }
    void Select(const CBlockSelection &newSelection);
    void Copy();
    bool CanPaste() const { return !clipboard.empty(); }
    /// One block goes onto the line, several return to the lines that they came from.
    void Paste(int ms, CTimeLine &line);

    // --- History

    void Commit();
    /// For an edit that gave scenes other colours.
    void CommitColors(const BlockColors &colors);
    /// One undo point for all that happens until the event loop runs again.
    void CommitSoon();
    bool CanUndo() const { return history.CanUndo(); }
    bool CanRedo() const { return history.CanRedo(); }
    void Undo();
    void Redo();

    /// After they were changed.
    void TakeOptions();
    /// The user lock, which no undo takes back.
    void SetLocks(bool locked);

    TimeLineOptions options;
    CTimeEventList events;

signals:
    void linesChanged();
    /// The blocks of this line have other times.
    void lineUpdated(CTimeLine &line);
    void selectionChanged();
    void committed();
    void optionsChanged();
    /// An undo or redo gives scenes back the colours that they had.
    void colorsRestored(const BlockColors &colors);
    /// It is deleted when the signal returns.
    void blockGoing(CTimeBlock &block);
    /// Loading or undoing: all lines and markers are about to be deleted, and these markers follow them.
    void replacing(const TimeMarkers &newMarkers);
    /// They are there; the undo point of a time line that was loaded is made after this.
    void replaced();

private:
    struct Copied {
        std::unique_ptr<CTimeBlock> block;
        CTimeLine *line;
    };

    void Replace(TimeLines newLines, TimeMarkers markers, TimeEvents newEvents);
    void HandOver(const TimeLines &newLines);
    void Restore(const CTimeLineUndo::Step &step);
    void AddUndoPoint();
    void ForEachBlock(const std::function<void(CTimeBlock &)> &change);
    void LinkBlocksToMarkers();
    void DropLeftLinks();
    void FollowMarkers();

    CTimeScaleCtrl &scale;
    TimeLineHost &host;
    TimeLines lines;
    CBlockSelection selection;
    std::vector<Copied> clipboard;
    CTimeLineUndo history;
    QTimer commitTimer;
};
