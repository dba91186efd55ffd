#pragma once

#include <QColor>
#include <memory>

#include "common/timeline/play_step.h"
#include "common/timeline/undo.h"

class QDropEvent;
class QMenu;
class QWidget;

enum class TimeLineRight { Play, Edit };
enum class TimeLineCommand { Play, Stop, Go, Previous, Next };

/// What a time line asks of the program around it.
class TimeLineHost {
public:
    virtual ~TimeLineHost() = default;

    /// The user lock; it may ask for the password.
    virtual bool Allow(TimeLineRight right) = 0;
    /// Whether Allow would ask.
    virtual bool IsLocked(TimeLineRight right) const = 0;
    virtual void MarkModified() = 0;
    /// It only plays, or stands elsewhere.
    virtual void MarkPlayed() = 0;
    /// The video window opens on its screen, and gives it the keys that it has no use for.
    virtual QWidget *MainWindow() = 0;

    virtual CTriggerSet &TriggersOf(TimeLineCommand command) = 0;
    virtual bool EditTrigger(CTriggerSet &set, QWidget *parent) = 0;
    /// True when the press on a button was used up by that.
    virtual bool EditTriggerOnAlt(TimeLineCommand command) = 0;
    virtual void SendTriggerOutput(TimeLineCommand command, bool on) = 0;

    virtual bool FollowsTimeCode() const = 0;
    /// The setting for the music line or the video line.
    virtual int &PlayerType(int lineKind) = 0;
    /// In a program whose time lines play side by side. Players aren't changed then.
    virtual bool IsAnyPlaying() const { return false; }
    virtual VideoWindowData &VideoWindow() = 0;
    virtual void ReleaseScenes() = 0;
};

/// The blocks on scene lines, which only the program knows.
class TimeLineBlocks {
public:
    virtual ~TimeLineBlocks() = default;

    /// Starts and stops what the step enters and leaves, and keeps the blocks' `playing`. Runs within the tick.
    virtual void Play(const TimeLines &lines, const PlayStep &step) = 0;
    /// A block that plays is about to be deleted.
    virtual void Stop(const TimeLines &lines, CTimeBlock &block) = 0;

    /// A block for what is dragged over the lines; null when that is nothing for a time line.
    virtual std::unique_ptr<CTimeBlock> FromDrag(const QDropEvent &event) = 0;
    /// Entries of the program's own for the selected scene blocks.
    virtual void FillSceneMenu(QMenu & /*menu*/) {}

    /// Of the scene, as its button has it; invalid for none.
    virtual QColor ColorOf(const CTimeBlock &block) const = 0;
    /// Gives each scene the colour `after`.
    virtual void SetColors(const BlockColors &colors) = 0;
    virtual QColor UsualColor() const = 0;
    /// The user's choice; invalid when he cancels.
    virtual QColor AskColor(const QColor &present, QWidget *parent) = 0;

    /// Lets the user change the filter of a media block. False when he cancelled.
    virtual bool EditFilter(TimeMedia &media, QWidget *parent) = 0;
};
