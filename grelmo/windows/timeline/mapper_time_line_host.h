#pragma once

#include "common/windows/timeline/time_line_host.h"
#include "grelmo/project/playing/scene_renderer.h"

/// All time lines of the project, as one of them sees them. They play side by side.
class OpenTimeLines {
public:
    virtual ~OpenTimeLines() = default;
    /// Any of them; also in a pause.
    virtual bool IsPlaying() const = 0;
    /// Whether a block of one plays that item.
    virtual bool Holds(PlayItemId item) const = 0;
};

/// The mapper, as one of its time lines sees it.
class CMapperTimeLineHost : public TimeLineHost {
public:
    CMapperTimeLineHost(const OpenTimeLines &all, QWidget *mainWindow) : all(all), mainWindow(mainWindow) {}

    bool Allow(TimeLineRight right) override;
    bool IsLocked(TimeLineRight right) const override;
    void MarkModified() override;
    void MarkPlayed() override;
    QWidget *MainWindow() override { return mainWindow; }

    CTriggerSet &TriggersOf(TimeLineCommand command) override;
    bool EditTrigger(CTriggerSet &set, QWidget *parent) override;
    bool EditTriggerOnAlt(TimeLineCommand command) override;
    void SendTriggerOutput(TimeLineCommand command, bool on) override;

    bool FollowsTimeCode() const override;
    int &PlayerType(int lineKind) override;
    bool IsAnyPlaying() const override { return all.IsPlaying(); }
    /// Its own copy of the project's: closing one video window leaves those of the other time lines open.
    VideoWindowData &VideoWindow() override { return videoWindow; }
    /// All but those that other time lines are playing.
    void ReleaseScenes() override;

private:
    const OpenTimeLines &all;
    QWidget *mainWindow;
    VideoWindowData videoWindow;
};
