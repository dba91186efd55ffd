#pragma once

#include <QColor>
#include <QPixmap>
#include <QString>

class CTimeBlock;
class CTimeLine;
class QPainter;

enum class LineCol {
    Ground,
    MusicLine,
    VideoLine,
    StandAloneLine,
    OddLine,
    EvenLine,
    DropPlace,
    MusicBlock,
    VideoBlock,
    SelectedMediaBlock,
    BlockFrame,
    MediaText,
    Wave,
    LoopSeam,
    CurrentBlock,
    RubberBand,
    Count
};

enum class LinePic {
    // Tool bars
    Play,
    PlayTimeCode,
    Stop,
    Pause,
    Record,
    Open,
    Import,
    Previous,
    Next,
    Undo,
    Redo,
    Unlocked,
    Locked,
    LiveRecord,
    Options,
    Add,
    Remove,
    Color,
    LockMarkers,
    MoveWithMarkers,
    Go,
    Triggers,
    PauseMarker,
    Rename,
    BeatsOff,
    BeatsOn,
    LoopOff,
    LoopOn,
    // Menus and small tool bars
    SmallAdd,
    SmallRemove,
    SmallRename,
    SmallCopy,
    SmallPaste,
    SmallSize,
    SmallUpdate,
    SmallColor,
    SmallDefault,
    SmallPlay,
    SmallStop,
    SmallPause,
    SmallRecord,
    SmallDock,
    SmallClose,
    // Lines and their headers. A switch shows "off" in its upper half and "on" in the lower.
    SoundSwitch,
    ScreenSwitch,
    WaveSwitch,
    FilmHoles,
    LoopingBlock,
    RubberBand,
    // The video window
    OnTop,
    SoundOn,
    SoundOff,
    Maximize,
    Stretch,
    Adjust,
    Center,
    Count
};

/// How a program's time lines look. Like the theme, it is asked whenever something is painted.
class TimeLineLook {
public:
    struct Traits {
        int barHeight;
        int zoomArrowStep;
        const char *lineDragFormat;
        bool menuAddsBelow;         // "Add" in the menu of a line puts the new one below it, not above
        bool markerLockHoldsTimes;  // it also locks the fields for the length and the block's times
        bool mediaButtons;          // beats and loop of a media block are buttons of the bar, not entries of its menu
        bool redoKey;               // Ctrl+Y is "Redo", and not a command of the program
    };

    explicit TimeLineLook(const Traits &traits) : traits(traits) {}
    virtual ~TimeLineLook() = default;

    virtual QColor Color(LineCol role) const = 0;
    virtual QPixmap Picture(LinePic role) const = 0;
    virtual QString ToolBarSheet() const = 0;
    /// Any block but those of the music and the video line.
    virtual void PaintBlock(QPainter &painter, const CTimeLine &line, const CTimeBlock &block, const QRect &rect,
                            bool isSelected) const = 0;

    const Traits traits;
};
