#pragma once

#include <QStringList>

#include "tarvik/model/desk.h"

/// A desk that writes down what the show tells it, one line for each call: "started Red", "time line at 2000".
class CRecordingDesk : public CDesk {
public:
    /// The lines since the last call.
    QStringList Take();

    void SceneStarted(CPage &page, CScene &scene) override;
    void SceneEnding(CPage &page, CScene &scene) override;
    void SceneEnded(CPage &page, CScene &scene) override;
    void CommandRun(CPage &page, CTriggerButtonData &button, bool on) override;
    void ViewsOutdated(Views views) override;
    void StepsEdited(int kind, const QString &name) override;
    void SceneGone(CScene &scene) override;
    void RunButton(CPage &page, CTriggerButtonData &button, bool on) override;
    void TimeLineGoTo(int ms) override;
    void TimeLineStop() override;
    void TimeLinePause(bool pause) override;
    void TurnPreset(int set, int channelType, int index, int value, bool toggles) override;

    Views outdated;  // all views since this was cleared; they write no lines

private:
    QStringList lines;
};
