/*
 * Declares the desk's side of the interface through which the shared time line code reaches the
 * program around it. Apart from the main window's pointer it keeps no state, since the methods
 * look up the desk, the options and the show anew when they are called.
 */
#pragma once

#include "common/windows/timeline/time_line_host.h"

class CDeskWindow;

/// The desk, as its time line sees it.
class CDeskTimeLineHost : public TimeLineHost {
public:
    explicit CDeskTimeLineHost(QWidget *mainWindow) : mainWindow(mainWindow) {}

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
    VideoWindowData &VideoWindow() override;
    void ReleaseScenes() override;

private:
    // Just kept and handed out; this class doesn't delete it.
    QWidget *mainWindow;
};
